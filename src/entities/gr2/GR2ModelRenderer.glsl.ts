/*
 * Holds the shader pair for skinned models. The vertex shader blends four bone matrices per vertex
 * and finds the weight of the light there; the fragment shader applies texture, light and fog.
 */
import { APPLY_FOG, APPLY_LIGHT, LIGHT_WEIGHT } from '../../renderer/map/worldLight.glsl';

/** Number of bone matrices in the shader. Every WebGL 2 device has room for this many beside the other uniforms. */
export const PALETTE_BONES = 48;

/**
 * The weights of a vertex must add up to 1, or the blended matrix would scale the model. With
 * uLightOpacity at 0, the light weight is 1 whatever the normal.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;
${LIGHT_WEIGHT}
in vec3 aPosition;
in vec3 aNormal;
in vec2 aTextureCoord;
in vec4 aBoneIndex;
in vec4 aBoneWeight;

uniform mat4 uProjectionMat;
uniform mat4 uModelViewMat;
uniform mat3 uNormalMat;
uniform mat4 uBones[${PALETTE_BONES}];
uniform float uLightOpacity;

out vec2 vTextureCoord;
out float vLightWeight;

void main() {
    ivec4 bones = ivec4(aBoneIndex);
    mat4 skin = aBoneWeight.x * uBones[bones.x] + aBoneWeight.y * uBones[bones.y]
        + aBoneWeight.z * uBones[bones.z] + aBoneWeight.w * uBones[bones.w];
    gl_Position = uProjectionMat * (uModelViewMat * (skin * vec4(aPosition, 1.0)));
    vec3 normal = normalize(uNormalMat * (mat3(skin) * aNormal));
    vLightWeight = mix(1.0, lightWeight(normal), uLightOpacity);
    vTextureCoord = aTextureCoord;
}
`;

/**
 * The texel's alpha decides only whether the pixel is dropped. What remains gets uAlpha, so soft
 * texture edges do not blend.
 */
export const FRAGMENT_SHADER = `#version 300 es
precision highp float;
${APPLY_LIGHT}
${APPLY_FOG}
in vec2 vTextureCoord;
in float vLightWeight;

uniform sampler2D uDiffuse;
uniform float uAlphaRef;
uniform float uAlpha;

out vec4 fragColor;

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a < uAlphaRef) discard;
    fragColor = vec4(applyFog(applyLight(texel.rgb, vLightWeight)), uAlpha);
}
`;
