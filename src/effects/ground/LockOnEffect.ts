/*
 * Draws a flat square that spins, flashes and shrinks under one entity. beforeRender prepares the
 * painter that all reticles share, so it has to run before render, which sets the size, angle and
 * colour of one reticle and draws it. The effect asks for its removal through needCleanUp, once
 * endTick has passed or the target has left or died.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import type { Entity } from '../../entities/Entity';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { DOUBLED, EFFECT_TEXTURES } from '../drawing/textureStyles';
import { clamp, turnAt } from '../effectMath';
import { hasLeft } from '../spawning/hasLeft';
import { LOCK_ON_SHADER } from './ground.glsl';

const SPIN_MS_PER_DEGREE = 4;
const FLASH_STEPS = 20;
const FLASH_STEP_MS = 20;
/** Side in cells at rest. The reticle appears at five times this size and shrinks quickly. */
const RESTING_SIZE = 3;
const SNAP_STEPS = 5;
const SNAP_STEP_MS = 50;

const painter = new EffectPainter(LOCK_ON_SHADER);

/** The spinning reticle under the target of a spell. */
export class LockOnEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    private readonly target: Entity;
    private readonly startTick: number;
    private readonly endTick: number;
    /** Whether the spell is cast on a corpse. */
    private readonly wantsDead: boolean;

    constructor(target: Entity, startTick: number, endTick: number) {
        super([`${EFFECT_TEXTURES}lockon128.tga`], DOUBLED);
        this.target = target;
        this.startTick = startTick;
        this.endTick = endTick;
        // Read only once, so that a target which dies later ends the effect, while a spell on a
        // corpse keeps its reticle.
        this.wantsDead = target.isDead();
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.begin(gl, modelView, projection, fog);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { target } = this;
        if (hasLeft(target) || (target.isDead() && !this.wantsDead)) {
            this.needCleanUp = true;
            return;
        }
        const { uniform } = painter;
        const elapsed = tick - this.startTick;
        // Falls from 1 to 0.05 in twenty steps and starts again every 400 ms. After 200 ms it is 1
        // - 10 / 20 = 0.5, which halves green and blue and leaves a red tint.
        const flash = 1 - (Math.floor(elapsed / FLASH_STEP_MS) % FLASH_STEPS) / FLASH_STEPS;
        // The lower limit of 1 holds the side at 15 cells for the first 50 ms. After 150 ms it is
        // (6 - 3) * 3 = 9, and from 250 ms on it stays at 3.
        const size = (SNAP_STEPS + 1 - clamp(elapsed / SNAP_STEP_MS, 1, SNAP_STEPS)) * RESTING_SIZE;
        gl.uniform1f(uniform.uSize, size / 2);
        gl.uniform1f(uniform.uAngle, turnAt(tick, SPIN_MS_PER_DEGREE));
        gl.uniform4f(uniform.uColor, 1, flash, flash, 1);
        painter.place(gl, target.position);
        this.bindTexture(gl);
        painter.draw(gl, SQUARE);
        this.needCleanUp = this.endTick < tick;
    }
}
