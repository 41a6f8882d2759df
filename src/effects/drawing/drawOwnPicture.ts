import { errorText } from '../../core/errorText';
import type { CompiledFrame } from '../../Loaders/sprites/SPR';
import { ownPictures } from './ownPictures';

/** The `type` of a sprite's true-colour frame. */
const TRUE_COLOR = 1;

/**
 * The app's own pictures, drawn once for all maps. They are kept as frames of sprites, so that they are drawn together
 * with all sprites.
 */
const frames = new Map<string, CompiledFrame>();

async function draw(address: string): Promise<CompiledFrame> {
    const image = new Image();
    image.src = address;
    await image.decode();
    const { naturalWidth: width, naturalHeight: height } = image;
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context) throw new Error('No 2D canvas context');
    context.drawImage(image, 0, 0);
    const data = new Uint8Array(context.getImageData(0, 0, width, height).data.buffer);
    return { type: TRUE_COLOR, width, height, originalWidth: width, originalHeight: height, data };
}

/**
 * Draws one of the app's own pictures, or returns it at once if it was drawn before. Returns false if the path is one
 * of the game's files.
 */
export function drawOwnPicture(path: string, onDrawn: (frame: CompiledFrame) => void): boolean {
    const address = ownPictures.get(path);
    const known = frames.get(path);
    if (known) {
        onDrawn(known);
    } else if (address) {
        draw(address).then(
            (frame) => {
                frames.set(path, frame);
                onDrawn(frame);
            },
            (error) => console.error(`The picture ${path} can't be drawn:`, errorText(error)),
        );
    }
    return address !== undefined;
}
