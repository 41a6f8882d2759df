import { mat4, type ReadonlyMat4, vec3 } from 'gl-matrix';
import type { PackedMesh } from '../../Loaders/gr2/GR2Loader';
import { Renderer } from '../../renderer/frame/Renderer';
import type { ScreenRectangle } from '../entityTypes';

const WORLD_SCALE = vec3.fromValues(0.2, 0.2, 0.2);
const RADIANS_PER_DIRECTION = Math.PI / 4;
/** Models a little outside the view are drawn, too, because parts of them may reach into it. */
const WIDENED_VIEW = 1.2;
const MIN_CLIP_W = 1e-6;
/** Half the side of a model's picking box, in world units. */
const PICKING_HALF_SIZE = Math.SQRT2;

/** The values of a model that decide how it stands on the ground. */
interface Footing {
    readonly ipRow: ReadonlyMat4 | undefined;
    readonly groundOffset: number;
}

export interface Bounds {
    readonly min: vec3;
    readonly max: vec3;
}

const translation = vec3.create();

/** The position is cell x, cell y and height. */
export function buildWorldMatrix(out: mat4, footing: Footing, direction: number, position: ArrayLike<number>): mat4 {
    vec3.set(translation, position[0] + 0.5, footing.groundOffset - position[2], position[1] + 0.5);
    mat4.fromTranslation(out, translation);
    mat4.scale(out, out, WORLD_SCALE);
    mat4.rotateY(out, out, direction * RADIANS_PER_DIRECTION);
    mat4.rotateX(out, out, Math.PI / 2);
    return footing.ipRow ? mat4.multiply(out, out, footing.ipRow) : out;
}

/**
 * Measures the model's box at rest, and how far the model must be moved so that its lowest point stands on the ground.
 * Heights grow downwards.
 */
export function measureModel(
    meshes: readonly PackedMesh[],
    ipRow: ReadonlyMat4 | undefined,
): { aabb: Bounds | null; groundOffset: number } {
    if (meshes.every(({ vcount }) => vcount === 0)) return { aabb: null, groundOffset: 0 };
    const world = buildWorldMatrix(mat4.create(), { ipRow, groundOffset: 0 }, 0, [0, 0, 0]);
    const min = vec3.fromValues(Infinity, Infinity, Infinity);
    const max = vec3.fromValues(-Infinity, -Infinity, -Infinity);
    const point = vec3.create();
    let lowest = -Infinity;
    for (const { bind } of meshes) {
        for (let i = 0; i < bind.length; i += 3) {
            vec3.set(point, bind[i], bind[i + 1], bind[i + 2]);
            vec3.min(min, min, point);
            vec3.max(max, max, point);
            lowest = Math.max(lowest, world[1] * point[0] + world[5] * point[1] + world[9] * point[2]);
        }
    }
    return { aabb: { min, max }, groundOffset: -lowest };
}

const clipValue = (matrix: ReadonlyMat4, row: number, position: ArrayLike<number>) =>
    matrix[row] * position[0] - matrix[4 + row] * position[2] + matrix[8 + row] * position[1] + matrix[12 + row];

export function isNearView(viewProjection: ReadonlyMat4, position: ArrayLike<number>): boolean {
    const limit = WIDENED_VIEW * clipValue(viewProjection, 3, position);
    return (
        limit > 0 &&
        Math.abs(clipValue(viewProjection, 0, position)) <= limit &&
        Math.abs(clipValue(viewProjection, 1, position)) <= limit
    );
}

/** A square around the origin of a model, in pixels of the window; null when that lies behind the camera. */
export function findScreenRect(
    out: ScreenRectangle,
    clipMatrix: ReadonlyMat4,
    projection: ReadonlyMat4,
): ScreenRectangle | null {
    const w = clipMatrix[15];
    if (w <= MIN_CLIP_W) return null;
    const x = (Renderer.width / 2) * (1 + clipMatrix[12] / w);
    const y = (Renderer.height / 2) * (1 - clipMatrix[13] / w);
    const halfWidth = ((Renderer.width / 2) * projection[0] * PICKING_HALF_SIZE) / w;
    const halfHeight = ((Renderer.height / 2) * projection[5] * PICKING_HALF_SIZE) / w;
    out.x1 = x - halfWidth;
    out.y1 = y - halfHeight;
    out.x2 = x + halfWidth;
    out.y2 = y + halfHeight;
    return out;
}
