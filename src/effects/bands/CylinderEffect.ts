/*
 * Draws a textured band between two rings and works out its shape, colour and place anew in each
 * frame. The constructor fixes what stays the same for a copy: its texture, its mesh and a tilt
 * that may hold random angles. In a frame, `beforeRender` prepares the painter that the instances
 * share, then `render` uploads its values and draws. The module's matrix and shape array are
 * scratch space, so nothing may be kept in them between calls.
 */
import { mat4, type ReadonlyMat4 } from 'gl-matrix';
import { Camera } from '../../renderer/camera/Camera';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { setBlendMode, toBlendMode } from '../drawing/blendModes';
import { EffectPainter } from '../drawing/EffectPainter';
import type { StaticMesh } from '../drawing/EffectStore';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES, ORDINARY, REPEATED } from '../drawing/textureStyles';
import type { CylinderPart } from '../EffectPart';
import { DEGREE, fadeAt, lifeOf, turnAt } from '../effectMath';
import type { PartInstance } from '../effectTypes';
import { CYLINDER_SHADER } from './bands.glsl';
import { getBandMesh } from './getBandMesh';
import { writeCylinderShape } from './writeCylinderShape';

const SPIN_MS_PER_DEGREE = 4;

const painter = new EffectPainter(CYLINDER_SHADER);
const rotation = mat4.create();
const shape = new Float32Array(3);

/**
 * Adds a whole number of degrees, with `range` itself excluded: 30 and 10 give 30 to 39. A range
 * of 0 leaves the angle unchanged.
 */
const scatter = (angle = 0, range = 0) => angle + Math.floor(Math.random() * range);

/** The rotation of a copy, which stays the same all its life. */
function createTilt(part: CylinderPart, { position, otherPosition, direction }: PartInstance): mat4 {
    const angleX = scatter(part.angleX, part.angleXRandom);
    let angleY = scatter(part.angleY, part.angleYRandom);
    const angleZ = scatter(part.angleZ, part.angleZRandom);
    if (part.rotateToTarget) {
        // A target at a distance of (5, 0) adds 90 degrees, one at (0, 5) adds 0.
        angleY += 90 - Math.atan2(otherPosition[1] - position[1], otherPosition[0] - position[0]) / DEGREE;
    }
    if (part.rotateWithSource) angleY += 180 - 45 * direction;
    const tilt = mat4.fromXRotation(mat4.create(), angleX * DEGREE);
    mat4.rotateY(tilt, tilt, angleY * DEGREE);
    return mat4.rotateZ(tilt, tilt, angleZ * DEGREE);
}

/** A band between two rings: a casting circle, a column of light, a disc, a ray. */
export class CylinderEffect extends TexturedEffect {
    private readonly part: CylinderPart;
    private readonly instance: PartInstance;
    private readonly mesh: StaticMesh;
    private readonly tilt: mat4;

    constructor(part: CylinderPart, instance: PartInstance) {
        const { textureName, repeatTextureX = 1 } = part;
        // The mesh's horizontal texture coordinate runs up to `repeatTextureX`, so above 1 the
        // picture needs the repeating style.
        super([`${EFFECT_TEXTURES}${textureName}.tga`], repeatTextureX > 1 ? REPEATED : ORDINARY);
        this.part = part;
        this.instance = instance;
        this.mesh = getBandMesh(part.totalCircleSides, part.circleSides, repeatTextureX);
        this.tilt = createTilt(part, instance);
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.begin(gl, modelView, projection, fog);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { part, instance } = this;
        const { red = 1, green = 1, blue = 1, alphaMax = 1, fade } = part;
        const { uniform } = painter;
        const elapsed = tick - instance.startTick;
        const life = lifeOf(instance);
        // An `alphaMax` of 0 or less counts as full opacity. The single `fade` flag governs both
        // ends of the life, and whenever `fadeAt` gives no value the factor is 1.
        const opacity = (alphaMax > 0 ? alphaMax : 1) * (fadeAt(elapsed, life, fade, fade) ?? 1);
        writeCylinderShape(shape, part, elapsed, life);
        gl.uniform3fv(uniform.uShape, shape);
        gl.uniform4f(uniform.uColor, red, green, blue, opacity);
        gl.uniform1f(uniform.uZIndex, part.zIndex ?? 0);
        this.place(gl, tick);
        setBlendMode(gl, toBlendMode(part.blendMode));
        this.bindTexture(gl);
        painter.draw(gl, this.mesh);
        this.needCleanUp = instance.endTick < tick;
    }

    /** Places the band. If it turns with the camera, its offset from the position turns as well. */
    private place(gl: WebGL2RenderingContext, tick: number): void {
        const { posX = 0, posY = 0, posZ = 0, rotate, fixedPerspective, rotateWithCamera } = this.part;
        const { position } = this.instance;
        const pitch = fixedPerspective ? Camera.getLatitude() * DEGREE : 0;
        const heading = fixedPerspective || rotateWithCamera ? Camera.angle[1] * DEGREE : 0;
        // The shader puts the vector left of the matrix, so the leftmost factor acts on a point
        // first: the spin about the band's own axis, then the tilt, then pitch and heading. In
        // another order, a tilted band would wobble instead of spinning in its own plane.
        mat4.fromYRotation(rotation, rotate ? turnAt(tick, SPIN_MS_PER_DEGREE) : 0);
        mat4.multiply(rotation, rotation, this.tilt);
        mat4.rotateX(rotation, rotation, pitch);
        mat4.rotateY(rotation, rotation, heading);
        gl.uniformMatrix4fv(painter.uniform.uRotationMat, false, rotation);

        const lean = posZ === 0 ? 0 : pitch;
        const ahead = posY * Math.cos(lean) + posZ * Math.sin(lean);
        // With `posX` and `posY` both 0, the band stays over its position and the lean only
        // changes the height: at a pitch of 60 degrees, a `posZ` of 2 becomes 1. Otherwise the
        // offset turns: (0, 2) at a heading of 90 degrees becomes (-2, 0).
        const turn = posX === 0 && posY === 0 ? undefined : heading;
        const x = turn === undefined ? 0 : posX * Math.cos(turn) - ahead * Math.sin(turn);
        const y = turn === undefined ? 0 : ahead * Math.cos(turn) + posX * Math.sin(turn);
        const z = posZ * Math.cos(lean) - posY * Math.sin(lean);
        gl.uniform3f(painter.uniform.uPosition, position[0] + x, position[1] + y, position[2] + z);
    }
}
