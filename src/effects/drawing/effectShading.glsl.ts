import { APPLY_FOG } from '../../renderer/map/worldLight.glsl';

// The common start of all effect shaders. `EffectPainter` sets these uniforms. The world's y axis points down.

export const VERTEX_HEAD = `#version 300 es
precision highp float;

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;
uniform vec3 uPosition; // cell x, cell y, height

out vec2 vTextureCoord;

vec3 cellCentre() {
    return vec3(uPosition.x + 0.5, -uPosition.z, uPosition.y + 0.5);
}

// The bias moves an effect in front of what stands at the same place.
vec4 project(vec3 world, float bias) {
    vec4 clip = uProjectionMat * uModelViewMat * vec4(world, 1.0);
    clip.z -= bias;
    return clip;
}

vec2 turn(vec2 point, float angle) {
    return vec2(point.x * cos(angle) - point.y * sin(angle), point.x * sin(angle) + point.y * cos(angle));
}
`;

export const FRAGMENT_HEAD = `#version 300 es
precision highp float;

uniform sampler2D uDiffuse;
uniform vec4 uColor;

in vec2 vTextureCoord;
out vec4 fragColor;
${APPLY_FOG}
vec4 fogged(vec4 color) {
    return vec4(applyFog(color.rgb), color.a);
}

bool isBlack(vec4 texel) {
    return all(lessThan(texel.rgb, vec3(0.01)));
}

bool hasChannelBelow(vec4 texel, float limit) {
    return any(lessThan(texel.rgb, vec3(limit)));
}
`;

/** The picture in the colour `uColor`; its black is see-through. */
export const TINTED_FRAGMENT = `${FRAGMENT_HEAD}
void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (uColor.a == 0.0 || texel.a == 0.0 || isBlack(texel)) discard;
    fragColor = fogged(texel * uColor);
}
`;
