import type { Entity } from '../Entity';
import type { WalkState } from './WalkState';

// biome-ignore lint/suspicious/noApproximativeNumericConstant: the map server counts with this one
const DIAGONAL = 1.414;
const MAX_CORRECTION_MS = 2500;
const MIN_SEGMENT_MS = 10;

/** The length of the shortest path, in cells, if there are no obstacles. */
function octileDistance(fromX: number, fromY: number, toX: number, toY: number): number {
    const dx = Math.abs(toX - fromX);
    const dy = Math.abs(toY - fromY);
    return Math.abs(dx - dy) + Math.min(dx, dy) * DIAGONAL;
}

/** Length of the step that ends at this place of the path. */
const stepLength = (path: Int16Array, end: number) =>
    octileDistance(path[end - 2], path[end - 1], path[end], path[end + 1]);

/** Starts the walk over the cells of `walk.path` where the entity stands; returns how many milliseconds it takes. */
export function planWalk({ walk, position }: Entity, cellCount: number): number {
    const { path, segmentDurations, speed } = walk;
    let count = cellCount;
    if (count === 1) {
        // An entity in the target cell only walks to the middle of it.
        path.copyWithin(2, 0, 2);
        count = 2;
    }
    walk.index = 2;
    walk.total = count * 2;
    walk.pos.set(position);
    walk.lastPos.set(position);
    let duration = 0;
    for (let i = 2; i < walk.total; i += 2) {
        const cells = i === 2 ? Math.hypot(path[2] - position[0], path[3] - position[1]) : stepLength(path, i);
        const segment = Math.max(1, cells * speed);
        segmentDurations[i / 2 - 1] = segment;
        duration += segment;
    }
    return duration;
}

/**
 * Estimates how long the same walk takes on the server. It ends in the same cell but may begin in another one, so its
 * length can differ.
 */
export function estimateServerDuration(
    { path, total, speed }: WalkState,
    fromX: number,
    fromY: number,
    toX: number,
    toY: number,
): number {
    let cells = octileDistance(fromX, fromY, toX, toY) - octileDistance(path[0], path[1], toX, toY);
    for (let i = 2; i < total; i += 2) cells += stepLength(path, i);
    return cells * speed;
}

/** Makes every segment longer or shorter by the same time, so that the entity arrives when the server has it arrive. */
export function stretchWalk({ segmentDurations, total }: WalkState, correctionMs: number): void {
    const count = total / 2 - 1;
    const share = Math.max(-MAX_CORRECTION_MS, Math.min(correctionMs, MAX_CORRECTION_MS)) / count;
    for (let i = 0; i < count; i++) segmentDurations[i] = Math.max(MIN_SEGMENT_MS, segmentDurations[i] + share);
}
