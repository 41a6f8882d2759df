import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { companions } from '../../player/company/companions';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';

/** Kinds of entities that only lie on the ground or fly. The map server doesn't know of a hunter's animals. */
const TAKES_NO_CELL: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_FALCON,
    ObjectTypes.TYPE_WUG,
    ObjectTypes.TYPE_EFFECT,
    ObjectTypes.TYPE_UNIT,
    ObjectTypes.TYPE_TRAP,
    ObjectTypes.TYPE_WARP,
    ObjectTypes.TYPE_ITEM,
    ObjectTypes.TYPE_ITEM2,
    ObjectTypes.TYPE_SKILL,
    ObjectTypes.TYPE_CHAT,
]);

/** Whether an entity holds back the player: it stands there alive, and doesn't follow the player everywhere. */
function takesCell(entity: Entity): boolean {
    if (TAKES_NO_CELL.has(entity.objecttype) || entity.remove_tick || entity.isDead()) return false;
    return !companions.some(({ id }) => id === entity.GID);
}

/** Whether a cell can be walked on and nobody stands there, not even the player. */
export function isFreeWalkableCell(x: number, y: number): boolean {
    if (!WalkGrid.isWalkable(x, y)) return false;
    let isFree = true;
    const look = (entity: Entity): boolean => {
        const { position } = entity;
        const isHere = Math.round(position[0]) === x && Math.round(position[1]) === y;
        if (isHere && takesCell(entity)) isFree = false;
        return isFree;
    };
    EntityManager.forEach(look);
    return isFree;
}

/**
 * Writes the free cell nearest to (x, y) to `out`, or answers false when there is none up to `range` cells away. Of
 * several cells at the same distance, those on the side away from the player are tried first.
 */
export function findFreeCellNear(x: number, y: number, range: number, out: { 0: number; 1: number }): boolean {
    const player = getPlayer();
    const signX = player && player.position[0] < x ? -1 : 1;
    const signY = player && player.position[1] < y ? -1 : 1;
    for (let side = 0; side <= range; side++) {
        for (let a = -side; a <= side; a++) {
            // Only the square's border is checked, since the cells inside are known to be taken.
            const step = Math.abs(a) === side ? 1 : side * 2;
            for (let b = -side; b <= side; b += step) {
                if (!isFreeWalkableCell(x + a * signX, y + b * signY)) continue;
                out[0] = x + a * signX;
                out[1] = y + b * signY;
                return true;
            }
        }
    }
    return false;
}
