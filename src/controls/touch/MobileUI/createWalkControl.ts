import { Session } from '../../../core/state/Session';
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { LatencyProbe } from '../../../renderer/probes/LatencyProbe';
import { MapScene } from '../../../scene/MapScene';
import { dropOrders } from '../../map/dropOrders';
import { isFreeWalkableCell } from '../../map/findFreeCellNear';
import { toMapDirection } from '../../map/toMapDirection';
import { createDirectionSnapper } from '../createDirectionSnapper';
import { createMoveRepeater } from '../createMoveRepeater';
import { loadJoystickSettings } from '../JoystickSettings';
import { nextWalkStep } from '../nextWalkStep';
import { TouchJoystick } from '../TouchJoystick';

/** The walk goes to a cell this far ahead, so that it doesn't pause between two requests. */
const LOOK_AHEAD = 2;
/**
 * If the next cell is still the same after this time, it is requested again: the server has refused or stopped the
 * walk.
 */
const RETRY_MS = 600;
/** Matches while the phone's HUD has a dialog open or a control is being moved. The joystick then does nothing. */
const BLOCKING = '.touch-dialog:not([hidden]), .npc-dialog-open, .moving-controls';

export interface WalkControl {
    /** Lets go of the joystick. */
    stop(): void;
    destroy(): void;
}

/** Makes the overlay's joystick walk the player. */
export function createWalkControl(root: ShadowRoot): WalkControl {
    const find = (id: string) => root.getElementById(id) as HTMLElement;
    const snapper = createDirectionSnapper();
    let lastX = -1;
    let lastY = -1;
    let sentAt = 0;

    const isControlBlocked = () =>
        !Session.Playing ||
        !getPlayer() ||
        Session.FreezeUI ||
        MapScene.isAwaited ||
        root.querySelector(BLOCKING) !== null;
    const reset = () => {
        lastX = lastY = -1;
        snapper.reset();
    };
    const sendJoystickMove = (x: number, y: number) => {
        const player = getPlayer();
        if (!player) return;
        const step = snapper.update(...toMapDirection(x, y));
        let cell = nextWalkStep(player.position, step, isFreeWalkableCell, LOOK_AHEAD);
        const late = Math.min(LOOK_AHEAD, Math.floor(Session.ping.value / player.walk.speed));
        const isStraight = (to: ArrayLike<number>, from: ArrayLike<number>, cells: number) =>
            to[0] === Math.round(from[0]) + cells * step[0] && to[1] === Math.round(from[1]) + cells * step[1];
        if (cell && late > 0 && isStraight(cell, player.position, LOOK_AHEAD)) {
            const further = nextWalkStep(cell, step, isFreeWalkableCell, late);
            if (further && (isStraight(further, cell, 1) || isStraight(further, cell, 2))) cell = further;
        }
        const now = performance.now();
        if (!cell || (cell[0] === lastX && cell[1] === lastY && now - sentAt < RETRY_MS)) return;
        [lastX, lastY] = cell;
        sentAt = now;
        dropOrders();
        LatencyProbe.sent(lastX, lastY);
        sendRequest(PACKET.CZ.REQUEST_MOVE, { dest: cell });
    };

    const repeater = createMoveRepeater({
        blocked: isControlBlocked,
        onStart: () => {
            reset();
            LatencyProbe.input();
        },
        sendMove: sendJoystickMove,
        sendStop: reset,
    });
    const joystick = new TouchJoystick({
        pad: find('joystickContainer'),
        base: find('joystickBase'),
        thumb: find('joystickThumb'),
        getOptions: loadJoystickSettings,
        blocked: isControlBlocked,
        onVector: repeater.update,
    });
    return {
        stop: () => {
            joystick.stop();
            repeater.stop();
        },
        destroy: () => {
            joystick.destroy();
            repeater.destroy();
        },
    };
}
