export const FRAGMENT_SHADER = `
uniform float uEdgeThreshold;
const float MIN_EDGE_THRESHOLD = 0.0;
const float MIN_REDUCE = 1.0 / 128.0;
const float LONGEST_STEP = 8.0;

float luma(vec3 color) {
    return dot(color, vec3(0.299, 0.587, 0.114));
}

vec3 take(highp vec2 shift) {
    return texture(uScene, vUv + shift).rgb;
}

void main() {
    vec3 middle = take(vec2(0.0));
    float m = luma(middle);
    // North is where the coordinate is smaller. Only then does the computed direction follow the edge.
    float nw = luma(take(-uTexel));
    float ne = luma(take(vec2(uTexel.x, -uTexel.y)));
    float sw = luma(take(vec2(-uTexel.x, uTexel.y)));
    float se = luma(take(uTexel));
    float smallest = min(m, min(min(nw, ne), min(sw, se)));
    float largest = max(m, max(max(nw, ne), max(sw, se)));
    if (largest - smallest < max(MIN_EDGE_THRESHOLD, largest * uEdgeThreshold)) {
        fragColor = vec4(middle, 1.0);
        return;
    }

    highp vec2 direction = vec2(-((nw + ne) - (sw + se)), (nw + sw) - (ne + se));
    float reduce = max((nw + ne + sw + se) / 32.0, MIN_REDUCE);
    direction /= min(abs(direction.x), abs(direction.y)) + reduce;
    direction = clamp(direction, -LONGEST_STEP, LONGEST_STEP) * uTexel;

    vec3 near = 0.5 * (take(direction * (1.0 / 3.0 - 0.5)) + take(direction * (2.0 / 3.0 - 0.5)));
    vec3 far = 0.5 * near + 0.25 * (take(-0.5 * direction) + take(0.5 * direction));
    float farLuma = luma(far);
    fragColor = vec4(farLuma < smallest || farLuma > largest ? near : far, 1.0);
}`;
