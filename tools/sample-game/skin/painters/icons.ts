import { type Canvas, type Colour, mix } from '../../art/Canvas';
import { darken, lighten, type Painter, put, type Tint, toColour } from './Painter';
import { SHAPE_SIDE, type Shape, traceShape } from './traceShape';

/**
 * Measures the distance of each pixel from the strokes of a shape in the middle of the picture. Only distances up to
 * `reach` are exact.
 */
function measureShape({ width, height }: Canvas, shape: Shape, side: number, reach: number): Float32Array {
    const distances = new Float32Array(width * height).fill(reach);
    const scale = side / SHAPE_SIDE;
    for (const stroke of traceShape(shape)) {
        const points = stroke.map(([x, y]) => [
            (width - side - 1) / 2 + x * scale,
            (height - side - 1) / 2 + y * scale,
        ]);
        for (let i = 1; i < points.length; i++) {
            const [[fromX, fromY], [toX, toY]] = [points[i - 1], points[i]];
            const [wayX, wayY] = [toX - fromX, toY - fromY];
            const square = wayX * wayX + wayY * wayY || 1;
            const right = Math.min(width - 1, Math.max(fromX, toX) + reach);
            const bottom = Math.min(height - 1, Math.max(fromY, toY) + reach);
            for (let y = Math.max(0, Math.floor(Math.min(fromY, toY) - reach)); y <= bottom; y++)
                for (let x = Math.max(0, Math.floor(Math.min(fromX, toX) - reach)); x <= right; x++) {
                    const part = Math.max(0, Math.min(1, ((x - fromX) * wayX + (y - fromY) * wayY) / square));
                    const distance = Math.sqrt((x - fromX - wayX * part) ** 2 + (y - fromY - wayY * part) ** 2);
                    if (distance < distances[y * width + x]) distances[y * width + x] = distance;
                }
        }
    }
    return distances;
}

/** The pixels that can be reached from the border without crossing a stroke. */
function findOutside({ width, height }: Canvas, distances: Float32Array, halfStroke: number): Uint8Array {
    const outside = new Uint8Array(width * height);
    const open: number[] = [];
    const reach = (at: number) => {
        if (outside[at] !== 0 || distances[at] < halfStroke) return;
        outside[at] = 1;
        open.push(at);
    };
    for (let x = 0; x < width; x++) for (const y of [0, height - 1]) reach(y * width + x);
    for (let y = 0; y < height; y++) for (const x of [0, width - 1]) reach(y * width + x);
    for (const at of open) {
        reach(at - width);
        reach(at + width);
        if (at % width > 0) reach(at - 1);
        if (at % width < width - 1) reach(at + 1);
    }
    return outside;
}

/** Draws the lines of a shape in the middle of the picture. */
export function drawShape(canvas: Canvas, shape: Shape, ink: Colour, side: number, down = 0): void {
    const halfStroke = Math.max(0.75, side / 22);
    const distances = measureShape(canvas, shape, side, halfStroke + 1);
    for (let at = 0; at < distances.length; at++) {
        const cover = Math.min(1, halfStroke + 0.5 - distances[at]);
        const [x, y] = [at % canvas.width, Math.floor(at / canvas.width) + down];
        if (cover <= 0) continue;
        // Soft edges need a colour beneath them, because a bitmap has no half-transparent pixels.
        if (canvas.data[(y * canvas.width + x) * 4 + 3] > 0) put(canvas, x, y, [ink[0], ink[1], ink[2], cover * 255]);
        else if (cover >= 0.5 && y < canvas.height) canvas.set(x, y, ink);
    }
}

/** A shape as plain lines in one colour. */
export const glyph =
    (shape: Shape, tint: Tint = 'dark'): Painter =>
    (canvas) =>
        drawShape(canvas, shape, toColour(tint), Math.min(canvas.width, canvas.height));

/** A shape filled with a colour and outlined. Its second state is lighter, its third darker. */
export const icon =
    (shape: Shape, tint: Tint = 'gold'): Painter =>
    (canvas, state) => {
        const { width, height } = canvas;
        const side = Math.min(width, height);
        const halfStroke = Math.max(0.75, side / 34);
        const rim = halfStroke + Math.max(0.6, side / 40);
        const distances = measureShape(canvas, shape, side, rim + 1);
        const outside = findOutside(canvas, distances, halfStroke);
        const base = [toColour(tint), lighten(toColour(tint), 0.3), darken(toColour(tint), 0.2)][state % 3];
        const [light, line] = [lighten(base, 0.55), darken(base, 0.8)];
        for (let at = 0; at < distances.length; at++) {
            if (outside[at] && distances[at] > rim) continue;
            const [x, y] = [at % width, Math.floor(at / width)];
            const body = mix(light, base, Math.min(1, Math.round((x / width + y / height) * 0.8 * 6) / 6));
            const cover = Math.max(0, Math.min(1, halfStroke + 0.4 - distances[at]));
            canvas.set(x, y, mix(outside[at] ? base : body, line, Math.round(cover * 4) / 4));
        }
    };
