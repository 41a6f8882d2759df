import { type Colour, mix } from '../art/Canvas';
import { createNoise } from '../art/noise';
import type { Painter } from '../skin/painters/Painter';

/** Brightness at a place, from 0 to 1. Both coordinates are from -1 to 1, with y downward. */
export type Light = (x: number, y: number, state: number) => number;

const BLACK: Colour = [0, 0, 0];
const WHITE: Colour = [255, 255, 255];
const TURN = 2 * Math.PI;

const within = (value: number) => Math.max(0, Math.min(1, value));
/** The brightness near a line: 1 on the line, falling to 0 at `width` from it. */
const near = (distance: number, width: number) => within(1 - Math.abs(distance) / width);

const paint =
    (light: Light, toColour: (strength: number) => Colour): Painter =>
    (canvas, state) =>
        canvas.fill((x, y) =>
            toColour(within(light((2 * x + 1) / canvas.width - 1, (2 * y + 1) / canvas.height - 1, state))),
        );

/** Mixes the tint with white. The stronger the light, the whiter it is. */
const heat = (tint: Colour, strength: number) => mix(tint, WHITE, strength ** 3 * 0.7);

/** Light whose strength is its alpha. */
export const veil = (light: Light, tint = WHITE) =>
    paint(light, (strength) => {
        const [red, green, blue] = heat(tint, strength);
        return [red, green, blue, strength * 255];
    });

/** Paints a bitmap that is added to the scene. It has no alpha, and black adds nothing. */
export const onBlack = (light: Light, tint = WHITE) =>
    paint(light, (strength) => mix(BLACK, heat(tint, strength), strength));

/**
 * Paints pixels that are either opaque or clear. All channels of the tint must be bright, or the shaders drop the
 * pixel.
 */
export const cutOut = (light: Light, tint = WHITE) =>
    paint(light, (strength) => (strength < 0.2 ? [0, 0, 0, 0] : heat(tint, strength)));

export const glow: Light = (x, y) => near(Math.hypot(x, y), 1) ** 1.6 * 1.3;
export const star: Light = (x, y, state) =>
    within(1 - Math.sqrt(Math.abs(x)) - Math.sqrt(Math.abs(y))) * 2 + glow(x, y, state) * 0.5;
export const streak: Light = (x, y) => near(x, 1 - y * y) * (1 - y * y) * 1.3;
export const hoop: Light = (x, y) => near(Math.hypot(x, y) - 0.72, 0.26) * 1.2;
/** Three bubbles with bright rims. */
export const bubbles: Light = (x, y) => {
    const places = [
        [-0.42, 0.35, 0.56],
        [0.52, 0.45, 0.46],
        [0.15, -0.5, 0.48],
    ];
    const distance = Math.min(...places.map(([left, top, size]) => Math.hypot(x - left, y - top) / size));
    return distance < 1 ? 0.66 + 0.28 * distance ** 4 : 0;
};
export const halo: Light = (x, y) =>
    near(Math.hypot(x, y) - 0.5, 0.5) * (0.62 + 0.25 * Math.cos(Math.atan2(y, x) * 12));

// Pictures for bands: left and right edge fit together, and the lower edge is on the ground.
export const fromBelow: Light = (_x, y) => (y + 1) / 2;
export const middleBand: Light = (_x, y) => near(y, 1);
export const flames: Light = (x, y) => {
    const height = 0.75 + 0.15 * Math.sin(x * TURN * 4) + 0.1 * Math.sin(x * TURN * 6.5 + 1);
    return within(1 - (1 - y) / 2 / height) * (1.05 + 0.2 * Math.sin(x * TURN * 4));
};
export const shield: Light = (x, y) => {
    const edge = Math.max(Math.abs(x), Math.abs(y));
    return Math.max(near(edge - 0.85, 0.15), edge < 0.85 ? 0.35 : 0);
};

const rings = (radius: number, width: number, ...radii: number[]) =>
    Math.max(...radii.map((each) => near(radius - each, width) * 1.6));

/** Two triangles inside a double ring. */
export const magicCircle: Light = (x, y) => {
    const radius = Math.hypot(x, y);
    const lines = Array.from({ length: 6 }, (_, i) => x * Math.cos((i * TURN) / 6) + y * Math.sin((i * TURN) / 6));
    return Math.max(rings(radius, 0.035, 0.92, 0.78), radius < 0.78 ? rings(0.39, 0.03, ...lines) : 0);
};

/** Four arrowheads around a ring; the game lays a turned copy over it. */
export const reticle: Light = (x, y) => {
    const [along, across] = [Math.max(Math.abs(x), Math.abs(y)), Math.min(Math.abs(x), Math.abs(y))];
    const arrow = along < 0.94 ? within(((along - 0.66) * 0.5 - across) * 40) : 0;
    return Math.max(arrow, rings(Math.hypot(x, y), 0.04, 0.58));
};

export const web: Light = (x, y) => {
    const radius = Math.hypot(x, y);
    const fromSpoke = ((Math.atan2(y, x) + TURN + TURN / 16) % (TURN / 8)) - TURN / 16;
    const threads = rings(radius * Math.cos(TURN / 16 - Math.abs(fromSpoke)), 0.025, 0.2, 0.4, 0.6, 0.8);
    return radius > 0.96 ? 0 : Math.max(threads, near(radius * Math.sin(fromSpoke), 0.03) * 1.5);
};

export const lattice: Light = (x, y) =>
    Math.max(rings(Math.max(Math.abs(x), Math.abs(y)), 0.08, 0.88), rings(Math.abs(x) + Math.abs(y), 0.1, 0.8, 0.3));

/** Falling water. Each state shows another piece of it, and all pieces fit together. */
export const fallingWater: Light = (x, y, state) => {
    const strand = Math.sin(x * 23) * Math.sin(x * 9 + 1);
    const ripple = Math.sin(y * TURN + x * 31 + state * 2) * (1 - y * y);
    return within((1 - Math.abs(x)) * 4) * (0.62 + 0.25 * strand + 0.2 * ripple);
};

/** An opaque surface between two colours: stone, ice. */
export const mottled =
    (dark: Colour, light: Colour, alpha = 255): Painter =>
    (canvas) => {
        const noise = createNoise(83, 8);
        canvas.fill((x, y) => {
            const [red, green, blue] = mix(dark, light, within(noise(x / 4, y / 8)));
            return [red, green, blue, alpha];
        });
    };
