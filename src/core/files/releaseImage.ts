/** A worker or a test may lack the type. */
export const isDecoded = (content: unknown): content is ImageBitmap =>
    'ImageBitmap' in globalThis && content instanceof ImageBitmap;

/** Frees what a "blob:" address or a decoded image holds; any other content has nothing to free. */
export function releaseImage(content: unknown): void {
    if (typeof content === 'string' && content.startsWith('blob:')) URL.revokeObjectURL(content);
    else if (isDecoded(content)) content.close();
}
