import { mat3, mat4, type ReadonlyMat4, type ReadonlyVec3, vec3 } from 'gl-matrix';

/** Moves `m` along its own Z axis, in place. */
export function translateZ(m: mat4, distance: number): mat4 {
    for (let row = 0; row < 4; row++) m[12 + row] += m[8 + row] * distance;
    return m;
}

/** A projection whose vertical field of view is given in degrees. */
export function perspective(vFov: number, aspect: number, near: number, far: number, out = mat4.create()): mat4 {
    const top = near * Math.tan((vFov * Math.PI) / 360);
    const right = top * aspect;
    return mat4.frustum(out, -right, right, -top, top, near, far);
}

/** `m` times (v, 1), without the division by w. */
export function multiplyVec3(v: ReadonlyVec3, m: ReadonlyMat4): vec3 {
    const [x, y, z] = v;
    return vec3.fromValues(
        m[0] * x + m[4] * y + m[8] * z + m[12],
        m[1] * x + m[5] * y + m[9] * z + m[13],
        m[2] * x + m[6] * y + m[10] * z + m[14],
    );
}

/** The inverse of the upper-left 3 × 3, or null when there is none. */
export function toInverseMat3(m: ReadonlyMat4, out = mat3.create()): mat3 | null {
    return mat3.invert(out, mat3.fromMat4(out, m));
}
