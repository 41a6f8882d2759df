import { type CellStep, snapDirection } from './createDirectionSnapper';

/** A step along an obstacle must lead at least this far in the wanted direction. */
const MIN_PROGRESS = 0.25;
/** How many cells ahead a free one is looked for if somebody stands on the next one. */
const FREE_CELL_RANGE = 3;

type CellTest = (x: number, y: number) => boolean;

/**
 * The next cell to walk to from a position: up to the given number of free cells ahead. Somebody who stands in the way is
 * passed, if the cell is walkable; otherwise a ring of monsters would lock the player in. Instead of a blocked diagonal
 * step, the character walks along the obstacle. Undefined when there is no way on.
 */
export function nextWalkStep(
    position: ArrayLike<number>,
    direction: ArrayLike<number>,
    isFree: CellTest,
    steps = 1,
    isWalkable = isFree,
): [x: number, y: number] | undefined {
    const x = Math.round(position[0]);
    const y = Math.round(position[1]);
    const [stepX, stepY] = snapDirection(direction[0], direction[1]);
    const isAhead = (test: CellTest, cells: number) => test(x + cells * stepX, y + cells * stepY);
    /** Whether a step to the cell this far ahead cuts no corner. */
    const canPass = (test: CellTest, cells: number) =>
        stepX === 0 ||
        stepY === 0 ||
        (test(x + cells * stepX, y + (cells - 1) * stepY) && test(x + (cells - 1) * stepX, y + cells * stepY));

    let ahead = 0;
    while (ahead < steps && isAhead(isFree, ahead + 1) && (ahead === 0 || canPass(isFree, ahead + 1))) ahead++;
    for (let cells = 1; ahead === 0 && cells <= FREE_CELL_RANGE; cells++) {
        if (!isAhead(isWalkable, cells) || !canPass(isWalkable, cells)) break;
        if (isAhead(isFree, cells)) ahead = cells;
    }
    if (ahead > 0) return [x + ahead * stepX, y + ahead * stepY];

    const alongX: CellStep = [Math.sign(direction[0]), 0];
    const alongY: CellStep = [0, Math.sign(direction[1])];
    const isMoreAlongY = Math.abs(direction[1]) > Math.abs(direction[0]);
    for (const [sideX, sideY] of isMoreAlongY ? [alongY, alongX] : [alongX, alongY]) {
        const progress = sideX * direction[0] + sideY * direction[1];
        const isFreeAlong = (cells: number) => isFree(x + cells * sideX, y + cells * sideY);
        const isPastEnd = (cells: number) => isFree(x + cells * sideX + stepX, y + cells * sideY + stepY);
        if (progress < MIN_PROGRESS || !isFreeAlong(1)) continue;
        // The next cell is enough on a quick line. On a slow one the goal lies further, but not past the obstacle's end.
        let cells = 1;
        while (cells < steps - 1 && !isPastEnd(cells) && isFreeAlong(cells + 1)) cells++;
        return [x + cells * sideX, y + cells * sideY];
    }
    return undefined;
}
