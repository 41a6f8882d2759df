import { mat4, type ReadonlyMat4 } from 'gl-matrix';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES, UNCHANGED } from '../drawing/textureStyles';
import { DEGREE, turnAt } from '../effectMath';
import type { EffectPosition } from '../effectTypes';
import { SPHERE_SHADER } from './auras.glsl';

const SLOT_COUNT = 5;
const ORBIT_MS_PER_DEGREE = 64;
const FADE_IN_PER_FRAME = 0.005;
/** Spheres don't fade in again if others of the same owner were drawn no longer ago than this when they came. */
const SUCCESSION_MS = 200;
/** The count comes from the server; more halos than these would only cost time. */
const MOST_SPHERES = 100;

/** The shells of a sphere from the outside in, each with half its side and its colour. */
type Shell = readonly [halfSize: number, red: number, green: number, blue: number, alpha: number];
const OUTER_HALO = 0;
const MIDDLE_HALO = 1;
const GLOW = 2;
const CENTRE = 3;
const SPHERE: readonly Shell[] = [
    [0.55, 0, 0, 1, 0.2],
    [0.35, 0, 0, 1, 0.6],
    [0.25, 0, 0, 1, 1],
    [0.15, 0.8, 0.8, 1, 1],
];
const COIN: readonly Shell[] = [
    [0.3, 1, 0.9, 0.4, 0.2],
    [0.2, 1, 0.9, 0.4, 0.4],
    [0.1, 1, 0.9, 0.4, 0.6],
    [0.05, 1, 1, 0.7, 1],
];

/** When an owner's spheres were last drawn, and how bright. */
interface Drawn {
    tick: number;
    alpha: number;
}

/** The last drawing of each owner's spheres, by the owner's position. */
const lastDrawn = new WeakMap<EffectPosition, Drawn>();
const painter = new EffectPainter(SPHERE_SHADER);
const slots = Array.from({ length: SLOT_COUNT }, () => ({ placement: mat4.create(), facing: mat4.create() }));

/** Balls of light that circle a character. Those after the fifth are halos around the first five. */
export abstract class OrbitingSpheres extends TexturedEffect {
    private readonly position: EffectPosition;
    private readonly count: number;
    private readonly shells: readonly Shell[];
    private readonly last: Drawn;
    private initialAlpha: number;

    constructor(owner: { readonly position: EffectPosition }, count: number, isCoin = false) {
        super([`${EFFECT_TEXTURES}thunder_center.bmp`], UNCHANGED);
        this.position = owner.position;
        this.last = lastDrawn.get(owner.position) ?? { tick: 0, alpha: 0 };
        lastDrawn.set(owner.position, this.last);
        // This is the tick of the last frame, so a slow one doesn't count.
        this.initialAlpha = Renderer.tick - this.last.tick < SUCCESSION_MS ? this.last.alpha : 0;
        this.count = Math.min(count, MOST_SPHERES);
        this.shells = isCoin ? COIN : SPHERE;
    }

    static beforeRender(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        tick: number,
    ): void {
        painter.beginGlow(gl, modelView, projection, fog);
        for (let i = 0; i < SLOT_COUNT; i++) {
            const { placement, facing } = slots[i];
            const angle = (i / SLOT_COUNT) * 2 * Math.PI - turnAt(tick, ORBIT_MS_PER_DEGREE);
            mat4.fromYRotation(placement, angle);
            mat4.fromXRotation(facing, (Camera.angle[0] - 90) * DEGREE);
            mat4.rotateY(facing, facing, Camera.angle[1] * DEGREE - angle);
        }
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        painter.place(gl, this.position);
        this.bindTexture(gl);
        for (let sphere = this.count; sphere > 0; sphere--) {
            const { placement, facing } = slots[sphere % SLOT_COUNT];
            gl.uniformMatrix4fv(painter.uniform.uRotationMat, false, placement);
            gl.uniformMatrix4fv(painter.uniform.uTextureRotMat, false, facing);
            if (sphere > SLOT_COUNT) {
                this.drawShell(gl, sphere > 2 * SLOT_COUNT ? OUTER_HALO : MIDDLE_HALO);
            } else {
                this.drawShell(gl, GLOW);
                this.drawShell(gl, CENTRE);
            }
        }
        this.initialAlpha = Math.min(this.initialAlpha + FADE_IN_PER_FRAME, 1);
        this.last.tick = tick;
        this.last.alpha = this.initialAlpha;
    }

    private drawShell(gl: WebGL2RenderingContext, index: number): void {
        const { uniform } = painter;
        const shell = this.shells[index];
        gl.uniform1f(uniform.uSize, shell[0]);
        gl.uniform4f(uniform.uColor, shell[1], shell[2], shell[3], shell[4] * this.initialAlpha);
        gl.uniform1f(uniform.uZIndex, (0.01 * index) / Math.max(Camera.zoom, 1));
        painter.draw(gl, SQUARE);
    }
}
