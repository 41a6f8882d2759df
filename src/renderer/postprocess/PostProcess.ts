import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';

const PERFORMANCE_SCALE = 0.75;

/** A picture in memory that effects draw into and read from. */
export interface RenderTarget {
    readonly framebuffer: WebGLFramebuffer;
    readonly texture: WebGLTexture;
    /** The depth buffer. */
    readonly rbo: WebGLRenderbuffer;
    readonly width: number;
    readonly height: number;
}

/** An effect over the whole picture of the scene. */
export interface PostProcessPass {
    program(): ShaderProgram | undefined;
    /** Whether the effect is switched on. */
    isActive(): boolean;
    init(gl: WebGL2RenderingContext): void;
    /**
     * Applies the effect to the source picture. The result is drawn into the target, or onto the screen if there is no
     * target.
     */
    render(gl: WebGL2RenderingContext, source: WebGLTexture, target: RenderTarget | undefined): void;
    clean(gl: WebGL2RenderingContext): void;
    /** Creates the effect's own pictures again for a new size of the scene. */
    recreateFbo?(gl: WebGL2RenderingContext, width: number, height: number): void;
    setActive?(isActive: boolean): void;
}

const OPERATIONS = ['program', 'isActive', 'init', 'render', 'clean'] as const;

let registered: PostProcessPass[] = [];
/** The effects that run in the current frame. */
let active: PostProcessPass[] = [];
let readTarget: RenderTarget | undefined;
let writeTarget: RenderTarget | undefined;

/** The scene's resolution, as a part of the drawing buffer's width and height. */
export const getSceneScale = () => (GraphicsPreferences.performanceMode ? PERFORMANCE_SCALE : 1);

/** Deletes a picture. Objects of a lost context may not be deleted in the new one. */
export function deleteRenderTarget(gl: WebGL2RenderingContext, target: RenderTarget | undefined): void {
    if (!target) return;
    if (gl.isTexture(target.texture)) gl.deleteTexture(target.texture);
    if (gl.isRenderbuffer(target.rbo)) gl.deleteRenderbuffer(target.rbo);
    if (gl.isFramebuffer(target.framebuffer)) gl.deleteFramebuffer(target.framebuffer);
}

function deleteTargets(gl: WebGL2RenderingContext): void {
    deleteRenderTarget(gl, readTarget);
    deleteRenderTarget(gl, writeTarget);
    readTarget = writeTarget = undefined;
}

function createColourTexture(gl: WebGL2RenderingContext, width: number, height: number): WebGLTexture {
    const texture = gl.createTexture();
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGB, width, height, 0, gl.RGB, gl.UNSIGNED_BYTE, null);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
    return texture;
}

