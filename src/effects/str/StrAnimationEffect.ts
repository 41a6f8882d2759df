import type { ReadonlyMat4 } from 'gl-matrix';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import type { LoadedEffect } from '../../renderer/files/addTextures';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { createMesh } from '../drawing/meshes';
import { DEGREE } from '../effectMath';
import type { EffectObject, EffectPosition } from '../effectTypes';
import { computeStrLayerFrame, StrLayerState } from './computeStrLayerFrame';
import { STR_SHADER } from './StrAnimationEffect.glsl';

/** The middle of the square that the files are drawn on, in pixels. */
const CANVAS_MIDDLE = 320;
const NORMAL_ENTITY_SIZE = 5;
const PIXELS_PER_OFFSET = 7;
/** Height in cells of an animation that no entity carries. */
const VERTICAL_BASE = 0.5;
const CORNERS = createMesh({ aCorner: 2 }, [0, 0, 1, 0, 0, 1, 0, 1, 1, 0, 1, 1]);

/** The blend factors by their codes in the files. Any other code means ZERO. */
const BLEND_FACTORS = [
    'ZERO',
    'ZERO',
    'ONE',
    'SRC_COLOR',
    'ONE_MINUS_SRC_COLOR',
    'SRC_ALPHA',
    'ONE_MINUS_SRC_ALPHA',
    'DST_ALPHA',
    'ONE_MINUS_DST_ALPHA',
    'DST_COLOR',
    'ONE_MINUS_DST_COLOR',
    'SRC_ALPHA_SATURATE',
    'ZERO',
    'ZERO',
    'CONSTANT_COLOR',
    'ONE_MINUS_CONSTANT_ALPHA',
] as const;

interface StrSource {
    readonly filename: string;
    /** The folder of the file's textures under "data/texture/effect/". */
    readonly texturePath: string;
}

const painter = new EffectPainter(STR_SHADER);
const scratch = new StrLayerState();

/**
 * Plays an STR file, facing the camera. Callers without the effect manager must call `beforeRender`, `render` and
 * `afterRender` themselves.
 */
export class StrAnimationEffect implements EffectObject {
    static readonly ready = true;
    ready = false;
    needCleanUp = false;
    hasFailed = false;
    filename: string;
    position: EffectPosition;
    startTick: number;

    // The entity that carries the animation, if any.
    ownerEntity: { readonly position: EffectPosition; readonly xSize: number; readonly ySize: number } | null = null;
    ownerDirection = 0;
    /** Whether the animation plays again whenever it ends. */
    persistent = false;
    xOffset = 0;
    yOffset = 0;

    private options: { readonly texturePath: string };
    private readonly fallbacks: StrSource[];
    private lengthMs = Number.POSITIVE_INFINITY;
    /**
     * The last state of each layer in a carried animation that repeats. A layer that has ended keeps it while the
     * others go on.
     */
    private readonly lastStates: (StrLayerState | undefined)[] = [];

    constructor(
        filename: string,
        position: EffectPosition,
        startTick: number,
        texturePath = '',
        fallbacks: readonly StrSource[] = [],
    ) {
        this.filename = filename;
        this.position = position;
        this.startTick = startTick;
        this.options = { texturePath };
        this.fallbacks = [...fallbacks];
        this.load();
    }

    /** Compiles the shader ahead of the first animation. */
    static init(gl: WebGL2RenderingContext): void {
        painter.getProgram(gl);
    }

    static beforeRender(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        _tick?: number,
    ): void {
        painter.begin(gl, modelView, projection, fog);
    }

    static afterRender(gl: WebGL2RenderingContext): void {
        EffectPainter.end(gl);
    }

    load(): void {
        const onLoad = ({ fps, maxKey }: LoadedEffect) => {
            // An animation without a speed would never end, so it is treated like a missing file.
            if (fps > 0) this.lengthMs = (maxKey / fps) * 1000;
            else this.loadFallback();
        };
        Client.loadFile(this.filename, onLoad, () => this.loadFallback(), this.options);
    }

