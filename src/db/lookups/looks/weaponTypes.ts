import { findEntry } from '../../findEntry';
import { Expansion_Weapon_IDs } from '../../tables/items/Expansion_Weapon_IDs';
import { ItemTable } from '../../tables/items/ItemTable';
import { WeaponType } from '../../tables/items/WeaponType';

const BOWS = new Set<number>([
    WeaponType.BOW,
    WeaponType.CrossBow,
    WeaponType.Arbalest,
    WeaponType.Kakkung,
    WeaponType.Hunter_Bow,
    WeaponType.Bow_Of_Rudra,
]);

/**
 * Ranges of weapon ids, first and last included. The first range that fits counts, so other guns come before the wide
 * range of rifles.
 */
const ID_RUNS: readonly (readonly [first: number, last: number, type: number])[] = [
    [13_154, 13_156, WeaponType.GUN_SHOTGUN],
    [13_157, 13_159, WeaponType.GUN_GATLING],
    [13_160, 13_162, WeaponType.GUN_GRANADE],
    [13_167, 13_169, WeaponType.GUN_SHOTGUN],
    [13_172, 13_172, WeaponType.GUN_GATLING],
    [13_173, 13_173, WeaponType.GUN_SHOTGUN],
    [13_174, 13_174, WeaponType.GUN_GRANADE],
    [13_177, 13_177, WeaponType.GUN_GATLING],
    [13_178, 13_178, WeaponType.GUN_SHOTGUN],
    [13_179, 13_179, WeaponType.GUN_GRANADE],
    [1100, 1149, WeaponType.SWORD],
    [1150, 1199, WeaponType.TWOHANDSWORD],
    [1200, 1249, WeaponType.SHORTSWORD],
    [1250, 1299, WeaponType.KATAR],
    [1300, 1349, WeaponType.AXE],
    [1350, 1399, WeaponType.TWOHANDAXE],
    [1400, 1449, WeaponType.SPEAR],
    [1450, 1499, WeaponType.TWOHANDSPEAR],
    [1500, 1549, WeaponType.MACE],
    [1550, 1599, WeaponType.BOOK],
    [1600, 1699, WeaponType.ROD],
    [1700, 1749, WeaponType.BOW],
    [1800, 1849, WeaponType.KNUKLE],
    [1900, 1949, WeaponType.INSTRUMENT],
    [1950, 1999, WeaponType.WHIP],
    [13_000, 13_099, WeaponType.SHORTSWORD],
    [13_100, 13_149, WeaponType.GUN_HANDGUN],
    [13_150, 13_199, WeaponType.GUN_RIFLE],
    [13_300, 13_399, WeaponType.SYURIKEN],
    [13_400, 13_499, WeaponType.SWORD],
    [18_100, 18_499, WeaponType.BOW],
    [20_000, 20_999, WeaponType.TWOHANDROD],
    [21_000, 21_999, WeaponType.TWOHANDSWORD],
];

/** The type for two weapons together, by the sum of their types. */
const PAIR_BY_SUM: Readonly<Record<number, number>> = {
    2: WeaponType.SHORTSWORD_SHORTSWORD,
    3: WeaponType.SHORTSWORD_SWORD,
    4: WeaponType.SWORD_SWORD,
    7: WeaponType.SHORTSWORD_AXE,
    8: WeaponType.SWORD_AXE,
    12: WeaponType.AXE_AXE,
};

const SHIELD_RUNS = [
    [2100, 2199],
    [28_900, 28_999],
    [460_000, 469_999],
] as const;
/** The highest number of a shield's look. Larger numbers are item ids. */
const LAST_SHIELD_VIEW = 500;

/**
 * The type of a weapon, which is given as an item id or as a type. With `useAlias`, a weapon with its own sprite counts
 * as its base type.
 */
export function getWeaponType(weapon: number | string, useAlias = false): number {
    const id = Number(weapon);
    if (Number.isNaN(id) || id < 0) return WeaponType.NONE;
    const baseType = useAlias ? findEntry(Expansion_Weapon_IDs, id) : undefined;
    if (baseType !== undefined) return baseType;
    if (id < WeaponType.MAX) return id;
    const view = findEntry(ItemTable, id)?.ClassNum;
    if (typeof view === 'number') return findEntry(Expansion_Weapon_IDs, view) ?? view;
    return ID_RUNS.find(([first, last]) => id >= first && id <= last)?.[2] ?? WeaponType.NONE;
}

export function getWeaponViewID(weapon: number | string): number {
    const id = Number(weapon) || 0;
    if (id < WeaponType.MAX) return id;
    return findEntry(ItemTable, id)?.ClassNum || getWeaponType(id);
}

/** The type for two weapons that are held at once. */
export function mountWeapon(rightWeapon: number, leftWeapon: number): number {
    const sum = getWeaponType(rightWeapon, true) + getWeaponType(leftWeapon, true);
    return PAIR_BY_SUM[sum] ?? sum;
}

export function isBow(weaponType: number): boolean {
    return BOWS.has(weaponType);
}

export function isKatar(weaponType: number): boolean {
    return weaponType === WeaponType.KATAR;
}

export function isShieldItem(itemId: number): boolean {
    return SHIELD_RUNS.some(([first, last]) => itemId >= first && itemId <= last);
}

/** Whether the item in the left hand is a shield. `isWeapon` is what the caller already knows about it. */
export function isShield(id: number, _job?: number, isWeapon?: boolean): boolean {
    if (!(id > 0) || isWeapon === true) return false;
    return isWeapon === false || isShieldItem(id) || id <= LAST_SHIELD_VIEW;
}
