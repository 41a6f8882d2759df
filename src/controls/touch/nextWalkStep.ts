import { type CellStep, snapDirection } from './createDirectionSnapper';

/** A step along an obstacle must lead at least this far in the wanted direction. */
const MIN_PROGRESS = 0.25;

/**
 * The next cell to walk to from a position: one step ahead, or two if both are free. Instead of a blocked diagonal
 * step, the character walks along the obstacle. Undefined when there is no way on.
 */
export function nextWalkStep(
    position: ArrayLike<number>,
    direction: ArrayLike<number>,
    isFree: (x: number, y: number) => boolean,
    steps = 1,
): [x: number, y: number] | undefined {
    const x = Math.round(position[0]);
    const y = Math.round(position[1]);
    const isUsable = (cellX: number, cellY: number) => (cellX !== x || cellY !== y) && isFree(cellX, cellY);

    const [stepX, stepY] = snapDirection(direction[0], direction[1]);
    const aheadX = x + stepX;
    const aheadY = y + stepY;
    if (isUsable(aheadX, aheadY)) {
        const isDiagonal = stepX !== 0 && stepY !== 0;
        const canPass = () => !isDiagonal || (isFree(aheadX + stepX, aheadY) && isFree(aheadX, aheadY + stepY));
        const canGoOn = steps >= 2 && isUsable(aheadX + stepX, aheadY + stepY) && canPass();
        return canGoOn ? [aheadX + stepX, aheadY + stepY] : [aheadX, aheadY];
    }

    const alongX: CellStep = [Math.sign(direction[0]), 0];
    const alongY: CellStep = [0, Math.sign(direction[1])];
    const isMoreAlongY = Math.abs(direction[1]) > Math.abs(direction[0]);
    for (const [sideX, sideY] of isMoreAlongY ? [alongY, alongX] : [alongX, alongY]) {
        const progress = sideX * direction[0] + sideY * direction[1];
        if (progress >= MIN_PROGRESS && isUsable(x + sideX, y + sideY)) return [x + sideX, y + sideY];
    }
    return undefined;
}
