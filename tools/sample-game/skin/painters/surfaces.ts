import { type Canvas, type Colour, colour, mix } from '../../art/Canvas';
import { createNoise } from '../../art/noise';
import { at } from './arrange';
import { label } from './label';
import { CLEAR, darken, LINE, lighten, type Painter, type Tint, toColour } from './Painter';

const GRAIN_SIDE = 128;
const WOOD = { light: colour('ecc594'), face: colour('d9a972'), deep: colour('b98355'), shade: colour('7d5238') };
const TITLE_HEIGHT = 17;

const PAPER = (() => {
    const noise = createNoise(81, GRAIN_SIDE / 8);
    const tones = [0, 1, 2, 3, 4].map((step) => mix(colour('f8edd3'), colour('fdf6e2'), step / 4));
    const toneAt = (i: number) => tones[Math.round(noise((i % GRAIN_SIDE) / 8, Math.floor(i / GRAIN_SIDE) / 8) * 4)];
    return Array.from({ length: GRAIN_SIDE ** 2 }, (_, i) => toneAt(i));
})();
const paperAt = (x: number, y: number) => PAPER[(y % GRAIN_SIDE) * GRAIN_SIDE + (x % GRAIN_SIDE)];

/** The colours of a picture's rows, from one at the top to another at the bottom. */
export const shades = (height: number, top: Colour, bottom: Colour): Colour[] =>
    Array.from({ length: height }, (_, y) => mix(top, bottom, y / height));

/** Paints a box with a line around it, cut corners and a lit upper edge. */
export function paintBox(canvas: Canvas, paint: (x: number, y: number) => Colour, light: Colour, shade: Colour): void {
    const [right, bottom] = [canvas.width - 1, canvas.height - 1];
    const cut = Math.min(right, bottom) < 14 ? 1 : 2;
    canvas.fill((x, y) => {
        const corner = Math.min(x, right - x) + Math.min(y, bottom - y);
        if (corner < cut) return CLEAR;
        if (corner === cut || x === 0 || y === 0 || x === right || y === bottom) return LINE;
        if (y === 1 || x === 1) return light;
        return y === bottom - 1 || x === right - 1 ? shade : paint(x, y);
    });
}

/** Fills the picture with a colour, or with a gradient from top to bottom. */
export const fill =
    (tint: Tint, bottom: Tint = tint): Painter =>
    (canvas) => {
        const rows = shades(canvas.height, toColour(tint), toColour(bottom));
        canvas.fill((_, y) => rows[y]);
    };

/** A picture that must be there and shows nothing. */
export const nothing = (): Painter => () => {};

/** Parchment without a border. */
export const paper = (): Painter => (canvas) => void canvas.fill(paperAt);

interface PanelParts {
    /**
     * The title, for which there is room at the top. With an empty text the room stays free, because the window writes
     * the title itself.
     */
    readonly title?: string;
    /** Height of the wooden foot on which buttons stand. */
    readonly foot?: number;
}

/** A whole window: parchment in a wooden frame. */
export const panel =
    ({ title, foot = 0 }: PanelParts = {}): Painter =>
    (canvas) => {
        const [right, bottom] = [canvas.width - 1, canvas.height - 1];
        const [head, base] = [title === undefined ? 3 : TITLE_HEIGHT, Math.max(3, foot)];
        const headRows = shades(head, WOOD.light, WOOD.face);
        const paint = (x: number, y: number) => {
            const depth = Math.min(x - 3, y - head, right - 3 - x, bottom - base - y);
            if (depth > 0) return paperAt(x, y);
            return depth === 0 ? WOOD.shade : (headRows[y] ?? WOOD.face);
        };
        paintBox(canvas, paint, WOOD.light, WOOD.deep);
        if (title) at(8, 1, canvas.width - 16, TITLE_HEIGHT - 1, label(title, { align: 'left' }))(canvas, 0);
    };

/** A wooden strip that can be laid in a row: a title bar or a footer. Dark text can be read on it. */
export const titleBar =
    (title = ''): Painter =>
    (canvas) => {
        const rows = shades(canvas.height, WOOD.light, WOOD.face);
        rows[0] = rows[canvas.height - 1] = WOOD.shade;
        rows[1] = lighten(WOOD.light, 0.5);
        canvas.fill((_, y) => rows[y]);
        if (title) at(18, 0, canvas.width - 18, canvas.height, label(title, { align: 'left' }))(canvas, 0);
    };

/** A sunken place: the slot of an item, a text field, a list. Its second state is the chosen one. */
export const cell =
    (tint: Tint = '#efe2c0'): Painter =>
    (canvas, state) => {
        const face = state === 0 ? toColour(tint) : mix(toColour(tint), toColour('teal'), 0.35);
        const [shade, edge] = [darken(face, 0.3), darken(face, 0.12)];
        const [right, bottom] = [canvas.width - 1, canvas.height - 1];
        canvas.fill((x, y) => {
            if (Math.min(x, right - x) + Math.min(y, bottom - y) === 0) return CLEAR;
            if (x === 0 || y === 0) return shade;
            return x === 1 || y === 1 || x === right || y === bottom ? edge : face;
        });
    };

/** A raised plate in a colour: a card, a badge, a chosen row. */
export const plate =
    (tint: Tint = 'sand'): Painter =>
    (canvas) => {
        const face = toColour(tint);
        const rows = shades(canvas.height, lighten(face, 0.2), face);
        paintBox(canvas, (_, y) => rows[y], lighten(face, 0.55), darken(face, 0.3));
    };

/** Draws only a border and keeps the rest of the picture. */
export const border =
    (tint: Tint = 'gold', thickness = 2): Painter =>
    (canvas) => {
        const { width, height } = canvas;
        const ink = toColour(tint);
        for (const y of [0, height - thickness]) canvas.rectangle(0, y, width, thickness, ink);
        for (const x of [0, width - thickness]) canvas.rectangle(x, 0, thickness, height, ink);
    };

/** The shining filling of a gauge, which can be laid in a row. */
export const bar =
    (tint: Tint): Painter =>
    (canvas) => {
        const rows = shades(canvas.height, lighten(toColour(tint), 0.5), darken(toColour(tint), 0.2));
        rows[0] = rows[canvas.height - 1] = darken(toColour(tint), 0.55);
        canvas.fill((_, y) => rows[y]);
    };
