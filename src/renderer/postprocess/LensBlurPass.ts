import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FilterPass } from './FilterPass';
import { FRAGMENT_SHADER } from './LensBlurPass.glsl';

/** Blurs the picture towards its edges. */
export const LensBlurPass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling Lens Blur shader.',
    isActive: () => GraphicsPreferences.blur,
    sendUniforms(gl, uniform) {
        const { blurArea, blurIntensity } = GraphicsPreferences;
        gl.uniform1f(uniform.uRadius, blurArea / 100);
        gl.uniform2f(uniform.uTexel, blurIntensity / gl.drawingBufferWidth, blurIntensity / gl.drawingBufferHeight);
    },
});
