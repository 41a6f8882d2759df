/*
 * Converts the loaded effect records into effect table entries and links them to skills by
 * guessing from names. Clues are taken from each record first: its name without a known suffix,
 * its folders and its sound. One pass then settles the skills that are clear from the names, and a
 * second one fills the gaps, writes the entries and adds the links. Both tables are changed in
 * place, and the skills found so far are shared by the two passes.
 */
import type { StrEffectRecord } from './state/contentRecords';
import { LoadedTables } from './state/LoadedTables';
import { SKID } from './tables/skills/SKID';

/** A part of an effect that plays an effect file. */
export interface StrEffectPart {
    readonly type: 'STR';
    readonly file: string;
    readonly texturePath: string;
    readonly renderBeforeEntities: boolean;
    readonly xOffset: number;
    readonly yOffset: number;
    readonly wav: string | null;
    readonly delayLate: number;
    readonly repeat: boolean;
    readonly attachedEntity: true;
}

type EffectId = number | string;
type EffectField = 'effectId' | 'hitEffectId' | 'groundEffectId';

/** The effects of a skill, each one or several. */
export type SkillEffects = { [field in EffectField]?: EffectId | EffectId[] };

type EffectTable = Record<EffectId, unknown>;
type SkillEffectTable = Record<number, SkillEffects | undefined>;

/**
 * The first matching ending wins, so '_cast_bottom' has to stand before '_bottom'; otherwise
 * 'x_cast_bottom' would be cut to 'x_cast' instead of 'x'.
 */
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

/** What an effect's name and paths tell of the skill that it belongs to. */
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
        const name = key.toUpperCase();
        // A full name overwrites a shortened one that an earlier skill has left here, while
        // shortened names never overwrite anything.
        ids.set(name, id);
        // Cuts at each underscore in turn: 'SM_BASH' is also stored as 'BASH'. If several skills
        // share a shortened name, the first one keeps it.
        for (let at = name.indexOf('_'); at >= 0; at = name.indexOf('_', at + 1)) {
            const tail = name.slice(at + 1);
            if (!ids.has(tail)) ids.set(tail, id);
        }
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

function createPart(effect: StrEffectRecord): StrEffectPart {
    const { FilePath, SoundPath } = effect;
    return {
        type: 'STR',
        file: withoutExtension(FilePath.replaceAll('\\', '/'), /\.str$/i),
        texturePath: FilePath.slice(0, FilePath.lastIndexOf('\\') + 1),
        renderBeforeEntities: !effect.IsFloor,
        xOffset: effect.PosX || 0,
        yOffset: effect.PosY || 0,
        wav: SoundPath ? withoutExtension(SoundPath.replaceAll('\\', '/'), /\.wav$/i) : null,
        delayLate: effect.StartDelayTime || 0,
        repeat: Boolean(effect.IsInfinite),
        attachedEntity: true,
    };
}

/**
 * A first effect is stored as a single value, and a second one turns it into a list: 12 and
 * 'sm_bash' become [12, 'sm_bash']. A name that is already listed isn't added again. The list is
 * rebuilt rather than extended, so an array that other entries share stays unchanged.
 */
function addEffect(skill: SkillEffects, field: EffectField, name: string): void {
    const present = skill[field];
    if (!present) {
        skill[field] = name;
        return;
    }
    const list = Array.isArray(present) ? present : [present];
    skill[field] = list.includes(name) ? list : [...list, name];
}

/** Adds the game's own effects to the effect table, and each to the skill that its name or its files point to. */
export function mapStrEffectsToSkills(effectTable: EffectTable, skillEffectTable: SkillEffectTable): void {
    const effects = Object.entries(LoadedTables.StrEffectData);
    const findSkill = indexSkills();
    const clues = new Map(effects.map(([name, effect]) => [name, findClues(name, effect)]));
    const skills = new Map<string, number>();
    const findByFolders = (folders: readonly string[]) => folders.map(findSkill).find((id) => id !== undefined);

    // This pass has to finish before any linking, so that 'x_hit' can take the skill of 'x' even
    // if 'x' comes later in the data. Suffixed effects don't use their folders yet.
    for (const [name, { baseName, isSuffixed, folders }] of clues) {
        const skill = findSkill(baseName) ?? (isSuffixed ? undefined : findByFolders(folders));
        if (skill !== undefined) skills.set(name, skill);
    }

    let linkCount = 0;
    for (const [name, effect] of effects) {
        const { baseName, isSuffixed, field, folders, soundName } = clues.get(name) as EffectClues;
        // Clues are tried in this order: the first pass, the folders, the sound's file name and,
        // for a suffixed name, the skill of the effect without the suffix.
        const skill =
            skills.get(name) ??
            findByFolders(folders) ??
            (soundName ? findSkill(soundName) : undefined) ??
            (isSuffixed ? skills.get(baseName) : undefined);
        // Replaces an entry of the same name, and happens even if no skill is found.
        effectTable[name] = [createPart(effect)];
        if (skill === undefined) continue;
        // Lets later suffixed effects take over a skill that was only found by folder or sound in
        // this pass.
        skills.set(name, skill);
        skillEffectTable[skill] ??= {};
        addEffect(skillEffectTable[skill], field, name);
        // Counts linked effects, so two effects of one skill add two.
        linkCount++;
    }
    console.log(`[DBManager] Loaded ${effects.length} effects and mapped ${linkCount} skills.`);
}
