import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { createRequest } from '../../network/sendRequest';
import type { Entity } from '../Entity';
import { findPathTo } from '../motion/findPathTo';
import { MAX_WALK_CELLS } from '../motion/WalkState';
import { requestAfterWalk } from './requestAfterWalk';

/** Attacks until another order comes. */
const KEEP_ATTACKING = 7;
/** The cells of a single step, the start included. */
export const SHORTEST_WALK = 2;

const path = new Int16Array(MAX_WALK_CELLS * 2);

/**
 * Attacks at once when the way into reach has fewer cells than `minWalk`, else at the end of the walk. `prepare` runs
 * when there is a way, and calls the attack off by returning false.
 */
export function attackAfterWalk(player: Entity, target: Entity, minWalk: number, prepare?: () => boolean): void {
    const cells = findPathTo(target, player, player.attack_range + 1, path);
    if (cells === 0 || prepare?.() === false) return;
    const attack = createRequest(PACKET.CZ.REQUEST_ACT, { action: KEEP_ATTACKING, targetGID: Number(target.GID) });
    if (cells < minWalk) {
        NetworkManager.sendPacket(attack);
        return;
    }
    requestAfterWalk(attack, [path[cells * 2 - 2], path[cells * 2 - 1]]);
}
