import { FRAGMENT_HEAD, VERTEX_HEAD } from '../drawing/effectShading.glsl';

/** A square that lies flat around the middle of a cell. */
const square = (bias: string) => `${VERTEX_HEAD}
in vec2 aPosition;
in vec2 aTextureCoord;

uniform float uSize; // half a side
uniform float uAngle;

void main() {
    vec2 corner = turn(aPosition * uSize, uAngle);
    gl_Position = project(cellCentre() + vec3(corner.x, 0.0, corner.y), ${bias});
    vTextureCoord = aTextureCoord;
}
`;

export const FLOATING_SHADER = {
    vertex: square('0.01'),
    fragment: `${FRAGMENT_HEAD}
uniform float uAlpha;

void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (hasChannelBelow(texel, 0.1)) discard;
    fragColor = fogged(vec4(texel.rgb, uAlpha));
}
`,
};

export const PULSE_SHADER = {
    vertex: square('0.01'),
    fragment: `${FRAGMENT_HEAD}
void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (hasChannelBelow(texel, 0.5)) discard;
    fragColor = vec4(texel.rgb, 0.7);
}
`,
};

export const LOCK_ON_SHADER = {
    vertex: square('0.02'),
    fragment: `${FRAGMENT_HEAD}
void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0) discard;
    fragColor = fogged(texel * uColor);
}
`,
};

/**
 * Draws the circle on the cells that a spell is aimed at. The square on the ground stays in place, and only the picture
 * on it turns.
 */
export const MAGIC_TARGET_SHADER = {
    vertex: `${VERTEX_HEAD}
in vec3 aPosition;
in vec2 aTextureCoord;

uniform float uAngle;
uniform float uCameraLatitude;

void main() {
    gl_Position = project(aPosition, 0.02 / uCameraLatitude);
    vTextureCoord = turn(aTextureCoord - 0.5, uAngle) + 0.5;
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a == 0.0 || hasChannelBelow(texel, 0.1)) discard;
    fragColor = fogged(texel);
}
`,
};
