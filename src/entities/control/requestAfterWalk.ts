import { clock } from '../../core/clock';
import { Session, type SessionRequest } from '../../core/state/Session';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { TickTimers } from '../../renderer/frame/TickTimers';
import type { Entity } from '../Entity';

type Cell = readonly [x: number, y: number];

/** How long a request waits after the walk has ended on the screen. On the server, the walk ends a little later. */
const ARRIVAL_DELAY_MS = 50;
/** A walk that the server was asked for begins within this time. */
export const WALK_ANSWER_MS = 1500;
/** What is ordered while the joystick leads the character is done if the joystick is released within this time. */
const ORDER_LASTS_MS = 700;

/** The request that waits for the end of a walk, the cell from which it can be made, and the time of the order. */
let errand: { readonly request: SessionRequest; readonly dest: Cell; readonly givenAt: number } | undefined;

/** Walks to a cell and sends the request on arrival. */
export function requestAfterWalk(request: SessionRequest, dest: Cell): void {
    Session.moveAction = request;
    errand = { request, dest, givenAt: clock.now() };
    sendRequest(PACKET.CZ.REQUEST_MOVE, { dest });
}

/**
 * Runs `ask` a little after a walk has ended. If the entity isn't in `dest`, this walk was an earlier one or was cut
 * short. `ask` then waits for a moment, and runs only if no further walk has begun, because that walk calls this
 * function again at its end.
 */
export function onceArrived({ walk }: Entity, dest: Cell | undefined, ask: () => void): void {
    const { arrival } = walk;
    const isElsewhere = dest && arrival && (arrival[0] !== dest[0] || arrival[1] !== dest[1]);
    TickTimers.setTimeout(
        () => {
            if (!isElsewhere || (walk.total === 0 && walk.arrival === arrival)) ask();
        },
        isElsewhere ? WALK_ANSWER_MS : ARRIVAL_DELAY_MS,
    );
}

/** Finds the cell that a request waits for. Undefined if the request waits for the end of any walk. */
export const findGoal = (request: SessionRequest): Cell | undefined =>
    errand?.request === request ? errand.dest : undefined;

/** Whether what waits for the end of a walk was ordered only just now. */
export const isErrandNew = (): boolean =>
    errand?.request === Session.moveAction && clock.now() - (errand?.givenAt ?? 0) < ORDER_LASTS_MS;

/** Walks to the waiting request's cell again, after the joystick has led the character elsewhere. */
export function resumeErrand(): void {
    const dest = Session.moveAction && findGoal(Session.moveAction);
    if (dest) sendRequest(PACKET.CZ.REQUEST_MOVE, { dest });
}
