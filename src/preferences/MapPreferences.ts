import { PreferenceStore } from '../core/state/PreferenceStore';

/** What of the map the player wants to see. */
export const MapPreferences = PreferenceStore.get(
    'Map',
    {
        fog: true,
        /** Map lighting and shadows. */
        lightmap: true,
        smoothlight: 0,
        /** Effects of skills and of the ground. */
        effect: true,
        /** The reduced variants of effects. */
        mineffect: false,
        /** The miss picture among the damage numbers. */
        miss: true,
        /** 0 off, 1 simplified, 2 full. */
        aura: 1,
        /** Names over entities. */
        showname: true,
    },
    1.1,
);
