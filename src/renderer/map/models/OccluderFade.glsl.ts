/** The values of `uOccluderFadeMode`. */
export const FADE_MODE = { OFF: 0, DITHER: 1, ALPHA_OPAQUE: 2, ALPHA_BLEND: 3, QUERY: 4 } as const;

/** Shader code for fragment shaders of models. `OccluderFade` sets its uniforms. */
export const OCCLUDER_FADE = `
uniform int uOccluderFadeMode;
uniform vec3 uOccluderFadeEye;
uniform vec3 uOccluderFadeFocus;
uniform float uOccluderFadeRadius;
uniform float uOccluderFadeOpacity;
uniform float uOccluderFadeStrength;

// The distance before the player over which the faded area becomes narrower and ends.
const float OCCLUDER_FADE_END = 0.5;
const float OCCLUDER_FADE_BAYER[16] = float[16](
    0.0, 8.0, 2.0, 10.0,
    12.0, 4.0, 14.0, 6.0,
    3.0, 11.0, 1.0, 9.0,
    15.0, 7.0, 13.0, 5.0
);

// The distance of a point from the line between camera and player, and its distance behind the player.
vec2 occluderFadeCylinder(vec3 worldPos) {
    vec3 axis = uOccluderFadeFocus - uOccluderFadeEye;
    vec3 fromEye = worldPos - uOccluderFadeEye;
    float axisLength = max(length(axis), 0.01);
    float along = clamp(dot(fromEye, axis) / (axisLength * axisLength), 0.0, 1.0);

    // When the camera looks flat over the ground, everything behind the player stays solid, at any height.
    vec3 level = vec3(axis.x, 0.0, axis.z);
    float levelLength = length(level);
    float flatness = smoothstep(0.3, 0.6, levelLength / axisLength);
    vec3 cut = normalize(mix(axis / axisLength, level / max(levelLength, 0.01), flatness));
    return vec2(length(fromEye - axis * along), dot(worldPos - uOccluderFadeFocus, cut));
}

float occluderFadeAmount(vec3 worldPos) {
    vec2 place = occluderFadeCylinder(worldPos);
    float beside = smoothstep(uOccluderFadeRadius * 0.5, uOccluderFadeRadius, place.x);
    float behind = smoothstep(-OCCLUDER_FADE_END, 0.0, place.y);
    return (1.0 - beside) * (1.0 - behind) * uOccluderFadeStrength;
}

// Whether to draw the fragment. For a transparent one, alpha becomes lower.
bool occluderFade(vec3 worldPos, inout float alpha) {
    if (uOccluderFadeMode == ${FADE_MODE.OFF}) return true;
    if (uOccluderFadeMode == ${FADE_MODE.QUERY}) {
        vec2 place = occluderFadeCylinder(worldPos);
        return place.x < uOccluderFadeRadius && place.y < -OCCLUDER_FADE_END;
    }
    float amount = occluderFadeAmount(worldPos);
    if (uOccluderFadeMode == ${FADE_MODE.ALPHA_OPAQUE}) return amount < 0.01;
    float visibility = 1.0 - amount * (1.0 - uOccluderFadeOpacity);
    if (uOccluderFadeMode == ${FADE_MODE.DITHER}) {
        ivec2 pixel = ivec2(gl_FragCoord.xy) % 4;
        return visibility > (OCCLUDER_FADE_BAYER[pixel.x + pixel.y * 4] + 0.5) / 16.0;
    }
    alpha *= visibility;
    return amount >= 0.01;
}
`;
