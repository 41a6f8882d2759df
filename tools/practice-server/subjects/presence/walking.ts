/*
 * Carries out requests to walk, turn, sit down and stand up. The player's posture links them: a
 * walk starts only for someone who stands on a map, and a change of posture ends it.
 */
import { type Cell, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { POSTURE } from '../../world/Unit';

const SIT_DOWN = 2;
const STAND_UP = 3;

function walk(player: Player, goal: Cell): void {
    if (player.isOnMap && player.posture === POSTURE.STANDING) player.walkTo(goal);
}

function turn(player: Player, headDirection: number, direction: number): void {
    player.direction = direction;
    player.sendToOthers(packet(0x009c, 9).u32(player.id).u16(headDirection).u8(direction));
}

function changePosture(player: Player, action: number): void {
    // Numbers other than 2 and 3 are dropped here, so below, whatever isn't sitting down can count
    // as standing up.
    if (player.isDead || (action !== SIT_DOWN && action !== STAND_UP)) return;
    // walk tests the posture only when its request arrives, so a walk under way is ended here.
    player.halt();
    player.posture = action === SIT_DOWN ? POSTURE.SITTING : POSTURE.STANDING;
    player.sendAround(player.describeAction(action));
}

/** Walking, turning and sitting. */
export const walking = subject((world) => ({
    requests: [
        [world.settings.clientDate >= 20_180_307 ? 0x035f : 0x0085, 5, (player, r) => walk(player, r.position())],
        [0x0361, 5, (player, r) => turn(player, r.u16(), r.u8())],
        [0x0437, 7, (player, r) => changePosture(player, r.skip(4).u8())],
    ],
}));
