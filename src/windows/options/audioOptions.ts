import { AudioPreferences } from '../../preferences/AudioPreferences';
import { BGM } from '../../renderer/audio/BGM';
import { Sound } from '../../renderer/audio/Sound';
import { saveRecord } from '../../ui/kit/placement';

/** A group of the audio record. Every change is saved and heard at once. */
interface AudioOption {
    readonly group: 'BGM' | 'Sound';
    readonly label: string;
    readonly message: number;
    /** From 0 to 1. */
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
        setPlaying(isOn) {
            const { volume } = AudioPreferences.Sound;
            AudioPreferences.Sound.play = isOn;
            Sound.setVolume(isOn ? volume : 0);
            if (!isOn) Sound.stop();
            // Muting has stored a volume of 0, and the slider is to keep its place.
            AudioPreferences.Sound.volume = volume;
            saveRecord(AudioPreferences);
        },
    },
];
