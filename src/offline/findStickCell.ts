import { nextWalkStep } from '../controls/touch/nextWalkStep';

type IsWalkable = (x: number, y: number) => boolean;

/**
 * Finds the cell to which a push of the stick leads. Before an obstacle the player stops, or walks along it, as in the
 * online game.
 */
export function findStickCell(
    position: ArrayLike<number>,
    step: readonly [dx: number, dy: number],
    isWalkable: IsWalkable,
): readonly [x: number, y: number] | undefined {
    const x = Math.round(position[0]);
    const y = Math.round(position[1]);
    const isPush = step[0] !== 0 || step[1] !== 0;
    const isBlocked = isPush && !isWalkable(x + step[0], y + step[1]);
    const next = isBlocked ? nextWalkStep(position, step, isWalkable) : [x + step[0], y + step[1]];
    if (!next) return undefined;

    // The walk goes on beyond a single cell. Otherwise it could end before the next push is read, and the player would
    // stop for a moment.
    const [dx, dy] = [next[0] - x, next[1] - y];
    const isShort = Math.max(Math.abs(dx), Math.abs(dy)) === 1;
    return isShort && isWalkable(x + dx * 2, y + dy * 2) ? [x + dx * 2, y + dy * 2] : [next[0], next[1]];
}
