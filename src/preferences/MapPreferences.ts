import { PreferenceStore } from '../core/state/PreferenceStore';

/** The parts of the map that the player wants to see. */
export const MapPreferences = PreferenceStore.get(
    'Map',
    {
        fog: true,
        /** Whether the map has baked light and shadows. */
        lightmap: true,
        smoothlight: 0,
        /** Whether effects of skills and of the ground are shown. */
        effect: true,
        /** Whether the reduced variants of effects are used. */
        mineffect: false,
        /** Whether the word "miss" appears among the damage numbers. */
        miss: true,
        /** Auras around units: 0 off, 1 simplified, 2 full. */
        aura: 1,
        /** Whether names are shown over entities. */
        showname: true,
    },
    1.1,
);
