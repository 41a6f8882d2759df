/*
 * Shaders for the water. The vertex shader moves each vertex up and down along a sine wave whose
 * phase grows with x + z, and the fragment shader applies fog to the picture and takes the opacity
 * from a uniform.
 */
import { APPLY_FOG } from '../worldLight.glsl';

/**
 * A ground tile is two units wide, so the factor 0.5 makes the phase grow by uWavePitch per tile
 * in x or z.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;

in vec3 aPosition;
in vec2 aTextureCoord;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;
uniform float uWaveHeight;
uniform float uWavePitch;   // degrees from one ground tile to the next
uniform float uWaterOffset; // degrees

out vec2 vTextureCoord;

void main() {
    float phase = uWaterOffset + 0.5 * uWavePitch * (aPosition.x + aPosition.z + 1.0);
    float wave = sin(radians(phase)) * uWaveHeight;
    gl_Position = uProjectionMat * uModelViewMat * vec4(aPosition.x, aPosition.y + wave, aPosition.z, 1.0);
    vTextureCoord = aTextureCoord;
}
`;

export const FRAGMENT_SHADER = `#version 300 es
precision highp float;
${APPLY_FOG}
in vec2 vTextureCoord;

uniform sampler2D uDiffuse;
uniform float uOpacity;

out vec4 fragColor;

void main() {
    fragColor = vec4(applyFog(texture(uDiffuse, vTextureCoord).rgb), uOpacity);
}
`;
