import { colour } from '../Canvas';
import { paletteIndex } from './drawFigure';

/** A colour of a figure as its tones from the outline to the shine, each "rrggbb". */
export type Ramp = readonly [line: string, dark: string, middle: string, light: string, shine: string];

/** The 256 colours of a sprite: entry 0 is transparent, then come the tones of one colour after another. */
export function createPalette(ramps: readonly Ramp[]): Uint8Array {
    const palette = new Uint8Array(1024);
    palette.set([255, 0, 255, 0]);
    for (const [i, ramp] of ramps.entries())
        for (const [tone, hex] of ramp.entries()) {
            const [red, green, blue] = colour(hex);
            palette.set([red, green, blue], paletteIndex(i, tone) * 4);
        }
    return palette;
}
