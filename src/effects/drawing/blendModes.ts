export const ADDITIVE = 2;
export const ALPHA_BLEND = 8;

/** The destination factor of each `blendMode` from 1 on; the source factor is always the source's alpha. */
const FACTORS = [
    'ZERO',
    'ONE',
    'SRC_COLOR',
    'ONE_MINUS_SRC_COLOR',
    'DST_COLOR',
    'ONE_MINUS_DST_COLOR',
    'SRC_ALPHA',
    'ONE_MINUS_SRC_ALPHA',
    'DST_ALPHA',
    'ONE_MINUS_DST_ALPHA',
    'CONSTANT_COLOR',
    'ONE_MINUS_CONSTANT_COLOR',
    'CONSTANT_ALPHA',
    'ONE_MINUS_CONSTANT_ALPHA',
    'SRC_ALPHA_SATURATE',
] as const;

/** A part's mode; one that is not known blends ordinarily. */
export const toBlendMode = (mode = ALPHA_BLEND): number => (FACTORS[mode - 1] ? mode : ALPHA_BLEND);

export function setBlendMode(gl: WebGL2RenderingContext, mode: number): void {
    gl.blendFunc(gl.SRC_ALPHA, gl[FACTORS[mode - 1]]);
}
