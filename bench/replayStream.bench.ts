/*
 * Builds a recording in memory, then times two readers over the same bytes and logs the ratio of
 * their fastest runs. The parser gets the keystream that wrote the recording, while the plain loop
 * has the same word formula written out. Both return their number of records, and a wrong number
 * ends the run with an error.
 */
import type { ReplayKeystream } from '../src/replay/keystream';
import { ReplayParser } from '../src/replay/ReplayParser';
import { writeReplay } from '../tools/sample-game/writers/writeReplay';

// Parses a long recording, against a plain loop that copies each payload and XORs its words.

const RECORDS = 200_000;
const ROUNDS = 7;
const STREAM_AT = 352;
/** Lengths of the most frequent packets in a fight. */
const LENGTHS = [7, 8, 12, 16, 34, 108];

const keystream: ReplayKeystream = {
    deriveKeys: ({ year, second }) => [year, second],
    wordAt: (keys, index) => Math.imul(keys[0], index + keys[1]),
};
const payloads = LENGTHS.map((length) => new Uint8Array(length).fill(length));
const file = writeReplay({
    stream: Array.from({ length: RECORDS }, (_, index) => [index * 20, payloads[index % payloads.length]]),
    keystream,
});

function copyPlainly(): number {
    const copies: Uint8Array[] = [];
    for (let at = STREAM_AT; at < file.length; ) {
        // The payload's length is in the last two of the ten bytes before it, low byte first.
        const length = file[at + 8] | (file[at + 9] << 8);
        const copy = file.slice(at + 10, at + 10 + length);
        for (let i = 0; i + 4 <= length; i += 4) {
            // Bytes after the last full word stay as they are: of 34 bytes, the loop changes 32.
            const word = Math.imul(2025, (i >> 2) + 5);
            for (let byte = 0; byte < 4; byte++) copy[i + byte] ^= word >> (byte * 8);
        }
        copies.push(copy);
        at += 10 + length;
    }
    return copies.length;
}

const parse = () => new ReplayParser(file.buffer, keystream).parse().packetStreamBuffer.length;

function measureMs(read: () => number): number {
    const start = performance.now();
    if (read() !== RECORDS) throw new Error('Records were lost');
    return performance.now() - start;
}

const fastestMs = (read: () => number) => Math.min(...Array.from({ length: ROUNDS }, () => measureMs(read)));
const ratio = fastestMs(parse) / fastestMs(copyPlainly);
console.log(`${RECORDS} replay records: ${ratio.toFixed(2)} times a plain loop (at most 3)`);
