import { MILLIONS_GLYPH, THOUSANDS_GLYPH } from './DamageSkins';

const MILLIONS_FROM = 100_000_000;
const THOUSANDS_FROM = 1_000_000;

const toDigits = (value: number) => Array.from(String(value), Number);

/** The glyphs of a number's digits, shortened to thousands or millions where that is wanted. */
export function toGlyphs(amount: number, hasSuffixes: boolean): number[] {
    if (hasSuffixes && amount >= MILLIONS_FROM) {
        return [...toDigits(Math.floor(amount / 1_000_000)), MILLIONS_GLYPH];
    }
    if (hasSuffixes && amount >= THOUSANDS_FROM) return [...toDigits(Math.floor(amount / 1000)), THOUSANDS_GLYPH];
    return toDigits(amount);
}
