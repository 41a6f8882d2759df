import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FilterPass } from './FilterPass';
import { FRAGMENT_SHADER } from './VibrancePass.glsl';

/** Strengthens colours, weak ones most; a negative vibrance greys them. */
export const VibrancePass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling Vibrance shader.',
    isActive: () => GraphicsPreferences.vibranceEnabled,
    sendUniforms(gl, uniform) {
        const { vibrance, defaults } = GraphicsPreferences;
        gl.uniform1f(uniform.uVibrance, vibrance || defaults.vibrance);
    },
});
