import { TONES } from './drawFigure';

/** A colour of a figure as its tones from the outline to the shine, each "rrggbb". */
export type Ramp = readonly [line: string, dark: string, middle: string, light: string, shine: string];

/** The 256 colours of a sprite: entry 0 is transparent, then come the ramps one after another. */
export function createPalette(ramps: readonly Ramp[]): Uint8Array {
    const palette = new Uint8Array(1024);
    palette.set([255, 0, 255, 0]);
    for (const [i, ramp] of ramps.entries())
        for (const [tone, colour] of ramp.entries()) {
            const value = Number.parseInt(colour, 16);
            palette.set([value >> 16, (value >> 8) & 255, value & 255, 0], (1 + i * TONES + tone) * 4);
        }
    return palette;
}
