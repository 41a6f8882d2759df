/*
 * Draws an upright textured wall around a position, with the turn, width and opacity that a
 * subclass passes to `drawRing`. `beforeRender` must come first in a frame, because it hands the
 * matrices and the fog to the painter that the rings share. The rotation matrix is shared scratch
 * space as well, so a ring uploads its own before it draws.
 */
import { mat4, type ReadonlyMat4 } from 'gl-matrix';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import type { EffectPosition } from '../effectTypes';
import { RING_SHADER } from './bands.glsl';
import { getBandMesh } from './getBandMesh';

const painter = new EffectPainter(RING_SHADER);
const rotation = mat4.create();

/** A see-through wall that stands on the ground and turns about its axis. */
export abstract class SpinningRing extends TexturedEffect {
    /**
     * Without arguments this is the cached full circle of 20 sides, so the rings have one mesh in
     * common.
     */
    private readonly mesh = getBandMesh();
    private readonly position: EffectPosition;
    private readonly topSize: number;
    private readonly bottomSize: number;
    private readonly height: number;

    constructor(position: EffectPosition, topSize: number, bottomSize: number, height: number, textureName: string) {
        super([`${EFFECT_TEXTURES}${textureName}.tga`]);
        this.position = position;
        this.topSize = topSize;
        this.bottomSize = bottomSize;
        this.height = height;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.begin(gl, modelView, projection, fog);
    }

    /** `width` scales both radii. */
    protected drawRing(gl: WebGL2RenderingContext, angle: number, width: number, alpha: number): void {
        const { uniform } = painter;
        gl.uniformMatrix4fv(uniform.uRotationMat, false, mat4.fromYRotation(rotation, angle));
        // The bottom radius goes first, as the shader reads it, though the constructor takes the
        // top first. The height is not scaled.
        gl.uniform3f(uniform.uShape, this.bottomSize * width, this.topSize * width, this.height);
        gl.uniform1f(uniform.uAlpha, alpha);
        painter.place(gl, this.position);
        this.bindTexture(gl);
        painter.draw(gl, this.mesh);
    }
}
