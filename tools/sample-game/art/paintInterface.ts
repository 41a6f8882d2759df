import { Canvas } from './Canvas';

/** The mark on the cell under the pointer, which the game tints. */
export function paintCellMark(): Canvas {
    return new Canvas(32, 32).fill((x, y) => {
        const edge = Math.min(x, y, 31 - x, 31 - y);
        const atCorner =
            Math.max(Math.abs(x - 15.5), Math.abs(y - 15.5)) > 12 &&
            Math.min(Math.abs(x - 15.5), Math.abs(y - 15.5)) > 6;
        return [255, 255, 255, edge < 3 && atCorner ? 255 : edge < 2 ? 150 : 46];
    });
}

/** The soft shadow under everything that stands on the ground. */
export function paintShadow(): Canvas {
    return new Canvas(40, 20).fill((x, y) => {
        const far = Math.hypot((x - 19.5) / 20, (y - 9.5) / 10);
        return [0, 0, 0, Math.round(120 * Math.max(0, Math.min(1, (1 - far) * 2.2)))];
    });
}
