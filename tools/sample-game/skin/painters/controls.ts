import type { Canvas, Colour } from '../../art/Canvas';
import { at, inState } from './arrange';
import { drawShape } from './icons';
import { textWidth, writeText } from './label';
import { darken, isLight, LINE, lighten, type Painter, type Tint, toColour } from './Painter';
import { cell, paintBox, shades } from './surfaces';
import type { Shape } from './traceShape';

const [HOVER, PRESSED, DISABLED] = [1, 2, 3];
/** Height in pixels from which a button's letters are twice as large, if they fit. */
const LARGE_BUTTON = 30;

/** Paints the body of a button. Returns the colours for its text or icon. */
function paintKey(canvas: Canvas, tint: Tint, state: number): { ink: Colour; shadow: Colour } {
    const base = toColour(state === DISABLED ? 'grey' : tint);
    const face = state === HOVER ? lighten(base, 0.22) : state === PRESSED ? darken(base, 0.2) : base;
    const [light, shade] = [lighten(face, 0.5), darken(face, 0.45)];
    const rows = shades(canvas.height, face, darken(face, state === PRESSED ? 0 : 0.2));
    paintBox(canvas, (_, y) => rows[y], state === PRESSED ? shade : light, state === PRESSED ? light : shade);
    return isLight(base) ? { ink: LINE, shadow: light } : { ink: lighten(face, 1), shadow: darken(face, 0.7) };
}

/** A button with a label. States: normal, under the pointer, pressed, disabled. */
export const button =
    (text: string, tint: Tint = 'teal'): Painter =>
    (canvas, state) => {
        const { ink, shadow } = paintKey(canvas, tint, state);
        const style = { scale: canvas.height >= LARGE_BUTTON && textWidth(text) * 2 <= canvas.width - 10 ? 2 : 1 };
        const down = state === PRESSED ? 1 : 0;
        writeText(canvas, text, shadow, style, [0, down + 1]);
        writeText(canvas, text, ink, style, [0, down]);
    };

/** A button with a shape in place of a label, in the same states. */
export const iconButton =
    (shape: Shape, tint: Tint = 'teal'): Painter =>
    (canvas, state) => {
        const { ink } = paintKey(canvas, tint, state);
        const side = Math.min(canvas.width, canvas.height);
        drawShape(canvas, shape, ink, side < 16 ? side - 2 : Math.round(side * 0.68), state === PRESSED ? 1 : 0);
    };

/** A tab. Its states are: behind, chosen. On a narrow upright tab, the letters stand below each other. */
export const tab =
    (text: string): Painter =>
    (canvas, state) => {
        const { ink } = paintKey(canvas, state === 0 ? '#dcc08f' : 'paper', state === 0 ? 0 : HOVER);
        const isUpright = textWidth(text) > canvas.width - 2 && canvas.height > canvas.width;
        const letters = [...text].slice(0, Math.max(1, Math.floor((canvas.height - 2) / 9)));
        writeText(canvas, isUpright ? letters.join('\n') : text, ink, {});
    };

/** Tabs along the longer side of the picture. The state says which one is chosen. */
export const tabStrip =
    (...texts: readonly string[]): Painter =>
    (canvas, state) => {
        const { width, height } = canvas;
        const length = Math.floor(Math.max(width, height) / texts.length);
        for (const [i, text] of texts.entries()) {
            const paint = inState(i === state ? 1 : 0, tab(text));
            if (width >= height) at(i * length, 0, length, height, paint)(canvas, 0);
            else at(0, i * length, width, length, paint)(canvas, 0);
        }
    };

/** A tick box. Its states are empty and ticked. If the picture is wider than high, the text stands beside the box. */
export const tickBox =
    (text = ''): Painter =>
    (canvas, state) => {
        const side = Math.min(canvas.width, canvas.height);
        at(0, 0, side, side, (box) => {
            cell('white')(box, 0);
            if (state > 0) drawShape(box, 'check', darken(toColour('teal'), 0.5), side);
        })(canvas, 0);
        writeText(canvas, text, LINE, { align: 'left' }, [side + 2, 0]);
    };

/** A radio button. Its states are empty and chosen. */
export const radioButton = (): Painter => (canvas, state) => {
    const [x, y] = [canvas.width >> 1, canvas.height >> 1];
    const radius = Math.min(canvas.width - 1 - x, canvas.height - 1 - y) + 0.4;
    const disc = (reach: number, ink: Colour) => {
        for (let dy = -y; dy <= y; dy++)
            for (let dx = -x; dx <= x; dx++) if (Math.hypot(dx, dy) <= reach) canvas.set(x + dx, y + dy, ink);
    };
    disc(radius, LINE);
    disc(radius - 1, toColour('white'));
    if (state > 0) disc(radius - 2, darken(toColour('teal'), 0.2));
};

/** The slanting lines in a window's corner by which it is resized. */
export const grip = (): Painter => (canvas) => {
    const { width, height } = canvas;
    for (let reach = 3; reach < Math.min(width, height) - 1; reach += 4) {
        canvas.stroke(width - 2 - reach, height - 2, reach, -reach, LINE);
        canvas.stroke(width - 1 - reach, height - 2, reach - 1, 1 - reach, toColour('paper'));
    }
};
