/*
 * Holds the shaders that draw each puddle as one instance of a flat square, with moving waves that
 * distort its texture and brighten its reflection.
 */
import { APPLY_FOG } from '../../worldLight.glsl';

/**
 * The square is turned before it is moved, so it turns around its own centre. The height is
 * negated because the world's vertical axis points down. The final depth offset brings the puddle
 * slightly nearer than the ground that it lies on.
 */
export const VERTEX_SHADER = `#version 300 es
precision highp float;

in vec2 aCorner;
in vec3 aWorldPosition; // cell x, cell y, height
in vec3 aShape;         // size in cells, angle in radians, opacity

uniform mat4 uModelViewMat;
uniform mat4 uProjectionMat;

out vec2 vTextureCoord;
out float vWorldX;
out float vAlpha;

void main() {
    vec2 point = aCorner * aShape.x;
    float c = cos(aShape.y);
    float s = sin(aShape.y);
    point = vec2(point.x * c - point.y * s, point.x * s + point.y * c);
    vec2 cell = aWorldPosition.xy + 0.5 + point;
    vWorldX = cell.x;
    vTextureCoord = aCorner + 0.5;
    vAlpha = aShape.z;
    gl_Position = uProjectionMat * uModelViewMat * vec4(cell.x, -aWorldPosition.z, cell.y, 1.0);
    gl_Position.z -= 0.01;
}`;

/**
 * Waves shrink to nothing at distance 0.5, the circle's edge. Their lower limit of 0 also matters
 * to `pow`, which is undefined for a negative base.
 */
export const FRAGMENT_SHADER = `#version 300 es
precision highp float;

in vec2 vTextureCoord;
in float vWorldX;
in float vAlpha;
out vec4 fragColor;

uniform sampler2D uDiffuse;
uniform float uTime; // seconds
${APPLY_FOG}
void main() {
    vec2 fromCentre = vTextureCoord - 0.5;
    float distance = length(fromCentre);
    float wave1 = sin(distance * 20.0 - uTime * 2.2) * 0.5 + 0.5;
    float wave2 = sin(distance * 12.0 + uTime * 1.4 + vWorldX * 0.5) * 0.5 + 0.5;
    // Outside the puddle's circle, the waves would have a negative height.
    float wave = max(0.0, (wave1 * 0.7 + wave2 * 0.3) * (1.0 - distance * 2.0));

    vec4 texel = texture(uDiffuse, vTextureCoord + fromCentre * wave * 0.035);
    if (texel.a < 0.01) discard;

    // The whole surface reflects the sky, most of all at high waves.
    vec3 color = mix(texel.rgb * 0.98, vec3(0.88, 0.92, 1.0), 0.4 + pow(wave, 2.5) * 0.36);
    color += 0.1 + pow(wave, 8.0) * 0.55;
    fragColor = vec4(applyFog(color), texel.a * vAlpha);
}`;
