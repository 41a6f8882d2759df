export const VERTEX_SHADER = `#version 300 es
precision highp float;

in vec2 aPosition;
out vec2 vUv;

void main() {
    vUv = aPosition * 0.5 + 0.5;
    gl_Position = vec4(aPosition, 0.0, 1.0);
}`;

/**
 * The first lines of each filter. Without high precision for coordinates, some phones show blocks instead of pixels.
 */
export const FRAGMENT_HEADER = `#version 300 es
precision mediump float;

uniform mediump sampler2D uScene;
uniform highp vec2 uTexel;
in highp vec2 vUv;
out vec4 fragColor;
`;
