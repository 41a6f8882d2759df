import { WeaponType } from './WeaponType';

export interface ItemMoveInfo {
    Drop: boolean;
    Exchange: boolean;
    Storage: boolean;
    Cart: boolean;
    NPCSale: boolean;
    Mail: boolean;
    Auction: boolean;
    GuildStorage: boolean;
}

/** The client's data about an item. Lists of lines become one text when the item is first read. */
export interface ItemRecord {
    /** The type of a weapon, or the number of the look of a shield, headgear or garment. */
    ClassNum?: number;
    unidentifiedDisplayName?: string;
    unidentifiedResourceName?: string;
    unidentifiedDescriptionName?: string | string[];
    identifiedDisplayName?: string;
    identifiedResourceName?: string;
    identifiedDescriptionName?: string | string[];
    /** The number of card slots, which the text tables give as a text. */
    slotCount?: number | string;
    EffectID?: number | null;
    costume?: number | null;
    PackageID?: number | null;
    processitemlist?: string | string[];
    illustResourcesName?: string;
    prefixName?: string;
    isPostfix?: boolean;
    moveInfo?: ItemMoveInfo;
}

/** Items by id. At first they only have their look; the game's data files add the rest. */
export const ItemTable: Partial<Record<number, ItemRecord>> = {};

/** Looks by ranges of item ids, first and last included. A later range corrects an earlier one. */
const VIEWS: readonly (readonly [first: number, last: number, view: number])[] = [
    [1101, 1149, WeaponType.SWORD],
    [1116, 1118, WeaponType.TWOHANDSWORD],
    [1151, 1198, WeaponType.TWOHANDSWORD],
    [1201, 1249, WeaponType.SHORTSWORD],
    [1250, 1299, WeaponType.KATAR],
    [1301, 1319, WeaponType.AXE],
    [1314, 1315, WeaponType.TWOHANDAXE],
    [1351, 1399, WeaponType.TWOHANDAXE],
    [1401, 1437, WeaponType.SPEAR],
    [1410, 1412, WeaponType.TWOHANDSPEAR],
    [1451, 1495, WeaponType.TWOHANDSPEAR],
    [1472, 1473, WeaponType.TWOHANDROD],
    [1501, 1549, WeaponType.MACE],
    [1550, 1599, WeaponType.BOOK],
    [1599, 1599, WeaponType.MACE],
    [1601, 1667, WeaponType.ROD],
    [1701, 1749, WeaponType.BOW],
    [1750, 1776, WeaponType.NONE], // arrows, which have ids among the bows
    [1801, 1834, WeaponType.KNUKLE],
    [1901, 1932, WeaponType.INSTRUMENT],
    [1950, 1987, WeaponType.WHIP],
    [2000, 2021, WeaponType.TWOHANDROD],
    [2206, 2206, 44],
    [2228, 2229, 40],
    [2230, 2231, 0],
    [2235, 2235, 45],
];

for (const [first, last, view] of VIEWS) {
    for (let id = first; id <= last; id++) ItemTable[id] = { ClassNum: view };
}
