import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FilterPass } from './FilterPass';
import { FRAGMENT_SHADER } from './FxaaPass.glsl';

/** Smooths jagged edges. */
export const FxaaPass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling FXAA shader.',
    isActive: () => GraphicsPreferences.fxaaEnabled,
    sendUniforms(gl, uniform) {
        const { fxaaEdgeThreshold, defaults } = GraphicsPreferences;
        gl.uniform1f(uniform.uEdgeThreshold, fxaaEdgeThreshold || defaults.fxaaEdgeThreshold);
    },
});
