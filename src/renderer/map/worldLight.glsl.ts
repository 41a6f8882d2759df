// Shader code for the map's light and fog on everything that stands in the world. `worldUniforms` sets its uniforms.

/** For vertex shaders: how directly the light falls on a surface, from 0 to 1. */
export const LIGHT_WEIGHT = `
uniform vec3 uLightDirection;

float lightWeight(vec3 normal) {
    return max(dot(normal, uLightDirection), 0.0);
}
`;

/** For fragment shaders: applies the light to a colour. */
export const APPLY_LIGHT = `
uniform vec3 uLightAmbient;
uniform vec3 uLightDiffuse;
uniform vec3 uLightEnv;

vec3 applyLight(vec3 color, float weight) {
    return color * clamp(weight * uLightDiffuse + uLightAmbient, 0.0, 1.0) * clamp(uLightEnv, 0.0, 1.0);
}
`;

/** For fragment shaders: mixes a colour with the fog. */
export const APPLY_FOG = `
uniform bool uFogUse;
uniform float uFogNear;
uniform float uFogFar;
uniform vec3 uFogColor;

vec3 applyFog(vec3 color) {
    if (!uFogUse) return color;
    return mix(color, uFogColor, smoothstep(uFogNear, uFogFar, gl_FragCoord.z / gl_FragCoord.w));
}
`;
