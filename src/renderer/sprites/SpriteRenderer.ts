import type { ReadonlyMat4 } from 'gl-matrix';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { Camera } from '../camera/Camera';
import { type CanvasFrame, getTintedFrameCanvas, type TintedFrameCache } from './getTintedFrameCanvas';
import { type BatchState, SpriteBatch } from './SpriteBatch';
import { SpriteProgram } from './SpriteProgram';
import type { Fog } from './SpriteView';

const DEFAULT_SIZE = 5;
/** The distance in pixels between a character's feet and the middle of its cell. Canvases are bound at the feet. */
const CANVAS_LIFT = 17.5;
const DEGREE = Math.PI / 180;

interface SpriteImage {
    texture: WebGLTexture | null;
    /** The palette's texture, for a frame that uses a palette. */
    palette: WebGLTexture | null;
    /** The size of the grid on which a frame with a palette is smoothed: twice the width and height of its texture. */
    readonly size: Float32Array;
    /** The frame's sprite, or null if the frame must not be drawn from the atlas. */
    spr: CompiledSprite | null;
    frame: CompiledFrame | null;
}

const state: BatchState = { depthTest: true, depthMask: true, blendOne: undefined };
const canvasOrigin = new Int16Array(2);
const tintedFrames: TintedFrameCache = new WeakMap();
let scene: WebGL2RenderingContext | undefined;
let program: SpriteProgram | undefined;
let programContext: WebGL2RenderingContext | undefined;
let canvasContext: CanvasRenderingContext2D | undefined;

function getProgram(gl: WebGL2RenderingContext): SpriteProgram {
    if (!program || programContext !== gl) {
        program = new SpriteProgram(gl);
        programContext = gl;
    }
    return program;
}

function setDepth(depthTest: boolean, depthMask: boolean): void {
    state.depthTest = depthTest;
    state.depthMask = depthMask;
    // While sprites are collected in a batch, it stores the depth settings with each sprite and applies them when it
    // draws.
    if (!scene || SpriteBatch.active) {
        return;
    }
    if (depthTest) {
        scene.enable(scene.DEPTH_TEST);
    } else {
        scene.disable(scene.DEPTH_TEST);
    }
    scene.depthMask(depthMask);
}

function renderToScene(blend?: boolean): void {
    if (!scene || !program || !SpriteRenderer.image.texture || SpriteRenderer.color[3] === 0) {
        return;
    }
    if (SpriteBatch.active) {
        state.blendOne = blend ?? state.blendOne;
        SpriteBatch.recordInstance(state);
        return;
    }
    if (blend !== undefined) {
        scene.blendFunc(scene.SRC_ALPHA, blend ? scene.ONE : scene.ONE_MINUS_SRC_ALPHA);
    }
    program.draw(SpriteRenderer);
    SpriteRenderer.zIndex++;
}

function renderToCanvas(): void {
    const { sprite, palette, color, size, offset, angle } = SpriteRenderer;
    if (!canvasContext || !sprite || sprite.width <= 0 || sprite.height <= 0) {
        return;
    }
    const width = Math.trunc(Math.abs(size[0]));
    const height = Math.trunc(Math.abs(size[1]));
    const picture = getTintedFrameCanvas(tintedFrames, sprite, palette, color);
    canvasContext.save();
    canvasContext.translate(
        Math.trunc(canvasOrigin[0] + offset[0]),
        Math.trunc(canvasOrigin[1] + offset[1] - CANVAS_LIFT),
    );
    canvasContext.rotate(angle * DEGREE);
    canvasContext.scale(size[0] < 0 ? -1 : 1, size[1] < 0 ? -1 : 1);
    canvasContext.drawImage(picture, -Math.ceil(width / 2), -Math.ceil(height / 2), width, height);
    canvasContext.restore();
}

/**
 * Draws all sprite frames, into the scene or into a window's canvas. Callers set these fields and then call `render`.
 */
export class SpriteRenderer {
    /**
     * Draws a sprite with the current values: true blends additively, false normally. `bind3DContext` and
     * `bind2DContext` choose where.
     */
    static render: (blend?: boolean) => void = () => {};

