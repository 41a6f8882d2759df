import { expect, test, vi } from 'vitest';
import { LoadedTables } from '../../db/state/LoadedTables';
import { SKID } from '../../db/tables/skills/SKID';
import { EffectTable as effects } from './EffectTable';
import { mapStrEffectsToSkills } from './mapStrEffectsToSkills';
import { SkillEffectTable as skills } from './SkillEffectTable';

test('effects are added under their names and linked to the skills that they name', () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    const FilePath = 'effect\\misc\\a.STR';
    LoadedTables.StrEffectData = {
        firebolt_hit: { FilePath },
        sm_bash: { FilePath, SoundPath: 'effect\\bash.WAV', PosX: 3 },
        firewall: { FilePath, IsFloor: 1, IsInfinite: 1 },
        by_folder: { FilePath: 'effect\\al_heal\\x.str' },
        by_sound: { FilePath, SoundPath: 'wav\\coldbolt.wav' },
        stranger: { FilePath },
    };
    for (const id of [SKID.MG_FIREBOLT, SKID.MG_FIREWALL, SKID.AL_HEAL, SKID.MG_COLDBOLT]) delete skills[id];
    skills[SKID.SM_BASH] = { effectId: 12 };
    mapStrEffectsToSkills();

    expect(effects.sm_bash).toEqual([
        {
            type: 'STR',
            file: 'effect/misc/a',
            texturePath: 'effect\\misc\\',
            renderBeforeEntities: false,
            xOffset: 3,
            yOffset: 0,
            wav: 'effect/bash',
            delayLate: 0,
            repeat: false,
            attachedEntity: true,
        },
    ]);
    expect(effects.firewall).toMatchObject([{ renderBeforeEntities: true, repeat: true, wav: null }]);
    expect(skills[SKID.SM_BASH]).toEqual({ effectId: [12, 'sm_bash'] });
    expect(skills[SKID.MG_FIREBOLT]).toEqual({ hitEffectId: 'firebolt_hit' });
    expect(skills[SKID.MG_FIREWALL]).toEqual({ groundEffectId: 'firewall' });
    expect(skills[SKID.AL_HEAL]).toEqual({ effectId: 'by_folder' });
    expect(skills[SKID.MG_COLDBOLT]).toEqual({ effectId: 'by_sound' });
    expect(Object.keys(effects)).toContain('stranger');
    expect(log).toHaveBeenCalledWith(expect.stringMatching(/Loaded 6 effects and mapped 5 skills/));
});

test('an effect is added only once to a record that several skills share, and a function that chooses by the caster is kept', () => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
    const effect = { FilePath: 'a.str' };
    LoadedTables.StrEffectData = { al_incagi: effect, mg_sight: effect, mo_extremityfist: effect, 7: effect };
    mapStrEffectsToSkills();
    mapStrEffectsToSkills();

    expect(skills[SKID.HLIF_AVOID]).toEqual({ effectId: [37, 'al_incagi'] });
    expect(skills[SKID.MER_SIGHT]).toEqual({ effectId: ['mg_sight'] });
    const choose = skills[SKID.MO_EXTREMITYFIST]?.effectId;
    expect(typeof choose === 'function' && choose(1)).toEqual([328, 'quake', 'mo_extremityfist']);
    expect(effects[7]).toMatchObject([{ type: 'STR', file: 'a' }]);
});
