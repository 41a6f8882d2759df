import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { getPlayer } from '../../entities/getPlayer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { findFreeCellNear } from './findFreeCellNear';
import { targetSwitches } from './targetSwitches';

const STEP_MS = 500;
/** An entity gets this id when it leaves the map. */
const GONE = -1;

let nextStep = 0;

/** Starts to follow the selected entity, or stops. */
export function toggleAutoFollow(): void {
    if (Session.autoFollow) {
        targetSwitches.set({ autoFollow: false });
        return;
    }
    const target = EntityManager.getFocusEntity();
    if (!target) return;
    Session.autoFollowTarget = target;
    targetSwitches.set({ autoFollow: true });
    followTargetStep();
}

function walkBeside(player: Entity, target: ArrayLike<number>): void {
    const { position } = player;
    if (Math.max(Math.abs(target[0] - position[0]), Math.abs(target[1] - position[1])) <= 1) return;
    const dest: [number, number] = [0, 0];
    if (!findFreeCellNear(Math.round(target[0]), Math.round(target[1]), 1, dest)) return;
    sendRequest(PACKET.CZ.REQUEST_MOVE, { dest });
}

/** Walks to the followed entity, and repeats this until following is turned off or the entity is gone. */
export function followTargetStep(): void {
    TickTimers.clearTimeout(nextStep);
    const target = Session.autoFollowTarget;
    // An entity that has left the map can't be followed: its last position means nothing on the next map.
    if (!target || target.GID === GONE) targetSwitches.set({ autoFollow: false });
    if (!target || !Session.autoFollow) return;
    nextStep = TickTimers.setTimeout(followTargetStep, STEP_MS);
    const player = getPlayer();
    if (player) walkBeside(player, target.position);
}
