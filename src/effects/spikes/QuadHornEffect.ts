import { mat4, type ReadonlyMat4 } from 'gl-matrix';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { setBlendMode, toBlendMode } from '../drawing/blendModes';
import { EffectPainter } from '../drawing/EffectPainter';
import { createMesh } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import type { NumberRange, QuadHornPart } from '../EffectPart';
import { clamp, DEGREE, drawReal } from '../effectMath';
import type { PartInstance } from '../effectTypes';
import { SPIKE_SHADER } from './QuadHornEffect.glsl';

const GROW = 1;
const RISE = 2;
const POP = 3;
const EASED_RISE = 4;

const CELL_MIDDLE = 0.5;
const DEFAULT_LIFT = 0.5;
const DEFAULT_SPEED_MS = 100;
/** The blend mode of a spike that hides what is behind it. */
const OPAQUE = 1;
const WHITE = [1, 1, 1, 1] as const;
/** Height of the spike's middle above the ground, as a share of `height`. Its foot stays slightly below the ground. */
const STANDING = 0.9;

/** The spike's mesh: four sides, each beginning at the tip. */
const PYRAMID = createMesh(
    { aPosition: 3, aTextureCoord: 2 },
    [
        [0, 1, 0, 0, 0, -1, -1, 1, 1, 0, 1, -1, 1, 1, 1],
        [0, 1, 0, 0, 0, 1, -1, 1, 1, 1, 1, -1, -1, 0, 1],
        [0, 1, 0, 1, 0, 1, -1, -1, 1, 1, -1, -1, -1, 0, 1],
        [0, 1, 0, 1, 0, -1, -1, -1, 0, 1, -1, -1, 1, 0, 0],
    ].flat(),
);

const painter = new EffectPainter(SPIKE_SHADER);
/** Pose of the spike that is being drawn. */
const pose = { height: 0, lift: 0 };

const drawValue = (value: number | NumberRange = 0) =>
    typeof value === 'number' ? value : drawReal(value[0], value[1]);

/** A spike of ice or stone that comes out of the ground, stands, and sinks or vanishes. */
export class QuadHornEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    private readonly part: QuadHornPart;
    private readonly instance: PartInstance;
    private readonly height: number;
    private readonly bottomSize: number;
    private readonly offsetX: number;
    private readonly offsetY: number;
    private readonly offsetZ: number;
    private readonly riseDistance: number;
    private readonly speedMs: number;
    private readonly blendMode: number;
    /** A plain list, which is much faster to make than a typed one. */
    private readonly rotation = mat4.identity(new Array<number>(16));

    constructor(part: QuadHornPart, instance: PartInstance) {
        super([`data/texture/${part.textureFile}`]);
        this.part = part;
        this.instance = instance;
        this.height = drawValue(part.height);
        this.bottomSize = drawValue(part.bottomSize);
        this.offsetX = drawValue(part.offsetX ?? CELL_MIDDLE);
        this.offsetY = drawValue(part.offsetY ?? CELL_MIDDLE);
        this.offsetZ = drawValue(part.offsetZ || DEFAULT_LIFT);
        this.riseDistance = drawValue(part.riseDistance);
        this.speedMs = part.animationSpeed || DEFAULT_SPEED_MS;
        this.blendMode = toBlendMode(part.blendMode || OPAQUE);
        const { rotation } = this;
        mat4.rotateX(rotation, rotation, drawValue(part.rotateX) * DEGREE);
        mat4.rotateY(rotation, rotation, drawValue(part.rotateY) * DEGREE);
        // The world's y axis points down, and the tip has to point up.
        mat4.rotateZ(rotation, rotation, (180 + drawValue(part.rotateZ)) * DEGREE);
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.beginSolid(gl, modelView, projection, fog);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { position, startTick, endTick } = this.instance;
        const { color = WHITE, fadeOut = 0, animationOut } = this.part;
        const stands = this.appear((tick - startTick) / this.speedMs);
        if (endTick > 0 && endTick < tick) {
            const sinks = animationOut && stands && this.height > 0;
            if (sinks) pose.lift = -((tick - endTick) / this.speedMs) * this.height;
            this.needCleanUp = !sinks || pose.lift < -(this.height + this.offsetZ);
        }
        const fade = fadeOut > 0 && endTick > 0 ? clamp((endTick - tick) / fadeOut, 0, 1) : 1;

        const { uniform } = painter;
        const middle = position[2] + STANDING * pose.height + pose.lift;
        gl.uniform3f(uniform.uPosition, position[0] + this.offsetX, position[1] + this.offsetY, middle);
        gl.uniform2f(uniform.uSize, this.bottomSize, pose.height);
        gl.uniform4f(uniform.uColor, color[0], color[1], color[2], color[3] * fade);
        gl.uniformMatrix4fv(uniform.uRotationMat, false, this.rotation);
        setBlendMode(gl, this.blendMode);
        this.bindTexture(gl);
        painter.draw(gl, PYRAMID);
    }

    /** Sets the pose at this time of the animation. Returns true once the spike stands still. */
    private appear(units: number): boolean {
        const { height, offsetZ } = this;
        const { animation } = this.part;
        pose.height = height;
        pose.lift = offsetZ;
        if (animation === GROW && units <= height) pose.height = units;
        else if (animation === RISE && units <= offsetZ) pose.lift = units;
        else if (animation === POP && units <= height / 2) pose.lift = units;
        else if (animation === EASED_RISE && units < 1) pose.lift -= this.riseDistance * (1 - units) ** 2;
        else return true;
        return false;
    }
}
