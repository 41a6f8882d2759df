/*
 * Shader pair for a textured spike: the vertex stage scales the mesh by its half sizes, rotates
 * it, and moves it to `uPosition`, whose height is negated onto the y axis.
 */
import { TINTED_FRAGMENT, VERTEX_HEAD } from '../drawing/effectShading.glsl';

export const SPIKE_SHADER = {
    vertex: `${VERTEX_HEAD}
in vec3 aPosition;
in vec2 aTextureCoord;

uniform vec2 uSize; // half the side of the base, half the length
uniform mat4 uRotationMat;

void main() {
    vec3 corner = (vec4(aPosition * uSize.xyx, 0.0) * uRotationMat).xyz;
    gl_Position = project(vec3(uPosition.x, -uPosition.z, uPosition.y) + corner, 0.0);
    vTextureCoord = aTextureCoord;
}
`,
    fragment: TINTED_FRAGMENT,
};
