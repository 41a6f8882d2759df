/*
 * Shaders for the terrain. The vertex shader passes on three sets of texture coordinates and a
 * light weight. The fragment shader multiplies the atlas texel by the tile colour, then applies
 * the light, the lightmap and last the fog, so that fog also covers the lightmap's colour.
 */
import { APPLY_FOG, APPLY_LIGHT, LIGHT_WEIGHT } from '../worldLight.glsl';

export const VERTEX_SHADER = `#version 300 es
precision highp float;
${LIGHT_WEIGHT}
in vec3 aPosition;
in vec3 aVertexNormal;
in vec2 aTextureCoord;
in vec2 aLightmapCoord;
in vec2 aTileColorCoord;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;

// Where an edge crosses a pixel, the pixel's middle may lie outside the tile, and so outside the texture's border. The
// keyword centroid avoids that.
centroid out vec2 vTextureCoord;
out vec2 vLightmapCoord;
out vec2 vTileColorCoord;
out float vLightWeight;

void main() {
    gl_Position = uProjectionMat * uModelViewMat * vec4(aPosition, 1.0);
    vTextureCoord = aTextureCoord;
    vLightmapCoord = aLightmapCoord;
    vTileColorCoord = aTileColorCoord;
    vLightWeight = lightWeight(aVertexNormal);
}
`;

/**
 * The lightmap's alpha darkens the colour and its RGB is added on top. Posterizing rounds RGB down
 * to steps of 16, so 40 becomes 32, and it takes precedence over gamma correction. Texels with
 * almost no alpha are discarded, which leaves holes where the atlas has no picture yet. A tile
 * colour coordinate of exactly (0, 0) marks a wall.
 */
export const FRAGMENT_SHADER = `#version 300 es
precision highp float;
${APPLY_LIGHT}
${APPLY_FOG}
centroid in vec2 vTextureCoord;
in vec2 vLightmapCoord;
in vec2 vTileColorCoord;
in float vLightWeight;

uniform sampler2D uDiffuse;
uniform sampler2D uLightmap;
uniform sampler2D uTileColor;
uniform bool uLightMapUse;
uniform bool uPosterize;
uniform bool uGammaCorrection;

out vec4 fragColor;

vec3 applyLightmap(vec3 color) {
    vec4 light = texture(uLightmap, vLightmapCoord);
    if (uPosterize) light.rgb = floor(light.rgb * 255.0 / 16.0) * 16.0 / 255.0;
    else if (uGammaCorrection) light.rgb = pow(light.rgb, vec3(1.1));
    return color * light.a + light.rgb;
}

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a < 0.1) discard;
    // Walls have no colour of their own.
    if (vTileColorCoord != vec2(0.0)) texel *= texture(uTileColor, vTileColorCoord);
    vec3 color = applyLight(texel.rgb, vLightWeight);
    if (uLightMapUse) color = applyLightmap(color);
    fragColor = vec4(applyFog(color), texel.a);
}
`;
