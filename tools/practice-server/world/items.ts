export const ITEM_TYPE = { HEALING: 0, USABLE: 2, ETC: 3, ARMOR: 4, WEAPON: 5, CARD: 6, PET_EGG: 7, AMMO: 10 } as const;

/** Types of items that don't stack: each piece has its own place. */
const SINGLE_TYPES: readonly number[] = [ITEM_TYPE.ARMOR, ITEM_TYPE.WEAPON, ITEM_TYPE.PET_EGG, 8, 12];

interface ItemKind {
    readonly type: number;
    /** Weight in tenths, as the packets have it. */
    readonly weight: number;
    readonly price: number;
    /** The bits of the places where it can be worn. */
    readonly location: number;
    /** The item's view id when it is worn. */
    readonly look: number;
}

const UNLISTED: ItemKind = { type: ITEM_TYPE.ETC, weight: 10, price: 10, location: 0, look: 0 };

/** A tool: it is used up only by the crafting window that it opens. */
const TOOL = { type: 18 };

/** The items of the sample game, by id. */
const ITEM_KINDS: Readonly<Record<number, Partial<ItemKind>>> = {
    501: { type: ITEM_TYPE.HEALING, weight: 70, price: 50 },
    504: { type: ITEM_TYPE.HEALING, weight: 70, price: 50 },
    505: { type: ITEM_TYPE.HEALING, weight: 150, price: 80 },
    512: { type: ITEM_TYPE.HEALING, weight: 20, price: 15 },
    611: { type: ITEM_TYPE.USABLE, weight: 50, price: 40 },
    613: TOOL,
    909: { type: ITEM_TYPE.ETC, weight: 10, price: 6 },
    1116: { type: ITEM_TYPE.WEAPON, weight: 1000, price: 400, location: 0x22, look: 3 },
    1201: { type: ITEM_TYPE.WEAPON, weight: 400, price: 50, location: 0x2, look: 1 },
    1204: { type: ITEM_TYPE.WEAPON, weight: 500, price: 120, location: 0x2, look: 1 },
    1701: { type: ITEM_TYPE.WEAPON, weight: 500, price: 100, location: 0x22, look: 11 },
    1750: { type: ITEM_TYPE.AMMO, weight: 1, price: 1, location: 0x8000 },
    2101: { type: ITEM_TYPE.ARMOR, weight: 300, price: 90, location: 0x20, look: 1 },
    2208: { type: ITEM_TYPE.ARMOR, weight: 100, price: 60, location: 0x100, look: 9001 },
    2301: { type: ITEM_TYPE.ARMOR, weight: 100, price: 30, location: 0x10 },
    4001: { type: ITEM_TYPE.CARD, weight: 10, price: 200, location: 0x2 },
    9001: { type: ITEM_TYPE.PET_EGG, weight: 0, price: 20 },
    9002: { type: ITEM_TYPE.PET_EGG, weight: 0, price: 20 },
    9003: { type: ITEM_TYPE.PET_EGG, weight: 0, price: 20 },
    62021: { type: ITEM_TYPE.USABLE, weight: 0, price: 1500 },
    11001: { type: ITEM_TYPE.ETC, weight: 50, price: 25 },
    23101: TOOL,
    23102: TOOL,
    23103: TOOL,
};

export type ItemOption = readonly [id: number, value: number, parameter: number];

export interface Item extends ItemKind {
    /** The item's index in its bag. */
    readonly index: number;
    readonly id: number;
    count: number;
    /** The bits of the places where it is worn. */
    worn: number;
    isIdentified: boolean;
    isDamaged: boolean;
    isFavourite: boolean;
    refine: number;
    grade: number;
    /** The item's cards, up to four. */
    cards: readonly number[];
    /** The item's random options, up to five. */
    options: readonly ItemOption[];
}

export const createItem = (id: number, count = 1, details: Partial<Item> = {}): Item => ({
    ...UNLISTED,
    ...ITEM_KINDS[id],
    index: 0,
    worn: 0,
    isIdentified: true,
    isDamaged: false,
    isFavourite: false,
    refine: 0,
    grade: 0,
    cards: [],
    options: [],
    ...details,
    id,
    count,
});

export const isStackable = ({ type }: Item): boolean => !SINGLE_TYPES.includes(type);
