import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { createRequest } from '../../network/sendRequest';
import type { Entity } from '../Entity';
import { EntityManager } from '../EntityManager';
import { findPathTo } from '../motion/findPathTo';
import { MAX_WALK_CELLS } from '../motion/WalkState';
import { noteOrder, requestAfterWalk } from './requestAfterWalk';

/** The action that makes the server repeat the attack until it gets another order. */
const KEEP_ATTACKING = 7;
/** The number of cells in a path of one step. The start counts as a cell. */
export const SHORTEST_WALK = 2;

const path = new Int16Array(MAX_WALK_CELLS * 2);

/**
 * Attacks a target. If the path into range has fewer cells than `minWalk`, the attack begins at once, otherwise at the
 * end of the walk. `prepare` is called if there is a path; if it returns false, there is no attack.
 */
export function attackAfterWalk(player: Entity, target: Entity, minWalk: number, prepare?: () => boolean): void {
    const cells = findPathTo(target, player, player.attack_range + 1, path);
    if (cells === 0 || prepare?.() === false) return;
    const attack = createRequest(PACKET.CZ.REQUEST_ACT, { action: KEEP_ATTACKING, targetGID: Number(target.GID) });
    if (cells < minWalk) NetworkManager.sendPacket(attack);
    else requestAfterWalk(attack, [path[cells * 2 - 2], path[cells * 2 - 1]]);
    // A step of the joystick also ends an attack that has begun, and the target may have moved or died meanwhile.
    noteOrder(() => {
        if (EntityManager.get(target.GID) === target) attackAfterWalk(player, target, minWalk, prepare);
    });
}
