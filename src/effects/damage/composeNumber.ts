import type { Texels } from '../../core/gl/uploadTexture';
import { type Glyph, getTextureSide, MILLIONS_GLYPH, THOUSANDS_GLYPH } from './DamageSkins';

const GLYPH_GAP = 2;
const MILLIONS_FROM = 100_000_000;
const THOUSANDS_FROM = 1_000_000;

/** Packed colours of the picture. The array grows with the largest number. */
let picture = new Uint32Array();

/** The glyphs of a number's digits, shortened to thousands or millions where that is wanted. */
export function toGlyphs(amount: number, hasSuffixes: boolean): number[] {
    const toDigits = (value: number) => Array.from(String(value), Number);
    if (hasSuffixes && amount >= MILLIONS_FROM) {
        return [...toDigits(Math.floor(amount / 1_000_000)), MILLIONS_GLYPH];
    }
    if (hasSuffixes && amount >= THOUSANDS_FROM) return [...toDigits(Math.floor(amount / 1000)), THOUSANDS_GLYPH];
    return toDigits(amount);
}

/** Sets the glyphs in a row, into a picture that the next call uses again. A canvas takes several times as long. */
export function composeNumber(glyphs: readonly Glyph[]): Texels {
    const rowWidth = glyphs.reduce((sum, glyph) => sum + glyph.width + GLYPH_GAP, 0);
    const rowHeight = Math.max(...glyphs.map((glyph) => glyph.height));
    const width = getTextureSide(rowWidth);
    const height = getTextureSide(rowHeight);
    if (picture.length < width * height) picture = new Uint32Array(width * height);
    else picture.fill(0, 0, width * height);
    let left = (width - rowWidth) >> 1;
    for (const glyph of glyphs) {
        const top = ((height - rowHeight) >> 1) + ((rowHeight - glyph.height) >> 1);
        for (let y = 0; y < glyph.height; y++) picture.set(glyph.rows[y], (top + y) * width + left);
        left += glyph.width + GLYPH_GAP;
    }
    return { width, height, data: new Uint8Array(picture.buffer, 0, width * height * 4) };
}
