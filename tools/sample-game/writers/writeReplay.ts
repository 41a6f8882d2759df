/*
 * Builds a replay file for one fixed recording time. The containers and the packet stream first
 * become finished byte spans, scrambled with keys derived from that time; then the header, the
 * descriptor table and the spans are written in one pass. The spans must be complete first,
 * because each descriptor holds its span's length and its position in the file.
 */
import type { RecordedAt } from '../../../src/replay/format/containers';
import { type ReplayKeystream, ZERO_KEYSTREAM } from '../../../src/replay/keystream';
import { ByteWriter } from './ByteWriter';

const DESCRIPTORS = 24;
/**
 * The header takes 112 bytes and the 24 descriptors 10 bytes each: 112 + 240 = 352. A change to
 * either moves this position.
 */
const FIRST_CONTAINER_AT = 352;
const PACKET_STREAM = 1;
const RECORDED_AT: RecordedAt = { year: 2025, month: 7, day: 16, hour: 18, minute: 30, second: 5 };

/** A number takes 32 bits, and a text ends with a zero. */
export type RecordValue = number | string | ArrayLike<number> | ByteWriter;
export type ContainerPlan = readonly [kind: number, ...records: (readonly [id: number, value: RecordValue])[]];
export type StreamPlan = readonly (readonly [timeMs: number, payload: RecordValue])[];

export interface ReplayPlan {
    readonly containers?: readonly ContainerPlan[];
    /** The packet stream, which is written as the last container. */
    readonly stream?: StreamPlan;
    readonly keystream?: ReplayKeystream;
}

function toBytes(value: RecordValue): Uint8Array {
    if (typeof value === 'number') return new ByteWriter().i32(value).finish();
    if (typeof value === 'string') return new ByteWriter().text(value, value.length + 1).finish();
    return value instanceof ByteWriter ? value.finish() : Uint8Array.from(value);
}

export function writeReplay({
    containers = [],
    stream,
    keystream = ZERO_KEYSTREAM,
}: ReplayPlan): Uint8Array<ArrayBuffer> {
    const keys = keystream.deriveKeys(RECORDED_AT);
    function scramble(span: Uint8Array): Uint8Array {
        // Works in place from the start of the buffer and on whole 32-bit words: of 10 bytes, two
        // words change and the last 2 bytes stay as they are. The word index restarts at 0 for
        // every span.
        const words = new Uint32Array(span.buffer, 0, Math.floor(span.length / 4));
        for (let index = 0; index < words.length; index++) words[index] ^= keystream.wordAt(keys, index);
        return span;
    }

    const spans = containers.map(([kind, ...records]) => {
        const w = new ByteWriter();
        for (const [id, value] of records) {
            const data = toBytes(value);
            w.u16(id).i32(data.length).bytes(data);
        }
        return { kind, bytes: scramble(w.finish()) };
    });
    if (stream) {
        const w = new ByteWriter();
        for (const [index, [timeMs, payload]] of stream.entries()) {
            const data = toBytes(payload);
            // Only the payload is scrambled here. The index, time and length stay plain, whereas a
            // container is scrambled together with its record headers.
            w.i32(index, timeMs).u16(data.length).bytes(scramble(data));
        }
        spans.push({ kind: PACKET_STREAM, bytes: w.finish() });
    }

    const { year, month, day, hour, minute, second } = RECORDED_AT;
    const file = new ByteWriter().text('Sample recording', 100).u8(5).zeros(3);
    file.i16(year).bytes([month, day, 0, hour, minute, second]);
    let offset = FIRST_CONTAINER_AT;
    for (const { kind, bytes } of spans) {
        file.u16(kind).i32(bytes.length, offset);
        offset += bytes.length;
    }
    file.zeros((DESCRIPTORS - spans.length) * 10);
    for (const { bytes } of spans) file.bytes(bytes);
    return file.finish();
}

/** An item record of the fixed layout without random options. */
export function writeRecordedItem(slot: number, itemId: number, count = 1, wearState = 0): number[] {
    // The slot lands at byte 22, the wear state at 42, the count at 52 and the item id at 104, in
    // a record of 172 bytes.
    const w = new ByteWriter().zeros(22).i16(slot).zeros(18).i32(wearState).zeros(6).i16(count);
    return [...w.zeros(50).i32(itemId).zeros(64).finish()];
}
