import type { Texels } from '../../core/gl/uploadTexture';
import { polishArtworkFor, polishArtworkShift } from '../../renderer/sprites/attachPolishArtwork';
import type { CapturedLayers, Layer } from '../../renderer/sprites/CapturedLayers';
import {
    getTintedFrameCanvas,
    isWhite,
    type TintedFrameCache,
    tintPalette,
    tintTrueColor,
} from '../../renderer/sprites/getTintedFrameCanvas';

/** Canvas pixels for each sprite pixel of a target of the sprite polish. */
const POLISH_SCALE = 4;
const NO_SHIFT = [0, 0] as const;
const DEGREE = Math.PI / 180;

const tintedFrames: TintedFrameCache = new WeakMap();
let context: CanvasRenderingContext2D | undefined;
/** Memory for the picture and for tinted frames. It is reused, and grows when a larger picture needs it. */
let picture = new Uint8ClampedArray();
let pictureColors = new Uint32Array();
let tinted = new Uint8ClampedArray();

const leftOf = ({ x, frame }: Layer, { minX }: CapturedLayers) => x - minX - frame.width / 2;
const topOf = ({ y, frame }: Layer, { minY }: CapturedLayers) => y - minY - frame.height / 2;

/** Whether each pixel of every frame covers one pixel of the picture. */
function arePlain(layers: CapturedLayers): boolean {
    for (let i = 0; i < layers.count; i++) {
        const layer = layers.at(i);
        const { angle, width, height, frame } = layer;
        if (angle !== 0 || Math.abs(width) !== frame.width || Math.abs(height) !== frame.height) return false;
        if (!Number.isInteger(leftOf(layer, layers)) || !Number.isInteger(topOf(layer, layers))) return false;
    }
    return true;
}

/** Draws a half-transparent colour over a pixel of the picture. The colours are not premultiplied by their alpha. */
function blendPixel(color: number, to: number): void {
    const alpha = (color >>> 24) / 255;
    const below = (picture[to + 3] / 255) * (1 - alpha);
    const sum = alpha + below;
    for (let i = 0; i < 3; i++) {
        picture[to + i] = (((color >>> (i * 8)) & 255) * alpha + picture[to + i] * below) / sum;
    }
    picture[to + 3] = sum * 255;
}

/** The frame's pixels as packed colours. */
function readTrueColor(data: Uint8Array, color: ArrayLike<number>): Uint32Array {
    if (isWhite(color)) return new Uint32Array(data.buffer, data.byteOffset, data.length / 4);
    if (tinted.length < data.length) tinted = new Uint8ClampedArray(data.length);
    tintTrueColor(data, color, tinted);
    return new Uint32Array(tinted.buffer);
}

function blendLayer(layer: Layer, layers: CapturedLayers): void {
    const { frame, palette, color } = layer;
    const { width, height, data, originalWidth = width, originalHeight = height } = frame;
    if (!data || (frame.type === 0 && !palette)) return;
    const colors = frame.type === 0 && palette ? tintPalette(palette, color) : undefined;
    const source = colors ? data : readTrueColor(data, color);
    const left = leftOf(layer, layers);
    const top = topOf(layer, layers);
    // The picture lies in the middle of the frame. The margin around it is transparent and is skipped.
    const margin = (width - originalWidth) >> 1;
    const firstRow = (height - originalHeight) >> 1;
    const isMirrored = layer.width < 0;
    for (let y = firstRow; y < firstRow + originalHeight; y++) {
        const row = top + (layer.height < 0 ? height - 1 - y : y);
        let from = y * width + margin;
        let to = row * layers.width + left + (isMirrored ? width - 1 - margin : margin);
        for (const end = from + originalWidth; from < end; from++, to += isMirrored ? -1 : 1) {
            const pixel = colors ? colors[source[from]] : source[from];
            const alpha = pixel >>> 24;
            if (alpha === 255) pictureColors[to] = pixel;
            else if (alpha > 0) blendPixel(pixel, to * 4);
        }
    }
}

function paintPixels(layers: CapturedLayers): Texels {
    const { width, height } = layers;
    const byteCount = width * height * 4;
    if (picture.length < byteCount) {
        picture = new Uint8ClampedArray(byteCount);
        pictureColors = new Uint32Array(picture.buffer);
    } else {
        pictureColors.fill(0, 0, width * height);
    }
    for (let i = 0; i < layers.count; i++) blendLayer(layers.at(i), layers);
    return { width, height, data: new Uint8Array(picture.buffer, 0, byteCount) };
}

function drawLayer(ctx: CanvasRenderingContext2D, layer: Layer, layers: CapturedLayers, action: number | undefined) {
    const artwork = action === undefined ? undefined : polishArtworkFor(layer.frame, layer.color);
    const image = artwork ?? getTintedFrameCanvas(tintedFrames, layer.frame, layer.palette, layer.color);
    const [shiftX, shiftY] = artwork && action !== undefined ? polishArtworkShift(layer.frame, action) : NO_SHIFT;
    const width = Math.abs(layer.width);
    const height = Math.abs(layer.height);
    ctx.save();
    ctx.translate(layer.x - layers.minX, layer.y - layers.minY);
    ctx.rotate(layer.angle * DEGREE);
    ctx.scale(layer.width < 0 ? -1 : 1, layer.height < 0 ? -1 : 1);
    ctx.drawImage(image, shiftX - width / 2, shiftY - height / 2, width, height);
    ctx.restore();
}

function paintCanvas(layers: CapturedLayers, action: number | undefined): HTMLCanvasElement {
    // The canvas is kept in main memory. On the GPU, it would have to be read back for each picture.
    context ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    const scale = action === undefined ? 1 : POLISH_SCALE;
    // Setting a side also clears the canvas.
    context.canvas.width = layers.width * scale;
    context.canvas.height = layers.height * scale;
    context.scale(scale, scale);
    for (let i = 0; i < layers.count; i++) drawLayer(context, layers.at(i), layers, action);
    return context.canvas;
}

/**
 * Paints the layers over each other, into a picture that the next call uses again. While a crowd walks, dozens of
 * pictures change in a frame, so the slower canvas is used only for turned or scaled layers and for those of the sprite
 * polish, for which the action is given.
 */
export function paintComposite(layers: CapturedLayers, action: number | undefined): Texels | HTMLCanvasElement {
    return action === undefined && arePlain(layers) ? paintPixels(layers) : paintCanvas(layers, action);
}
