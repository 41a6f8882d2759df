import { clearMagenta } from '../../core/images/clearMagenta';
import { Targa } from '../../core/images/Targa';

/** Keeps the colours as they are in the file, because a texture's half-transparent colours must not become darker. */
const AS_STORED: ImageBitmapOptions = { premultiplyAlpha: 'none', colorSpaceConversion: 'none' };

const toText = (blob: Blob) =>
    new Promise<string>((resolve, reject) => {
        const reader = new FileReader();
        reader.onload = () => resolve(String(reader.result));
        reader.onerror = () => reject(reader.error);
        reader.readAsDataURL(blob);
    });

/** Draws a picture and makes its magenta transparent. Returns the pixels and their canvas. */
async function readKeyed(bytes: ArrayBuffer, mediaType: string) {
    const bitmap = await createImageBitmap(new Blob([bytes], { type: mediaType }), AS_STORED);
    const { width, height } = bitmap;
    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    context.drawImage(bitmap, 0, 0);
    bitmap.close();
    const image = context.getImageData(0, 0, width, height);
    clearMagenta(image.data);
    return { context, image };
}

/** Makes a bitmap's magenta transparent. The result is a "data:" address, which any number of users can share. */
export async function keyOutBitmap(bytes: ArrayBuffer): Promise<string> {
    const { context, image } = await readKeyed(bytes, 'image/bmp');
    context.putImageData(image, 0, 0);
    return toText(await context.canvas.convertToBlob());
}

/** Decodes a texture so that it can be uploaded. Doing this in the worker keeps the page free: a map has hundreds. */
export async function decodeTexture(bytes: ArrayBuffer, mediaType: string): Promise<ImageBitmap> {
    return createImageBitmap((await readKeyed(bytes, mediaType)).image, AS_STORED);
}

export function decodeTarga(bytes: ArrayBuffer): Promise<ImageBitmap> {
    const targa = new Targa();
    targa.load(bytes);
    const image = targa.getImageData();
    // Invisible pixels can have any colour. When the texture is smoothed, it would show at the edges, for example of
    // leaves.
    const { data } = image;
    for (let i = 3; i < data.length; i += 4) if (data[i] === 0) data.fill(0, i - 3, i);
    return createImageBitmap(image, AS_STORED);
}
