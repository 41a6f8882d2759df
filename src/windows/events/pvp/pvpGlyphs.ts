/** A sign of a sprite font, by the number of its action, and where it stands. */
export type PlacedGlyph = readonly [glyph: number, x: number, y: number];

/** The glyph of the colon in the time, and of the slash in the ranking. */
const SEPARATOR = 10;
const TIME = { step: 50, y: 60, shortX: 100, longX: 25 } as const;
const RANKING = { step: 28, width: 240, rankY: 46, slashY: 52, totalY: 58 } as const;

const digitsOf = (value: number, least = 1): number[] =>
    Array.from(String(value).replace(/\D/g, '').padStart(least, '0'), Number);

/** The glyphs of a time, such as "09" or "01:15". */
export function placeTime(totalSeconds: number): PlacedGlyph[] {
    const minutes = Math.floor(totalSeconds / 60);
    const seconds = digitsOf(totalSeconds % 60, 2);
    const glyphs = minutes === 0 ? seconds : [...digitsOf(minutes, 2), SEPARATOR, ...seconds];
    const left = minutes === 0 ? TIME.shortX : TIME.longX;
    return glyphs.map((glyph, at) => [glyph, left + at * TIME.step, TIME.y]);
}

/** The glyphs of a ranking, such as "3/10". They step down from left to right. */
export function placeRanking(ranking: number, total: number): PlacedGlyph[] {
    const { step, width, rankY, slashY, totalY } = RANKING;
    const left = (width - step * `${ranking}/${total}`.length) / 2;
    const glyphs = [
        ...digitsOf(ranking).map((glyph) => [glyph, rankY]),
        [SEPARATOR, slashY],
        ...digitsOf(total).map((glyph) => [glyph, totalY]),
    ];
    return glyphs.map(([glyph, y], at) => [glyph, left + at * step, y]);
}
