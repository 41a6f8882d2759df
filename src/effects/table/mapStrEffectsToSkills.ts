import type { StrEffectRecord } from '../../db/state/contentRecords';
import { LoadedTables } from '../../db/state/LoadedTables';
import { SKID } from '../../db/tables/skills/SKID';
import type { StrPart } from '../EffectPart';
import type { EffectIdList } from '../effectTypes';
import { setFoundEffect } from './EffectTable';
import { listSkillNames } from './listSkillNames';
import { openSkillRecord, type SkillEffectRecord } from './SkillEffectTable';

type EffectField = 'effectId' | 'hitEffectId' | 'groundEffectId';

const SUFFIXES: readonly (readonly [suffix: string, field: EffectField])[] = [
    ['_hit', 'hitEffectId'],
    ['_hitsub', 'hitEffectId'],
    ['_target', 'hitEffectId'],
    ['_cast', 'effectId'],
    ['_cast_bottom', 'effectId'],
    ['_single', 'effectId'],
    ['_bottom', 'effectId'],
    ['_begin', 'effectId'],
    ['_start', 'effectId'],
    ['_end', 'effectId'],
    ['_loop', 'effectId'],
    ['_buff', 'effectId'],
    ['_aura', 'effectId'],
    ['_main', 'effectId'],
    ['_sync', 'effectId'],
];

const FIELDS_BY_NAME = new Map<string, EffectField>([
    ['broken_limit_buff', 'effectId'],
    ['abyss_flame_target', 'hitEffectId'],
]);

/** What an effect's name and paths tell about the skill that shows it. */
interface EffectClues {
    readonly baseName: string;
    readonly isSuffixed: boolean;
    readonly field: EffectField;
    readonly folders: readonly string[];
    readonly soundName: string;
}

/** Skill ids by upper-case name, also without the name's first words where no other skill has that name. */
function indexSkills(): (name: string) => number | undefined {
    const ids = new Map<string, number>();
    for (const [key, id] of Object.entries(SKID)) {
        const [name, ...tails] = listSkillNames(key);
        ids.set(name, id);
        for (const tail of tails) if (!ids.has(tail)) ids.set(tail, id);
    }
    return (name) => ids.get(name.toUpperCase());
}

const withoutExtension = (path: string, extension: RegExp) => path.replace(extension, '');

function findClues(name: string, effect: StrEffectRecord): EffectClues {
    const suffix = SUFFIXES.find(([ending]) => name.endsWith(ending));
    const ownField = effect.IsToGround || effect.IsFloor ? 'groundEffectId' : 'effectId';
    return {
        baseName: suffix ? name.slice(0, -suffix[0].length) : name,
        isSuffixed: suffix !== undefined,
        field: FIELDS_BY_NAME.get(name) ?? suffix?.[1] ?? ownField,
        folders: effect.FilePath.split('\\').filter(Boolean),
        soundName: withoutExtension(effect.SoundPath?.split('\\').at(-1) ?? '', /\.wav$/i),
    };
}

function createPart(effect: StrEffectRecord): StrPart {
    const { FilePath, SoundPath } = effect;
    return {
        type: 'STR',
        file: withoutExtension(FilePath.replaceAll('\\', '/'), /\.str$/i),
        texturePath: FilePath.slice(0, FilePath.lastIndexOf('\\') + 1),
        renderBeforeEntities: Boolean(effect.IsFloor),
        xOffset: effect.PosX || 0,
        yOffset: effect.PosY || 0,
        wav: SoundPath ? withoutExtension(SoundPath.replaceAll('\\', '/'), /\.wav$/i) : null,
        delayLate: effect.StartDelayTime || 0,
        repeat: Boolean(effect.IsInfinite),
        attachedEntity: true,
    };
}

function append(present: EffectIdList | undefined, name: string): EffectIdList {
    if (!present) return name;
    const list = [present].flat();
    return list.includes(name) ? list : [...list, name];
}

function addEffect(skill: SkillEffectRecord, field: EffectField, name: string): void {
    const present = skill[field];
    // A function that chooses the effects by the caster can't stand in a list, so a new function adds to its choice.
    if (typeof present === 'function') skill.effectId = (casterAID) => append(present(casterAID), name);
    else skill[field] = append(present, name);
}

/** Adds the game's own effects to the effect table, and each to the skill that its name or its files point to. */
export function mapStrEffectsToSkills(): void {
    const effects = Object.entries(LoadedTables.StrEffectData);
    const findSkill = indexSkills();
    const clues = new Map(effects.map(([name, effect]) => [name, findClues(name, effect)]));
    const skills = new Map<string, number>();
    const findByFolders = (folders: readonly string[]) => folders.map(findSkill).find((id) => id !== undefined);

    for (const [name, { baseName, isSuffixed, folders }] of clues) {
        const skill = findSkill(baseName) ?? (isSuffixed ? undefined : findByFolders(folders));
        if (skill !== undefined) skills.set(name, skill);
    }

    let linkCount = 0;
    for (const [name, effect] of effects) {
        const { baseName, isSuffixed, field, folders, soundName } = clues.get(name) as EffectClues;
        const skill =
            skills.get(name) ??
            findByFolders(folders) ??
            (soundName ? findSkill(soundName) : undefined) ??
            (isSuffixed ? skills.get(baseName) : undefined);
        setFoundEffect(name, [createPart(effect)]);
        if (skill === undefined) continue;
        skills.set(name, skill);
        addEffect(openSkillRecord(skill), field, name);
        linkCount++;
    }
    console.log(`[DBManager] Loaded ${effects.length} effects and mapped ${linkCount} skills.`);
}
