// The phone's graphics choices, and the copies of the records that the settings dialog edits until "Apply".
import { storedChoice, storedFlag } from '../../core/state/StoredValue';
import { graphicsSettings } from '../../entities/drawing/graphicsSettings';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { MapPreferences } from '../../preferences/MapPreferences';
import {
    buildPerformancePreset,
    crowdMode,
    phonePreset,
    renderScale,
} from '../../preferences/MobilePerformancePresets';
import { Renderer } from '../../renderer/frame/Renderer';
import { saveRecord } from '../../ui/kit/placement';
import { applyCursor, applyQuality, dropSprites, onQualityChosen } from '../../windows/options/graphicsActions';

const FIRST_FRAME_LIMIT = 30;
const MAP_FIELDS = ['aura', 'effect', 'mineffect', 'fog', 'lightmap', 'miss'] as const;
const CONTROL_FIELDS = ['snap', 'itemsnap', 'noctrl', 'noshift'] as const;

export type PresetName = 'custom' | 'older' | 'modern';
export type GraphicsDraft = typeof GraphicsPreferences.defaults;

export interface SettingsState {
    readonly draft: GraphicsDraft;
    readonly map: Pick<typeof MapPreferences, (typeof MAP_FIELDS)[number]>;
    readonly controls: Pick<typeof ControlsPreferences, (typeof CONTROL_FIELDS)[number]>;
    /** The preset that was chosen since the dialog was opened. */
    chosenPreset?: PresetName;
    mode: 'max' | 'performance';
    visibility: 'everyone' | 'party' | 'self';
}

const playerVisibility = storedChoice('hvl-mobile-player-visibility', ['everyone', 'party', 'self']);
const hadFirstFrameLimit = storedFlag('hvl-mobile-30fps-default');

// The phone's own render scale is applied on every map, so it must not bring back the old one.
onQualityChosen(() => {
    renderScale.set(GraphicsPreferences.quality);
    phonePreset.set('custom');
});

const pick = <Source, Field extends keyof Source>(source: Source, fields: readonly Field[]) =>
    Object.fromEntries(fields.map((field) => [field, source[field]])) as Pick<Source, Field>;

const listGraphicsFields = () => Object.keys(GraphicsPreferences.defaults) as (keyof GraphicsDraft)[];

/** Applies the phone's stored graphics choices. */
export function applyGraphics(): void {
    if (!hadFirstFrameLimit.get()) {
        GraphicsPreferences.fpslimit = Renderer.frameLimit = FIRST_FRAME_LIMIT;
        saveRecord(GraphicsPreferences);
        hadFirstFrameLimit.set(true);
    }
    graphicsSettings.mobilePlayerVisibility = playerVisibility.get();
    graphicsSettings.mobilePerformanceMode = crowdMode.get() === 'performance';
    GraphicsPreferences.quality = renderScale.get();
    applyQuality();
}

export const createSettingsState = (): SettingsState => ({
    draft: pick(GraphicsPreferences, listGraphicsFields()),
    map: pick(MapPreferences, MAP_FIELDS),
    controls: pick(ControlsPreferences, CONTROL_FIELDS),
    mode: crowdMode.get(),
    visibility: playerVisibility.get(),
});

export function choosePreset(state: SettingsState, name: PresetName): void {
    state.chosenPreset = name;
    if (name === 'custom') return;
    const { label: _label, mode, ...graphics } = buildPerformancePreset(name);
    Object.assign(state.draft, graphics);
    state.map.effect = true;
    state.mode = mode;
    state.visibility = 'everyone';
}

export function applySettings({ draft, map, controls, chosenPreset, mode, visibility }: SettingsState): void {
    renderScale.set(draft.quality);
    crowdMode.set(mode);
    playerVisibility.set(visibility);
    if (chosenPreset) phonePreset.set(chosenPreset);
    applyGraphics();
    const hasOtherFiltering = draft.pixelPerfectSprites !== GraphicsPreferences.pixelPerfectSprites;
    saveRecord(Object.assign(GraphicsPreferences, draft));
    saveRecord(Object.assign(MapPreferences, map));
    saveRecord(Object.assign(ControlsPreferences, controls));
    applyCursor();
    if (hasOtherFiltering) dropSprites();
}
