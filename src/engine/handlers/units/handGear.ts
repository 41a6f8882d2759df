import { isAssassin } from '../../../db/lookups/looks/jobFamilies';
import { getWeaponType, getWeaponViewID, isKatar, isShield, mountWeapon } from '../../../db/lookups/looks/weaponTypes';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { bag } from '../../../player/belongings/bag';

/** The view ids of the weapon and shield that a player is shown with. */
interface HandGear {
    readonly weapon: number;
    readonly shield: number;
}

/**
 * Whether the left hand holds a weapon. This is only known of the player's own character; for others, the item's id
 * decides.
 */
function isLeftHandWeapon(unit: Entity): boolean | undefined {
    const held = unit === getPlayer() ? bag.worn.findOn(EquipLocations.SHIELD) : undefined;
    return held ? held.type === ItemTypes.WEAPON : undefined;
}

/**
 * Finds the weapon and shield views from the items or views in a player's hands. Two weapons share one picture, and a
 * katar fills both hands.
 */
export function resolveHandGear(rightId: number | undefined, leftId: number | undefined, unit: Entity): HandGear {
    const job = Number(unit.job);
    let right = rightId || 0;
    let left = leftId || 0;
    const wieldsLeft = left !== 0 && isAssassin(job) && !isShield(left, job, isLeftHandWeapon(unit));
    if (wieldsLeft && right === 0) [right, left] = [left, 0];
    const type = getWeaponType(right, true);
    if (wieldsLeft && left !== 0) {
        return { weapon: mountWeapon(type, getWeaponType(left, true)), shield: 0 };
    }
    const view = getWeaponViewID(right);
    return { weapon: view, shield: isKatar(type) ? view : left };
}
