import { ConfigStore } from '../core/state/ConfigStore';
import { storedChoice, storedValue } from '../core/state/StoredValue';
import { GraphicsPreferences } from './GraphicsPreferences';

/** Graphics presets of the phone. `quality` is the resolution in percent; `mode` says how crowds are drawn. */
export const MobilePerformancePresets = {
    older: { label: '4 GB phone · 30 FPS', quality: 75, fpslimit: 30, mode: 'performance' },
    modern: { label: 'Modern phone · 60 FPS', quality: 100, fpslimit: 60, mode: 'max' },
} as const;

export const RENDER_SCALE = { min: 25, max: 200, step: 5 };
const FULL_SCALE = 100;

// The phone's stored graphics choices.
export const phonePreset = storedChoice('hvl-mobile-performance-preset', ['custom', 'older', 'modern']);
export const crowdMode = storedChoice('hvl-mobile-graphics-mode', ['max', 'performance']);
export const renderScale = storedValue('hvl-mobile-render-scale', (text) => {
    const percent = Number(text);
    const isValid = percent >= RENDER_SCALE.min && percent <= RENDER_SCALE.max;
    return isValid ? percent : GraphicsPreferences.quality || FULL_SCALE;
});

/** Whether the resolution may fall while frames are slow. */
export const adaptiveResolution = storedChoice('hvl-adaptive-performance', ['on', 'off']);

export type PerformancePreset = Partial<typeof GraphicsPreferences.defaults> & {
    readonly label: string;
    readonly quality: number;
    readonly mode: 'performance' | 'max';
};

export function buildPerformancePreset(name: keyof typeof MobilePerformancePresets): PerformancePreset {
    const row = MobilePerformancePresets[name];
    return {
        ...row,
        bloom: false,
        blur: false,
        fxaaEnabled: false,
        casEnabled: false,
        cartoonEnabled: false,
        vibranceEnabled: false,
        performanceMode: row.mode === 'performance',
        viewArea: 14,
    };
}

/**
 * Copies a preset into the graphics settings and saves them. The renderer uses the new resolution at its next resize.
 */
export function applyPerformancePreset(preset: PerformancePreset): void {
    const settings = Object.entries(preset).filter(([name]) => name in GraphicsPreferences.defaults);
    Object.assign(GraphicsPreferences, Object.fromEntries(settings));
    ConfigStore.set('quality', preset.quality);
    GraphicsPreferences.save();
}
