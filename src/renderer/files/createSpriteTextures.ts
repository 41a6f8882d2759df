import { createPaletteTexture } from '../../core/gl/createPaletteTexture';
import { uploadTexture } from '../../core/gl/uploadTexture';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';

const TYPE_RGBA = 1;

/** Creates a texture for every frame and, if frames use it, for the palette. */
export function createSpriteTextures(gl: WebGL2RenderingContext, sprite: CompiledSprite): void {
    for (const frame of sprite.frames) {
        // Only colours can be smoothed: a mixture of two palette indexes would be a third, unrelated colour.
        const isSmooth = frame.type === TYPE_RGBA && !GraphicsPreferences.pixelPerfectSprites;
        frame.texture = uploadTexture(gl, frame, { filter: isSmooth ? gl.LINEAR : gl.NEAREST });
    }
    if (sprite.rgba_index !== 0 && sprite.palette) sprite.texture = createPaletteTexture(gl, sprite.palette);
}
