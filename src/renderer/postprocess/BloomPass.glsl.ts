/** Keeps only colours that are brighter than the threshold, with a soft transition. */
export const PREFILTER_SHADER = `
uniform float uThreshold;
uniform float uSoftKnee;

void main() {
    highp vec2 shift = uTexel * 0.5;
    vec3 color = 0.25 * (
        texture(uScene, vUv + shift).rgb +
        texture(uScene, vUv - shift).rgb +
        texture(uScene, vUv + vec2(shift.x, -shift.y)).rgb +
        texture(uScene, vUv + vec2(-shift.x, shift.y)).rgb
    );
    // With medium precision, the small divisors would become zero, and black areas would divide by zero.
    highp float luma = dot(color, vec3(0.2126, 0.7152, 0.0722));
    highp float knee = uThreshold * uSoftKnee;
    highp float soft = clamp(luma - uThreshold + knee, 0.0, 2.0 * knee);
    soft = soft * soft / (4.0 * knee + 0.000001);
    highp float contribution = max(soft, luma - uThreshold) / max(luma, 0.000001);
    fragColor = vec4(color * contribution, 1.0);
}`;

/**
 * Adds the bloom picture, multiplied by `uIntensity`, to the scene. Both are read at the same
 * relative position, so their sizes may differ. An intensity of 0 leaves the scene's colours as
 * they are. A channel with 0.5 in the scene and 0.4 in the bloom becomes 0.7 at an intensity of
 * 0.5.
 */
export const COMPOSITE_SHADER = `
uniform mediump sampler2D uBloom;
uniform float uIntensity;

void main() {
    fragColor = vec4(texture(uScene, vUv).rgb + texture(uBloom, vUv).rgb * uIntensity, 1.0);
}`;
