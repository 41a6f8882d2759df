import { PreferenceStore } from '../core/state/PreferenceStore';

export const MobileUIPreferences = PreferenceStore.get(
    'MobileUI',
    {
        x: 0,
        y: 0,
        zIndex: 1000,
        width: globalThis.innerWidth ?? 0,
        height: globalThis.innerHeight ?? 0,
        show: false,
        /** Whether the player has stopped the guide from opening by itself. */
        guideNeverShow: false,
    },
    1,
);
