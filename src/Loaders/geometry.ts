import { mat4, quat, type ReadonlyMat3, type ReadonlyMat4, type ReadonlyQuat } from 'gl-matrix';

/** A position or direction; only its first three numbers count. */
type Point = ArrayLike<number>;
type Out = { [index: number]: number };

const first = new Float64Array(3);
const second = new Float64Array(3);
const rotation = mat4.create();
const unitQuat = quat.create();

/** The unit normal of the triangle a, b, c; zero when the corners lie on a line. */
export function calcNormal<T extends Out>(a: Point, b: Point, c: Point, out: T): T {
    const x1 = c[0] - b[0];
    const y1 = c[1] - b[1];
    const z1 = c[2] - b[2];
    const x2 = a[0] - b[0];
    const y2 = a[1] - b[1];
    const z2 = a[2] - b[2];
    const x = y1 * z2 - z1 * y2;
    const y = z1 * x2 - x1 * z2;
    const z = x1 * y2 - y1 * x2;
    const scale = 1 / (Math.sqrt(x * x + y * y + z * z) || 1);
    out[0] = x * scale;
    out[1] = y * scale;
    out[2] = z * scale;
    return out;
}

/** The unit normal of the quad a, b, c, d: the mean of its two triangles. */
export function calcQuadNormal<T extends Out>(a: Point, b: Point, c: Point, d: Point, out: T): T {
    calcNormal(a, b, c, first);
    calcNormal(c, d, a, second);
    const x = first[0] + second[0];
    const y = first[1] + second[1];
    const z = first[2] + second[2];
    const scale = 1 / (Math.sqrt(x * x + y * y + z * z) || 1);
    out[0] = x * scale;
    out[1] = y * scale;
    out[2] = z * scale;
    return out;
}

/** Sets `out` to `m` times the rotation by `q`, which need not be a unit quaternion. */
export function rotateQuat(out: mat4, m: ReadonlyMat4, q: ReadonlyQuat): mat4 {
    return mat4.multiply(out, m, mat4.fromQuat(rotation, quat.normalize(unitQuat, q)));
}

/** Copies the upper-left 3 × 3 of `m` into `out`, without its scale. The rest of `out` stays. */
export function extractRotation(out: mat4, m: ReadonlyMat4): mat4 {
    for (let column = 0; column < 12; column += 4) {
        // A column of zeros, from a model scaled to nothing, stays as it is.
        const length = Math.hypot(m[column], m[column + 1], m[column + 2]) || 1;
        out[column] = m[column] / length;
        out[column + 1] = m[column + 1] / length;
        out[column + 2] = m[column + 2] / length;
    }
    return out;
}

export function toMat4(m: ReadonlyMat3, out: mat4 = mat4.create()): mat4 {
    return mat4.set(out, m[0], m[1], m[2], 0, m[3], m[4], m[5], 0, m[6], m[7], m[8], 0, 0, 0, 0, 1);
}

/** Scales every vector of a list x, y, z, x, ... to the length 1. Zero vectors stay. */
export function normalizeAll(vectors: Float32Array): void {
    for (let i = 0; i < vectors.length; i += 3) {
        const x = vectors[i];
        const y = vectors[i + 1];
        const z = vectors[i + 2];
        const scale = 1 / (Math.sqrt(x * x + y * y + z * z) || 1);
        vectors[i] = x * scale;
        vectors[i + 1] = y * scale;
        vectors[i + 2] = z * scale;
    }
}

/** Applies `m` to every point of a list x, y, z, x, ... */
export function transformPoints(points: ArrayLike<number>, m: ReadonlyMat4): Float32Array<ArrayBuffer> {
    const moved = new Float32Array(points.length);
    for (let i = 0; i < points.length; i += 3) {
        const x = points[i];
        const y = points[i + 1];
        const z = points[i + 2];
        moved[i] = m[0] * x + m[4] * y + m[8] * z + m[12];
        moved[i + 1] = m[1] * x + m[5] * y + m[9] * z + m[13];
        moved[i + 2] = m[2] * x + m[6] * y + m[10] * z + m[14];
    }
    return moved;
}
