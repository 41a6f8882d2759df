import { type Canvas, type Colour, colour, mix } from '../../art/Canvas';

/** Paints a picture of any size. In a row of pictures such as "btn{,_a,_b}.bmp", `state` counts them from 0. */
export type Painter = (canvas: Canvas, state: number) => void;

/** The colours of the skin. */
const TINTS = {
    teal: '55a394',
    red: 'd4574a',
    orange: 'e8903f',
    gold: 'efc04f',
    green: '6fb35f',
    blue: '5694d4',
    purple: '9a74c4',
    pink: 'ec86a6',
    wood: 'b98355',
    steel: 'b4c2cf',
    grey: '9a9496',
    sand: 'e6d3a8',
    paper: 'fbf2dc',
    white: 'ffffff',
    dark: '3a2b3a',
} as const;

/** A colour of the skin, or "#rrggbb". */
export type Tint = keyof typeof TINTS | `#${string}`;

export const toColour = (tint: Tint): Colour => colour(tint[0] === '#' ? tint.slice(1) : TINTS[tint as 'teal']);

export const LINE = toColour('dark');
export const CLEAR: Colour = [0, 0, 0, 0];
const LIGHT = colour('fffbea');

export const lighten = (ink: Colour, part: number): Colour => mix(ink, LIGHT, part);
export const darken = (ink: Colour, part: number): Colour => mix(ink, LINE, part);
export const isLight = ([red, green, blue]: Colour): boolean => red * 0.3 + green * 0.6 + blue * 0.1 > 175;

/** Paints a pixel. Pixels outside the picture are ignored, unlike on a texture. */
export function put(canvas: Canvas, x: number, y: number, ink: Colour): void {
    if (x >= 0 && y >= 0 && x < canvas.width && y < canvas.height) canvas.dab(x, y, ink);
}
