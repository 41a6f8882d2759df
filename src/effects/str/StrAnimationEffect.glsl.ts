/*
 * Shader pair for one layer of an STR animation. The vertex stage turns and shifts a corner in
 * pixels, then adds it in view space at 35 pixels per cell, so the picture faces the camera. The
 * fragment stage drops fully transparent and pure black pixels.
 */
import { FRAGMENT_HEAD, VERTEX_HEAD } from '../drawing/effectShading.glsl';

export const STR_SHADER = {
    vertex: `${VERTEX_HEAD}
in vec2 aCorner;

uniform vec4 uCornersX; // pixels
uniform vec4 uCornersY;
uniform vec2 uOffset; // pixels, y down
uniform float uAngle;
uniform float uBase;

const float PIXELS_PER_CELL = 35.0;

void main() {
    int corner = int(aCorner.x + 2.0 * aCorner.y);
    vec2 point = turn(vec2(uCornersX[corner], -uCornersY[corner]), -uAngle) + vec2(uOffset.x, -uOffset.y);
    vec4 seen = uModelViewMat * vec4(cellCentre(), 1.0);
    seen.xy += point / PIXELS_PER_CELL - vec2(0.0, uBase);
    gl_Position = uProjectionMat * seen;
    gl_Position.z -= 0.1;
    vTextureCoord = aCorner;
}
`,
    fragment: `${FRAGMENT_HEAD}
void main() {
    fragColor = texture(uDiffuse, vTextureCoord) * uColor;
    if (fragColor.a == 0.0 || fragColor.rgb == vec3(0.0)) discard;
}
`,
};
