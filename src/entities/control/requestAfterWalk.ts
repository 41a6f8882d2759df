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

/** The request that waits for the end of a walk, and the cell from which it can be made. */
let errand: { readonly request: SessionRequest; readonly dest: Cell } | undefined;
/** The last order that the joystick can interrupt, and what goes on with it. */
let order: { readonly givenAt: number; readonly resume: () => void } | undefined;
let droppedAt = Number.NEGATIVE_INFINITY;

/** Walks to a cell and sends the request on arrival. */
export function requestAfterWalk(request: SessionRequest, dest: Cell): void {
    const walk = () => sendRequest(PACKET.CZ.REQUEST_MOVE, { dest });
    Session.moveAction = request;
    errand = { request, dest };
    noteOrder(() => Session.moveAction === request && walk());
    walk();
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

/** Notes an order that has begun. If the joystick interrupts it and is soon released, `resume` runs. */
export function noteOrder(resume: () => void): void {
    order = { givenAt: clock.now(), resume };
}

export function forgetOrder(): void {
    if (order) droppedAt = clock.now();
    order = undefined;
}

/** Whether the last order was dropped only just now, so that the server may still answer it. */
export const isOrderJustDropped = (): boolean => !order && clock.now() - droppedAt < WALK_ANSWER_MS;

/** Whether the last order was given only just now. */
export const isOrderNew = (): boolean => order !== undefined && clock.now() - order.givenAt < ORDER_LASTS_MS;

/** Goes on with the last order, after the joystick has led the character elsewhere. */
export const resumeOrder = (): void => order?.resume();
