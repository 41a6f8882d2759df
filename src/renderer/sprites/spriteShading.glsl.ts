// Shader code for both sprite programs, the one for single sprites and the one for many, so that both draw the same
// picture.

/** For vertex shaders: `placeSprite` returns the position of a sprite's corner on the screen. */
export const SPRITE_PLACEMENT = `
uniform mat4 uModelViewMat;
uniform mat4 uViewModelMat;
uniform mat4 uProjectionMat;
uniform float uCameraZoom;

// The depth that the corner would have if the sprite stood upright. Sprites face the screen, so with a camera that
// looks down, their upper part would lean into things behind them.
float uprightDepth(vec3 anchor, vec4 viewPosition, float clipW) {
    vec3 camera = uViewModelMat[3].xyz;
    vec3 forward = normalize(-uViewModelMat[2].xyz);
    vec3 level = vec3(forward.x, 0.0, forward.z);
    vec3 normal = length(level) < 0.000001 ? forward : normalize(level);
    vec3 ray = normalize((uViewModelMat * viewPosition).xyz - camera);
    float distance = dot(anchor - camera, normal) / max(dot(normal, ray), 0.000001);
    vec4 upright = uProjectionMat * uModelViewMat * vec4(camera + ray * distance, 1.0);
    return upright.z * (clipW / max(upright.w, 0.000001));
}

struct Placement {
    vec3 cell;         // cell x, cell y, height
    vec2 offset;
    vec2 size;
    float angle;       // degrees
    float zIndex;
    float depth;
    bool isUpright;    // corrects the depth
    bool movesBack;    // lets the correction move a vertex away from the camera too
};

vec4 placeSprite(vec2 corner, Placement sprite) {
    float angle = -sprite.angle * 3.14159265358979 / 180.0;
    vec2 point = corner * sprite.size;
    point = vec2(cos(angle) * point.x - sin(angle) * point.y, sin(angle) * point.x + cos(angle) * point.y);
    point.x += sprite.offset.x;
    point.y -= sprite.offset.y + 0.5;

    vec3 anchor = vec3(sprite.cell.x + 0.5, -sprite.cell.z, sprite.cell.y + 0.5);
    vec4 viewPosition = uModelViewMat * vec4(anchor, 1.0) + vec4(point, 0.0, 0.0);
    vec4 position = uProjectionMat * viewPosition;
    if (sprite.isUpright) {
        float depth = uprightDepth(anchor, viewPosition, position.w);
        position.z = sprite.movesBack ? depth : min(position.z, depth);
    }
    position.z -= (sprite.zIndex * 0.01 + sprite.depth) / max(uCameraZoom, 1.0);
    return position;
}
`;

/** For fragment shaders. They must define `readIndex` and `readPalette`. */
export const SPRITE_SHADING = `
// Palette indexes are compared exactly, for which the usual precision isn't enough.
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DArray;

uniform bool uFogUse;
uniform float uFogNear;
uniform float uFogFar;
uniform vec3 uFogColor;

float readIndex(ivec2 texel);
vec3 readPalette(int entry);

vec4 indexedTexel(ivec2 texel) {
    int index = int(readIndex(texel) * 255.0 + 0.5);
    // The last index has the same colour as the first one.
    return index == 0 ? vec4(0.0) : vec4(readPalette(index % 255), 1.0);
}

// Mixes the colours of four neighbouring points of the grid, because palette indexes themselves can't be mixed.
vec4 smoothIndexed(vec2 uv, ivec2 size, vec2 grid) {
    vec2 point = uv * grid;
    vec2 corner = floor(point);
    vec2 part = point - corner;
    vec2 texelsPerStep = vec2(size) / grid;
    // Adding a half avoids rounding errors, which would choose the wrong texel.
    ivec2 a = clamp(ivec2(floor((corner + 0.5) * texelsPerStep)), ivec2(0), size - 1);
    ivec2 b = clamp(ivec2(floor((corner + 1.5) * texelsPerStep)), ivec2(0), size - 1);
    vec4 upper = mix(indexedTexel(a), indexedTexel(ivec2(b.x, a.y)), part.x);
    vec4 lower = mix(indexedTexel(ivec2(a.x, b.y)), indexedTexel(b), part.x);
    return mix(upper, lower, part.y);
}

vec4 shadeSprite(vec4 texel, float shadow, vec4 color) {
    vec4 shaded = vec4(texel.rgb * shadow, texel.a) * color;
    if (uFogUse) {
        float fog = smoothstep(uFogNear, uFogFar, gl_FragCoord.z / gl_FragCoord.w);
        shaded.rgb = mix(shaded.rgb, uFogColor, fog);
    }
    return shaded;
}
`;
