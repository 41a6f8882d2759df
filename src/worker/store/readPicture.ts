import { clearMagenta } from '../../core/images/clearMagenta';
import { Targa } from '../../core/images/Targa';

/** As the files have them: a texture's half-transparent colours must not be darkened. */
const AS_STORED: ImageBitmapOptions = { premultiplyAlpha: 'none', colorSpaceConversion: 'none' };

const toText = (blob: Blob) =>
    new Promise<string>((resolve, reject) => {
        const reader = new FileReader();
        reader.onload = () => resolve(String(reader.result));
        reader.onerror = () => reject(reader.error);
        reader.readAsDataURL(blob);
    });

/** The pixels of a picture with its magenta made transparent, and the canvas that has lent them. */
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

/** An address that any number of users can share. */
export async function keyOutBitmap(bytes: ArrayBuffer): Promise<string> {
    const { context, image } = await readKeyed(bytes, 'image/bmp');
    context.putImageData(image, 0, 0);
    return toText(await context.canvas.convertToBlob());
}

/** A texture, ready to be uploaded: the page has better things to do than to decode a map's hundreds. */
export async function decodeTexture(bytes: ArrayBuffer, mediaType: string): Promise<ImageBitmap> {
    return createImageBitmap((await readKeyed(bytes, mediaType)).image, AS_STORED);
}

export function decodeTarga(bytes: ArrayBuffer): Promise<ImageBitmap> {
    const targa = new Targa();
    targa.load(bytes);
    const image = targa.getImageData();
    // Files keep any colour under what is fully transparent. Smoothed, it would shine around the leaves.
    const { data } = image;
    for (let i = 3; i < data.length; i += 4) if (data[i] === 0) data.fill(0, i - 3, i);
    return createImageBitmap(image, AS_STORED);
}
