/*
 * Works out how a player's weapon swing is animated from job, sex and weapon: which attack
 * animation runs, which part of it is played, whether the job's second motion applies and how many
 * frames the attack has. The job lists at the top feed both the table of second motions, flattened
 * once into a map by job, and the checks in the functions. Nothing changes after loading, so calls
 * may come in any order. Callers carry the result of isDualWeapon into getPCAttackMotion
 * themselves; that function doesn't look it up.
 */
import { type WeaponActions, WeaponActionTable } from '../../tables/items/WeaponActionTable';
import { DUAL_WIELD_PAIRS, WeaponType } from '../../tables/items/WeaponType';
import { JOBID } from '../../tables/jobs/JOBID';
import { getWeaponType } from './weaponTypes';

/** The frames of the attack animation that are played. */
interface AttackSlice {
    /**
     * Counted from 0, so frame 0 with length 5 covers frames 0 to 4.
     */
    readonly frame: number;
    readonly length: number;
}

/**
 * Types are kept by sex because some jobs swap motions: a female wizard uses the second one for
 * rods, a male wizard for short swords.
 */
interface SecondMotionTypes {
    readonly women: readonly number[];
    readonly men: readonly number[];
}

/**
 * The value of sex for men. It also serves as an index in tables by sex, where women are 0.
 */
const MALE = 1;

/**
 * Typed as a set of plain numbers, so that has() accepts any job id and not just the listed
 * constants.
 */
const MONKS = new Set<number>([
    JOBID.MONK,
    JOBID.MONK_H,
    JOBID.MONK_B,
    JOBID.SURA,
    JOBID.SURA_H,
    JOBID.SURA_B,
    JOBID.SURA_2ND,
    JOBID.INQUISITOR,
    JOBID.INQUISITOR_RIDING,
]);
const SUMMONERS = new Set<number>([
    JOBID.DO_SUMMONER,
    JOBID.DO_SUMMONER_B,
    JOBID.SPIRIT_HANDLER,
    JOBID.SPIRIT_HANDLER_RIDING1,
]);
/**
 * An array rather than a set, because it is also a row of SECOND_MOTIONS. A job added here changes
 * both that table and the frame count of men in getPCAttackMotion.
 */
const NOVICES = [
    JOBID.NOVICE,
    JOBID.NOVICE_H,
    JOBID.NOVICE_B,
    JOBID.SUPERNOVICE,
    JOBID.SUPERNOVICE_B,
    JOBID.SUPERNOVICE2,
    JOBID.SUPERNOVICE2_B,
    JOBID.HYPER_NOVICE,
];
/**
 * Shared by SECOND_MOTIONS and getPCAttackMotion, so both treat the same jobs as assassins.
 */
const ASSASSINS = [
    JOBID.ASSASSIN,
    JOBID.ASSASSIN_H,
    JOBID.ASSASSIN_B,
    JOBID.GUILLOTINE_CROSS,
    JOBID.GUILLOTINE_CROSS_H,
    JOBID.GUILLOTINE_CROSS_B,
    JOBID.SHADOW_CROSS,
];
/**
 * Katars and pairs of weapons count alike: they select the second motion in isDualWeapon and the
 * short first motion in getPCAttackMotion.
 */
const ASSASSIN_WEAPONS = [WeaponType.KATAR, ...DUAL_WIELD_PAIRS];
/**
 * Derived from the whole table, so a new weapon type is included without a change here. It
 * contains NONE too, which gives archers the second motion with bare hands.
 */
const ALL_BUT_BOWS = Object.values(WeaponType).filter((type) => type !== WeaponType.BOW);

/**
 * The frame count for every case without an exception, in the first motion as well as the second.
 */
const DEFAULT_MOTION = 6;

/**
 * Both sexes share one array, which is why the lists are readonly.
 */
const both = (...types: readonly number[]): SecondMotionTypes => ({ women: types, men: types });

