import type { NumberRange } from './EffectPart';
import { NO_END, type PartInstance } from './effectTypes';

export const DEGREE = Math.PI / 180;

export const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

/**
 * The current angle, in radians, of something that has always been turning. Shaders get this angle, because the tick
 * itself is too large for a 32-bit float.
 */
export const turnAt = (tick: number, msPerDegree: number) => ((tick / msPerDegree) % 360) * DEGREE;

/** Lifetime in milliseconds, infinite for an effect without an end. */
export const lifeOf = ({ startTick, endTick }: PartInstance) =>
    endTick === NO_END ? Number.POSITIVE_INFINITY : endTick - startTick;

/** Opacity during a fade in the first or last quarter of a life; undefined outside of fades. */
export function fadeAt(elapsed: number, life: number, fadesIn?: boolean, fadesOut?: boolean): number | undefined {
    const quarter = life / 4;
    if (fadesIn && elapsed < quarter) return elapsed / quarter;
    if (fadesOut && elapsed > 3 * quarter) return Math.max((life - elapsed) / quarter, 0);
    return undefined;
}

/** Picks a random number of a range. */
export type Draw = (low: number, high: number) => number;

export const drawBetween: Draw = (low, high) => low + Math.random() * (high - low);

/** Draws a whole number. All numbers of the range are equally likely. */
export const drawWhole: Draw = (low, high) => Math.floor(drawBetween(Math.ceil(low), Math.floor(high) + 1));

/** Draws a number with three decimals that never exceeds `high`. */
export const drawReal: Draw = (low, high) => Math.round(Math.min(drawBetween(low, high), high) * 1000) / 1000;

/** Draws a number and rounds it, so that the two ends are half as likely as the others. */
export const drawRounded: Draw = (low, high) => Math.round(drawBetween(low, high));

/** Draws a number and returns a function that puts it in the place of "%d" in names. */
export function drawVariant(range: NumberRange | undefined): (name: string) => string {
    if (!range) return (name) => name;
    const variant = String(drawRounded(...range));
    return (name) => name.replace('%d', variant);
}
