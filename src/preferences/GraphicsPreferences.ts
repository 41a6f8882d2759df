import { PreferenceStore } from '../core/state/PreferenceStore';

const DEFAULTS = {
    /** The size of the window as width "x" height, or "full". */
    screensize: '800x600',
    /** The resolution of the 3D canvas, in percent of the window's. */
    quality: 100,
    cursor: true,
    /** The most frames per second while playing. 0 or less means no limit. */
    fpslimit: -1,
    performanceMode: false,
    /** The distance from the player, in cells, up to which performance mode draws entities. */
    viewArea: 14,
    damageSkin: 0,
    damageMotion: 0,
    pixelPerfectSprites: false,
    bloom: false,
    bloomIntensity: 0.5,
    blur: false,
    blurArea: 14,
    blurIntensity: 3,
    fxaaEnabled: false,
    fxaaSubpix: 0.25,
    fxaaEdgeThreshold: 0.125,
    vibranceEnabled: false,
    vibrance: 0.15,
    cartoonEnabled: false,
    cartoonPower: 1.5,
    cartoonEdgeSlope: 1.5,
    casEnabled: false,
    casContrast: 0,
    casSharpening: 1,
    /** How models between the camera and the player fade: "off", "dither" or "alpha". */
    occluderFade: 'off' as 'off' | 'dither' | 'alpha',
    occluderFadeOpacity: 0.25,
    occluderFadeRadius: 5,
};

/** The player's graphics settings; `defaults` is what the options window restores. */
export const GraphicsPreferences = Object.assign(PreferenceStore.get('Graphics', { ...DEFAULTS }, 1.1), {
    defaults: { ...DEFAULTS },
});
