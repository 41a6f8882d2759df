/*
 * Places the vertices of animated models, with one instance for each copy. The matrix comes from
 * the texture that `AnimatedModel` fills, and the results for light, fog and transparency go on to
 * the fragment shader.
 */
import { LIGHT_WEIGHT } from '../worldLight.glsl';

/**
 * With a texture 1024 texels wide, matrix 300 starts at texel 1200, which is column 176 of row 1.
 * The matrix columns are brought to length 1 before they turn the normal, so a copy's size doesn't
 * change its light. With `uLightOpacity` 0, the light weight is 1 for each direction.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;
precision highp int;
${LIGHT_WEIGHT}
in vec3 aPosition;
in vec3 aNormal;
in vec2 aTextureCoord;
in float aAlpha;
// The index of the node's matrix for the model's first copy. Those for the other copies follow.
in float aMatrixIndex;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;
uniform float uLightOpacity;
// Each matrix takes four texels, one for each column. A matrix never continues in the next row.
uniform highp sampler2D uMatrixTexture;

out vec3 vWorldPosition;
out vec2 vTextureCoord;
out float vLightWeight;
out float vAlpha;

mat4 readMatrix(int index) {
    int width = textureSize(uMatrixTexture, 0).x;
    ivec2 at = ivec2(index * 4 % width, index * 4 / width);
    return mat4(
        texelFetch(uMatrixTexture, at, 0),
        texelFetch(uMatrixTexture, at + ivec2(1, 0), 0),
        texelFetch(uMatrixTexture, at + ivec2(2, 0), 0),
        texelFetch(uMatrixTexture, at + ivec2(3, 0), 0)
    );
}

// Gives a vector the length 1. One of length 0 stays as it is.
vec3 toUnit(vec3 v) {
    return v / max(length(v), 1e-6);
}

void main() {
    mat4 toWorld = readMatrix(int(aMatrixIndex) + gl_InstanceID);
    vec4 position = toWorld * vec4(aPosition, 1.0);
    gl_Position = uProjectionMat * uModelViewMat * position;
    mat3 turn = mat3(toUnit(toWorld[0].xyz), toUnit(toWorld[1].xyz), toUnit(toWorld[2].xyz));
    vWorldPosition = position.xyz;
    vTextureCoord = aTextureCoord;
    vLightWeight = 1.0 - uLightOpacity + lightWeight(toUnit(turn * aNormal)) * uLightOpacity;
    vAlpha = aAlpha;
}
`;
