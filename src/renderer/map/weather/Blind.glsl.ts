/**
 * Keeps the scene inside a circle around the screen's centre and blends it into black across the
 * falloff.
 */
export const FRAGMENT_SHADER = `
uniform float uFocusRadius;
uniform float uFocusFalloff;
uniform vec2 uAspectRatio;

void main() {
    vec4 texel = texture(uScene, vUv);
    float distance = length((vUv - 0.5) * uAspectRatio);
    float mask = smoothstep(uFocusRadius, uFocusRadius + uFocusFalloff, distance);
    fragColor = mask <= 0.01 ? texel : vec4(mix(texel.rgb, vec3(0.0), mask), 1.0);
}`;
