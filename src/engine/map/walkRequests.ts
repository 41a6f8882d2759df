import { findFreeCellNear } from '../../controls/map/findFreeCellNear';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { findGoal, onceArrived } from '../../entities/control/requestAfterWalk';
import { isPickUp, sendPickUp } from '../../entities/control/sendPickUp';
import { getPlayer } from '../../entities/getPlayer';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';

const LEAST_PAUSE_MS = 200;
const REPEAT_MS = 500;
/** Distance in cells within which a free cell is searched if the chosen one is taken. */
const DETOUR_RANGE = 9;

let lastRequestTick = 0;
let repeatTimer = 0;

export function stopWalkRepeat(): void {
    TickTimers.clearTimeout(repeatTimer);
    repeatTimer = 0;
}

spans.map.onEnd(stopWalkRepeat);

function repeatWalk(): void {
    // The finger that holds the joystick leads the character, not one that rests on the map meanwhile.
    if (MobileUI.isJoystickPushed) repeatTimer = TickTimers.setTimeout(repeatWalk, REPEAT_MS);
    else onRequestWalk();
}

/** Requests a walk to the cell under the pointer, and repeats this until `stopWalkRepeat`. */
function onRequestWalk(): void {
    const player = getPlayer();
    if (!player) return;
    const waitMs = lastRequestTick + LEAST_PAUSE_MS - Renderer.tick;
    // A press that comes too soon is repeated as well. Otherwise, holding it would never move the player.
    stopWalkRepeat();
    if (waitMs > 0) {
        repeatTimer = TickTimers.setTimeout(onRequestWalk, waitMs);
        return;
    }
    repeatTimer = TickTimers.setTimeout(repeatWalk, REPEAT_MS);
    const { x, y } = MouseState.world;
    const isThere = Math.round(player.position[0]) === x && Math.round(player.position[1]) === y;
    if (x > -1 && y > -1 && !isThere) {
        const dest: [number, number] = [x, y];
        findFreeCellNear(x, y, DETOUR_RANGE, dest);
        sendRequest(PACKET.CZ.REQUEST_MOVE, { dest });
    }
    lastRequestTick = Renderer.tick;
}

/** Handles a press on the ground. A player who sits or holds Shift only turns. */
export function onWalkInput(): void {
    stopWalkRepeat();
    const player = getPlayer();
    if (!player) return;
    if (player.action !== player.ACTION.SIT && !KeyState.SHIFT) {
        onRequestWalk();
        return;
    }
    player.lookTo(MouseState.world.x, MouseState.world.y);
    sendRequest(PACKET.CZ.CHANGE_DIRECTION, { headDir: player.headDir, dir: player.direction });
}

/** Sends the request that was waiting until the player is in range. */
export function onWalkEnd(): void {
    const request = Session.moveAction;
    const player = getPlayer();
    if (!request || !player) return;
    onceArrived(player, findGoal(request), () => {
        if (Session.moveAction !== request) return;
        Session.moveAction = undefined;
        if (isPickUp(request)) sendPickUp(request);
        else NetworkManager.sendPacket(request);
    });
}
