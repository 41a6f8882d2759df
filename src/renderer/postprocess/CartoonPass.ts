/*
 * Connects the cartoon shader to the graphics preferences, which are read at each draw, so a
 * changed setting shows in the next frame without a new program.
 */
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FRAGMENT_SHADER } from './CartoonPass.glsl';
import { FilterPass } from './FilterPass';

/** Draws dark lines along edges, as in a cartoon. */
export const CartoonPass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling Cartoon shader.',
    isActive: () => GraphicsPreferences.cartoonEnabled,
    sendUniforms(gl, uniform) {
        const { cartoonPower, cartoonEdgeSlope, defaults } = GraphicsPreferences;
        // A power or slope of 0 counts as unset and gives the default.
        gl.uniform1f(uniform.uPower, cartoonPower || defaults.cartoonPower);
        gl.uniform1f(uniform.uSlope, cartoonEdgeSlope || defaults.cartoonEdgeSlope);
    },
});
