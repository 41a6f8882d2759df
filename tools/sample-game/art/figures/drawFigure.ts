import type { IndexedPicture } from '../../Picture';
import type { Triple } from '../../writers/writeRsw';

/**
 * Characters are little clay figures made of balls. They are posed in three dimensions, seen from the wanted direction,
 * shaded in a few flat tones and outlined. So all directions and movements look alike. x points to the viewer's right,
 * y up and z to the viewer; the figure stands on 0 and looks along z.
 */
export interface Ball {
    readonly at: Triple;
    readonly radius: number;
    readonly colour: number;
    /** A tone that the light doesn't change, for eyes and the like. */
    readonly tone?: number;
}

/** The view that shows a figure: turned by yaw, seen from above by pitch, both in degrees. */
export interface FigureView {
    readonly yaw: number;
    readonly pitch?: number;
}

/** A picture with the place of its middle, in pixels from the figure's origin; y grows downward. */
export interface PlacedPicture extends IndexedPicture {
    readonly x: number;
    readonly y: number;
}

const TONES = 5;
const [LINE, DARK, MIDDLE, LIGHT, SHINE] = [0, 1, 2, 3, 4];
const DEFAULT_PITCH = 20;
const REACH = 64;
const SIDE = REACH * 2;
/** How large a step in depth must be to be drawn as a line between two parts. */
const EDGE_DEPTH = 4;
const LIGHT_FROM: Triple = [-0.5, 0.66, 0.56];
const RADIANS = Math.PI / 180;

export const paletteIndex = (colour: number, tone: number) => 1 + colour * TONES + tone;

export function turnX([x, y, z]: Triple, degrees: number): Triple {
    const [sin, cos] = [Math.sin(degrees * RADIANS), Math.cos(degrees * RADIANS)];
    return [x, y * cos - z * sin, y * sin + z * cos];
}

export function turnY([x, y, z]: Triple, degrees: number): Triple {
    const [sin, cos] = [Math.sin(degrees * RADIANS), Math.cos(degrees * RADIANS)];
    return [x * cos + z * sin, y, z * cos - x * sin];
}

export const move = (point: Triple, by: Triple, times = 1): Triple => [
    point[0] + by[0] * times,
    point[1] + by[1] * times,
    point[2] + by[2] * times,
];

export const seeFrom = (point: Triple, { yaw, pitch = DEFAULT_PITCH }: FigureView) => turnX(turnY(point, yaw), pitch);

/** A limb: balls in a row from one point to another. */
export function limb(from: Triple, to: Triple, radiusFrom: number, radiusTo: number, colour: number): Ball[] {
    const way = move(to, from, -1);
    const steps = Math.max(1, Math.ceil(Math.hypot(...way) / Math.max(0.6, Math.min(radiusFrom, radiusTo) * 0.3)));
    return Array.from({ length: steps + 1 }, (_, i) => ({
        at: move(from, way, i / steps),
        radius: radiusFrom + ((radiusTo - radiusFrom) * i) / steps,
        colour,
    }));
}

function chooseTone(nx: number, ny: number, nz: number): number {
    const light = nx * LIGHT_FROM[0] + ny * LIGHT_FROM[1] + nz * LIGHT_FROM[2];
    if (light < 0.12) return DARK;
    if (light < 0.66) return MIDDLE;
    return light < 0.95 ? LIGHT : SHINE;
}

function drawBall(pixels: Uint8Array, depths: Float32Array, ball: Ball, [x, y, z]: Triple): void {
    const { radius, colour, tone } = ball;
    const [middleX, middleY] = [REACH + x, REACH - y];
    for (let py = Math.max(1, Math.floor(middleY - radius)); py <= Math.min(SIDE - 2, middleY + radius); py++)
        for (let px = Math.max(1, Math.floor(middleX - radius)); px <= Math.min(SIDE - 2, middleX + radius); px++) {
            const [dx, dy] = [px + 0.5 - middleX, py + 0.5 - middleY];
            const left = radius * radius - dx * dx - dy * dy;
            if (left < 0) continue;
            const dz = Math.sqrt(left);
            const at = py * SIDE + px;
            if (z + dz <= depths[at]) continue;
            depths[at] = z + dz;
            pixels[at] = paletteIndex(colour, tone ?? chooseTone(dx / radius, -dy / radius, dz / radius));
        }
}

const NEIGHBOURS = [1, -1, SIDE, -SIDE];
const lineOf = (index: number) => index - ((index - 1) % TONES) + LINE;

/** Dark lines around the figure and where one part stands clearly before another. */
function drawLines(pixels: Uint8Array, depths: Float32Array): Uint8Array {
    const result = pixels.slice();
    for (let at = SIDE; at < pixels.length - SIDE; at++) {
        if ((pixels[at + 1] | pixels[at - 1] | pixels[at + SIDE] | pixels[at - SIDE]) === 0) continue;
        for (const step of NEIGHBOURS) {
            const front = pixels[at + step];
            if (front === 0) continue;
            if (pixels[at] === 0 || depths[at + step] - depths[at] > EDGE_DEPTH) result[at] = lineOf(front);
        }
    }
    return result;
}

/** Cuts out the drawn part; its sides are even, so that its middle lies between two pixels. */
function crop(pixels: Uint8Array): PlacedPicture {
    let [left, top, right, bottom] = [REACH - 1, REACH - 1, REACH + 1, REACH + 1];
    for (let at = 0; at < pixels.length; at++) {
        if (pixels[at] === 0) continue;
        const [x, y] = [at % SIDE, Math.floor(at / SIDE)];
        left = Math.min(left, x);
        right = Math.max(right, x + 1);
        top = Math.min(top, y);
        bottom = Math.max(bottom, y + 1);
    }
    const width = right - left + ((right - left) % 2);
    const height = bottom - top + ((bottom - top) % 2);
    const data = new Uint8Array(width * height);
    for (let y = 0; y < height; y++) data.set(pixels.subarray((top + y) * SIDE + left).subarray(0, width), y * width);
    return { width, height, data, x: left + width / 2 - REACH, y: top + height / 2 - REACH };
}

export function drawFigure(balls: readonly Ball[], view: FigureView): PlacedPicture {
    const pixels = new Uint8Array(SIDE * SIDE);
    const depths = new Float32Array(SIDE * SIDE).fill(-Infinity);
    for (const ball of balls) drawBall(pixels, depths, ball, seeFrom(ball.at, view));
    return crop(drawLines(pixels, depths));
}
