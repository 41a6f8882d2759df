import { loadJoystickSettings, saveJoystickSettings } from '../../controls/touch/JoystickSettings';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { LatencyProbe } from '../../renderer/probes/LatencyProbe';
import { createButton, createElement } from '../../ui/kit/createElement';
import { AUDIO_OPTIONS } from '../../windows/options/audioOptions';
import { ShortCutOption } from '../../windows/options/ShortCutOption/ShortCutOption';
import { Hud } from '../hud/Hud';
import { editHud } from '../slots/editHud';
import { createGraphicsRows } from './graphicsSection';
import { FULL_HUD_OPACITY, loadHudOpacity, MIN_HUD_OPACITY, setHudOpacity } from './hudOpacity';
import { createListRow, createRow, createSliderRow, createSwitchRow, fieldOf } from './settingRows';
import { createSettingsState, type SettingsState } from './settingsDraft';

/** Builds the open section again, with the same state unless another one is given. */
type Rebuild = (state?: SettingsState) => void;

export interface SettingsSection {
    /**
     * True if the rows only change the state, which "Apply" then saves. In the other sections each change applies at
     * once.
     */
    readonly needsApply: boolean;
    createRows(state: SettingsState, rebuild: Rebuild): HTMLElement[];
}

const AUDIO_LABELS = { BGM: 'Background music', Sound: 'Sound effects' };
const LATENCY_SERIES = [
    ['frames', 'Frame interval'],
    ['input', 'Joystick to request'],
    ['reply', 'Request to server reply'],
    ['present', 'Reply to rendered frame'],
] as const;
const STICK_NOTE =
    'Move and resize controls. Portrait and landscape positions are saved separately. Opacity applies immediately ' +
    'to the status, buffs, minimap and all HUD controls. Your choice is saved on this device. Settings and dialogs ' +
    'remain fully readable.';

const numbered = (...texts: string[]) => texts.map((text, value) => [value, text] as const);

const createLeavingButton = (text: string, action: () => void) =>
    createButton(text, () => {
        Hud.closeDialog();
        action();
    });

const createUnstuckButton = () =>
    createLeavingButton('Unstuck', () => window.dispatchEvent(new Event('hvl-open-unstuck')));

const createAudioRows = () =>
    AUDIO_OPTIONS.flatMap(({ group, setPlaying, setVolume }) => [
        createSwitchRow(AUDIO_LABELS[group], { value: AudioPreferences[group].play, set: setPlaying }),
        createSliderRow(
            `${AUDIO_LABELS[group]} volume (%)`,
            { value: Math.round(AudioPreferences[group].volume * 100), set: (percent) => setVolume(percent / 100) },
            { min: 0, max: 100, step: 1 },
        ),
    ]);

const createEffectRows = ({ map }: SettingsState) => [
    createListRow('Aura', fieldOf(map, 'aura'), numbered('Off', 'Simplified', 'Full')),
    createSwitchRow('Skill effects', fieldOf(map, 'effect'), 'Includes ground-skill effects.'),
    createSwitchRow('Reduced effects', fieldOf(map, 'mineffect'), 'Uses supported simplified effects.'),
    createSwitchRow('Fog', fieldOf(map, 'fog'), 'Distance fog in the world.'),
    createSwitchRow('Lightmap', fieldOf(map, 'lightmap'), 'Map lighting and shadows.'),
];

const CONTROL_SWITCHES = [
    ['Attack snapping', 'snap', 'Aligns pointer targeting with attack targets.'],
    ['Item snapping', 'itemsnap', 'Uses the existing item cursor snapping preference.'],
    ['Continuous attack', 'noctrl', 'Keeps attacking without holding Ctrl when using pointer controls.'],
    ['Friendly skill targets', 'noshift', 'Allows supported friendly targets without holding Shift.'],
] as const;

const createControlRows = ({ controls }: SettingsState) => [
    ...CONTROL_SWITCHES.map(([label, field, hint]) => createSwitchRow(label, fieldOf(controls, field), hint)),
    createLeavingButton('Configure keyboard shortcuts', () => ShortCutOption.show()),
    createLeavingButton('Edit touch shortcuts', editHud),
];

const createDamageRows = ({ draft, map }: SettingsState) => [
    createListRow('Number motion', fieldOf(draft, 'damageMotion'), numbered('Default', 'Left', 'Up', 'Right')),
    createSwitchRow('Show misses', fieldOf(map, 'miss'), 'Displays “Miss” when an attack fails.'),
    createRow(
        'Crowded combat',
        'Repeated hit flashes and floating numbers are bounded. Skill areas and gameplay updates remain intact.',
    ),
];

function describeLatency(): string {
    const snapshot = LatencyProbe.snapshot();
    const lines = LATENCY_SERIES.map(([series, name]) => {
        const times = snapshot[series];
        if (!times) return `${name}: waiting for samples`;
        return `${name}: ${times.median} ms typical / ${times.p95} ms p95 (${times.count} samples)`;
    });
    return lines.join('\n');
}

function createLatencyRows(): HTMLElement[] {
    const readout = createElement('p', { text: describeLatency() });
    const refresh = () => readout.replaceChildren(describeLatency());
    const restart = () => {
        LatencyProbe.reset();
        refresh();
    };
    return [
        readout,
        createButton('Check performance', refresh),
        createButton('Restart measurements', restart),
        createUnstuckButton(),
    ];
}

function createStickRows(_: SettingsState, rebuild: Rebuild): HTMLElement[] {
    const stick = loadJoystickSettings();
    const resetOpacity = () => {
        setHudOpacity(FULL_HUD_OPACITY);
        rebuild(createSettingsState());
    };
    return [
        createListRow(
            'Joystick style',
            { value: stick.mode, set: (mode) => saveJoystickSettings({ mode }) },
            [
                ['follow', 'Follow thumb'],
                ['fixed', 'Fixed'],
            ],
            'Follow thumb lets the base move with a long drag, making direction changes easier. ' +
                'Fixed keeps the base in its saved position.',
        ),
        createSliderRow(
            'Joystick sensitivity (%)',
            { value: stick.sensitivity, set: (sensitivity) => saveJoystickSettings({ sensitivity }) },
            { min: 60, max: 140, step: 10 },
        ),
        createSliderRow(
            'HUD opacity (%)',
            { value: loadHudOpacity(), set: setHudOpacity },
            { min: MIN_HUD_OPACITY, max: FULL_HUD_OPACITY, step: 1 },
        ),
        createButton('Reset HUD opacity', resetOpacity),
        createButton('Edit positions and sizes', editHud),
        createUnstuckButton(),
        createElement('p', { text: STICK_NOTE }),
    ];
}

/** The sections of the dialog, in the order of their tabs. */
export const SETTINGS_SECTIONS = {
    Basic: { needsApply: false, createRows: createAudioRows },
    Effects: { needsApply: true, createRows: createEffectRows },
    Controls: { needsApply: true, createRows: createControlRows },
    Graphics: { needsApply: true, createRows: createGraphicsRows },
    Other: { needsApply: false, createRows: createLatencyRows },
    Stick: { needsApply: false, createRows: createStickRows },
    Damage: { needsApply: true, createRows: createDamageRows },
} satisfies Record<string, SettingsSection>;
