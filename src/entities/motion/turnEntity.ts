import type { Entity } from '../Entity';

/**
 * The direction for each target cell. The rows stand for cells to the west, in the same column and to the east; the
 * columns for cells to the south, in the same row and to the north.
 */
const TARGETS = [
    [1, 2, 3],
    [0, 0, 4],
    [7, 6, 5],
];
const STRAIGHT = 0;
const HEAD_HIGHER = 1;
const HEAD_LOWER = 2;

export function turnEntity(entity: Entity, x: number, y: number): void {
    const dx = Math.sign(Math.floor(x - entity.position[0] + 0.5));
    const dy = Math.sign(Math.floor(y - entity.position[1] + 0.5));
    const target = TARGETS[dx + 1][dy + 1];
    const turn = (entity.direction - target + 8) % 8;
    const { headDir } = entity;

    const isDone =
        turn === 0 ||
        (turn === 1 && headDir === HEAD_LOWER) ||
        (turn === 7 && headDir === HEAD_HIGHER) ||
        (turn === 4 && headDir === STRAIGHT);
    if (isDone) {
        entity.direction = target;
        entity.headDir = STRAIGHT;
    } else if (turn < 4 || (turn === 4 && headDir === HEAD_LOWER)) {
        entity.direction = (target + 1) % 8;
        entity.headDir = HEAD_LOWER;
    } else {
        entity.direction = (target + 7) % 8;
        entity.headDir = HEAD_HIGHER;
    }
}
