/*
 * Draws a picture that turns on a patch of ground fitted to the terrain. The constructor settles
 * the size of the area, init builds the patch once from the walk grid, and render only changes the
 * angle and draws it. beforeRender has to come first in a pass, as it sets the uniforms that all
 * these effects share. The vertices belong to the single effect and go away in free.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../core/Disposables';
import type { Entity } from '../../entities/Entity';
import { getPlayer } from '../../entities/getPlayer';
import { Camera } from '../../renderer/camera/Camera';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { uploadVertices } from '../../renderer/map/uploadVertices';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { turnAt } from '../effectMath';
import { getSkillAreaSize } from './getSkillAreaSize';
import { MAGIC_TARGET_SHADER } from './ground.glsl';

const SPIN_MS_PER_DEGREE = 25;
const LAYOUT = { aPosition: 3, aTextureCoord: 2 };
/**
 * The sum of the sizes in LAYOUT: three for the position and two for the texture. Both must change
 * together, or the vertex count comes out wrong.
 */
const VERTEX_FLOATS = 5;

const painter = new EffectPainter(MAGIC_TARGET_SHADER);

/** The turning circle on the cells that a spell is being cast at. It follows the slopes of the ground. */
export class MagicTargetEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    /** The side in cells. */
    readonly size: number;
    /**
     * Collects what uploadVertices creates for this effect, so that free can release it.
     */
    private readonly owned = new Disposables();
    private readonly x: number;
    private readonly y: number;
    private readonly endTick: number;
    private patch: WebGLVertexArrayObject | null = null;
    private vertexCount = 0;

    constructor(skillId: number | null | undefined, x: number, y: number, endTick: number, caster?: Entity | null) {
        super([`${EFFECT_TEXTURES}magic_target.tga`]);
        // The server doesn't tell the level: only that of the player's own last request is known.
        const level = caster && caster === getPlayer() && caster.lastSKID === skillId ? caster.lastSkLvl : 0;
        this.size = getSkillAreaSize(skillId ?? 0, level);
        this.x = x;
        this.y = y;
        this.endTick = endTick;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.begin(gl, modelView, projection, fog);
        // The shader divides its depth bias by this value. It is the same for all circles in a
        // pass, so render doesn't set it again.
        gl.uniform1f(painter.uniform.uCameraLatitude, Camera.getLatitude());
    }

    override init(gl: WebGL2RenderingContext): void {
        super.init(gl);
        // The corners are already places on the map, so render sets no position. Without a plane
        // the array is empty, the vertex count is 0 and render draws nothing.
        const plane = Float32Array.from(WalkGrid.generatePlane(this.x, this.y, this.size) ?? []);
        this.patch = uploadVertices(gl, painter.getProgram(gl), plane, LAYOUT, this.owned);
        this.vertexCount = plane.length / VERTEX_FLOATS;
    }

    override free(gl: WebGL2RenderingContext): void {
        super.free(gl);
        this.owned.dispose();
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        gl.uniform1f(painter.uniform.uAngle, turnAt(tick, SPIN_MS_PER_DEGREE));
        this.bindTexture(gl);
        gl.bindVertexArray(this.patch);
        gl.drawArrays(gl.TRIANGLES, 0, this.vertexCount);
        // Checked after drawing, so the circle still shows in the call that ends it. A tick equal
        // to endTick doesn't end it yet.
        this.needCleanUp = this.endTick < tick;
    }
}
