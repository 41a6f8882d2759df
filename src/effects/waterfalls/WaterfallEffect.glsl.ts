/*
 * Holds the GLSL sources of two programs, one for the falling sheets and one for the spray. Both
 * vertex shaders join the shared head, then PLACE, then their own code. PLACE calls cellCentre(),
 * so the head must come first.
 */
import { FRAGMENT_HEAD, VERTEX_HEAD } from '../drawing/effectShading.glsl';

/**
 * A vertical fall is a quarter turn on the ground: across 1 becomes -1 on the second axis. Up is
 * negative, so a height of 3 ends at -2.
 */
const PLACE = `
uniform bool uVertical;

// Converts a point (across, up, deep), measured from the pool, which lies one unit under the effect.
vec3 toWorld(vec3 point) {
    vec2 ground = uVertical ? vec2(point.z, -point.x) : point.xz;
    return cellCentre() + vec3(ground.x, 1.0 - point.y, ground.y);
}
`;

/**
 * The y of aTextureCoord picks the lower edge at 0 and the upper at 1.
 */
export const SHEET_SHADER = {
    vertex: `${VERTEX_HEAD}${PLACE}
in vec2 aTextureCoord;

uniform vec2 uLayer; // width, depth
uniform vec4 uSegment; // height and v of the lower edge, then of the upper edge

void main() {
    vec2 edge = mix(uSegment.xy, uSegment.zw, aTextureCoord.y);
    gl_Position = project(toWorld(vec3((aTextureCoord.x - 0.5) * uLayer.x, edge.x, uLayer.y)), 0.0);
    vTextureCoord = vec2(aTextureCoord.x, edge.y);
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    vec4 color = texture(uDiffuse, vTextureCoord);
    color.a *= 80.0 / 255.0;
    if (color.a < 0.01) discard;
    fragColor = fogged(color);
}
`,
};

/**
 * Needs four vertices per puff, as gl_VertexID gives the corner. A phase of 0.9 at time 0 gives
 * risen 4.2 and a height of 0.84. Hidden puffs are moved outside the clip volume.
 */
export const SPRAY_SHADER = {
    vertex: `${VERTEX_HEAD}${PLACE}
in vec4 aSeed; // across, deep, phase, drift angle

uniform float uTime; // cycles

out float vAlpha;

const float HALF_SIZE = 0.8485;

void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    // The cycle of a puff of spray has 38 units of time: it is hidden for 30 of them, and rises in the last 8.
    float risen = fract(aSeed.z + uTime) * 38.0 - 30.0;
    float progress = risen / 8.0;
    float drift = sin(aSeed.w + 3.0 * progress) * 0.3;
    vec4 seen = uModelViewMat * vec4(toWorld(vec3(aSeed.x + drift, 0.2 * risen, aSeed.y)), 1.0);
    seen.xy += (corner * 2.0 - 1.0) * HALF_SIZE;
    gl_Position = risen > 0.0 ? uProjectionMat * seen : vec4(2.0, 2.0, 2.0, 1.0);
    vAlpha = 0.08 * clamp(8.0 * progress, 0.0, 1.0) * (1.0 - smoothstep(0.5, 1.0, progress));
    vTextureCoord = corner;
}
`,
    fragment: `${FRAGMENT_HEAD}
in float vAlpha;

void main() {
    fragColor = texture(uDiffuse, vTextureCoord) * vec4(0.65, 1.0, 0.75, vAlpha);
    if (uFogUse) fragColor.a *= 1.0 - smoothstep(uFogNear, uFogFar, gl_FragCoord.z / gl_FragCoord.w);
    if (fragColor.a < 0.01) discard;
}
`,
};
