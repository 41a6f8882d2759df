/**
 * Sharpens each pixel against its four direct neighbours. `smallest` and `largest` each add a
 * value from the cross and one from the whole 3 by 3 square, so they reach 2, hence `2.0 -
 * largest`. A full `room` of 1 at contrast 0 gives a weight of -1/8 and a divisor of 0.5; no room
 * gives weight 0 and leaves the pixel unchanged.
 */
export const FRAGMENT_SHADER = `
uniform float uContrast;
uniform float uSharpening;
/** The lowest brightness to divide by, because black areas would divide by zero. */
const float DARKEST = 0.001;

vec3 take(float x, float y) {
    return texture(uScene, vUv + vec2(x, y) * uTexel).rgb;
}

void main() {
    vec3 a = take(-1.0, -1.0);
    vec3 b = take(0.0, -1.0);
    vec3 c = take(1.0, -1.0);
    vec3 d = take(-1.0, 0.0);
    vec3 e = take(0.0, 0.0);
    vec3 f = take(1.0, 0.0);
    vec3 g = take(-1.0, 1.0);
    vec3 h = take(0.0, 1.0);
    vec3 i = take(1.0, 1.0);

    vec3 smallest = min(min(min(d, e), min(f, b)), h);
    smallest += min(smallest, min(min(a, c), min(g, i)));
    vec3 largest = max(max(max(d, e), max(f, b)), h);
    largest += max(largest, max(max(a, c), max(g, i)));

    vec3 room = clamp(min(smallest, 2.0 - largest) / max(largest, DARKEST), 0.0, 1.0);
    vec3 weight = -sqrt(room) / (8.0 - 3.0 * uContrast);
    vec3 sharpened = clamp(((b + d + f + h) * weight + e) / (4.0 * weight + 1.0), 0.0, 1.0);
    fragColor = vec4(mix(e, sharpened, uSharpening), 1.0);
}`;
