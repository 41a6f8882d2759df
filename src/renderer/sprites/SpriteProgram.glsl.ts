/*
 * Holds the GLSL ES 3.00 sources for drawing one sprite. The vertex shader passes a corner and the
 * sprite's placement values to `placeSprite`; the fragment shader takes its colour through the
 * palette or directly from the texture, then shades it.
 */
import { SPRITE_PLACEMENT, SPRITE_SHADING } from './spriteShading.glsl';

export const VERTEX_SHADER = `#version 300 es
precision highp float;
${SPRITE_PLACEMENT}
in vec2 aPosition;
in vec2 aTextureCoord;

uniform vec3 uPosition;
uniform vec2 uOffset;
uniform vec2 uSize;
uniform float uAngle;
uniform float uZIndex;
uniform float uDepth;
uniform bool uDepthCorrection;
uniform bool uIgnoreDepthMinCap;

out vec2 vTextureCoord;

void main() {
    gl_Position = placeSprite(aPosition, Placement(
        uPosition, uOffset, uSize, uAngle, uZIndex, uDepth, uDepthCorrection, uIgnoreDepthMinCap
    ));
    vTextureCoord = aTextureCoord;
}
`;

/**
 * Pixels with no alpha are discarded instead of blended, so they write no depth and cannot hide
 * what is drawn behind them later.
 */
export const FRAGMENT_SHADER = `#version 300 es
${SPRITE_SHADING}
in vec2 vTextureCoord;

uniform sampler2D uDiffuse;
uniform sampler2D uPalette;
uniform bool uUsePal;
uniform vec2 uTextSize;
uniform float uShadow;
uniform vec4 uColor;

out vec4 fragColor;

float readIndex(ivec2 texel) {
    return texelFetch(uDiffuse, texel, 0).r;
}

vec3 readPalette(int entry) {
    return texelFetch(uPalette, ivec2(entry, 0), 0).rgb;
}

void main() {
    if (uColor.a == 0.0) discard;
    vec4 texel = uUsePal
        ? smoothIndexed(vTextureCoord, textureSize(uDiffuse, 0), uTextSize)
        : texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0) discard;
    fragColor = shadeSprite(texel, uShadow, uColor);
}
`;
