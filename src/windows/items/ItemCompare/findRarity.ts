import { type BareItem, listOptions } from '../../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { clampTo } from '../../../ui/kit/clampTo';

const ACCESSORIES = EquipLocations.ACCESSORY1 | EquipLocations.ACCESSORY2;
const RARITIES = [
    { name: 'Normal', color: '#555b66' },
    { name: 'Rare', color: '#265ea9' },
    { name: 'Mythic', color: '#782a96' },
    { name: 'Legendary', color: '#885c00' },
] as const;

/**
 * The rarity of an item, by its number of options. The first option of a weapon or an accessory doesn't count. Only
 * identified gear has a rarity.
 */
export function findRarity(item: BareItem): (typeof RARITIES)[number] | undefined {
    const { IsIdentified, type, location = 0 } = item;
    if (!IsIdentified || (type !== ItemTypes.ARMOR && type !== ItemTypes.WEAPON)) return undefined;
    const base = type === ItemTypes.WEAPON || location & ACCESSORIES ? 1 : 0;
    return RARITIES[clampTo(listOptions(item).length - base, { min: 0, max: RARITIES.length - 1 })];
}
