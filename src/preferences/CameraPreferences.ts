import { PreferenceStore } from '../core/state/PreferenceStore';

interface CameraSettings {
    /** The view glides after the player. */
    smooth: boolean;
    /** The zoom outdoors. */
    zoom: number;
    /** Absent until it has been changed on an indoor map. */
    indoorZoom?: number;
}

const DEFAULTS: CameraSettings = { smooth: true, zoom: 125 };

export const CameraPreferences = PreferenceStore.get('Camera', DEFAULTS, 1.1);
