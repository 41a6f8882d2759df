import type { PartInstance } from '../effectTypes';

export const mayRepeat = ({ persistent, repeatEnd, _AlreadyRepeated }: PartInstance): boolean =>
    (persistent || repeatEnd !== 0) && !_AlreadyRepeated;

/** Skips repetitions that nobody saw, for example while the phone was locked. */
function skipPastPeriods(start: number, instance: PartInstance, tick: number): number {
    const { delayOffset, delayLate, duration, repeatDelay } = instance;
    const untilEnd = 2 * delayOffset + delayLate + duration;
    const period = untilEnd + repeatDelay;
    const overdue = tick - (start + untilEnd);
    if (overdue <= 0) return start;
    return period > 0 ? start + Math.ceil(overdue / period) * period : tick;
}

/** Returns the tick at which a repeating effect starts again, or undefined while it is too early. */
export function findRepetition(instance: PartInstance, tick: number, hasFinished: boolean): number | undefined {
    const { duration, endTick, repeatDelay, repeatEnd } = instance;
    const isDue = duration > 0 && tick > endTick + repeatDelay;
    if (!isDue && !hasFinished) return undefined;
    const start = isDue ? skipPastPeriods(endTick + repeatDelay, instance, tick) : tick + repeatDelay;
    return repeatEnd === 0 || repeatEnd > start ? start : undefined;
}
