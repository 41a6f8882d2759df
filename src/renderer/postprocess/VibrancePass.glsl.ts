export const FRAGMENT_SHADER = `
uniform float uVibrance;
const vec3 BALANCE = vec3(1.0);

void main() {
    vec3 color = texture(uScene, vUv).rgb;
    float luma = dot(color, vec3(0.212656, 0.715158, 0.072186));
    float saturation = max(color.r, max(color.g, color.b)) - min(color.r, min(color.g, color.b));
    vec3 coefficient = BALANCE * uVibrance;
    vec3 strength = 1.0 + coefficient * (1.0 - sign(coefficient) * saturation);
    fragColor = vec4(mix(vec3(luma), color, strength), 1.0);
}`;
