/*
 * Builds the rows of the graphics section from tables and from the unsaved state. Most rows write
 * into the draft through `fieldOf` and wait for Apply, but adaptive resolution is stored at once.
 * Some choices affect other rows: a preset or crowd mode builds the section again, while changing
 * the render scale or frame limit only turns the preset to custom.
 */
import {
    adaptiveResolution,
    MobilePerformancePresets,
    phonePreset,
    RENDER_SCALE,
} from '../../preferences/MobilePerformancePresets';
import { Renderer } from '../../renderer/frame/Renderer';
import { createListRow, createRow, createSliderRow, createSwitchRow, fieldOf } from './settingRows';
import { choosePreset, type GraphicsDraft, type PresetName, type SettingsState } from './settingsDraft';

/**
 * Gives the names of the draft's fields that hold this type of value. Fields of other types become
 * `never` and drop out of the union, so a table entry that pairs a slider with a boolean field
 * doesn't compile.
 */
type FieldWith<Value> = {
    [Field in keyof GraphicsDraft]: GraphicsDraft[Field] extends Value ? Field : never;
}[keyof GraphicsDraft];
/**
 * A slider that belongs to an effect. `min`, `max` and `step` are in the field's own unit, so
 * 'blurArea' runs from 3 to 20 in steps of 1.
 */
type Strength = readonly [label: string, field: FieldWith<number>, min: number, max: number, step: number];

// biome-ignore format: one effect to a line
const POST_EFFECTS: readonly (readonly [label: string, field: FieldWith<boolean>, ...strengths: Strength[]])[] = [
    ['Pixel perfect sprites', 'pixelPerfectSprites'],
    ['Bloom', 'bloom', ['Intensity', 'bloomIntensity', 0.1, 3, 0.1]],
    ['Blur', 'blur', ['Intensity', 'blurIntensity', 2, 10, 1], ['Area', 'blurArea', 3, 20, 1]],
    ['Contrast adaptive sharpening', 'casEnabled', ['Contrast', 'casContrast', 0, 1, 0.01], ['Sharpening', 'casSharpening', 0, 1, 0.01]],
    ['FXAA', 'fxaaEnabled', ['Subpixel smoothing', 'fxaaSubpix', 0, 1, 0.01], ['Edge threshold', 'fxaaEdgeThreshold', 0, 0.333, 0.001]],
    ['Cartoon', 'cartoonEnabled', ['Power', 'cartoonPower', 0.1, 9.9, 0.1], ['Edge slope', 'cartoonEdgeSlope', 1.5, 5.9, 0.1]],
    ['Vibrance', 'vibranceEnabled', ['Intensity', 'vibrance', -0.9, 0.9, 0.05]],
    ['Viewport culling', 'performanceMode', ['Viewing area', 'viewArea', 4, 20, 1]],
];

/**
 * The negative entry is shown as 'Display refresh', the others as their number.
 */
const FRAME_LIMITS = [-1, 15, 30, 45, 60, 90, 120];

/**
 * Asks for the unmasked name of the graphics device, and falls back to the general renderer name
 * where the browser doesn't offer the extension.
 */
function describeDevice(): string {
    const gl = Renderer.getContext();
    if (!gl) return 'Available when renderer starts';
    return String(
        gl.getParameter(gl.getExtension('WEBGL_debug_renderer_info')?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER),
    );
}

/**
 * Until a preset is picked in this draft, the row shows the stored one. Picking one builds the
 * section again, so that the other rows are read anew from the draft.
 */
function createPresetRow(state: SettingsState, rebuild: () => void): HTMLElement {
    const { older, modern } = MobilePerformancePresets;
    const set = (name: PresetName) => {
        choosePreset(state, name);
        rebuild();
    };
    return createListRow(
        'Phone preset',
        { value: state.chosenPreset ?? phonePreset.get(), set },
        [
            ['custom', 'Custom'],
            ['older', older.label],
            ['modern', modern.label],
        ],
        '4 GB phones: 75% scale, 30 FPS and a smaller crowd. Select Apply to save.',
    );
}

/**
 * Only the crowd mode reports its change, because another row depends on it. Player visibility
 * just goes into the state.
 */
function createCrowdRows(state: SettingsState, onModeChange: () => void): HTMLElement[] {
    return [
        createListRow(
            'Crowd performance',
            fieldOf(state, 'mode', onModeChange),
            [
                ['max', 'Full'],
                ['performance', 'Performance'],
            ],
            'Performance shows up to ten players including you, with simplified NPCs.',
        ),
        createListRow(
            'Player visibility',
            fieldOf(state, 'visibility'),
            [
                ['everyone', 'Everyone'],
                ['party', 'Self and party'],
                ['self', 'Self only'],
            ],
            'NPCs, monsters and loot remain visible.',
        ),
    ];
}

export function createGraphicsRows(state: SettingsState, rebuild: () => void): HTMLElement[] {
    const { draft } = state;
    const presetRow = createPresetRow(state, rebuild);
    // Changes the preset without building the section again, which would replace the slider under the finger.
    const leavePreset = () => {
        choosePreset(state, 'custom');
        // Setting the value from code fires no change event, so the row's own `set` isn't called
        // and the section isn't rebuilt during the drag.
        presetRow.querySelector('select')!.value = 'custom';
    };
    // Keeps the 'Viewport culling' switch in step with the crowd mode: 'performance' turns it on
    // and 'max' turns it off. It relies on `fieldOf` having written the new mode before calling
    // this. The link goes one way, as the switch itself leaves the mode alone.
    const followMode = () => {
        draft.performanceMode = state.mode === 'performance';
        rebuild();
    };
    // Each effect gives its switch followed by its sliders, so 'Blur' adds three rows. The sliders
    // are listed even while the effect is off.
    return [
        createRow('Graphics API', Renderer.isWebGL2 ? 'WebGL 2' : 'WebGL'),
        createRow('Graphics device', describeDevice()),
        presetRow,
        createSliderRow('Render scale (%)', fieldOf(draft, 'quality', leavePreset), RENDER_SCALE),
        createSwitchRow(
            'Adaptive resolution',
            { value: adaptiveResolution.get() === 'on', set: (isOn) => adaptiveResolution.set(isOn ? 'on' : 'off') },
            'Adjusts world resolution during slow frames; HUD stays sharp. Saves immediately.',
        ),
        ...createCrowdRows(state, followMode),
        createSwitchRow('Official cursor', fieldOf(draft, 'cursor')),
        createListRow(
            'FPS limit',
            fieldOf(draft, 'fpslimit', leavePreset),
            FRAME_LIMITS.map((limit) => [limit, limit < 0 ? 'Display refresh' : String(limit)]),
            'A ceiling, not a guaranteed frame rate. Higher rates use more battery.',
        ),
        ...POST_EFFECTS.flatMap(([label, field, ...strengths]) => [
            createSwitchRow(label, fieldOf(draft, field)),
            ...strengths.map(([text, part, min, max, step]) =>
                createSliderRow(text, fieldOf(draft, part), { min, max, step }),
            ),
        ]),
    ];
}