/** Draws the scene through all effects that are switched on. */
export const PostProcess = {
    register(pass: PostProcessPass, gl: WebGL2RenderingContext): void {
        if (OPERATIONS.some((operation) => typeof pass[operation] !== 'function')) {
            console.error('[PostProcess] Incorrect modular Post-Process format registered - please Fix');
            return;
        }
        registered.push(pass);
        pass.init(gl);
    },

    /** Starts a frame: what is drawn next goes to the first effect, or to the screen when there is none. */
    prepare(gl: WebGL2RenderingContext): void {
        active.length = 0;
        for (const pass of registered) {
            // An effect whose program couldn't be built would leave the picture black.
            if (pass.isActive() && pass.program()) active.push(pass);
        }
        if (active.length > 0) PostProcess.validateBuffers(gl);
        const isOffScreen = active.length > 0 && readTarget !== undefined;
        PostProcess.beforeRenderPass(gl, isOffScreen ? writeTarget : undefined);
    },

    /** Runs the passes over the scene; the last one draws onto the screen. */
    render(gl: WebGL2RenderingContext): void {
        if (!readTarget || !writeTarget) return;
        for (let i = 0; i < active.length; i++) {
            PostProcess.swapBuffers();
            active[i].render(gl, readTarget.texture, i < active.length - 1 ? writeTarget : undefined);
        }
    },

    beforeRenderPass(gl: WebGL2RenderingContext, target: RenderTarget | undefined): void {
        gl.bindFramebuffer(gl.FRAMEBUFFER, target?.framebuffer ?? null);
        gl.viewport(0, 0, target?.width ?? gl.drawingBufferWidth, target?.height ?? gl.drawingBufferHeight);
        gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    },

    afterRenderPass(gl: WebGL2RenderingContext): void {
        gl.useProgram(null);
        gl.bindBuffer(gl.ARRAY_BUFFER, null);
        gl.bindFramebuffer(gl.FRAMEBUFFER, null);
        gl.bindTexture(gl.TEXTURE_2D, null);
    },

    swapBuffers(): void {
        [readTarget, writeTarget] = [writeTarget, readTarget];
    },

    /** Creates the pictures for the effects if they are missing or the size of the scene has changed. */
    validateBuffers(gl: WebGL2RenderingContext): void {
        const width = Math.floor(gl.drawingBufferWidth * getSceneScale());
        const height = Math.floor(gl.drawingBufferHeight * getSceneScale());
        if (readTarget?.width === width && readTarget.height === height) return;
        readTarget = PostProcess.createFbo(gl, width, height, readTarget);
        writeTarget = PostProcess.createFbo(gl, width, height, writeTarget);
    },

    /** Creates everything again after a lost context was restored. */
    restartModules(gl: WebGL2RenderingContext): void {
        for (const pass of registered) {
            pass.clean(gl);
            pass.init(gl);
        }
        active.length = 0;
        deleteTargets(gl);
    },

    recreateFbo(gl: WebGL2RenderingContext, width: number, height: number): void {
        const scale = getSceneScale();
        if (readTarget) {
            readTarget = PostProcess.createFbo(gl, width, height, readTarget, scale);
            writeTarget = PostProcess.createFbo(gl, width, height, writeTarget, scale);
        }
        for (const pass of registered) pass.recreateFbo?.(gl, Math.floor(width * scale), Math.floor(height * scale));
    },

    clean(gl: WebGL2RenderingContext): void {
        for (const pass of registered) pass.clean(gl);
        registered = [];
        active = [];
        deleteTargets(gl);
        gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    },

    /** Returns the old picture if it has the wanted size, or else a new one. Undefined when it can't be created. */
    createFbo(
        gl: WebGL2RenderingContext,
        width: number,
        height: number,
        oldTarget: RenderTarget | undefined,
        scale = 1,
    ): RenderTarget | undefined {
        const targetWidth = Math.floor(width * scale);
        const targetHeight = Math.floor(height * scale);
        if (oldTarget?.width === targetWidth && oldTarget.height === targetHeight) return oldTarget;
        return PostProcess.createFramebuffer(gl, targetWidth, targetHeight, oldTarget);
    },

    createFramebuffer(
        gl: WebGL2RenderingContext,
        width: number,
        height: number,
        oldTarget: RenderTarget | undefined,
    ): RenderTarget | undefined {
        deleteRenderTarget(gl, oldTarget);
        const framebuffer = gl.createFramebuffer();
        const rbo = gl.createRenderbuffer();
        const texture = createColourTexture(gl, width, height);
        const target = { framebuffer, texture, rbo, width, height };
        gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
        gl.bindRenderbuffer(gl.RENDERBUFFER, rbo);
        // With only 16 bits, water and the shore behind it would get the same depth.
        gl.renderbufferStorage(gl.RENDERBUFFER, gl.DEPTH_COMPONENT24, width, height);
        gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.RENDERBUFFER, rbo);
        const status = gl.checkFramebufferStatus(gl.FRAMEBUFFER);
        gl.bindFramebuffer(gl.FRAMEBUFFER, null);
        gl.bindTexture(gl.TEXTURE_2D, null);
        gl.bindRenderbuffer(gl.RENDERBUFFER, null);
        if (status === gl.FRAMEBUFFER_COMPLETE) return target;
        console.error(
            'WebGL::createFramebuffer failed (likely OOM or context loss):',
            new Error(`WebGL::createFramebuffer() - Incomplete Framebuffer! Status: ${status}`),
        );
        deleteRenderTarget(gl, target);
        return undefined;
    },
};
