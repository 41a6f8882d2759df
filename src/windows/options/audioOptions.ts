/*
 * Couples the two audio switches and volume calls with the players behind them. A switch first
 * stores its new state in AudioPreferences and saves the record, and then starts or stops the
 * matching player.
 */
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { BGM } from '../../renderer/audio/BGM';
import { Sound } from '../../renderer/audio/Sound';
import { saveRecord } from '../../ui/kit/placement';

/** A group of audio preferences. Every change is saved at once and can be heard at once. */
interface AudioOption {
    readonly group: 'BGM' | 'Sound';
    readonly label: string;
    readonly message: number;
    /** Sets the volume, from 0 to 1. */
    setVolume(volume: number): void;
    setPlaying(isOn: boolean): void;
}

export const AUDIO_OPTIONS: readonly AudioOption[] = [
    {
        group: 'BGM',
        label: 'BGM',
        message: 1495,
        setVolume: (volume) => BGM.setVolume(volume),
        setPlaying(isOn) {
            AudioPreferences.BGM.play = isOn;
            saveRecord(AudioPreferences);
            if (isOn) BGM.play(BGM.filename);
            else BGM.stop();
        },
    },
    {
        group: 'Sound',
        label: 'Effect',
        message: 1496,
        setVolume: (volume) => Sound.setVolume(volume),
        // Switching off stops what is sounding now. Switching on just stores the state and starts
        // no earlier sound again, unlike BGM, which calls play with its file name.
        setPlaying(isOn) {
            AudioPreferences.Sound.play = isOn;
            saveRecord(AudioPreferences);
            if (!isOn) Sound.stop();
        },
    },
];
