import { APPLY_FOG, APPLY_LIGHT } from '../worldLight.glsl';
import { OCCLUDER_FADE } from './OccluderFade.glsl';

/** The fragment stage of all map models. */
export const FRAGMENT_SHADER = `#version 300 es
precision highp float;
precision highp int;
${APPLY_LIGHT}
${APPLY_FOG}
${OCCLUDER_FADE}
in vec3 vWorldPosition;
in vec2 vTextureCoord;
in float vLightWeight;
in float vAlpha;

uniform sampler2D uDiffuse;

out vec4 fragColor;

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0 || !occluderFade(vWorldPosition, texel.a)) discard;
    fragColor = vec4(applyFog(applyLight(texel.rgb, vLightWeight)), texel.a * vAlpha);
}
`;
