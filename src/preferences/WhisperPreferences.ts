import { PreferenceStore } from '../core/state/PreferenceStore';

export const WhisperPreferences = PreferenceStore.get(
    'WhisperBox',
    {
        /** Where the first window opens. */
        x: 100,
        y: 100,
        show: false,
        /** Whose whispers open a window. */
        open1to1Stranger: true,
        open1to1Friend: true,
        /** A window that opens for a whisper makes a sound. */
        alarm1to1: true,
    },
    1,
);
