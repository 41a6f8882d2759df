/*
 * Places the vertices of models that don't move. They are already in world space, so no matrix for
 * a single model is needed. Without `uLightMapUse`, each surface gets the full light weight.
 */
import { LIGHT_WEIGHT } from '../worldLight.glsl';

export const VERTEX_SHADER = `#version 300 es
precision highp float;
${LIGHT_WEIGHT}
in vec3 aPosition;
in vec3 aVertexNormal;
in vec2 aTextureCoord;
in float aAlpha;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;
uniform bool uLightMapUse;

out vec3 vWorldPosition;
out vec2 vTextureCoord;
out float vLightWeight;
out float vAlpha;

void main() {
    gl_Position = uProjectionMat * uModelViewMat * vec4(aPosition, 1.0);
    vWorldPosition = aPosition;
    vTextureCoord = aTextureCoord;
    vLightWeight = uLightMapUse ? lightWeight(aVertexNormal) : 1.0;
    vAlpha = aAlpha;
}
`;
