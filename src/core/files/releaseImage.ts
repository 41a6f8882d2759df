/** Whether the content is a decoded image. Workers and tests may lack the type `ImageBitmap`. */
export const isDecoded = (content: unknown): content is ImageBitmap =>
    'ImageBitmap' in globalThis && content instanceof ImageBitmap;

/** Frees a "blob:" address or a decoded image. Other content needs no freeing. */
export function releaseImage(content: unknown): void {
    if (typeof content === 'string' && content.startsWith('blob:')) URL.revokeObjectURL(content);
    else if (isDecoded(content)) content.close();
}
