/*
 * Draws a tinted picture flat on the ground, with size, angle and opacity worked out anew from the
 * tick in each render. All signs share one painter, so beforeRender must set the matrices and fog
 * before render sets a sign's own uniforms.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { nameOwnPicture, type OwnPicture } from '../drawing/ownPictures';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { fadeAt, lifeOf, turnAt } from '../effectMath';
import { NO_END, type PartInstance } from '../effectTypes';
import { LOCK_ON_SHADER } from './ground.glsl';

/**
 * A full turn takes 360 * 12 = 4320 ms.
 */
const SPIN_MS_PER_DEGREE = 12;
const APPEAR_MS = 250;

/** A picture that lies flat on the ground. */
export interface GroundSign {
    readonly picture: OwnPicture;
    readonly red: number;
    readonly green: number;
    readonly blue: number;
    readonly alpha?: number;
    /** The sign's side in cells. */
    readonly side: number;
    readonly grows?: boolean;
    readonly spins?: boolean;
}

const painter = new EffectPainter(LOCK_ON_SHADER);

/** Shows a sign on the ground. Without a duration it stays until it is removed. */
export class GroundSignEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    private readonly sign: GroundSign;
    private readonly instance: PartInstance;

    constructor(sign: GroundSign, instance: PartInstance) {
        super([`${EFFECT_TEXTURES}${nameOwnPicture(sign.picture)}.tga`]);
        this.sign = sign;
        this.instance = instance;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.begin(gl, modelView, projection, fog);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { sign, instance } = this;
        const { uniform } = painter;
        const elapsed = tick - instance.startTick;
        const life = lifeOf(instance);
        const stays = instance.endTick === NO_END;
        // A growing sign skips the fade-in because it starts at size 0. With a life of 1000 ms,
        // others reach half opacity at 125 ms, and fadeAt returns undefined from 250 to 750 ms,
        // which counts as 1.
        const seen = stays ? Math.min(elapsed / APPEAR_MS, 1) : (fadeAt(elapsed, life, !sign.grows, true) ?? 1);
        // The root makes growth fast at first: half the full size after a quarter of the life.
        const growth = sign.grows ? Math.sqrt(Math.min(elapsed / life, 1)) : 1;
        gl.uniform1f(uniform.uSize, (sign.side / 2) * growth);
        // The angle follows the tick itself, so spinning signs turn in step whenever they started.
        gl.uniform1f(uniform.uAngle, sign.spins ? turnAt(tick, SPIN_MS_PER_DEGREE) : 0);
        gl.uniform4f(uniform.uColor, sign.red, sign.green, sign.blue, (sign.alpha ?? 1) * seen);
        painter.place(gl, instance.position);
        this.bindTexture(gl);
        painter.draw(gl, SQUARE);
        // NO_END is -1 and thus below the tick, so without the check a lasting sign would end at
        // once.
        this.needCleanUp = !stays && instance.endTick < tick;
    }
}
