/*
 * Draws small glowing squares that face the camera and rise from the ground in groups of four. The
 * flag picks a look, which fixes the colour, size, motion and number of groups. beforeRender sets
 * the camera-facing axes once for all instances; render then advances the instance's own sparks by
 * the elapsed time and draws those whose alpha is above 0.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { Camera } from '../../renderer/camera/Camera';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { clamp, DEGREE } from '../effectMath';
import type { EffectPosition } from '../effectTypes';
import { LIGHT_COLUMNS_SHADER } from './auras.glsl';
import { LightSpark } from './LightSpark';

const STEP_MS = 25;
const LONGEST_FRAME_MS = 250;
/** The length of a spark's unit of movement, in cells. */
const UNIT = 0.22;
const LIFT = 0.05;

/**
 * A spark's alpha reaches 0 at a height of about 28.3, so with `top` at 30 it is already invisible
 * when it starts again. From the greatest depth, 99, it needs 660 steps, or 16.5 seconds, to reach
 * the ground.
 */
const SLOW = { riseSpeed: 0.15, seedRange: 99, top: 30 };
/**
 * These sparks go on unseen from about 28.3 up to 60, some 53 steps, which lengthens the pause
 * before they come up again.
 */
const FAST = { riseSpeed: 0.6, seedRange: 60, top: 60 };
/** `passes`: how often each spark is drawn over itself. */
const BLUE = { halfSize: 0.3168, color: [80 / 255, 80 / 255, 1], passes: 2, columns: 4, motion: SLOW };
const GHOST = { halfSize: 0.4224, color: [0.85, 0.85, 0.85], passes: 1, columns: 1, motion: FAST };
const WHITE = { halfSize: 0.1056, color: [1, 1, 1], passes: 1, columns: 4, motion: SLOW };
/** The looks by the value of `flag1` in the effect table. Any other value gives white sparks. */
const LOOKS: Readonly<Record<number, typeof BLUE | undefined>> = { 1: BLUE, 3: GHOST, 11: GHOST };

/** The directions in which the sparks of a column drift. */
const DRIFT_SIGNS = [
    [1, 1],
    [-1, -1],
    [1, -1],
    [-1, 1],
];

const painter = new EffectPainter(LIGHT_COLUMNS_SHADER);

/** Sparks that rise from the ground around a character: a part of the high-level aura. */
export class LightColumnsEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    private readonly position: EffectPosition;
    private readonly look: typeof BLUE;
    private readonly columns: readonly (readonly LightSpark[])[];
    private lastTick: number;

    constructor(position: EffectPosition, textureName = 'whitelight.tga', startTick = 0, flag = 1) {
        super([EFFECT_TEXTURES + textureName]);
        const look = LOOKS[flag] ?? WHITE;
        this.position = position;
        this.look = look;
        this.columns = Array.from({ length: look.columns }, () =>
            DRIFT_SIGNS.map((signs) => new LightSpark(look.motion, signs)),
        );
        this.lastTick = startTick;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.beginGlow(gl, modelView, projection, fog);
        const pitch = (90 - Camera.angle[0]) * DEGREE;
        const heading = -Camera.angle[1] * DEGREE;
        const depth = Math.cos(pitch);
        // The two axes have length 1 and stand at right angles, so the squares keep their shape at
        // any camera angle. With `Camera.angle[0]` at 90 the second axis lies flat; at 0 it is
        // vertical.
        gl.uniform3f(painter.uniform.uAcross, Math.cos(heading), 0, -Math.sin(heading));
        gl.uniform3f(painter.uniform.uAlong, depth * Math.sin(heading), -Math.sin(pitch), depth * Math.cos(heading));
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { position, columns } = this;
        // LightSpark takes fractions of a step, so nothing is carried over: 40 ms are 1.6 steps. A
        // long gap counts as ten steps at most, and a tick that goes backwards as none.
        const steps = clamp(tick - this.lastTick, 0, LONGEST_FRAME_MS) / STEP_MS;
        const foot = WalkGrid.getCellHeight(position[0], position[1]) + LIFT;
        this.lastTick = tick;
        gl.uniform1f(painter.uniform.uSize, this.look.halfSize);
        this.bindTexture(gl);
        for (let column = 0; column < columns.length; column++) {
            for (let i = 0; i < columns[column].length; i++) {
                const spark = columns[column][i];
                // Sparks under the ground aren't drawn but must still advance, or they would never
                // come up.
                spark.advance(steps);
                // The four sparks of a column span 0.0003, less than the 0.002 between columns, so
                // no two share a value.
                if (spark.alpha > 0) this.drawSpark(gl, spark, foot, 0.01 + 0.002 * column + 0.0001 * i);
            }
        }
    }

    private drawSpark(gl: WebGL2RenderingContext, spark: LightSpark, foot: number, zIndex: number): void {
        const { uniform } = painter;
        const { position } = this;
        const { color, passes } = this.look;
        const height = foot + UNIT * spark.height;
        gl.uniform3f(uniform.uPosition, position[0] + UNIT * spark.x, position[1] + UNIT * spark.y, height);
        gl.uniform4f(uniform.uColor, color[0], color[1], color[2], spark.alpha);
        gl.uniform1f(uniform.uZIndex, zIndex);
        for (let pass = 0; pass < passes; pass++) painter.draw(gl, SQUARE);
    }
}
