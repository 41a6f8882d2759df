/** The `type` of an item in a bag. */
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
    /** A number that no item has. The storage window uses it for its search. */
    SEARCH: 99,
} as const;

const { WEAPON, ARMOR, SHADOWGEAR, PETEGG, PETARMOR } = ItemTypes;

/** Types of items that a character wears. They can have cards, options and a refining level. */
export const GEAR_TYPES: readonly (number | undefined)[] = [WEAPON, ARMOR, SHADOWGEAR];
/** Types of items that don't stack: every piece has its own entry. */
export const SINGLE_TYPES: readonly (number | undefined)[] = [...GEAR_TYPES, PETEGG, PETARMOR];
