import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';

/** The graphics settings that entities follow, with those that the phone's own settings add. */
interface GraphicsSettings {
    performanceMode: boolean;
    /** Cells. */
    viewArea: number;
    mobilePlayerVisibility?: 'everyone' | 'self' | 'party';
    mobilePerformanceMode?: boolean;
}

export const graphicsSettings: GraphicsSettings = GraphicsPreferences;
