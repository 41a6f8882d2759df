import { PreferenceStore } from '../core/state/PreferenceStore';

interface CameraSettings {
    /** Whether the camera glides after the player instead of jumping. */
    smooth: boolean;
    /** The zoom on outdoor maps. */
    zoom: number;
    /** The zoom on indoor maps; absent until the player changes it there. */
    indoorZoom?: number;
}

const DEFAULTS: CameraSettings = { smooth: true, zoom: 125 };

export const CameraPreferences = PreferenceStore.get('Camera', DEFAULTS, 1.1);
