/*
 * Turns a guild emblem into a texture for one flag. The image is painted on a 2D canvas that the
 * flags share, its pixels are coarsened to 16 levels a channel, and the result is uploaded into
 * the flag's own texture. The image shown last is remembered, so calling this for every frame
 * costs nothing until another image comes.
 */
import { type Texels, uploadTexture } from '../../core/gl/uploadTexture';

const TEXTURE_SIZE = 32;
const EMBLEM_SIZE = 24;
/** Turns one of 16 levels into a value from 0 to 255. */
const LEVEL_STEP = 17;

let context: CanvasRenderingContext2D | null = null;

function paintEmblem(image: CanvasImageSource): Texels {
    if (!context) {
        const canvas = document.createElement('canvas');
        canvas.width = canvas.height = TEXTURE_SIZE;
        context = canvas.getContext('2d', { willReadFrequently: true });
        if (!context) throw new Error('No 2D canvas context');
    }
    context.imageSmoothingEnabled = false;
    context.clearRect(0, 0, TEXTURE_SIZE, TEXTURE_SIZE);
    context.drawImage(image, 0, 0, EMBLEM_SIZE, EMBLEM_SIZE);
    const { data } = context.getImageData(0, 0, TEXTURE_SIZE, TEXTURE_SIZE);
    // A value of 47 becomes 2 * 17 = 34, and 255 becomes 15 * 17 = 255, so full brightness is
    // kept.
    const levels = Uint8Array.from(data, (value) => (value >> 4) * LEVEL_STEP);
    return { width: TEXTURE_SIZE, height: TEXTURE_SIZE, data: levels };
}

/** The guild emblem on one flag. */
export class EmblemTexture {
    texture: WebGLTexture | undefined;
    private image: CanvasImageSource | null = null;

    /** Sets the emblem. Null deletes the texture. */
    show(gl: WebGL2RenderingContext, image: CanvasImageSource | null): void {
        if (image === this.image) return;
        this.image = image;
        if (image) {
            this.texture = uploadTexture(gl, paintEmblem(image), { filter: gl.LINEAR, texture: this.texture });
        } else if (this.texture) {
            gl.deleteTexture(this.texture);
            this.texture = undefined;
        }
    }

    forgetContext(): void {
        this.texture = undefined;
        // Without this, the same image would count as already shown and never reach the new
        // context.
        this.image = null;
    }
}
