import type { ParsedFrame } from 'gifuct-js';
import { clock } from '../clock';
import { readGif } from './readGif';

const DEFAULT_DELAY_MS = 100;

const Disposal = { CLEAR: 2, RESTORE: 3 } as const;

/** An animation on one canvas, its frames in rows. Whoever draws it moves `currentFrame` on by the delays. */
export type SpriteSheet = HTMLCanvasElement & {
    isAnimated: true;
    /** In milliseconds. */
    frameDelays: number[];
    frameWidth: number;
    frameHeight: number;
    frameCount: number;
    framesPerRow: number;
    currentFrame: number;
    /** Wall-clock time in milliseconds. */
    lastFrameChange: number;
};

function createContext(width: number, height: number): CanvasRenderingContext2D {
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context) throw new Error('No 2D canvas context');
    return context;
}

/** Draws every frame over the ones before it, as their disposal says, and hands over the whole picture. */
function composeFrames(
    frames: ParsedFrame[],
    width: number,
    height: number,
    draw: (picture: HTMLCanvasElement) => void,
) {
    const picture = createContext(width, height);
    for (const { dims, patch, disposalType } of frames) {
        const before = disposalType === Disposal.RESTORE ? picture.getImageData(0, 0, width, height) : undefined;
        const layer = createContext(dims.width, dims.height);
        layer.putImageData(new ImageData(new Uint8ClampedArray(patch), dims.width, dims.height), 0, 0);
        picture.drawImage(layer.canvas, dims.left, dims.top);
        draw(picture.canvas);
        if (before) picture.putImageData(before, 0, 0);
        else if (disposalType === Disposal.CLEAR) picture.clearRect(dims.left, dims.top, dims.width, dims.height);
    }
}

/** Throws when the bytes are no GIF with at least one frame. */
export function createGifSheet(bytes: Uint8Array | ArrayBuffer): SpriteSheet {
    const { width, height, frames } = readGif(bytes);
    const framesPerRow = Math.min(Math.ceil(Math.sqrt((frames.length * width) / height)), frames.length);
    const sheet = createContext(framesPerRow * width, Math.ceil(frames.length / framesPerRow) * height);
    let index = 0;
    composeFrames(frames, width, height, (picture) => {
        sheet.drawImage(picture, (index % framesPerRow) * width, Math.floor(index / framesPerRow) * height);
        index++;
    });
    return Object.assign(sheet.canvas, {
        isAnimated: true as const,
        frameDelays: frames.map(({ delay }) => delay || DEFAULT_DELAY_MS),
        frameWidth: width,
        frameHeight: height,
        frameCount: frames.length,
        framesPerRow,
        currentFrame: 0,
        lastFrameChange: clock.now(),
    });
}
