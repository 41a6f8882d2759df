const MAX_COLORS = 8;

/** A frame for drawing on canvases: palette indexes, or red, green, blue and alpha (type 1), from the top row down. */
export interface CanvasFrame {
    readonly type: number;
    readonly width: number;
    readonly height: number;
    /** The width of the visible part in the middle; without it, everything is visible. */
    readonly originalWidth?: number;
    readonly originalHeight?: number;
    /** The pixels. They are missing if the caller draws its own canvas. */
    readonly data?: Uint8Array;
}

/**
 * Coloured frames by frame, then palette, then colour. Entries disappear when their frame or palette is no longer used.
 */
export type TintedFrameCache = WeakMap<CanvasFrame, WeakMap<object, Map<string, HTMLCanvasElement>>>;

/** A key for frames without a palette. */
const NO_PALETTE = {};

const tintedPalette = new Uint8ClampedArray(1024);
const packedPalette = new Uint32Array(tintedPalette.buffer);

export const isWhite = (color: ArrayLike<number>) =>
    color[0] === 1 && color[1] === 1 && color[2] === 1 && color[3] === 1;

/** The palette's colours, tinted, as packed pixels. The next call overwrites the result. Colour 0 is transparent. */
export function tintPalette(palette: Uint8Array, color: ArrayLike<number>): Uint32Array {
    for (let i = 4; i < tintedPalette.length; i += 4) {
        tintedPalette[i] = Math.trunc(palette[i] * color[0]);
        tintedPalette[i + 1] = Math.trunc(palette[i + 1] * color[1]);
        tintedPalette[i + 2] = Math.trunc(palette[i + 2] * color[2]);
        tintedPalette[i + 3] = Math.trunc(255 * color[3]);
    }
    return packedPalette;
}

export function tintTrueColor(data: Uint8Array, color: ArrayLike<number>, pixels: Uint8ClampedArray): void {
    if (isWhite(color)) {
        pixels.set(data);
        return;
    }
    for (let i = 0; i < data.length; i++) pixels[i] = Math.trunc(data[i] * color[i & 3]);
}

function createTintedCanvas(frame: CanvasFrame, palette: Uint8Array | null, color: ArrayLike<number>) {
    const canvas = document.createElement('canvas');
    canvas.width = frame.width;
    canvas.height = frame.height;
    const context = canvas.getContext('2d')!;
    const image = context.createImageData(frame.width, frame.height);
    if (frame.data && frame.type === 1) {
        tintTrueColor(frame.data, color, image.data);
    } else if (frame.data && palette) {
        const colors = tintPalette(palette, color);
        const pixels = new Uint32Array(image.data.buffer);
        for (let i = 0; i < pixels.length; i++) pixels[i] = colors[frame.data[i]];
    }
    context.putImageData(image, 0, 0);
    return canvas;
}

/** A canvas with the frame in the colours of its palette, multiplied by a colour of four factors. */
export function getTintedFrameCanvas(
    cache: TintedFrameCache,
    frame: CanvasFrame,
    palette: Uint8Array | null,
    color: ArrayLike<number>,
): HTMLCanvasElement {
    let palettes = cache.get(frame);
    if (!palettes) {
        palettes = new WeakMap();
        cache.set(frame, palettes);
    }
    const paletteKey = frame.type === 0 && palette ? palette : NO_PALETTE;
    let canvases = palettes.get(paletteKey);
    if (!canvases) {
        canvases = new Map();
        palettes.set(paletteKey, canvases);
    }

    const colorKey = `${color[0]},${color[1]},${color[2]},${color[3]}`;
    let canvas = canvases.get(colorKey);
    if (!canvas) {
        canvas = createTintedCanvas(frame, palette, color);
        if (canvases.size >= MAX_COLORS) {
            const [oldest] = canvases.keys();
            canvases.delete(oldest);
        }
        canvases.set(colorKey, canvas);
    }
    return canvas;
}
