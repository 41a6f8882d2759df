import { getTextureSide, MILLIONS_GLYPH, THOUSANDS_GLYPH } from './DamageSkins';

const GLYPH_GAP = 2;
const MILLIONS_FROM = 100_000_000;
const THOUSANDS_FROM = 1_000_000;

let canvas: HTMLCanvasElement | undefined;

/** The glyphs of a number's digits, shortened to thousands or millions where that is wanted. */
export function toGlyphs(amount: number, hasSuffixes: boolean): number[] {
    const toDigits = (value: number) => Array.from(String(value), Number);
    if (hasSuffixes && amount >= MILLIONS_FROM) {
        return [...toDigits(Math.floor(amount / 1_000_000)), MILLIONS_GLYPH];
    }
    if (hasSuffixes && amount >= THOUSANDS_FROM) return [...toDigits(Math.floor(amount / 1000)), THOUSANDS_GLYPH];
    return toDigits(amount);
}

/** Draws the glyphs in a row, into a canvas that the next call uses again. */
export function composeNumber(glyphs: readonly HTMLCanvasElement[]): HTMLCanvasElement {
    canvas ??= document.createElement('canvas');
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    const width = glyphs.reduce((sum, glyph) => sum + glyph.width + GLYPH_GAP, 0);
    const height = Math.max(...glyphs.map((glyph) => glyph.height));
    // Setting a side also clears the canvas.
    canvas.width = getTextureSide(width);
    canvas.height = getTextureSide(height);
    let x = (canvas.width - width) >> 1;
    const top = (canvas.height - height) >> 1;
    for (const glyph of glyphs) {
        context.drawImage(glyph, x, top + ((height - glyph.height) >> 1));
        x += glyph.width + GLYPH_GAP;
    }
    return canvas;
}
