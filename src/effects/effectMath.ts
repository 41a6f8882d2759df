import type { NumberRange } from './EffectPart';
import { NO_END, type PartInstance } from './effectTypes';

export const DEGREE = Math.PI / 180;

export const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

/** The angle, in radians, of what has been turning since the clock began. A float can't hold the tick itself. */
export const turnAt = (tick: number, msPerDegree: number) => ((tick / msPerDegree) % 360) * DEGREE;

/** Milliseconds; what has no end never gets further than its start. */
export const lifeOf = ({ startTick, endTick }: PartInstance) =>
    endTick === NO_END ? Number.POSITIVE_INFINITY : endTick - startTick;

/** How much is seen in the first or last quarter of a life; undefined where no fade applies. */
export function fadeAt(elapsed: number, life: number, fadesIn?: boolean, fadesOut?: boolean): number | undefined {
    const quarter = life / 4;
    if (fadesIn && elapsed < quarter) return elapsed / quarter;
    if (fadesOut && elapsed > 3 * quarter) return Math.max((life - elapsed) / quarter, 0);
    return undefined;
}

/** Picks a random number of a range. */
export type Draw = (low: number, high: number) => number;

export const drawBetween: Draw = (low, high) => low + Math.random() * (high - low);

/** Each whole number of the range is as likely as any other. */
export const drawWhole: Draw = (low, high) => Math.floor(drawBetween(Math.ceil(low), Math.floor(high) + 1));

/** To three decimals, and never above `high`. */
export const drawReal: Draw = (low, high) => Math.round(Math.min(drawBetween(low, high), high) * 1000) / 1000;

/** The nearest whole number, so that the two ends are half as likely as the others. */
export const drawRounded: Draw = (low, high) => Math.round(drawBetween(low, high));

/** Draws one number, and returns what puts it in the place of a name's first "%d". */
export function drawVariant(range: NumberRange | undefined): (name: string) => string {
    if (!range) return (name) => name;
    const variant = String(drawRounded(...range));
    return (name) => name.replace('%d', variant);
}
