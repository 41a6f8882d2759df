import { errorText } from '../errorText';
import { clearMagenta } from './clearMagenta';
import { createGifSheet, type SpriteSheet } from './createGifSheet';
import { Targa } from './Targa';

/** The bytes of a TGA, or the address of an image that the browser decodes. */
export type ImageSource = Uint8Array | ArrayBuffer | string | null | undefined;

/** Something that can be drawn and uploaded. */
export type Picture = HTMLCanvasElement | ImageBitmap;

/** Called with the canvas as `this`. There is a canvas only when `isLoaded` is true. */
type ImageCallback<Canvas extends HTMLCanvasElement, Extra extends unknown[]> = (
    this: Canvas,
    isLoaded: boolean,
    ...extra: Extra
) => void;

const NO_CANVAS = undefined as never;

function readTarga(bytes: Uint8Array | ArrayBuffer): HTMLCanvasElement {
    const targa = new Targa();
    targa.load(bytes);
    return targa.getCanvas();
}

async function readAddress(address: string): Promise<HTMLCanvasElement> {
    const image = new Image();
    image.src = address;
    await image.decode();
    const canvas = document.createElement('canvas');
    canvas.width = image.naturalWidth;
    canvas.height = image.naturalHeight;
    canvas.getContext('2d', { willReadFrequently: true })?.drawImage(image, 0, 0);
    removeMagenta(canvas);
    return canvas;
}

/** Makes magenta, the game's transparent colour, transparent in place. */
function removeMagenta(canvas: HTMLCanvasElement): void {
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context || canvas.width === 0 || canvas.height === 0) return;
    const image = context.getImageData(0, 0, canvas.width, canvas.height);
    if (clearMagenta(image.data)) context.putImageData(image, 0, 0);
}

/** Turns the game's images into canvases on which its transparent colour is transparent. */
export const ImageLoader = {
    removeMagenta,

    /** Loads an image: TGA bytes at once, an address in the background. The caller frees a "blob:" address. */
    load<Extra extends unknown[]>(
        source: ImageSource,
        callback: ImageCallback<HTMLCanvasElement, Extra>,
        ...extra: Extra
    ): void {
        const fail = (error: unknown) => {
            console.error(errorText(error));
            callback.call(NO_CANVAS, false, ...extra);
        };
        if (!source) {
            callback.call(NO_CANVAS, false, ...extra);
        } else if (typeof source === 'string') {
            readAddress(source).then((canvas) => callback.call(canvas, true, ...extra), fail);
        } else {
            let canvas: HTMLCanvasElement;
            try {
                canvas = readTarga(source);
            } catch (error) {
                fail(error);
                return;
            }
            callback.call(canvas, true, ...extra);
        }
    },

    /** Loads a texture, which the file worker may have decoded already. The callback gets undefined when that fails. */
    loadTexture(source: ImageSource | ImageBitmap, callback: (picture: Picture | undefined) => void): void {
        if (source instanceof ImageBitmap) callback(source);
        else
            ImageLoader.load(source, function (isLoaded) {
                callback(isLoaded ? this : undefined);
            });
    },

    /** Draws the frames of an animated GIF in rows on one canvas. */
    processGifToSpriteSheet<Extra extends unknown[]>(
        bytes: Uint8Array | ArrayBuffer,
        callback: ImageCallback<SpriteSheet, Extra>,
        ...extra: Extra
    ): void {
        let sheet: SpriteSheet;
        try {
            sheet = createGifSheet(bytes);
            removeMagenta(sheet);
        } catch (error) {
            console.error('ImageLoader::processGifToSpriteSheet() - Invalid GIF', error);
            callback.call(NO_CANVAS, false, ...extra);
            return;
        }
        callback.call(sheet, true, ...extra);
    },
};
