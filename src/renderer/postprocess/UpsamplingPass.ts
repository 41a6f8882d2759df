import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { FilterPass } from './FilterPass';
import { FRAGMENT_SHADER } from './UpsamplingPass.glsl';

/** Enlarges the small picture of performance mode to the size of the screen. */
export const UpsamplingPass = new FilterPass({
    fragmentShader: FRAGMENT_SHADER,
    failure: 'Error compiling Upsampling shader.',
    isActive: () => GraphicsPreferences.performanceMode,
    sendUniforms(gl) {
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
    },
});
