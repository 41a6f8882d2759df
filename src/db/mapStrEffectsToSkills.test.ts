/*
 * Checks how effect records become effect table entries and links from skills. One run covers a
 * link by name, by suffix, by folder and by sound, as well as an effect that matches no skill. The
 * tables are filled in place, so the test reads the objects that it passed in.
 */
import { expect, test, vi } from 'vitest';
import { mapStrEffectsToSkills, type SkillEffects } from './mapStrEffectsToSkills';
import { LoadedTables } from './state/LoadedTables';
import { SKID } from './tables/skills/SKID';

test('effects are added under their names and linked to the skills that they name', () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    // The capitals in the extension check that it is removed regardless of case. No part of this
    // path names a skill, so the records that use it need another clue.
    const FilePath = 'effect\\misc\\a.STR';
    LoadedTables.StrEffectData = {
        firebolt_hit: { FilePath },
        sm_bash: { FilePath, SoundPath: 'effect\\bash.WAV', PosX: 3 },
        firewall: { FilePath, IsFloor: 1, IsInfinite: 1 },
        by_folder: { FilePath: 'effect\\al_heal\\x.str' },
        by_sound: { FilePath, SoundPath: 'wav\\coldbolt.wav' },
        stranger: { FilePath },
    };
    const effects: Record<string, unknown> = {};
    // The skill already has an effect, so the new one must join it in a list.
    const skills: Record<number, SkillEffects | undefined> = { [SKID.SM_BASH]: { effectId: 12 } };
    mapStrEffectsToSkills(effects, skills);

    expect(effects.sm_bash).toEqual([
        {
            type: 'STR',
            file: 'effect/misc/a',
            texturePath: 'effect\\misc\\',
            renderBeforeEntities: true,
            xOffset: 3,
            yOffset: 0,
            wav: 'effect/bash',
            delayLate: 0,
            repeat: false,
            attachedEntity: true,
        },
    ]);
    expect(effects.firewall).toMatchObject([{ renderBeforeEntities: false, repeat: true, wav: null }]);
    expect(skills[SKID.SM_BASH]).toEqual({ effectId: [12, 'sm_bash'] });
    expect(skills[SKID.MG_FIREBOLT]).toEqual({ hitEffectId: 'firebolt_hit' });
    expect(skills[SKID.MG_FIREWALL]).toEqual({ groundEffectId: 'firewall' });
    expect(skills[SKID.AL_HEAL]).toEqual({ effectId: 'by_folder' });
    expect(skills[SKID.MG_COLDBOLT]).toEqual({ effectId: 'by_sound' });
    // An effect without a skill is still added to the table.
    expect(Object.keys(effects)).toContain('stranger');
    // Six records are loaded, but 'stranger' gets no link, which leaves five.
    expect(log).toHaveBeenCalledWith(expect.stringMatching(/Loaded 6 effects and mapped 5 skills/));
});
