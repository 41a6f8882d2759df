import { clock } from '../../core/clock';
import type { Entity } from '../Entity';

const BETWEEN_CALLS_MS = 1000;
/** Milliseconds a cell by which companions are faster than their owner. */
const HASTE = 50;

/** How far a companion may be from its owner before it is called, and how near it then comes. Both in cells. */
interface Leash {
    readonly distance: number;
    readonly range: number;
}

const FALCON_LEASH: Leash = { distance: 2, range: 1 };
const WOLF_LEASH: Leash = { distance: 4, range: 3 };

/** Calls a companion to its owner. False when it is near enough. */
function call(owner: Entity, companion: Entity, { distance, range }: Leash): boolean {
    const now = clock.now();
    const { walk, position } = companion;
    if (walk.isAttacking || now - walk.lastWalkTick <= BETWEEN_CALLS_MS) return true;
    if (Math.floor(owner.distance(owner, companion)) < distance) return false;
    const [x, y] = owner.position;
    if (x === walk.followTargetX && y === walk.followTargetY) return true;
    walk.speed = Math.max(owner.walk.speed - HASTE, 1);
    walk.lastWalkTick = now;
    walk.followTargetX = x;
    walk.followTargetY = y;
    walk.walkToNonWalkableGround(position[0], position[1], x, y, range);
    return true;
}

/**
 * Makes the falcon and the wolf follow their owner. The wolf is not called while the falcon rests at the owner's side.
 */
export function callCompanions(owner: Entity): void {
    const { falcon, wug } = owner;
    if (falcon && !call(owner, falcon, FALCON_LEASH)) return;
    if (wug) call(owner, wug, WOLF_LEASH);
}
