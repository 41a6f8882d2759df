/*
 * Paints RGBA pixels in memory for the sample game's art. Strokes, discs and rectangles are made
 * of single dabs that blend with what is there, while a fill replaces each pixel. Both ways find
 * their byte through the same wrapping offset, so coordinates may be negative, fractional or
 * beyond the edge.
 */
import type { Picture } from '../Picture';

export type Colour = readonly [red: number, green: number, blue: number, alpha?: number];

/** Reads a colour from "rrggbb". */
export function colour(hex: string, alpha = 255): Colour {
    // For "ff8000" the shifts give 255, 128 and 0.
    const value = Number.parseInt(hex, 16);
    return [value >> 16, (value >> 8) & 255, value & 255, alpha];
}

/**
 * The result is opaque whatever alpha the two colours have, and its channels may be fractions,
 * which the byte array cuts off when they are stored.
 */
export const mix = (from: Colour, to: Colour, part: number): Colour => [
    from[0] + (to[0] - from[0]) * part,
    from[1] + (to[1] - from[1]) * part,
    from[2] + (to[2] - from[2]) * part,
    255,
];

/** A picture to paint on. What leaves it on one side comes back on the other, so that textures can be laid in rows. */
export class Canvas implements Picture {
    readonly width: number;
    readonly height: number;
    readonly data: Uint8Array;

    constructor(width: number, height: number) {
        this.width = width;
        this.height = height;
        this.data = new Uint8Array(width * height * 4);
    }

    fill(paint: (x: number, y: number) => Colour): this {
        for (let y = 0; y < this.height; y++) for (let x = 0; x < this.width; x++) this.set(x, y, paint(x, y));
        return this;
    }

    set(x: number, y: number, ink: Colour): void {
        const at = this.offset(x, y);
        this.data[at] = ink[0];
        this.data[at + 1] = ink[1];
        this.data[at + 2] = ink[2];
        this.data[at + 3] = ink[3] ?? 255;
    }

    /** Paints a colour over a pixel. The alpha tells how much it covers. */
    dab(x: number, y: number, [red, green, blue, alpha = 255]: Colour): void {
        const at = this.offset(x, y);
        // Moves each channel towards the ink by alpha / 255: 255 at alpha 51 over 100 gives 131.
        for (const [i, value] of [red, green, blue].entries())
            this.data[at + i] += ((value - this.data[at + i]) * alpha) / 255;
        // Taking the larger alpha keeps an opaque pixel opaque under a faint dab.
        this.data[at + 3] = Math.max(this.data[at + 3], alpha);
    }

    stroke(x: number, y: number, dx: number, dy: number, ink: Colour): void {
        // One step per pixel of the longer axis leaves no gaps. At least one step avoids 0 / 0 for
        // a stroke without length.
        const steps = Math.max(1, Math.ceil(Math.max(Math.abs(dx), Math.abs(dy))));
        for (let i = 0; i <= steps; i++) this.dab(x + (dx * i) / steps, y + (dy * i) / steps, ink);
    }

    disc(x: number, y: number, radius: number, ink: Colour): void {
        for (let dy = -Math.ceil(radius); dy <= radius; dy++)
            for (let dx = -Math.ceil(radius); dx <= radius; dx++)
                if (dx * dx + dy * dy <= radius * radius) this.dab(x + dx, y + dy, ink);
    }

    rectangle(left: number, top: number, width: number, height: number, ink: Colour): void {
        for (let y = top; y < top + height; y++) for (let x = left; x < left + width; x++) this.dab(x, y, ink);
    }

    private offset(x: number, y: number): number {
        // The remainder keeps its sign, so column -1 of 32 stays -1 until 32 is added, which gives
        // 31.
        const [column, row] = [Math.floor(x) % this.width, Math.floor(y) % this.height];
        return ((row < 0 ? row + this.height : row) * this.width + (column < 0 ? column + this.width : column)) * 4;
    }
}