/** The weapon types that a job swings with its second attack motion. */
const SECOND_MOTIONS: readonly (readonly [jobs: readonly number[], types: SecondMotionTypes])[] = [
    [
        [JOBID.GUNSLINGER, JOBID.GUNSLINGER_B, JOBID.REBELLION, JOBID.REBELLION_B, JOBID.NIGHT_WATCH],
        both(WeaponType.GUN_RIFLE, WeaponType.GUN_GATLING, WeaponType.GUN_SHOTGUN, WeaponType.GUN_GRANADE),
    ],
    [
        [
            JOBID.NINJA,
            JOBID.NINJA_B,
            JOBID.KAGEROU,
            JOBID.KAGEROU_B,
            JOBID.SHINKIRO,
            JOBID.OBORO,
            JOBID.OBORO_B,
            JOBID.SHIRANUI,
        ],
        both(WeaponType.SYURIKEN),
    ],
    [
        [JOBID.LINKER, JOBID.LINKER_B, JOBID.SOUL_REAPER, JOBID.SOUL_REAPER_B, JOBID.SOUL_ASCETIC],
        { women: [WeaponType.ROD, WeaponType.TWOHANDROD], men: [WeaponType.SHORTSWORD] },
    ],
    [[JOBID.SWORDMAN, JOBID.SWORDMAN_H, JOBID.SWORDMAN_B], both(WeaponType.TWOHANDSWORD, WeaponType.TWOHANDSPEAR)],
    [[JOBID.ARCHER, JOBID.ARCHER_H, JOBID.ARCHER_B], both(...ALL_BUT_BOWS)],
    [[JOBID.THIEF, JOBID.THIEF_H, JOBID.THIEF_B], both(WeaponType.BOW)],
    [[JOBID.MAGICIAN, JOBID.MAGICIAN_H, JOBID.MAGICIAN_B], both(WeaponType.TWOHANDROD)],
    [[JOBID.MERCHANT, JOBID.MERCHANT_H, JOBID.MERCHANT_B], both(WeaponType.TWOHANDAXE)],
    [
        NOVICES,
        {
            women: [WeaponType.SHORTSWORD],
            men: [WeaponType.TWOHANDSWORD, WeaponType.TWOHANDAXE, WeaponType.TWOHANDROD, WeaponType.TWOHANDMACE],
        },
    ],
    [
        [
            JOBID.KNIGHT,
            JOBID.KNIGHT2,
            JOBID.KNIGHT_H,
            JOBID.KNIGHT_B,
            JOBID.KNIGHT2_H,
            JOBID.KNIGHT2_B,
            JOBID.RUNE_KNIGHT,
            JOBID.RUNE_KNIGHT_H,
            JOBID.RUNE_KNIGHT_B,
            JOBID.RUNE_KNIGHT2,
            JOBID.RUNE_KNIGHT2_H,
            JOBID.RUNE_KNIGHT2_B,
            JOBID.DRAGON_KNIGHT,
            JOBID.DRAGON_KNIGHT2,
        ],
        both(WeaponType.TWOHANDSPEAR, WeaponType.TWOHANDSWORD),
    ],
    [
        [
            JOBID.PRIEST,
            JOBID.PRIEST_H,
            JOBID.PRIEST_B,
            JOBID.ARCHBISHOP,
            JOBID.ARCHBISHOP_H,
            JOBID.ARCHBISHOP_B,
            JOBID.CARDINAL,
        ],
        both(WeaponType.BOOK),
    ],
    [
        [
            JOBID.WIZARD,
            JOBID.WIZARD_H,
            JOBID.WIZARD_B,
            JOBID.WARLOCK,
            JOBID.WARLOCK_H,
            JOBID.WARLOCK_B,
            JOBID.ARCH_MAGE,
        ],
        { women: [WeaponType.ROD, WeaponType.TWOHANDROD], men: [WeaponType.SHORTSWORD] },
    ],
    [
        [
            JOBID.BLACKSMITH,
            JOBID.BLACKSMITH_H,
            JOBID.BLACKSMITH_B,
            JOBID.MECHANIC,
            JOBID.MECHANIC_H,
            JOBID.MECHANIC_B,
            JOBID.MECHANIC2,
            JOBID.MECHANIC2_H,
            JOBID.MECHANIC2_B,
            JOBID.MEISTER,
            JOBID.MEISTER2,
        ],
        both(WeaponType.SWORD, WeaponType.AXE, WeaponType.TWOHANDAXE, WeaponType.MACE),
    ],
    [ASSASSINS, both(...ASSASSIN_WEAPONS)],
    [
        [
            JOBID.HUNTER,
            JOBID.HUNTER_H,
            JOBID.HUNTER_B,
            JOBID.RANGER,
            JOBID.RANGER_H,
            JOBID.RANGER_B,
            JOBID.RANGER2,
            JOBID.RANGER2_H,
            JOBID.RANGER2_B,
            JOBID.WINDHAWK,
            JOBID.WINDHAWK2,
        ],
        both(WeaponType.BOW),
    ],
    [
        [
            JOBID.SAGE,
            JOBID.SAGE_H,
            JOBID.SAGE_B,
            JOBID.SORCERER,
            JOBID.SORCERER_H,
            JOBID.SORCERER_B,
            JOBID.ELEMENTAL_MASTER,
        ],
        both(WeaponType.BOOK, WeaponType.ROD, WeaponType.TWOHANDROD, WeaponType.TWOHANDSPEAR),
    ],
    [
        [
            JOBID.ALCHEMIST,
            JOBID.ALCHEMIST_H,
            JOBID.ALCHEMIST_B,
            JOBID.GENETIC,
            JOBID.GENETIC_H,
            JOBID.GENETIC_B,
            JOBID.BIOLO,
        ],
        both(WeaponType.SWORD, WeaponType.AXE, WeaponType.TWOHANDAXE, WeaponType.MACE),
    ],
    [
        [
            JOBID.CRUSADER,
            JOBID.CRUSADER_H,
            JOBID.CRUSADER_B,
            JOBID.CRUSADER2,
            JOBID.CRUSADER2_H,
            JOBID.CRUSADER2_B,
            JOBID.ROYAL_GUARD,
            JOBID.ROYAL_GUARD_H,
            JOBID.ROYAL_GUARD_B,
            JOBID.ROYAL_GUARD2,
            JOBID.ROYAL_GUARD2_H,
            JOBID.ROYAL_GUARD2_B,
            JOBID.IMPERIAL_GUARD,
            JOBID.IMPERIAL_GUARD2,
        ],
        both(WeaponType.SPEAR, WeaponType.TWOHANDSPEAR),
    ],
    [
        [JOBID.MONK, JOBID.MONK_H, JOBID.MONK_B, JOBID.SURA, JOBID.SURA_H, JOBID.SURA_B, JOBID.INQUISITOR],
        both(WeaponType.KNUKLE, WeaponType.NONE),
    ],
    [
        [
            JOBID.ROGUE,
            JOBID.ROGUE_H,
            JOBID.ROGUE_B,
            JOBID.SHADOW_CHASER,
            JOBID.SHADOW_CHASER_H,
            JOBID.SHADOW_CHASER_B,
            JOBID.ABYSS_CHASER,
        ],
        both(WeaponType.BOW),
    ],
    [
        [
            JOBID.BARD,
            JOBID.BARD_H,
            JOBID.BARD_B,
            JOBID.MINSTREL,
            JOBID.MINSTREL_H,
            JOBID.MINSTREL_B,
            JOBID.TROUBADOUR,
            JOBID.DANCER,
            JOBID.DANCER_H,
            JOBID.DANCER_B,
            JOBID.WANDERER,
            JOBID.WANDERER_H,
            JOBID.WANDERER_B,
            JOBID.TROUVERE,
        ],
        both(WeaponType.BOW),
    ],
];

