import { Session } from '../../../core/state/Session';
import { isOrderNew, resumeOrder } from '../../../entities/control/requestAfterWalk';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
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
/** The largest number of cells by which the goal lies further ahead on a slow line. */
const MOST_LATE = 2;
/**
 * If the next cell is still no further after this time, it is requested again: the server has refused or stopped the
 * walk.
 */
const RETRY_MS = 600;
/** Matches while the phone's HUD has a dialog open or a control is being moved. Nobody walks then. */
const BLOCKING = '.touch-dialog:not([hidden]), .npc-dialog-open, .moving-controls';

export interface WalkControl {
    /** Whether a finger pushes the joystick in some direction. */
    readonly isPushed: boolean;
    /** Lets go of the joystick. The finger that held it can't walk on. */
    stop(): void;
    /** Lets a finger that has stayed on the joystick walk on. To be called when the joystick is back in the page. */
    resume(): void;
    destroy(): void;
}

interface Cell {
    readonly x: number;
    readonly y: number;
}

/**
 * Whether the character already walks to a cell, or straight on to a goal behind it. On the server, the character may
 * have passed the cell already, and would turn back for it. Something else than the joystick may have sent the character
 * the other way.
 */
function leadsTo({ position, walk: { path, total } }: Entity, cell: Cell, goal: Cell): boolean {
    if (cell.x === goal.x && cell.y === goal.y) return true;
    const [fromX, fromY] = [Math.round(position[0]), Math.round(position[1])];
    const [x, y] = [cell.x - fromX, cell.y - fromY];
    const [goalX, goalY] = [goal.x - fromX, goal.y - fromY];
    const [endX, endY] = [path[total - 2] - fromX, path[total - 1] - fromY];
    const isAhead = x * goalY === y * goalX && x * goalX + y * goalY > x * x + y * y;
    return total > 0 && isAhead && x * endX + y * endY >= 0;
}

/** Makes the overlay's joystick walk the player. */
export function createWalkControl(root: ShadowRoot): WalkControl {
    const find = (id: string) => root.getElementById(id) as HTMLElement;
    const snapper = createDirectionSnapper();
    let last: (Cell & { readonly sentAt: number }) | undefined;

    const isControlBlocked = () =>
        !Session.Playing ||
        !getPlayer() ||
        Session.FreezeUI ||
        MapScene.isAwaited ||
        !root.host.isConnected ||
        root.querySelector(BLOCKING) !== null;
    const reset = () => {
        last = undefined;
        snapper.reset();
    };
    const sendJoystickMove = (pushX: number, pushY: number) => {
        const player = getPlayer();
        if (!player) return;
        if (!isOrderNew()) dropOrders();
        const step = snapper.update(...toMapDirection(pushX, pushY));
        // The position is as old as the server's last answer, so on a slow line the goal lies further ahead.
        const late = Math.min(MOST_LATE, Math.floor(Session.ping.value / player.walk.speed));
        const { isWalkable } = WalkGrid;
        const next = nextWalkStep(player.position, step, isFreeWalkableCell, LOOK_AHEAD + late, isWalkable);
        if (!next) return;
        const [x, y] = next;
        const now = performance.now();
        if (last && now - last.sentAt < RETRY_MS && leadsTo(player, { x, y }, last)) return;
        last = { x, y, sentAt: now };
        LatencyProbe.sent(x, y);
        sendRequest(PACKET.CZ.REQUEST_MOVE, { dest: next });
    };

    const repeater = createMoveRepeater({
        blocked: isControlBlocked,
        onStart: () => {
            reset();
            dropOrders();
            LatencyProbe.input();
        },
        sendMove: sendJoystickMove,
        sendStop: () => {
            reset();
            if (isControlBlocked()) dropOrders();
            else resumeOrder();
        },
    });
    const joystick = new TouchJoystick({
        pad: find('joystickContainer'),
        base: find('joystickBase'),
        thumb: find('joystickThumb'),
        getOptions: loadJoystickSettings,
        onVector: repeater.update,
    });
    return {
        get isPushed() {
            return joystick.isPushed;
        },
        stop: () => {
            joystick.stop();
            repeater.stop();
        },
        resume: () => joystick.regainFinger(),
        destroy: () => {
            joystick.destroy();
            repeater.destroy();
        },
    };
}
