import { createPaletteTexture } from '../../core/gl/createPaletteTexture';
import { uploadTexture } from '../../core/gl/uploadTexture';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';

const TYPE_RGBA = 1;

/** Gives every frame its texture, and the sprite its palette's when it has indexed frames. */
export function createSpriteTextures(gl: WebGL2RenderingContext, sprite: CompiledSprite): void {
    for (const frame of sprite.frames) {
        // Palette indices must not be blended with their neighbours.
        const isSmooth = frame.type === TYPE_RGBA && !GraphicsPreferences.pixelPerfectSprites;
        frame.texture = uploadTexture(gl, frame, { filter: isSmooth ? gl.LINEAR : gl.NEAREST });
    }
    if (sprite.rgba_index !== 0 && sprite.palette) sprite.texture = createPaletteTexture(gl, sprite.palette);
}
