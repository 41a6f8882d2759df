/**
 * Pixels from the top row down: one byte each for palette indices, or four for red, green, blue and alpha. Null gives
 * an empty texture.
 */
export interface Texels {
    readonly width: number;
    readonly height: number;
    readonly data: Uint8Array | null;
}

interface TextureSettings {
    /** `gl.NEAREST` or `gl.LINEAR`, for enlarging and for shrinking. */
    readonly filter: GLenum;
    /** `gl.CLAMP_TO_EDGE` by default. */
    readonly wrap?: GLenum;
    /** The wrapping from top to bottom, if it differs from `wrap`. */
    readonly wrapDown?: GLenum;
    /** Whether the texture has mipmaps for drawing it smaller. */
    readonly hasMipmaps?: boolean;
    /** The texture to fill. Without one, a new texture is created, which the caller frees. */
    readonly texture?: WebGLTexture;
}

/** Sets WebGL to upload pixels unchanged: rows without padding, not flipped, not multiplied by alpha. */
export function resetUnpacking(gl: WebGL2RenderingContext): void {
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 1);
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
}

function upload(gl: WebGL2RenderingContext, source: Texels | TexImageSource): void {
    if (!('data' in source)) {
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, source);
        return;
    }
    const { width, height, data } = source;
    const [internalFormat, format] = data?.length === width * height ? [gl.R8, gl.RED] : [gl.RGBA, gl.RGBA];
    gl.texImage2D(gl.TEXTURE_2D, 0, internalFormat, width, height, 0, format, gl.UNSIGNED_BYTE, data);
}

/** Fills a 2D texture, and leaves the texture bound that was bound before, so that it may run between two draws. */
export function uploadTexture(
    gl: WebGL2RenderingContext,
    source: Texels | TexImageSource,
    {
        filter,
        wrap = gl.CLAMP_TO_EDGE,
        wrapDown = wrap,
        hasMipmaps = false,
        texture = gl.createTexture(),
    }: TextureSettings,
): WebGLTexture {
    const bound: WebGLTexture | null = gl.getParameter(gl.TEXTURE_BINDING_2D);
    gl.bindTexture(gl.TEXTURE_2D, texture);
    resetUnpacking(gl);
    upload(gl, source);
    const shrinkMipmapped = filter === gl.NEAREST ? gl.NEAREST_MIPMAP_LINEAR : gl.LINEAR_MIPMAP_LINEAR;
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, filter);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, hasMipmaps ? shrinkMipmapped : filter);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, wrap);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, wrapDown);
    if (hasMipmaps) {
        gl.generateMipmap(gl.TEXTURE_2D);
    }
    gl.bindTexture(gl.TEXTURE_2D, bound);
    return texture;
}
