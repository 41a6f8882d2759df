/*
 * Builds the list of screen passes by handing each one to `PostProcess` with the same context.
 * Registration order matters, so a new pass has to go before `UpsamplingPass`.
 */
import { WebGL } from '../core/gl/WebGL';
import { GraphicsPreferences } from '../preferences/GraphicsPreferences';
import { Blind } from '../renderer/map/weather/Blind';
import { BloomPass } from '../renderer/postprocess/BloomPass';
import { CartoonPass } from '../renderer/postprocess/CartoonPass';
import { CasPass } from '../renderer/postprocess/CasPass';
import { FxaaPass } from '../renderer/postprocess/FxaaPass';
import { LensBlurPass } from '../renderer/postprocess/LensBlurPass';
import { PostProcess } from '../renderer/postprocess/PostProcess';
import { UpsamplingPass } from '../renderer/postprocess/UpsamplingPass';
import { VerticalFlip } from '../renderer/postprocess/VerticalFlip';
import { VibrancePass } from '../renderer/postprocess/VibrancePass';

/** Registers the post-processing passes of the map, in the order in which they run. */
export function registerPostProcessChain(gl: WebGL2RenderingContext): void {
    // Bloom is the only conditional pass. When the context is detected as bad, the preference is
    // switched off as well, so it doesn't claim a pass that was not registered. Otherwise bloom
    // comes ahead of the whole list below.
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
