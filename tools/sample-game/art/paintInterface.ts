import { Canvas, type Colour, colour, mix } from './Canvas';
import { createNoise } from './noise';
import { drawWord } from './pixelLetters';

const LINE = colour('3a2b3a');
const WOOD = [colour('b98355'), colour('8a5a3c')] as const;

/** A box with a line around it, cut corners and a lit upper edge. */
function paintBox(canvas: Canvas, paint: (x: number, y: number) => Colour, light: Colour, shade: Colour): void {
    const [right, bottom] = [canvas.width - 1, canvas.height - 1];
    canvas.fill((x, y) => {
        const corner = Math.min(x, right - x) + Math.min(y, bottom - y);
        if (corner < 2) return [0, 0, 0, 0];
        if (corner === 2 || x === 0 || y === 0 || x === right || y === bottom) return LINE;
        if (y === 1 || x === 1) return light;
        return y === bottom - 1 || x === right - 1 ? shade : paint(x, y);
    });
}

/** The window of the message boxes: parchment in a wooden frame, with room for a title at the top. */
export function paintMessageBox(): Canvas {
    const canvas = new Canvas(280, 120);
    const paper = createNoise(81, 32);
    // The buttons stand on the frame, which is wide enough for them at the bottom.
    const frame = (x: number, y: number) => Math.min(x, y - 14, 279 - x, 97 - y);
    paintBox(
        canvas,
        (x, y) => {
            if (frame(x, y) < 5) return mix(WOOD[0], WOOD[1], y < 19 ? y / 26 : 0.45);
            if (frame(x, y) === 5) return LINE;
            return mix(colour('f8edd3'), colour('fdf6e2'), Math.round(paper(x / 9, y / 9) * 8) / 8);
        },
        colour('e3b17f'),
        colour('5f3d2f'),
    );
    for (const x of [9, 271]) {
        canvas.disc(x, 8.5, 2.2, colour('5f3d2f'));
        canvas.disc(x, 8, 1.6, colour('f5cf6b'));
    }
    return canvas;
}

const BUTTONS = {
    normal: ['5fae9c', '45908a', 'a4dcc0', '2f6268'],
    hover: ['7fcbb0', '55a598', 'd3f5de', '3b767a'],
    pressed: ['3d8079', '45908a', '2f6268', '7fc0aa'],
} as const;

/** The button under the message: lighter under the pointer, sunk while it is pressed. */
export function paintOkButton(state: keyof typeof BUTTONS): Canvas {
    const canvas = new Canvas(42, 20);
    const [top, bottom, light, shade] = BUTTONS[state].map((hex) => colour(hex));
    paintBox(canvas, (_, y) => mix(top, bottom, y / 20), light, shade);
    const word = drawWord('OK', 0, 1);
    const [left, above] = [15, state === 'pressed' ? 7 : 6];
    for (const [i, value] of word.data.entries()) {
        if (value === 0) continue;
        const ink = value === 1 ? colour('fffbea') : colour('24474f');
        canvas.set(left + (i % word.width), above + Math.floor(i / word.width), ink);
    }
    return canvas;
}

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
