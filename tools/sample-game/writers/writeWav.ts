/*
 * Builds a WAV file in memory, with the sizes worked out from the sample count before any sample
 * is written.
 */
import { ByteWriter } from './ByteWriter';

export const SAMPLES_PER_SECOND = 11_025;

/** Writes a wave between -1 and 1 as one channel of 8-bit samples. */
export function writeWav(wave: Float32Array): Uint8Array<ArrayBuffer> {
    // RIFF chunks are padded to an even length. Five samples give a data size of 5, one padding
    // byte and a RIFF size of 36 + 5 + 1 = 42.
    const padding = wave.length % 2;
    const w = new ByteWriter()
        .text('RIFF')
        .u32(36 + wave.length + padding)
        .text('WAVE');
    w.text('fmt ').u32(16).u16(1).u16(1).u32(SAMPLES_PER_SECOND).u32(SAMPLES_PER_SECOND).u16(1).u16(8);
    w.text('data').u32(wave.length);
    // Maps -1 to 1, 0 to 128 and 1 to 255; values beyond the range are clamped first.
    for (const value of wave) w.u8(Math.round(128 + 127 * Math.max(-1, Math.min(1, value))));
    return w.zeros(padding).finish();
}
