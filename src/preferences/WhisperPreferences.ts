import { PreferenceStore } from '../core/state/PreferenceStore';

export const WhisperPreferences = PreferenceStore.get(
    'WhisperBox',
    {
        /** The position of the first whisper window. */
        x: 100,
        y: 100,
        show: false,
        /** Which whispers open a window: from strangers, and from friends. */
        open1to1Stranger: true,
        open1to1Friend: true,
        /** Whether a sound plays when a whisper opens a window. */
        alarm1to1: true,
    },
    1,
);
