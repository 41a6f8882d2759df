/*
 * Describes the rows of the basic and the advanced graphics settings as plain data. A row names
 * the preference field it changes, the control that edits it and, where storing the value is not
 * enough, an action that runs after the field has been saved. Rows with a strength carry extra
 * sliders, which are options with fields of their own. The helpers select and slider build the
 * descriptions, so the tables hold no elements and no state.
 */
import type { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import {
    applyCursor,
    applyFrameLimit,
    applyPixelPerfectSprites,
    applyScreenSize,
    chooseQuality,
} from './graphicsActions';
import type { Option, OptionControl } from './optionControls';

/**
 * Taken from the keys of the defaults, so a slider for a field without a default value does not
 * compile.
 */
type Field = keyof typeof GraphicsPreferences.defaults;
type GraphicsField = Option<typeof GraphicsPreferences>;

/** An option, together with the sliders for its strength. */
export interface GraphicsRow extends GraphicsField {
    readonly tooltip?: string;
    /** The text after the control. */
    readonly caption?: string;
    /**
     * These are stored apart from the switch: turning bloom off leaves bloomIntensity as it was.
     */
    readonly strengths?: readonly GraphicsField[];
}

const CHECKBOX: OptionControl = { kind: 'checkbox' };

/**
 * Splits the pairs into two lists that share their index: [30, '30'] gives the value 30 and the
 * text '30'. The value keeps its type, so the frame limit is stored as a number although the
 * element holds text.
 */
const select = (...pairs: [value: number | string, text: string][]): OptionControl => ({
    kind: 'select',
    values: pairs.map(([value]) => value),
    choices: pairs.map(([, text]) => text),
});

/**
 * Steps are counted from min, so max should be a whole number of steps away. The edge threshold
 * goes from 0.063 in steps of 0.03 and reaches 0.333 after nine.
 */
const slider = (label: string, field: Field, min: number, max: number, step: number): GraphicsField => ({
    label,
    field,
    control: { kind: 'slider', min, max, step },
});

export const BASIC_GRAPHICS: readonly GraphicsRow[] = [
    { ...slider('Details', 'quality', 25, 100, 5), action: () => chooseQuality() },
    {
        label: 'Resolution',
        field: 'screensize',
        control: select(
            ['650x480', '640 x 480'],
            ['800x600', '800 x 600'],
            ['1024x768', '1024 x 768'],
            ['1280x800', '1280 x 800'],
            ['1400x900', '1400 x 900'],
            ['1680x1050', '1680 x 1050'],
            ['full', 'Full Screen'],
        ),
        // The action reads the stored text: 'full' asks for full screen, and anything else is
        // split at the x, so '800x600' gives 800 and 600. A new entry has to keep that form.
        action: () => applyScreenSize(),
    },
    {
        label: 'Cursor',
        field: 'cursor',
        control: CHECKBOX,
        caption: 'Show official cursor',
        action: () => applyCursor(),
    },
    {
        label: 'FPS Limit',
        field: 'fpslimit',
        control: select([-1, 'Match display'], [30, '30'], [60, '60'], [90, '90'], [120, '120']),
        action: () => applyFrameLimit(),
    },
];

/**
 * Of these rows, the first alone has an action; the rest, and the strength sliders, just store
 * their value.
 */
export const ADVANCED_GRAPHICS: readonly GraphicsRow[] = [
    {
        label: 'Pixel Perfect Sprites',
        tooltip: 'Force nearest neighbor filtering for pixel-perfect sprite rendering',
        field: 'pixelPerfectSprites',
        control: CHECKBOX,
        caption: 'Force nearest neighbor filtering',
        action: () => applyPixelPerfectSprites(),
    },
    {
        label: 'Bloom',
        tooltip: 'Add a glowing bloom effect to bright areas',
        field: 'bloom',
        control: CHECKBOX,
        strengths: [slider('Intensity:', 'bloomIntensity', 0.1, 3, 0.05)],
    },
    {
        label: 'Blur',
        tooltip: 'Apply a blur effect to the screen',
        field: 'blur',
        control: CHECKBOX,
        strengths: [slider('Intensity:', 'blurIntensity', 2, 10, 0.1), slider('Area:', 'blurArea', 3, 20, 1)],
    },
    {
        label: 'Contr. Adapt. Sharp. (CAS)',
        tooltip: 'Contrast Adaptive Sharpening for enhanced details',
        field: 'casEnabled',
        control: CHECKBOX,
        strengths: [slider('Contrast:', 'casContrast', 0, 1, 0.05), slider('Sharpening:', 'casSharpening', 0, 1, 0.05)],
    },
    {
        label: 'FXAA',
        tooltip: 'Fast Approximate Anti-Aliasing for smoother edges',
        field: 'fxaaEnabled',
        control: CHECKBOX,
        strengths: [
            slider('Subpix:', 'fxaaSubpix', 0, 1, 0.05),
            slider('Edge Threshold:', 'fxaaEdgeThreshold', 0.063, 0.333, 0.03),
        ],
    },
    {
        label: 'Cartoon',
        tooltip: 'Cartoon rendering effect for stylized visuals',
        field: 'cartoonEnabled',
        control: CHECKBOX,
        strengths: [
            slider('Power:', 'cartoonPower', 0.1, 9.9, 0.1),
            slider('Edge Slope:', 'cartoonEdgeSlope', 1.5, 5.9, 0.1),
        ],
    },
    {
        label: 'Vibrance',
        tooltip: 'Increase color intensity and saturation',
        field: 'vibranceEnabled',
        control: CHECKBOX,
        strengths: [slider('Intensity:', 'vibrance', -0.9, 0.9, 0.1)],
    },
    {
        label: 'Performance Mode',
        tooltip:
            'Hide objects outside the viewing area, enable downsampling rendering and others to improve performance',
        field: 'performanceMode',
        control: CHECKBOX,
        strengths: [slider('Culling Area:', 'viewArea', 4, 20, 1)],
    },
    {
        label: 'See-through Occluders',
        tooltip:
            'Make buildings and trees blocking the view of your character see-through (not in first person). ' +
            'Dither is cheaper, Alpha looks smoother.',
        field: 'occluderFade',
        control: select(['off', 'Off'], ['dither', 'Dither (fast)'], ['alpha', 'Alpha (smooth)']),
        strengths: [
            slider('Opacity:', 'occluderFadeOpacity', 0, 0.8, 0.05),
            slider('Area:', 'occluderFadeRadius', 1.5, 12.5, 0.5),
        ],
    },
];
