import type { ParsedFrame } from 'gifuct-js';
import { clock } from '../clock';
import { readGif } from './readGif';

const DEFAULT_DELAY_MS = 100;

const Disposal = { CLEAR: 2, RESTORE: 3 } as const;

/** The frames of an animation in rows on one canvas. The code that draws it advances `currentFrame` by the delays. */
export type SpriteSheet = HTMLCanvasElement & {
    isAnimated: true;
    /** How long each frame is shown, in milliseconds. */
    frameDelays: number[];
    frameWidth: number;
    frameHeight: number;
    frameCount: number;
    framesPerRow: number;
    currentFrame: number;
    /** When the frame last changed, in milliseconds of the game's time. */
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

/** Draws every frame over the ones before it, as the GIF's disposal codes say, and passes on each complete picture. */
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
