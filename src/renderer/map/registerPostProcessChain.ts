/*
 * Fills the post-processing chain in a fixed order, with bloom ahead of the passes in the list.
 * Registration order is what decides the sequence, so moving an entry changes the picture.
 */
import { WebGL } from '../../core/WebGL';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { PostProcess } from '../PostProcess';
import { BloomPass } from '../postprocess/BloomPass';
import { CartoonPass } from '../postprocess/CartoonPass';
import { CasPass } from '../postprocess/CasPass';
import { FxaaPass } from '../postprocess/FxaaPass';
import { LensBlurPass } from '../postprocess/LensBlurPass';
import { UpsamplingPass } from '../postprocess/UpsamplingPass';
import { VerticalFlip } from '../postprocess/VerticalFlip';
import { VibrancePass } from '../postprocess/VibrancePass';
import { Blind } from './Blind';

/** Registers what the drawn map runs through, in this order. */
export function registerPostProcessChain(gl: WebGL2RenderingContext): void {
    // Bloom is switched off in the preferences as well as left out of the chain, so code that
    // reads the setting sees it as off.
    if (WebGL.detectBadWebGL(gl)) GraphicsPreferences.bloom = false;
    else PostProcess.register(BloomPass, gl);
    const passes = [
        LensBlurPass,
        FxaaPass,
        CasPass,
        CartoonPass,
        VibrancePass,
        VerticalFlip,
        Blind,
        UpsamplingPass, // the last one draws to the whole screen
    ];
    for (const pass of passes) PostProcess.register(pass, gl);
}
