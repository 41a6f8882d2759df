/*
 * Connects the sharpening shader to the graphics preferences, which are read anew at each draw.
 */
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FRAGMENT_SHADER } from './CasPass.glsl';
import { FilterPass } from './FilterPass';

/** Sharpens the picture, but less where the contrast is already high. */
export const CasPass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling CAS shader.',
    isActive: () => GraphicsPreferences.casEnabled,
    sendUniforms(gl, uniform) {
        const { casContrast, casSharpening, defaults } = GraphicsPreferences;
        // An unset contrast becomes 0, the mildest sharpening. For `casSharpening`, 0 counts as
        // unset and gives the default.
        gl.uniform1f(uniform.uContrast, casContrast || 0);
        gl.uniform1f(uniform.uSharpening, casSharpening || defaults.casSharpening);
    },
});
