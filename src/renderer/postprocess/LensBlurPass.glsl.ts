export const FRAGMENT_SHADER = `
uniform float uRadius;
const float FALLOFF = 0.5;

void main() {
    vec4 source = texture(uScene, vUv);
    float amount = smoothstep(uRadius, uRadius + FALLOFF, distance(vUv, vec2(0.5)));
    if (amount <= 0.01) {
        fragColor = source;
        return;
    }
    highp vec2 shift = uTexel * amount * 0.5;
    vec3 blurred = 0.25 * (
        texture(uScene, vUv + shift).rgb +
        texture(uScene, vUv - shift).rgb +
        texture(uScene, vUv + vec2(shift.x, -shift.y)).rgb +
        texture(uScene, vUv + vec2(-shift.x, shift.y)).rgb
    );
    fragColor = vec4(mix(source.rgb, blurred, amount), 1.0);
}`;
