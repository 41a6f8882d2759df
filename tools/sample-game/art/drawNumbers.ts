import type { IndexedPicture } from '../Picture';
import { writeAct } from '../writers/writeAct';
import { writeSpr } from '../writers/writeSpr';
import type { SpriteFiles } from './figures/SpriteBook';
import { drawWord } from './pixelLetters';

const [FACE, LINE, SHADE] = [1, 2, 3];

/** Numbers are tinted when they are shown, so they are white here; the message sprites bring their own colour. */
function createNumberPalette(face: readonly number[], shade: readonly number[]): Uint8Array {
    const palette = new Uint8Array(1024);
    palette.set([255, 0, 255, 0]);
    palette.set([...face, 0], FACE * 4);
    palette.set([40, 26, 44, 0], LINE * 4);
    palette.set([...shade, 0], SHADE * 4);
    return palette;
}

/** The lower part of the letters lies in the shade. */
function shadeLetters({ width, height, data }: IndexedPicture): IndexedPicture {
    const shaded = data.map((value, i) => (value === FACE && i > width * height * 0.55 ? SHADE : value));
    return { width, height, data: shaded };
}

/** A star of rays behind a critical hit. */
function drawBurst(): IndexedPicture {
    const side = 64;
    const data = new Uint8Array(side * side);
    for (let i = 0; i < data.length; i++) {
        const [x, y] = [(i % side) + 0.5 - side / 2, Math.floor(i / side) + 0.5 - side / 2];
        const ray = Math.abs((((Math.atan2(y, x) / (2 * Math.PI)) * 11 + 11) % 1) - 0.5) * 2;
        const reach = Math.hypot(x, y * 1.25) / (14 + 17 * ray);
        data[i] = reach > 1 ? 0 : reach > 0.86 ? LINE : reach > 0.6 ? SHADE : FACE;
    }
    return { width: side, height: side, data };
}

/** The ten digits, then the marks for thousands and millions. */
export function drawDigits(): SpriteFiles {
    const indexed = [...'0123456789KM'].map((digit) => shadeLetters(drawWord(digit, 1, 2)));
    const layer = { x: 0, y: 0, frame: 0, scale: [0.5, 0.5] as const };
    return {
        spr: writeSpr({ indexed, palette: createNumberPalette([255, 255, 255], [206, 206, 214]) }),
        act: writeAct({ actions: [{ frames: [{ layers: [layer] }] }] }),
    };
}

/** Draws the words for a missed, a guarded, a critical and a lucky hit, and the bursts behind the last two. */
export function drawHitMessages(face: readonly number[], shade: readonly number[]): Uint8Array {
    const word = (text: string) => shadeLetters(drawWord(text, 2, 3));
    // The game shows this word at half its size.
    const miss = shadeLetters(drawWord('MISS', 3, 6));
    const indexed = [miss, word('GUARD'), word('CRITICAL'), drawBurst(), drawBurst(), word('LUCKY')];
    return writeSpr({ indexed, palette: createNumberPalette(face, shade) });
}
