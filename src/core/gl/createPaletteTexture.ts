import { uploadTexture } from './uploadTexture';

const PALETTE_COLORS = 256;

/** The colours of a palette as a texture one texel high, which the caller frees. */
export function createPaletteTexture(gl: WebGL2RenderingContext, palette: Uint8Array, hasMipmaps = false) {
    const colors = { width: PALETTE_COLORS, height: 1, data: palette };
    return uploadTexture(gl, colors, { filter: gl.NEAREST, wrap: gl.REPEAT, hasMipmaps });
}
