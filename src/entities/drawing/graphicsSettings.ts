import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';

/** The graphics settings that entities follow, with those that the phone's own settings add. */
interface GraphicsSettings {
    performanceMode: boolean;
    /** The radius in which entities are drawn, in cells. */
    viewArea: number;
    mobilePlayerVisibility?: 'everyone' | 'self' | 'party';
    mobilePerformanceMode?: boolean;
}

export const graphicsSettings: GraphicsSettings = GraphicsPreferences;
