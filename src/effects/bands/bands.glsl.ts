/*
 * Builds the two shader pairs for bands, which share a vertex stage and differ in how they colour
 * a pixel.
 */
import { FRAGMENT_HEAD, TINTED_FRAGMENT, VERTEX_HEAD } from '../drawing/effectShading.glsl';

/**
 * The vector stands left of `uRotationMat`, so the matrix works as its transpose. With radii 2 and
 * 8, a point on the top rim lies 8 from the axis.
 */
const vertex = `${VERTEX_HEAD}
in vec3 aPosition; // a point of the unit circle, and 1 on the top rim
in vec2 aTextureCoord;

uniform vec3 uShape; // bottom radius, top radius, height
uniform mat4 uRotationMat;
uniform float uZIndex;

void main() {
    vec2 ring = aPosition.xy * mix(uShape.x, uShape.y, aPosition.z);
    vec4 offset = vec4(ring.x, -uShape.z * aPosition.z, ring.y, 0.0) * uRotationMat;
    gl_Position = project(cellCentre() + offset.xyz, uZIndex);
    vTextureCoord = aTextureCoord;
}
`;

export const CYLINDER_SHADER = { vertex, fragment: TINTED_FRAGMENT };

/** The ring is evenly see-through, with holes where its picture is dark. */
export const RING_SHADER = {
    vertex,
    fragment: `${FRAGMENT_HEAD}
uniform float uAlpha;

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0 || hasChannelBelow(texel, 0.5)) discard;
    fragColor = fogged(vec4(texel.rgb, uAlpha));
}
`,
};
