/** The `type` of an item that somebody has. */
export const ItemTypes = {
    HEALING: 0,
    UNKNOWN: 1,
    USABLE: 2,
    ETC: 3,
    ARMOR: 4,
    WEAPON: 5,
    CARD: 6,
    PETEGG: 7,
    PETARMOR: 8,
    AMMO: 10,
    DELAYCONSUME: 11,
    SHADOWGEAR: 12,
    CASH: 18,
    /** No item has it: the storage window keeps its search under this number. */
    SEARCH: 99,
} as const;

const { WEAPON, ARMOR, SHADOWGEAR, PETEGG, PETARMOR } = ItemTypes;

/** What a character wears. It can have cards, options and a refining level. */
export const GEAR_TYPES: readonly (number | undefined)[] = [WEAPON, ARMOR, SHADOWGEAR];
/** Every piece is an entry of its own. */
export const SINGLE_TYPES: readonly (number | undefined)[] = [...GEAR_TYPES, PETEGG, PETARMOR];
