/*
 * Holds the two GLSL programs with which `SpriteBatch` draws many sprites in one instanced call.
 * The vertex stage places a shared quad from per-sprite attributes and hands the picture's
 * location on; the fragment stage uses that to choose between a run's own textures and the shared
 * atlas. Sprites from both atlas arrays can therefore share a draw.
 */
import { SPRITE_PLACEMENT, SPRITE_SHADING } from './spriteShading.glsl';

/**
 * `SpriteBatch` looks attributes up by name and fills them in a fixed float order, so a change
 * here must be matched there. `#version` has to stay the very first characters of the string.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;
${SPRITE_PLACEMENT}
in vec2 aPosition;
in vec2 aTextureCoord;

in vec4 aPositionZIndex;
in vec4 aOffsetSize;
in vec4 aColor;
in vec4 aUV;
in vec4 aAngleDepthShadowCap;
in vec3 aSource;

uniform bool uDepthCorrection;

out vec2 vTextureCoord;
flat out vec4 vUV;
flat out vec4 vColor;
flat out float vShadow;
flat out vec3 vSource;

void main() {
    gl_Position = placeSprite(aPosition, Placement(
        aPositionZIndex.xyz, aOffsetSize.xy, aOffsetSize.zw, aAngleDepthShadowCap.x,
        aPositionZIndex.w, aAngleDepthShadowCap.y, uDepthCorrection, aAngleDepthShadowCap.w > 0.5
    ));
    vTextureCoord = aTextureCoord;
    vUV = aUV;
    vColor = aColor;
    vShadow = aAngleDepthShadowCap.z;
    vSource = aSource;
}
`;

/**
 * The codes in `vSource` arrive as floats, hence the comparisons at halves: palette -2 or row 0
 * counts as indexed, -1 doesn't. For indexed atlas frames, the size comes from the UV span:
 * 30/2048 times 2048 gives 30 texels. Discarded pixels leave the depth buffer untouched.
 */
export const FRAGMENT_SHADER = `#version 300 es
${SPRITE_SHADING}
in vec2 vTextureCoord;
flat in vec4 vUV;
flat in vec4 vColor;
flat in float vShadow;
flat in vec3 vSource; // 0 own texture, 1 index array, 2 true-colour array; layer; palette row, -1 none, -2 own

uniform sampler2D uDiffuse;
uniform sampler2D uPalette;
uniform sampler2DArray uIndexAtlas;
uniform sampler2DArray uRgbaAtlas;
uniform sampler2D uPalettes;
uniform vec2 uTextSize;
uniform vec2 uAtlasSize;

out vec4 fragColor;

float readIndex(ivec2 texel) {
    if (vSource.x < 0.5) return texelFetch(uDiffuse, texel, 0).r;
    ivec2 origin = ivec2(round(vUV.xy * uAtlasSize));
    return texelFetch(uIndexAtlas, ivec3(origin + texel, int(vSource.y + 0.5)), 0).r;
}

vec3 readPalette(int entry) {
    if (vSource.z < -0.5) return texelFetch(uPalette, ivec2(entry, 0), 0).rgb;
    return texelFetch(uPalettes, ivec2(entry, int(vSource.z + 0.5)), 0).rgb;
}

vec4 readTexel() {
    bool isIndexed = vSource.z < -1.5 || vSource.z > -0.5;
    if (isIndexed && vSource.x < 0.5) {
        return smoothIndexed(vTextureCoord, textureSize(uDiffuse, 0), uTextSize);
    }
    if (isIndexed) {
        ivec2 size = ivec2(round((vUV.zw - vUV.xy) * uAtlasSize));
        return smoothIndexed(vTextureCoord, size, vec2(size * 2));
    }
    vec2 uv = mix(vUV.xy, vUV.zw, vTextureCoord);
    return vSource.x > 1.5 ? texture(uRgbaAtlas, vec3(uv, vSource.y)) : texture(uDiffuse, uv);
}

void main() {
    if (vColor.a == 0.0) discard;
    vec4 texel = readTexel();
    if (texel.a == 0.0) discard;
    fragColor = shadeSprite(texel, vShadow, vColor);
}
`;
