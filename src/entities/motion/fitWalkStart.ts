import { Session } from '../../core/state/Session';

/** A walk that began this many times its own duration ago can't be the one that the server means. */
const MAX_DURATIONS = 4;
const MAX_LATENESS_MS = 1000;

/**
 * Calculates when a walk began. It is dated back to the server's start, so that a late packet doesn't leave the entity
 * behind, but by `maxLatenessMs` at most.
 */
export function fitWalkStart(
    now: number,
    serverStartTime: number | undefined,
    durationMs: number,
    maxLatenessMs: number,
): number {
    if (!serverStartTime || !Session.serverTick) return now;
    const elapsed = Session.serverTick - serverStartTime;
    if (!Number.isFinite(elapsed) || elapsed <= 0) return now;
    if (durationMs <= 0) return now - Math.min(elapsed, MAX_LATENESS_MS);
    return elapsed > MAX_DURATIONS * durationMs ? now : now - Math.min(elapsed, maxLatenessMs);
}
