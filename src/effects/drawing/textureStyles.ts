import { toPowerOfTwo } from '../../core/gl/toPowerOfTwo';

export const EFFECT_TEXTURES = 'data/texture/effect/';

/** How a picture is changed and stored as a texture. The store keeps one texture for each picture and style. */
export interface TextureStyle {
    prepare(image: HTMLCanvasElement): HTMLCanvasElement;
    readonly repeatsAcross?: boolean;
    /** Whether the texture gets mipmaps, if the configuration allows them. */
    readonly usesMipmaps?: boolean;
}

/** Lays copies of the image over each other, each filling the canvas and turned about its middle. */
function redraw(image: HTMLCanvasElement, width: number, height: number, angles: readonly number[]) {
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d');
    if (!context) throw new Error('No 2D canvas context');
    for (const angle of angles) {
        context.setTransform(1, 0, 0, 1, width / 2, height / 2);
        context.rotate(angle);
        context.drawImage(image, -width / 2, -height / 2, width, height);
    }
    return canvas;
}

const stretch = (image: HTMLCanvasElement) => redraw(image, toPowerOfTwo(image.width), toPowerOfTwo(image.height), [0]);

export const ORDINARY: TextureStyle = { prepare: stretch, usesMipmaps: true };
export const REPEATED: TextureStyle = { prepare: stretch, usesMipmaps: true, repeatsAcross: true };
export const UNCHANGED: TextureStyle = { prepare: (image) => image };

/** The picture with a second copy on top, turned by 45 degrees. */
export const DOUBLED: TextureStyle = { prepare: (image) => redraw(image, image.width, image.height, [0, Math.PI / 4]) };

/** The picture as a square with this side, upside down. */
export const createTurnedStyle = (side: number): TextureStyle => ({
    prepare: (image) => redraw(image, side, side, [Math.PI]),
});
