/*
 * Draws three curved ribbons that grow out of the ground and then keep turning at different
 * speeds. No state changes between frames: render derives growth and rotation from the time since
 * the start tick, so the frame rate doesn't affect the motion. One flat mesh serves all ribbons,
 * and the vertex shader bends it with the uniforms set before each draw. beforeRender must come
 * first, as it prepares the shared painter.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { createMesh, createStrip } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { DEGREE } from '../effectMath';
import type { EffectPosition } from '../effectTypes';
import { RING_BANDS_SHADER } from './auras.glsl';

const STEP_MS = 25;
const RISING_STEPS = 90;
const SEGMENTS = 20;
const GREEN_TYPE = 7;
const GREEN = [100 / 255, 1, 100 / 255, 120 / 255];
const BLUE = [100 / 255, 100 / 255, 1, 120 / 255];

/** The three ribbons. Angles are in degrees; `spin` is the turn in each step. */
const BANDS = [
    { start: 0, height: 3.3, distance: 0.5148, rise: 55, spin: 3, zIndex: 0.01 },
    { start: 90, height: 2.86, distance: 0.5412, rise: 50, spin: 4, zIndex: 0.011 },
    { start: 180, height: 2.42, distance: 0.5676, rise: 45, spin: 5, zIndex: 0.012 },
];

/**
 * The mesh holds only parameters: the place along the ribbon in steps of 1/20, and which edge.
 * RING_BANDS_SHADER computes the real positions, so both must agree on the meaning of `aParam`.
 */
const RIBBON = createMesh(
    { aParam: 2 },
    createStrip(SEGMENTS, (step, rim) => [step / SEGMENTS, rim]),
);

const painter = new EffectPainter(RING_BANDS_SHADER);

/** Three ribbons of light that rise around a character and turn: a part of the high-level aura. */
export class RingBandsEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    private readonly position: EffectPosition;
    private readonly startTick: number;
    private readonly color: number[];

    constructor(position: EffectPosition, textureName: string, startTick: number, sizeType?: number) {
        super([EFFECT_TEXTURES + textureName]);
        this.position = position;
        this.startTick = startTick;
        this.color = sizeType === GREEN_TYPE ? GREEN : BLUE;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.beginGlow(gl, modelView, projection, fog);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { uniform } = painter;
        const { position } = this;
        const steps = (tick - this.startTick) / STEP_MS;
        // Steps serve as degrees of a quarter sine wave, so growth is quick at first and slows
        // towards the end. After 45 steps it is 0.71; from step 90, at 2250 ms, it stays at 1.
        const growth = Math.sin(Math.min(steps, RISING_STEPS) * DEGREE);
        gl.uniform3f(uniform.uPosition, position[0], position[1], WalkGrid.getCellHeight(position[0], position[1]));
        gl.uniform4fv(uniform.uColor, this.color);
        this.bindTexture(gl);
        for (const { start, height, distance, rise, spin, zIndex } of BANDS) {
            // After 100 steps the ribbons stand at 300, 130 and 320 degrees. The remainder keeps
            // the angle small however long the effect runs.
            gl.uniform1f(uniform.uRotation, ((start + steps * spin) % 360) * DEGREE);
            gl.uniform1f(uniform.uDistance, distance);
            gl.uniform1f(uniform.uHeight, height * growth);
            gl.uniform1f(uniform.uRiseAngle, rise * DEGREE);
            gl.uniform1f(uniform.uZIndex, zIndex);
            painter.draw(gl, RIBBON);
        }
    }
}
