import { Canvas } from '../../art/Canvas';
import type { Painter } from './Painter';

/** Several painters, each over the one before. */
export const layers =
    (...painters: readonly Painter[]): Painter =>
    (canvas, state) => {
        for (const paint of painters) paint(canvas, state);
    };

/** Uses a painter of its own for each state. The last painter also serves all further states. */
export const byState =
    (...painters: readonly Painter[]): Painter =>
    (canvas, state) =>
        painters[Math.min(state, painters.length - 1)](canvas, 0);

/** A painter that is held in one state: a button that is always pressed. */
export const inState =
    (state: number, paint: Painter): Painter =>
    (canvas) =>
        paint(canvas, state);

/** Paints a part of the picture. */
export const at =
    (left: number, top: number, width: number, height: number, paint: Painter): Painter =>
    (canvas, state) => {
        const part = new Canvas(width, height);
        paint(part, state);
        for (let y = Math.max(0, -top); y < Math.min(height, canvas.height - top); y++)
            for (let x = Math.max(0, -left); x < Math.min(width, canvas.width - left); x++) {
                const from = (y * width + x) * 4;
                const { data } = part;
                const ink = [data[from], data[from + 1], data[from + 2], data[from + 3]] as const;
                const isCovered = ink[3] === 255 || canvas.data[((top + y) * canvas.width + left + x) * 4 + 3] === 0;
                if (isCovered) canvas.set(left + x, top + y, ink);
                else if (ink[3] > 0) canvas.dab(left + x, top + y, ink);
            }
    };

/** Fills the picture with copies of a smaller one. */
export const tiled =
    (width: number, height: number, paint: Painter): Painter =>
    (canvas, state) => {
        for (let top = 0; top < canvas.height; top += height)
            for (let left = 0; left < canvas.width; left += width) at(left, top, width, height, paint)(canvas, state);
    };
