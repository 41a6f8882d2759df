import { clearMagenta } from '../../core/images/clearMagenta';

const toText = (blob: Blob) =>
    new Promise<string>((resolve, reject) => {
        const reader = new FileReader();
        reader.onload = () => resolve(String(reader.result));
        reader.onerror = () => reject(reader.error);
        reader.readAsDataURL(blob);
    });

/** The picture of a bitmap file with its magenta made transparent, as an address that any number of users can share. */
export async function keyOutBitmap(bytes: ArrayBuffer): Promise<string> {
    const bitmap = await createImageBitmap(new Blob([bytes], { type: 'image/bmp' }));
    const { width, height } = bitmap;
    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    context.drawImage(bitmap, 0, 0);
    bitmap.close();
    const image = context.getImageData(0, 0, width, height);
    if (clearMagenta(image.data)) context.putImageData(image, 0, 0);
    return toText(await canvas.convertToBlob());
}
