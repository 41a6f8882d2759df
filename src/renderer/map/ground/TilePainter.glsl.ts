/**
 * Places a square on one cell and fills it with one colour. The corners run from -1 to 1 around
 * the cell's middle, so with a size of 0.5, cell (1, 2) covers x from 1 to 2 and y from 2 to 3.
 * The height is negated for the vertical axis.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;

in vec2 aPosition;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;
uniform vec3 uPosition; // cell x, cell y, height
uniform float uSize;

void main() {
    vec2 corner = uPosition.xy + 0.5 + aPosition * uSize;
    gl_Position = uProjectionMat * uModelViewMat * vec4(corner.x, -uPosition.z, corner.y, 1.0);
    // The tile is moved slightly towards the camera, so that the ground doesn't cover it.
    gl_Position.z -= 0.01;
}
`;

export const FRAGMENT_SHADER = `#version 300 es
precision highp float;

uniform vec4 uColor;

out vec4 fragColor;

void main() {
    fragColor = uColor;
}
`;