    /** The brightness. */
    static shadow = 1;
    /** The rotation in degrees, clockwise on the screen. */
    static angle = 0;
    /** How far the sprite is moved towards the camera. */
    static depth = 0;
    /** The sprite's cell x and y, and its height. */
    static position = new Float32Array(3);
    static color = new Float32Array(4);
    /** The width and height in sprite pixels. A negative one mirrors the sprite. */
    static size = new Float32Array(2);
    /** The distance from the position to the picture's centre in sprite pixels; y grows downwards. */
    static offset = new Float32Array(2);
    static readonly image: SpriteImage = {
        texture: null,
        palette: null,
        size: new Float32Array(2),
        spr: null,
        frame: null,
    };
    /** Whether the sprite is drawn before all others of the batch, as shadows are. */
    static shadowQueue = false;
    /** The frame to draw on canvases. */
    static sprite: CanvasFrame | null = null;
    /** The colours of the palette, for drawing on canvases. */
    static palette: Uint8Array | null = null;
    static disableDepthCorrection = false;
    /** Whether the depth correction may also move the sprite's lower part away from the camera. */
    static ignoreDepthMinCap = false;
    static xSize = DEFAULT_SIZE;
    static ySize = DEFAULT_SIZE;
    /** Raised by one with each sprite, so that later ones lie in front. */
    static zIndex = 0;

    static get gl(): WebGL2RenderingContext | undefined {
        return scene;
    }

    static get is2D(): boolean {
        return SpriteRenderer.render === renderToCanvas;
    }

    static init(gl: WebGL2RenderingContext): void {
        getProgram(gl);
        SpriteBatch.enabled = ConfigStore.get<unknown>('spriteBatching', true) !== false;
    }

    static bind3DContext(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
    ): void {
        if (SpriteBatch.active) {
            SpriteRenderer.flushBatch();
            SpriteBatch.invalidate();
        }
        SpriteBatch.setFrame(modelView, projection, fog, Camera.zoom);
        getProgram(gl).bind(SpriteBatch.view);
        SpriteRenderer.render = renderToScene;
        SpriteRenderer.xSize = SpriteRenderer.ySize = DEFAULT_SIZE;
        scene = gl;
        state.depthMask = true;
    }

    static unbind(gl: WebGL2RenderingContext): void {
        getProgram(gl).unbind();
    }

    /** Starts drawing into a window's canvas. The point is where a character's feet stand. */
    static bind2DContext(context: CanvasRenderingContext2D, x: number, y: number): void {
        canvasContext = context;
        canvasOrigin[0] = x;
        canvasOrigin[1] = y;
        SpriteRenderer.render = renderToCanvas;
        SpriteRenderer.xSize = SpriteRenderer.ySize = DEFAULT_SIZE;
    }

    /**
     * Draws a finished picture instead of `sprite` into a window's canvas. Returns false while sprites go to the scene;
     * then the caller must draw it.
     */
    static renderCanvas(canvas: HTMLCanvasElement): boolean {
        if (!canvasContext || !SpriteRenderer.is2D) {
            return false;
        }
        const { size, offset, angle } = SpriteRenderer;
        const width = Math.abs(size[0]);
        const height = Math.abs(size[1]);
        canvasContext.save();
        canvasContext.translate(canvasOrigin[0] + offset[0], canvasOrigin[1] + offset[1] - CANVAS_LIFT);
        canvasContext.rotate(angle * DEGREE);
        canvasContext.scale(Math.sign(size[0]) || 1, Math.sign(size[1]) || 1);
        canvasContext.drawImage(canvas, -width / 2, -height / 2, width, height);
        canvasContext.restore();
        return true;
    }

    /** Runs a function with these depth settings, then restores the old ones. */
    static runWithDepth(
        depthTest: boolean,
        depthWrite: boolean,
        disableDepthCorrection: boolean,
        action: () => void,
    ): void {
        if (!scene) {
            action();
            return;
        }
        const oldDepthTest = state.depthTest;
        const oldDepthMask = state.depthMask;
        const oldDisable = SpriteRenderer.disableDepthCorrection;
        setDepth(depthTest, depthWrite);
        SpriteRenderer.disableDepthCorrection = disableDepthCorrection;
        try {
            action();
        } finally {
            setDepth(oldDepthTest, oldDepthMask);
            SpriteRenderer.disableDepthCorrection = oldDisable;
        }
    }

    /** Starts collecting sprites, which are drawn together at `endBatch`. */
    static beginBatch(gl: WebGL2RenderingContext): void {
        if (SpriteBatch.open(gl, state)) {
            state.blendOne = undefined;
        }
    }

    /** Draws the collected sprites. Must be called before another program draws in between. */
    static flushBatch(): void {
        if (SpriteBatch.active) {
            SpriteBatch.flush(state);
            program?.use();
        }
    }

    static endBatch(): void {
        if (SpriteBatch.active) {
            SpriteBatch.close(state);
            program?.use();
        }
    }

    /** Forgets the program and its buffer, which were lost with the context. They are created again at the next use. */
    static contextRestored(): void {
        program = programContext = undefined;
    }
}
