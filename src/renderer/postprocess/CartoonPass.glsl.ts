/**
 * Darkens each pixel by the squared differences in brightness along its two diagonals. Differences
 * of 0.3 and 0.1 give an edge of 0.1, which a slope of 1 and a power of 2 turn into 0.2 less in
 * each channel.
 */
export const FRAGMENT_SHADER = `
uniform float uPower;
uniform float uSlope;

float luma(highp vec2 uv) {
    return dot(texture(uScene, uv).rgb, vec3(0.2126, 0.7152, 0.0722));
}

void main() {
    vec3 color = texture(uScene, vUv).rgb;
    highp vec2 across = vec2(-uTexel.x, uTexel.y);
    float rising = luma(vUv - uTexel) - luma(vUv + uTexel);
    float falling = luma(vUv + across) - luma(vUv - across);
    float edge = rising * rising + falling * falling;
    fragColor = vec4(clamp(color - uPower * pow(edge, uSlope), 0.0, 1.0), 1.0);
}`;
