import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';

export const MAX_MATERIALS = 3;
const STAR_CRUMB = 1000;
const ELEMENTAL_STONES: readonly number[] = [997, 996, 995, 994];
/** Weapons that take extra materials, although the game's texts don't say so. */
const FORGED_WEAPONS: readonly number[] = [
    1107, 1126, 1123, 62_120, 1129, 1207, 1216, 62_121, 1222, 1116, 1154, 1157, 1163, 1301, 1351, 1354, 1304, 1360,
    1504, 1519, 1516, 1522, 1801, 1805, 1807, 1809, 1407, 1460, 1463, 1410,
];

type Material = Pick<ItemEntry, 'ITID'>;

const isStone = ({ ITID }: Material) => ELEMENTAL_STONES.includes(ITID);

export const takesMaterials = (itemId: number): boolean =>
    getItemInfo(itemId).processitemlist !== '' || FORGED_WEAPONS.includes(itemId);

/** Whether a material can be added: up to three Star Crumbs, of which one may be an elemental stone instead. */
export function canAddMaterial(added: readonly Material[], material: Material): boolean {
    if (added.length >= MAX_MATERIALS) return false;
    return material.ITID === STAR_CRUMB || (isStone(material) && !added.some(isStone));
}
