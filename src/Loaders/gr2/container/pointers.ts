/** A place in a section's expanded bytes. */
export interface SectionRef {
    readonly section: number;
    readonly offset: number;
}

const POINTER_BASE = 0x10000000;
/**
 * Leaves 1 MiB of pointer values for each section; a larger offset runs into the values of the
 * next section.
 */
const SECTION_SPAN = 0x100000;
const WORD = 2 ** 32;

export const hex = (value: number) => `0x${value.toString(16)}`;

/**
 * Passes on the offset and length, since the bytes may be part of a larger buffer.
 */
export const viewOf = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);

/** A number that identifies a place, for use as a key. */
export const keyOf = ({ section, offset }: SectionRef) => section * WORD + offset;

export const advance = ({ section, offset }: SectionRef, bytes: number): SectionRef => ({
    section,
    offset: offset + bytes,
});

/**
 * Doesn't check that the offset fits: section 0, offset 0x100004 gives 0x10100004, which decodes
 * as section 1, offset 4. loadGR2Sections therefore decodes each pointer it writes and keeps the
 * targets that don't come back the same.
 */
export const encodePointer = (section: number, offset: number) =>
    (POINTER_BASE + section * SECTION_SPAN + offset) % WORD;

export function decodePointer(value: number, sectionCount: number): SectionRef | null {
    if (value < POINTER_BASE) return null;
    const distance = (value - POINTER_BASE) % WORD;
    const section = Math.floor(distance / SECTION_SPAN);
    return section < sectionCount ? { section, offset: distance % SECTION_SPAN } : null;
}

export function readU32InRange(bytes: Uint8Array, offset: number, byteReversed: boolean): number {
    if (offset < 0 || offset + 4 > bytes.length) {
        throw new RangeError(`gr2 type-tree read out of range at ${hex(offset)} (cap ${hex(bytes.length)})`);
    }
    const word = byteReversed
        ? (bytes[offset] << 24) | (bytes[offset + 1] << 16) | (bytes[offset + 2] << 8) | bytes[offset + 3]
        : bytes[offset] | (bytes[offset + 1] << 8) | (bytes[offset + 2] << 16) | (bytes[offset + 3] << 24);
    // A top byte of 0x80 or more makes the combined 32-bit number negative; this shift makes it
    // unsigned again.
    return word >>> 0;
}

/** Reads a pointer. If it has 8 bytes, its low word comes first in either byte order. */
export function readPointer(bytes: Uint8Array, offset: number, width: number, byteReversed: boolean): number {
    const low = readU32InRange(bytes, offset, byteReversed);
    // Multiplies instead of shifting, because JavaScript's shifts keep only 32 bits.
    return width === 8 ? readU32InRange(bytes, offset + 4, byteReversed) * WORD + low : low;
}

export function writePointer(
    bytes: Uint8Array,
    offset: number,
    value: number,
    width: number,
    byteReversed: boolean,
): void {
    const view = viewOf(bytes);
    view.setUint32(offset, value % WORD, !byteReversed);
    if (width === 8) view.setUint32(offset + 4, Math.floor(value / WORD), !byteReversed);
}
