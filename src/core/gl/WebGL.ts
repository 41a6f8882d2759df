/*
 * Finds a WebGL 2 context, links shader programs and turns pictures into textures. A program's
 * shaders are both started before anything asks for a status, and their logs are read when linking
 * fails. A texture's picture comes from `ImageLoader`, is stretched to sides that are powers of
 * two and then uploaded. The device names are cached for each context when it is made, so that
 * `detectBadWebGL` can use them later without a query.
 */
import { ImageLoader, type ImageSource, type Picture } from '../images/ImageLoader';
import { ConfigStore } from '../state/ConfigStore';
import type { ShaderProgram } from './ShaderProgram';
import { toPowerOfTwo } from './toPowerOfTwo';
import { uploadTexture } from './uploadTexture';

const CONTEXT_NAMES = ['webgl2', 'experimental-webgl2'];
const DEFAULT_OPTIONS: WebGLContextAttributes = {
    alpha: false,
    depth: true,
    stencil: false,
    antialias: true,
    premultipliedAlpha: false,
    preserveDrawingBuffer: true,
};

/**
 * Gives the context of the first name that works. A name that throws or gives null just leads to
 * the next one; null means that none worked.
 */
function findContext(canvas: HTMLCanvasElement, options: WebGLContextAttributes): WebGL2RenderingContext | null {
    for (const name of CONTEXT_NAMES) {
        try {
            const context = canvas.getContext(name, options);
            if (context) return context as WebGL2RenderingContext;
        } catch (error) {
            console.error(`WebGL::getContext() - "${name}" failed`, error);
        }
    }
    return null;
}

/**
 * The keys are weak, so a cached entry doesn't keep a discarded context alive.
 */
const deviceNames = new WeakMap<WebGL2RenderingContext, readonly string[]>();

/**
 * The vendor, renderer and version of a context. They are read only once, because each query makes the page wait until
 * the GPU has done all its work.
 */
function getDeviceNames(gl: WebGL2RenderingContext): readonly string[] {
    const known = deviceNames.get(gl);
    if (known) return known;
    const names = [gl.VENDOR, gl.RENDERER, gl.VERSION].map((name) => String(gl.getParameter(name)));
    deviceNames.set(gl, names);
    return names;
}

/**
 * Starts compiling without asking for the result, so a broken source goes unnoticed until
 * `checkShader` or the link status is read. The caller deletes the shader.
 */
function startShader(gl: WebGL2RenderingContext, source: string, type: GLenum): WebGLShader {
    const shader = gl.createShader(type);
    if (!shader) throw new Error('WebGL::CompileShader() - The context is lost');
    // GLSL ES 3 requires its version on the very first line.
    gl.shaderSource(shader, source.trimStart());
    gl.compileShader(shader);
    return shader;
}

/**
 * Throws if the shader didn't compile. The kind is read from the shader itself, so callers can
 * pass shaders in any order.
 */
function checkShader(gl: WebGL2RenderingContext, shader: WebGLShader): void {
    if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return;
    const kind = gl.getShaderParameter(shader, gl.SHADER_TYPE) === gl.VERTEX_SHADER ? 'Vertex' : 'Fragment';
    const log = gl.getShaderInfoLog(shader);
    throw new Error(`WebGL::CompileShader() - Fail to compile ${kind} shader: ${log}`);
}

/**
 * Compiles a single shader and waits for the result, unlike `createShaderProgram`, which puts the
 * wait off until linking. The caller owns the shader; a failed one is deleted before the error
 * goes on.
 */
function compileShader(gl: WebGL2RenderingContext, source: string, type: GLenum): WebGLShader {
    const shader = startShader(gl, source, type);
    try {
        checkShader(gl, shader);
    } catch (error) {
        gl.deleteShader(shader);
        throw error;
    }
    return shader;
}

/**
 * Needs a linked program, as locations are assigned by linking. Variables that the linker drops as
 * unused are absent from the records, so looking them up gives undefined.
 */
function readLocations(gl: WebGL2RenderingContext, program: WebGLProgram): ShaderProgram {
    const attribute: ShaderProgram['attribute'] = {};
    const uniform: ShaderProgram['uniform'] = {};
    for (let i = 0; i < gl.getProgramParameter(program, gl.ACTIVE_ATTRIBUTES); i++) {
        const name = gl.getActiveAttrib(program, i)?.name;
        if (name) attribute[name] = gl.getAttribLocation(program, name);
    }
    for (let i = 0; i < gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS); i++) {
        const name = gl.getActiveUniform(program, i)?.name;
        // WebGL lists an array under its first element, so `uniform vec4 uLights[4]` is found as
        // "uLights[0]". A uniform inside a block has the location null.
        if (name) uniform[name] = gl.getUniformLocation(program, name);
    }
    // The records are added to the program object itself, so the result can go straight to
    // `gl.useProgram`.
    return Object.assign(program, { attribute, uniform });
}

