import { Session, type SessionRequest } from '../../core/state/Session';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { TickTimers } from '../../renderer/frame/TickTimers';
import type { Entity } from '../Entity';

type Cell = readonly [x: number, y: number];

/** The server's walker arrives a little after ours. */
const ARRIVAL_DELAY_MS = 50;
/** Within this time a walk begins that the server has been asked for. */
export const WALK_ANSWER_MS = 1500;

/** What `Session.moveAction` was set to last, and where the player has to be for it. */
let errand: { readonly request: SessionRequest; readonly dest: Cell } | undefined;

/** Has the player walk to a cell and ask for something there. */
export function requestAfterWalk(request: SessionRequest, dest: Cell): void {
    Session.moveAction = request;
    errand = { request, dest };
    sendRequest(PACKET.CZ.REQUEST_MOVE, { dest });
}

/**
 * Runs `ask` after a walk's end. One that ended elsewhere was an earlier walk, or was cut short: then it is asked from
 * where the walker stands, but only if the walk to `dest` does not begin. That one has an end of its own.
 */
export function onceArrived({ walk }: Entity, dest: Cell | undefined, ask: () => void): void {
    const { arrival } = walk;
    const isElsewhere = dest && arrival && (arrival[0] !== dest[0] || arrival[1] !== dest[1]);
    TickTimers.setTimeout(
        () => {
            if (!isElsewhere || walk.total === 0) ask();
        },
        isElsewhere ? WALK_ANSWER_MS : ARRIVAL_DELAY_MS,
    );
}

/** Unknown for a request that waits for any walk's end. */
export const findGoal = (request: SessionRequest): Cell | undefined =>
    errand?.request === request ? errand.dest : undefined;
