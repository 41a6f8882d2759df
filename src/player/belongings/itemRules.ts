import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemTypes, SINGLE_TYPES } from '../../db/tables/items/ItemTypes';

/** The positions of the inventory's tabs. */
export const TAB = { USABLE: 0, EQUIP: 1, ETC: 2, FAV: 3 } as const;

const { HEALING, USABLE, DELAYCONSUME, CASH, WEAPON, ARMOR, SHADOWGEAR, PETARMOR, ETC, CARD, AMMO } = ItemTypes;
const USABLE_TYPES: readonly number[] = [HEALING, USABLE, DELAYCONSUME, CASH];
const ETC_TYPES: readonly number[] = [ETC, CARD, AMMO];
/** The values of `PlaceETCTab` that mark a favourite. */
const FAVORITE = { normal: 2, equipment: 4 } as const;
const MOUNT_ITEMS = [62_017, 62_061];

type ItemUse = 'use' | 'card' | 'equip';

const USES: Readonly<Record<number, ItemUse>> = {
    [HEALING]: 'use',
    [USABLE]: 'use',
    [CASH]: 'use',
    [CARD]: 'card',
    [WEAPON]: 'equip',
    [ARMOR]: 'equip',
    [SHADOWGEAR]: 'equip',
    [PETARMOR]: 'equip',
    [AMMO]: 'equip',
};

export function findTab({ type, PlaceETCTab }: ItemEntry, hasFavorites: boolean): number {
    if (hasFavorites && PlaceETCTab) return TAB.FAV;
    if (USABLE_TYPES.includes(type)) return TAB.USABLE;
    return SINGLE_TYPES.includes(type) ? TAB.EQUIP : TAB.ETC;
}

/** The `PlaceETCTab` of a favourite; 0 for a type that cannot be one. */
export function getFavoritePlacement({ type }: ItemEntry): number {
    if (SINGLE_TYPES.includes(type)) return FAVORITE.equipment;
    return USABLE_TYPES.includes(type) || ETC_TYPES.includes(type) ? FAVORITE.normal : 0;
}

/** Whether the item is on the body. Ammunition and cards have a wear state without being worn. */
export const isWorn = ({ WearState, type }: ItemEntry): boolean => Boolean(WearState) && type !== AMMO && type !== CARD;

/** Whether the item is a rented mount. It stays in the inventory while it is worn, and using it there takes it off. */
export const isMountItem = ({ ITID }: ItemEntry): boolean => MOUNT_ITEMS.includes(ITID);

/** Whether the item stays in the inventory while it is worn, as mounts and ammunition do. */
export const staysCarried = (entry: ItemEntry): boolean => isMountItem(entry) || entry.type === AMMO;

export const isFitToWear = ({ IsIdentified, IsDamaged }: Pick<ItemEntry, 'IsIdentified' | 'IsDamaged'>): boolean =>
    Boolean(IsIdentified) && !IsDamaged;

/** How items of this type are used. */
export const getUse = ({ type }: ItemEntry): ItemUse | undefined => USES[type];

/** The request that a double click on the item sends, if any. */
export function findUse(entry: ItemEntry): ItemUse | undefined {
    const use = getUse(entry);
    return use === 'equip' && !isFitToWear(entry) ? undefined : use;
}
