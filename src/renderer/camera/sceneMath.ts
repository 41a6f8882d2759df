import { mat3, mat4, type ReadonlyMat4 } from 'gl-matrix';

/** Moves `m` along its own Z axis, in place. */
export function translateZ(m: mat4, distance: number): mat4 {
    for (let row = 0; row < 4; row++) m[12 + row] += m[8 + row] * distance;
    return m;
}

/** Makes a projection matrix. The vertical field of view is in degrees. */
export function perspective(vFov: number, aspect: number, near: number, far: number, out = mat4.create()): mat4 {
    const top = near * Math.tan((vFov * Math.PI) / 360);
    const right = top * aspect;
    return mat4.frustum(out, -right, right, -top, top, near, far);
}

/** The inverse of a matrix's upper-left 3 × 3, or null when there is none. */
export function toInverseMat3(m: ReadonlyMat4, out = mat3.create()): mat3 | null {
    return mat3.invert(out, mat3.fromMat4(out, m));
}