/**
 * Turns each row into one entry per job, all pointing to the row's types. A job must stand in one
 * row only: in a Map the last entry for a key wins, so an earlier row would be lost for it without
 * notice.
 */
const secondMotionByJob = new Map(SECOND_MOTIONS.flatMap(([jobs, types]) => jobs.map((job) => [job, types] as const)));

/**
 * A type guard, needed because a job's entry is either one table for both sexes or a pair of
 * tables indexed by sex.
 */
const isByGender = (
    actions: WeaponActions | readonly [WeaponActions, WeaponActions],
): actions is readonly [WeaponActions, WeaponActions] => Array.isArray(actions);

/** The number of the attack animation (0 to 2) for a job with this weapon. */
export function getWeaponAction(weapon: number, job: number, sex: number): number {
    const actions = WeaponActionTable[job];
    // A job without an entry passes through as undefined here and ends as action 0 below.
    const table = actions && isByGender(actions) ? actions[sex] : actions;
    // Action 0 also covers a weapon type that the job's table doesn't list.
    return table?.[getWeaponType(weapon, true)] ?? 0;
}

/**
 * Only fighting with bare hands, or with knuckles for monks, plays part of the animation. The
 * weapon is reduced to its type first, so every knuckle gives the same result. Null means that no
 * slice is set: a summoner with any weapon gets null, a monk with a sword too.
 */
export function getAttackSlice(job: number, weapon: number): AttackSlice | null {
    const type = getWeaponType(weapon, true);
    if (MONKS.has(job) && (type === WeaponType.KNUKLE || type === WeaponType.NONE)) return { frame: 0, length: 5 };
    if (SUMMONERS.has(job) && type === WeaponType.NONE) return { frame: 0, length: 4 };
    return null;
}

/** Whether the job uses its second attack motion for this type of weapon. */
export function isDualWeapon(job: number, sex: number, weaponType: number): boolean {
    // Takes a weapon type, not an item id as the neighbouring functions do, so callers must
    // convert with getWeaponType first.
    const types = secondMotionByJob.get(job);
    // Any sex other than 1 is read as female. For a job that isn't in the map the whole chain
    // stops at undefined, which becomes false.
    return types?.[sex === MALE ? 'men' : 'women'].includes(weaponType) ?? false;
}

/**
 * Frame counts may be fractions, so callers must not use them as whole numbers or indexes.
 */
function getSecondMotion(job: number): number {
    // Only these two forms differ. THIEF_B goes on to the default of 6.
    if (job === JOBID.THIEF || job === JOBID.THIEF_H) return 5.75;
    if (job === JOBID.MERCHANT || job === JOBID.MERCHANT_H) return 5.85;
    return DEFAULT_MOTION;
}

/** The number of frames of the job's attack. */
export function getPCAttackMotion(job: number, sex: number, weapon: number, isSecondMotion: boolean): number {
    // Must come first, because the exceptions below belong to the first motion. An assassin with a
    // katar gets 6 frames here, but 3 when isSecondMotion is false.
    if (isSecondMotion) return getSecondMotion(job);
    // Applies whatever the weapon is; female novices get the default.
    if (sex === MALE && NOVICES.includes(job)) return 5.85;
    if (ASSASSINS.includes(job) && ASSASSIN_WEAPONS.includes(getWeaponType(weapon))) return 3;
    return DEFAULT_MOTION;
}