function createShaderProgram(gl: WebGL2RenderingContext, vertexSource: string, fragmentSource: string): ShaderProgram {
    const program = gl.createProgram();
    const shaders: WebGLShader[] = [];
    try {
        if (!program) throw new Error('WebGL::CreateShaderProgram() - The context is lost');
        shaders.push(startShader(gl, vertexSource, gl.VERTEX_SHADER));
        shaders.push(startShader(gl, fragmentSource, gl.FRAGMENT_SHADER));
        for (const shader of shaders) gl.attachShader(program, shader);
        gl.linkProgram(program);
        // Asking for a status makes the page wait for the GPU. So the shaders are checked only when the program doesn't
        // link.
        if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
            // A shader that didn't compile also makes linking fail. Its own log says more, so it
            // is thrown first; the link error below is reached when both shaders compiled.
            for (const shader of shaders) checkShader(gl, shader);
            throw new Error(`WebGL::CreateShaderProgram() - Fail to link shaders : ${gl.getProgramInfoLog(program)}`);
        }
        return readLocations(gl, program);
    } catch (error) {
        console.error('Critical WebGL Shader Error:', error);
        // Deleting the program also detaches its shaders, so the deletion below really frees them.
        // WebGL ignores null here, as when the context is lost.
        gl.deleteProgram(program);
        throw error;
    } finally {
        // The shaders can be deleted at once: WebGL keeps them as long as their program.
        for (const shader of shaders) gl.deleteShader(shader);
    }
}

/**
 * Scales the picture instead of padding it, so texture coordinates from 0 to 1 still cover it all:
 * 100 × 64 becomes 128 × 64. A picture that fits already is returned itself, without a copy.
 */
function stretchToPowersOfTwo(picture: Picture): Picture {
    const [width, height] = [toPowerOfTwo(picture.width), toPowerOfTwo(picture.height)];
    if (width === picture.width && height === picture.height) return picture;
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d');
    if (!context) throw new Error('No 2D canvas context');
    context.drawImage(picture, 0, 0, width, height);
    return canvas;
}

/**
 * The mipmap setting is read for each texture, so a change affects textures made afterwards.
 */
function createTexture(gl: WebGL2RenderingContext, picture: Picture): WebGLTexture {
    return uploadTexture(gl, stretchToPowersOfTwo(picture), {
        filter: gl.LINEAR,
        hasMipmaps: ConfigStore.get('enableMipmap', false),
    });
}

/** Creates contexts, shader programs, and textures from images. */
export const WebGL = {
    compileShader,
    createShaderProgram,
    toPowerOfTwo,

    getContext(canvas: HTMLCanvasElement, options = DEFAULT_OPTIONS): WebGL2RenderingContext {
        // The caller's options come last and can override the power preference. They replace the
        // default options as a whole: with `{ alpha: true }`, `preserveDrawingBuffer` falls back
        // to the browser's default.
        const context = findContext(canvas, { powerPreference: 'high-performance', ...options });
        if (!context) throw new Error('WebGL::getContext() - WebGL2 is required but not available.');
        // A new context has nothing to do yet, so its names can be read without a wait.
        if (!context.isContextLost()) getDeviceNames(context);
        return context;
    },

    /**
     * Makes a texture of an image. If the image can't be loaded, the callback is never called. The caller frees the
     * texture.
     */
    texture<Extra extends unknown[]>(
        gl: WebGL2RenderingContext,
        source: ImageSource | ImageBitmap,
        callback: (texture: WebGLTexture, ...extra: Extra) => void,
        ...extra: Extra
    ): void {
        // Decoded images and TGA bytes call back before `texture` returns, addresses later.
        // Callers can't rely on either order, and the context may be lost by the time an address
        // has loaded.
        ImageLoader.loadTexture(source, (picture) => {
            if (!picture) return;
            if (gl.isContextLost()) {
                console.warn('WebGL::texture - context lost, skipping texture creation');
                return;
            }
            // This also covers the callback: an error thrown there is logged and doesn't reach the
            // loader.
            try {
                callback(createTexture(gl, picture), ...extra);
            } catch (error) {
                console.error('WebGL::texture creation error:', error);
            }
        });
    },

    isWebGL2(gl: unknown): gl is WebGL2RenderingContext {
        // Where the class doesn't exist, `instanceof` alone would throw a ReferenceError.
        return typeof WebGL2RenderingContext !== 'undefined' && gl instanceof WebGL2RenderingContext;
    },

    /** Whether this is the one graphics setup on which post-processing fails. */
    detectBadWebGL(gl: WebGL2RenderingContext): boolean {
        const [vendor, renderer, version] = getDeviceNames(gl);
        const browser = navigator.userAgent;
        // Edge and Opera also call themselves Chrome in their user agents, so their own marks,
        // "Edg" and "OPR", rule them out.
        const isChrome = /chrome|chromium/i.test(browser) && !/edg|opr/i.test(browser);
        if (!/swiftshader/i.test(renderer) || !/intel/i.test(vendor) || !isChrome) return false;
        console.warn('[WebGL] PostProcessing disabled due to WebGL compatibility issue:', {
            reason: 'Intel + Chrome + SwiftShader',
            vendor,
            renderer,
            version,
        });
        return true;
    },
};
