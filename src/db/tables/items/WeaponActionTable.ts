/*
 * Builds the table that tells which attack animation a job plays with a weapon type. Rows are
 * written once for the first job of a line, and the loop at the end passes them on to the line's
 * other jobs when the module is loaded. Several jobs refer to the very same row object, so
 * changing a row in place would change it for all of them.
 */
import { JOBID } from '../jobs/JOBID';
import { JobClassLines } from '../jobs/JobClassLines';
import { shareJobRow } from '../jobs/shareJobRow';
import { DUAL_WIELD_PAIRS, WeaponType } from './WeaponType';

/** Attack animations (0, 1 or 2) by weapon type. A missing type uses 0. */
export type WeaponActions = Partial<Record<number, number>>;

const { NONE, SHORTSWORD, SWORD, TWOHANDSWORD, AXE, TWOHANDAXE, MACE, TWOHANDMACE, BOW, BOOK } = WeaponType;
const SWORDS = [SWORD, TWOHANDSWORD];
const SPEARS = [WeaponType.SPEAR, WeaponType.TWOHANDSPEAR];
const AXES = [AXE, TWOHANDAXE];
const MACES = [MACE, TWOHANDMACE];
const RODS = [WeaponType.ROD, WeaponType.TWOHANDROD];

/**
 * Types in `second` get animation 1 and those in `third` get 2. A type in both lists ends up with
 * 2, because the second loop overwrites the first. Types in neither list stay out of the table and
 * so mean 0.
 */
function actions(second: readonly number[], third: readonly number[]): WeaponActions {
    const table: WeaponActions = {};
    for (const type of second) table[type] = 1;
    for (const type of third) table[type] = 2;
    return table;
}

/**
 * For example, a sword gives 1 and a spear 2 here, while a bow is missing and gives 0.
 */
const KNIGHT = actions([SHORTSWORD, ...SWORDS, ...AXES, ...MACES], SPEARS);
const THIEF = actions([SHORTSWORD, ...SWORDS], [BOW]);
const SMITH = actions([SHORTSWORD], [...SWORDS, ...AXES, ...MACES]);
/**
 * The first table is for women, the second for men, with 1 and 2 swapped: a rod gives 1 for a
 * woman and 2 for a man, a short sword the reverse.
 */
const WIZARD = [actions([SHORTSWORD], RODS), actions(RODS, [SHORTSWORD])] as const;
const NOVICE_WEAPONS = [...SWORDS, ...AXES, ...MACES, ...RODS];
/**
 * Unlike the novice's list, this one leaves out the two-handed sword, which therefore falls back
 * to 0.
 */
const SUPERNOVICE_WEAPONS = [SWORD, ...AXES, ...MACES, ...RODS];

/** Attack animations by job, for some jobs one table for women and one for men. */
export const WeaponActionTable: Partial<Record<number, WeaponActions | readonly [WeaponActions, WeaponActions]>> = {
    [JOBID.NOVICE]: [actions(NOVICE_WEAPONS, [SHORTSWORD]), actions([SHORTSWORD], NOVICE_WEAPONS)],
    [JOBID.SWORDMAN]: KNIGHT,
    [JOBID.MAGICIAN]: actions(RODS, [SHORTSWORD]),
    [JOBID.ARCHER]: actions([BOW], [SHORTSWORD]),
    [JOBID.ACOLYTE]: actions([...MACES, ...RODS], []),
    [JOBID.MERCHANT]: actions([...SWORDS, ...AXES, ...MACES], [SHORTSWORD]),
    [JOBID.THIEF]: THIEF,
    [JOBID.KNIGHT]: KNIGHT,
    [JOBID.PRIEST]: actions([...MACES, ...RODS], [BOOK]),
    [JOBID.WIZARD]: WIZARD,
    [JOBID.BLACKSMITH]: SMITH,
    [JOBID.HUNTER]: actions([SHORTSWORD], [BOW]),
    [JOBID.ASSASSIN]: actions([SHORTSWORD, SWORD, AXE], [WeaponType.KATAR, ...DUAL_WIELD_PAIRS]),
    [JOBID.KNIGHT2]: KNIGHT,
    [JOBID.CRUSADER]: KNIGHT,
    [JOBID.MONK]: actions([...MACES, ...RODS], [WeaponType.KNUKLE]),
    [JOBID.SAGE]: actions([SHORTSWORD], [...RODS, BOOK]),
    [JOBID.ROGUE]: THIEF,
    [JOBID.ALCHEMIST]: SMITH,
    [JOBID.BARD]: actions([SHORTSWORD, WeaponType.INSTRUMENT], [BOW]),
    [JOBID.DANCER]: actions([WeaponType.WHIP], [BOW]),
    [JOBID.CRUSADER2]: actions([SHORTSWORD, ...SWORDS, ...AXES, MACE], SPEARS),
    [JOBID.SUPERNOVICE]: [actions(SUPERNOVICE_WEAPONS, [SHORTSWORD]), actions([SHORTSWORD], SUPERNOVICE_WEAPONS)],
    [JOBID.GUNSLINGER]: actions(
        [NONE, WeaponType.GUN_HANDGUN, WeaponType.GUN_SHOTGUN],
        [WeaponType.GUN_RIFLE, WeaponType.GUN_GATLING, WeaponType.GUN_GRANADE],
    ),
    [JOBID.NINJA]: actions([SHORTSWORD], [WeaponType.SYURIKEN]),
    [JOBID.LINKER]: WIZARD,
    [JOBID.DO_SUMMONER]: actions(RODS, []),
    [JOBID.DRUID]: actions([SHORTSWORD], [...AXES, ...MACES]),
};

/**
 * The first job of each line must have its own row in `WeaponActionTable`, since that is the row
 * to be shared. A new job that should attack like its line belongs after the first entry.
 */
const EXPANDED_LINES = [
    [JOBID.SUPERNOVICE, JOBID.SUPERNOVICE_B, JOBID.SUPERNOVICE2, JOBID.SUPERNOVICE2_B, JOBID.HYPER_NOVICE],
    [
        JOBID.NINJA,
        JOBID.NINJA_B,
        JOBID.KAGEROU,
        JOBID.KAGEROU_B,
        JOBID.OBORO,
        JOBID.OBORO_B,
        JOBID.SHINKIRO,
        JOBID.SHIRANUI,
    ],
    [JOBID.GUNSLINGER, JOBID.GUNSLINGER_B, JOBID.REBELLION, JOBID.REBELLION_B, JOBID.NIGHT_WATCH],
    [JOBID.LINKER, JOBID.LINKER_B, JOBID.SOUL_REAPER, JOBID.SOUL_REAPER_B, JOBID.SOUL_ASCETIC],
    [
        JOBID.DO_SUMMONER,
        JOBID.DO_SUMMONER_B,
        JOBID.DO_CART_SUMMONER1,
        JOBID.SPIRIT_HANDLER,
        JOBID.SPIRIT_HANDLER_RIDING1,
    ],
    [
        JOBID.DRUID,
        JOBID.DRUID_B,
        JOBID.DRUID_RIDING,
        JOBID.KARNOS,
        JOBID.KARNOS_B,
        JOBID.KARNOS_RIDING,
        JOBID.ALITEA,
        JOBID.ALITEA_RIDING,
    ],
];

// This has to run after the table above is filled, because it takes each leader's row from there.
for (const [leader, ...followers] of [...JobClassLines, ...EXPANDED_LINES]) {
    shareJobRow(WeaponActionTable, leader, followers);
}