    init(_gl: WebGL2RenderingContext): void {
        this.ready = true;
    }

    free(_gl: WebGL2RenderingContext): void {
        this.ready = false;
    }

    isOver(tick: number): boolean {
        return tick - this.startTick >= this.lengthMs;
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        if (this.hasFailed) return;
        if (this.ownerEntity) this.position = this.ownerEntity.position;
        // The cache may have dropped the file, because it wasn't used lately or because the context was lost.
        if (!MemoryManager.exist(this.filename)) this.load();
        const file = Client.loadFile<LoadedEffect>(this.filename, undefined, undefined, this.options);
        if (!file || tick < this.startTick) return;

        let frame = ((tick - this.startTick) / 1000) * file.fps;
        if (this.persistent && file.maxKey > 0) frame %= file.maxKey;
        const hasMoved = this.renderLayers(gl, file, frame);
        // If all layers of a repeating animation have ended, it starts again. If some layers begin later, it waits for
        // them.
        if (!hasMoved && this.lastStates.length > 0 && file.maxKey > 0) {
            this.startTick = tick;
            this.lastStates.length = 0;
        }
        if (frame >= file.maxKey) this.needCleanUp = true;
    }

    renderAnimation(gl: WebGL2RenderingContext, texture: WebGLTexture, state: StrLayerState): void {
        const { uniform } = painter;
        const { ownerEntity: owner } = this;
        const { xy, pos } = state;
        const scale = owner ? (owner.xSize + owner.ySize) / 2 / NORMAL_ENTITY_SIZE : 1;
        const shift = owner ? PIXELS_PER_OFFSET * scale : 0;
        gl.uniform4f(uniform.uCornersX, xy[0] * scale, xy[1] * scale, xy[3] * scale, xy[2] * scale);
        gl.uniform4f(uniform.uCornersY, xy[4] * scale, xy[5] * scale, xy[7] * scale, xy[6] * scale);
        gl.uniform2f(
            uniform.uOffset,
            pos[0] - CANVAS_MIDDLE + this.xOffset * shift,
            pos[1] - CANVAS_MIDDLE - this.yOffset * shift,
        );
        gl.uniform1f(uniform.uBase, owner ? 0 : VERTICAL_BASE);
        gl.uniform1f(uniform.uAngle, state.angle * DEGREE);
        gl.uniform4fv(uniform.uColor, state.color);
        gl.blendFunc(gl[BLEND_FACTORS[state.srcalpha] ?? 'ZERO'], gl[BLEND_FACTORS[state.destalpha] ?? 'ZERO']);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        painter.place(gl, this.position);
        painter.draw(gl, CORNERS);
    }

    /** Draws the layers. Returns whether any of them shows its state at this frame, not only its last one. */
    private renderLayers(gl: WebGL2RenderingContext, { layers }: LoadedEffect, frame: number): boolean {
        const remembers = this.persistent && this.ownerEntity !== null;
        let hasMoved = false;
        for (let i = 0; i < layers.length; i++) {
            const layer = layers[i];
            const last = this.lastStates[i];
            const state = last ?? scratch;
            const isFresh = layer.texcnt > 0 && computeStrLayerFrame(layer, frame, state);
            const texture = isFresh || last ? layer.materials[Math.trunc(state.aniframe)] : undefined;
            if (!texture) continue;
            this.renderAnimation(gl, texture, state);
            hasMoved ||= isFresh;
            if (remembers && !last) {
                const kept = new StrLayerState();
                computeStrLayerFrame(layer, frame, kept);
                this.lastStates[i] = kept;
            }
        }
        return hasMoved;
    }

    private loadFallback(): void {
        const next = this.fallbacks.shift();
        if (!next) {
            this.hasFailed = this.needCleanUp = true;
            return;
        }
        this.filename = next.filename;
        this.options = { texturePath: next.texturePath };
        this.load();
    }
}
