/*
 * Holds the GLSL sources for the ground discs, rising sparks, ribbons and orbiting spheres. Each
 * vertex shader places its mesh around `cellCentre()` and passes the result with `uZIndex` to
 * `project`; the fragment shader then tints or filters the texture. Uniform names must match those
 * that the effect classes set. Negative y is up.
 */
import { FRAGMENT_HEAD, VERTEX_HEAD } from '../drawing/effectShading.glsl';

const SQUARE_HEAD = `${VERTEX_HEAD}
in vec2 aPosition;
in vec2 aTextureCoord;

uniform float uZIndex;
`;

/**
 * With a height of 3.3 and a rise angle of 55 degrees, the middle of the top edge lies 1.89 cells
 * further out and 2.70 up. The ribbon covers 315 degrees, which leaves a gap of 45.
 */
export const RING_BANDS_SHADER = {
    vertex: `${VERTEX_HEAD}
in vec2 aParam; // position along the ribbon from 0 to 1; 1 on its top edge

uniform float uRotation;
uniform float uDistance;
uniform float uHeight;
uniform float uRiseAngle;
uniform float uZIndex;

void main() {
    // The ribbon is highest in its middle, and touches the ground at both ends.
    float height = aParam.y * uHeight * sin(radians(180.0) * aParam.x);
    vec2 ground = turn(vec2(uDistance + cos(uRiseAngle) * height, 0.0), uRotation + radians(315.0) * aParam.x);
    gl_Position = project(cellCentre() + vec3(ground.x, -sin(uRiseAngle) * height, ground.y), uZIndex);
    vTextureCoord = vec2(aParam.x, 1.0 - aParam.y);
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a < 0.01 || isBlack(texel)) discard;
    fragColor = fogged(texel * uColor);
}
`,
};

/**
 * Here 35 sprite pixels make one cell, so a size of 115 gives a side of about 3.29 cells. Unlike
 * the ribbons and sparks, the discs take neither fog nor `uColor`.
 */
export const AURA_SHADER = {
    vertex: `${SQUARE_HEAD}
uniform vec2 uSize; // sprite pixels
uniform float uAngle;

void main() {
    vec2 corner = turn(aPosition * 0.5 * uSize / 35.0, uAngle);
    gl_Position = project(cellCentre() + vec3(corner.x, 0.0, corner.y), uZIndex);
    vTextureCoord = aTextureCoord;
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    vec4 texel = texture(uDiffuse, vTextureCoord);
    if (texel.a < 0.01) discard;
    fragColor = vec4(texel.rgb, texel.a * 0.8);
}
`,
};

export const LIGHT_COLUMNS_SHADER = {
    vertex: `${SQUARE_HEAD}
uniform float uSize; // half a side
uniform vec3 uAcross; // the axes of a square that faces the camera
uniform vec3 uAlong;

void main() {
    gl_Position = project(cellCentre() + (uAcross * aPosition.x + uAlong * aPosition.y) * uSize, uZIndex);
    vTextureCoord = aTextureCoord;
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    fragColor = fogged(texture(uDiffuse, vTextureCoord) * uColor);
}
`,
};

/**
 * The order matters: the square first turns to the camera around its own centre, then moves one
 * cell out, and only then turns around the owner. A vector on the left of a rotation matrix is
 * turned the opposite way.
 */
export const SPHERE_SHADER = {
    vertex: `${SQUARE_HEAD}
uniform float uSize; // half a side
uniform mat4 uTextureRotMat; // turns the sphere to the camera
uniform mat4 uRotationMat; // turns the sphere to its place on the orbit

// A sphere is one cell from its owner and two above the ground.
void main() {
    vec4 offset = vec4(aPosition.x * uSize, 0.0, aPosition.y * uSize, 0.0) * uTextureRotMat;
    offset.x += 1.0;
    gl_Position = project(cellCentre() + (offset * uRotationMat).xyz - vec3(0.0, 2.0, 0.0), uZIndex);
    vTextureCoord = aTextureCoord;
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    fragColor = texture(uDiffuse, vTextureCoord) * uColor;
}
`,
};
