/*
 * Draws a textured marker on the ground and applies fog to its colour, while its alpha stays that
 * of the image.
 */
import { APPLY_FOG } from '../worldLight.glsl';

/**
 * Heights count downwards, so subtracting from y raises the marker.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;

in vec3 aPosition;
in vec2 aTextureCoord;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;

out vec2 vTextureCoord;

void main() {
    // The marker is drawn slightly above the ground, so that the ground doesn't cover it.
    gl_Position = uProjectionMat * uModelViewMat * vec4(aPosition.x, aPosition.y - 0.1, aPosition.z, 1.0);
    vTextureCoord = aTextureCoord;
}
`;

/**
 * Discarded texels write neither colour nor depth.
 */
export const FRAGMENT_SHADER = `#version 300 es
precision highp float;
${APPLY_FOG}
in vec2 vTextureCoord;

uniform sampler2D uDiffuse;

out vec4 fragColor;

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0) discard;
    fragColor = vec4(applyFog(texel.rgb), texel.a);
}
`;
