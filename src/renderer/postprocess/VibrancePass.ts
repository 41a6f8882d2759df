import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FilterPass } from './FilterPass';
import { FRAGMENT_SHADER } from './VibrancePass.glsl';

/** Makes colours stronger, most of all weak ones. A negative value makes them greyer. */
export const VibrancePass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling Vibrance shader.',
    isActive: () => GraphicsPreferences.vibranceEnabled,
    sendUniforms(gl, uniform) {
        const { vibrance, defaults } = GraphicsPreferences;
        gl.uniform1f(uniform.uVibrance, vibrance || defaults.vibrance);
    },
});
