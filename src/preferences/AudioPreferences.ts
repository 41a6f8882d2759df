import { PreferenceStore } from '../core/state/PreferenceStore';

/** Music (`BGM`) and sound effects, with volumes from 0 to 1. */
export const AudioPreferences = PreferenceStore.get(
    'Audio',
    {
        BGM: { play: true, volume: 0.5 },
        Sound: { play: true, volume: 0.5 },
    },
    1,
);
