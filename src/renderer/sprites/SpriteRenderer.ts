import type { ReadonlyMat4 } from 'gl-matrix';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { Camera } from '../camera/Camera';
import { type CanvasFrame, getTintedFrameCanvas, type TintedFrameCache } from './getTintedFrameCanvas';
import { type BatchState, SpriteBatch } from './SpriteBatch';
import { SpriteProgram } from './SpriteProgram';
import type { Fog } from './SpriteView';

const DEFAULT_SIZE = 5;
/** Canvases are bound at a character's feet, half a cell below the middle of its cell. */
const CANVAS_LIFT = 17.5;
const DEGREE = Math.PI / 180;

interface SpriteImage {
    texture: WebGLTexture | null;
    /** The palette's texture, for an indexed frame. */
    palette: WebGLTexture | null;
    /** The grid that an indexed frame is smoothed on: twice the sides of its texture. */
    readonly size: Float32Array;
    /** Given only where the frame may be drawn from the atlas. */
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
    // An open batch keeps the state with every sprite, and sets it as it draws.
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

/** The one state through which every sprite frame is drawn, into the scene or into a window's canvas. */
export class SpriteRenderer {
    /** Draws the current state; true blends additively, false normally. Binding a target sets it. */
    static render: (blend?: boolean) => void = () => {};

    /** Brightness. */
    static shadow = 1;
    /** Degrees, clockwise on the screen. */
    static angle = 0;
    /** Brings the sprite nearer to the camera. */
    static depth = 0;
    /** Cell x, cell y, height. */
    static position = new Float32Array(3);
    static color = new Float32Array(4);
    /** Sprite pixels; a negative side is mirrored. */
    static size = new Float32Array(2);
    /** Sprite pixels from the position to the picture's centre, y down. */
    static offset = new Float32Array(2);
    static readonly image: SpriteImage = {
        texture: null,
        palette: null,
        size: new Float32Array(2),
        spr: null,
        frame: null,
    };
    /** Draws before all other sprites of the batch. */
    static shadowQueue = false;
    /** The frame for canvases. */
    static sprite: CanvasFrame | null = null;
    /** The bytes of `image.palette`. */
    static palette: Uint8Array | null = null;
    static disableDepthCorrection = false;
    /** Lets the depth correction move the sprite's lower part back too. */
    static ignoreDepthMinCap = false;
    static xSize = DEFAULT_SIZE;
    static ySize = DEFAULT_SIZE;
    /** Sprites drawn later come nearer to the camera: each draw raises it by one. */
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

    /** Draws into a window's canvas, around the point where a character stands. */
    static bind2DContext(context: CanvasRenderingContext2D, x: number, y: number): void {
        canvasContext = context;
        canvasOrigin[0] = x;
        canvasOrigin[1] = y;
        SpriteRenderer.render = renderToCanvas;
        SpriteRenderer.xSize = SpriteRenderer.ySize = DEFAULT_SIZE;
    }

    /** Draws a ready picture in place of `sprite`; false when the scene is bound and the caller must draw there. */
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

    /** Runs the action under these depth settings, and puts the old ones back. */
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

    /** From here to `endBatch`, sprites are collected and drawn together. */
    static beginBatch(gl: WebGL2RenderingContext): void {
        if (SpriteBatch.open(gl, state)) {
            state.blendOne = undefined;
        }
    }

    /** Draws what the batch holds; to be called before another program draws in the middle of it. */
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

    /** The program and its buffer died with the old context; the next pass makes them again. */
    static contextRestored(): void {
        program = programContext = undefined;
    }
}
