/*
 * Synthesizes the sample game's sounds from short descriptions. A gliding tone and smoothed noise
 * are mixed sample by sample, shaped by a fade and handed on as WAV bytes under the file's name.
 */
import { SAMPLES_PER_SECOND, writeWav } from '../writers/writeWav';
import { createDice } from './noise';

export interface Sound {
    readonly seconds: number;
    /** The pitch of the sound in cycles a second, at the start and at the end. */
    readonly pitch: readonly [number, number];
    /** Share of noise in the sound, from 0 to 1. */
    readonly breath: number;
    /**
     * Factor on the finished wave, 0.7 if left out.
     */
    readonly volume?: number;
}

export function composeSound({ seconds, pitch, breath, volume = 0.7 }: Sound): Uint8Array {
    const dice = createDice(91);
    const length = Math.round(seconds * SAMPLES_PER_SECOND);
    const wave = new Float32Array(length);
    let phase = 0;
    let wind = 0;
    for (let i = 0; i < length; i++) {
        const part = i / length;
        // The pitch glides by a constant ratio, so 170 to 60 passes about 101 halfway; neither end
        // may be 0. Adding up the phase keeps the wave continuous while the pitch changes.
        phase += (2 * Math.PI * (pitch[0] * (pitch[1] / pitch[0]) ** part)) / SAMPLES_PER_SECOND;
        // Moves only 45% of the way to each new random value, which softens the hiss.
        wind += (dice() * 2 - 1 - wind) * 0.45;
        // Rises from silence over the first thirtieth of the sound, then falls to nothing, so
        // neither end clicks.
        const fade = Math.min(1, part * 30) * (1 - part) ** 2;
        wave[i] = (Math.sin(phase + Math.sin(phase * 2) * 0.4) * (1 - breath) + wind * breath * 1.6) * fade * volume;
    }
    return writeWav(wave);
}

/**
 * Shared by the four hit files, which differ only in name.
 */
const PUNCH: Sound = { seconds: 0.16, pitch: [170, 60], breath: 0.55, volume: 0.9 };

const SOUNDS: Readonly<Record<string, Sound>> = {
    'thistle_hop.wav': { seconds: 0.14, pitch: [260, 520], breath: 0.05, volume: 0.35 },
    'thistle_attack.wav': { seconds: 0.22, pitch: [700, 240], breath: 0.35 },
    'thistle_hurt.wav': { seconds: 0.2, pitch: [900, 500], breath: 0.1, volume: 0.6 },
    'thistle_die.wav': { seconds: 0.45, pitch: [800, 110], breath: 0.12, volume: 0.6 },
    'attack_fist.wav': { seconds: 0.15, pitch: [420, 190], breath: 0.85, volume: 0.6 },
    '_hit_fist1.wav': PUNCH,
    '_hit_fist2.wav': PUNCH,
    '_hit_fist3.wav': PUNCH,
    '_hit_fist4.wav': PUNCH,
    'player_clothes.wav': { seconds: 0.17, pitch: [130, 70], breath: 0.75 },
    // The click of buttons
    '\xb9\xf6\xc6\xb0\xbc\xd2\xb8\xae.wav': { seconds: 0.07, pitch: [900, 1300], breath: 0.08, volume: 0.4 },
};

/** The sound files by their names in the game's sound folder. */
export const composeSounds = (): [string, Uint8Array][] =>
    Object.entries(SOUNDS).map(([name, sound]) => [name, composeSound(sound)]);
