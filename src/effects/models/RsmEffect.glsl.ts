/*
 * Shaders for a model that stands on the map at a given cell and size. The vertex stage places and
 * lights each corner, and the fragment stage applies texture, light, opacity and fog.
 */
import { APPLY_FOG } from '../../renderer/map/worldLight.glsl';

/**
 * Heights are negated because up is negative y in the view's space: position [4, 4, 0] puts the
 * model's origin at (4.55, -0.5, 4). The light weight never drops below 0.5, even on sides that
 * face away.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;
in vec3 aPosition;
in vec3 aVertexNormal;
in vec2 aTextureCoord;
in float aAlpha;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;
uniform mat3 uNormalMat;
uniform vec3 uLightDirection;
uniform mat4 uModelMat;
uniform mat3 uNodeNormalMat;
uniform bool uApplyNodeNormal;
// Cell x, cell y, height.
uniform vec3 uPosition;
uniform float uSize;

out vec2 vTextureCoord;
out float vLightWeight;
out float vAlpha;

void main() {
    vec3 vertex = (uModelMat * vec4(aPosition, 1.0)).xyz * vec3(uSize, -uSize, uSize);
    vec3 ground = vec3(uPosition.x + 0.55, -uPosition.z - 0.5, uPosition.y);
    gl_Position = uProjectionMat * uModelViewMat * vec4(ground + vertex, 1.0);

    vec3 normal = uApplyNodeNormal ? uNodeNormalMat * aVertexNormal : aVertexNormal;
    vec3 toLight = normalize((uModelViewMat * vec4(uLightDirection, 0.0)).xyz);
    vLightWeight = max(dot(uNormalMat * normal, toLight), 0.5);
    vTextureCoord = aTextureCoord;
    vAlpha = aAlpha;
}
`;

/**
 * Fully transparent texels are discarded, so they write no depth either.
 */
export const FRAGMENT_SHADER = `#version 300 es
precision highp float;
${APPLY_FOG}
in vec2 vTextureCoord;
in float vLightWeight;
in float vAlpha;

uniform sampler2D uDiffuse;
uniform vec3 uLightAmbient;
uniform vec3 uLightDiffuse;
uniform float uLightOpacity;

out vec4 fragColor;

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0) discard;
    vec3 light = clamp(uLightAmbient * uLightOpacity + uLightDiffuse * vLightWeight, 0.0, 1.0);
    fragColor = vec4(applyFog(texel.rgb * light), texel.a * vAlpha);
}
`;
