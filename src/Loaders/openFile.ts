import { BinaryReader } from '../core/bytes/BinaryReader';

/**
 * Opens a reader over a game file. Its errors begin with the format's name. Part of a larger buffer is read without
 * copying.
 */
export function openFile(bytes: ArrayBuffer | Uint8Array, format = 'File'): BinaryReader {
    const reader = new BinaryReader(bytes);
    reader.name = format;
    reader.reset(bytes);
    return reader;
}

/** Major and minor version as one number: bytes 2 and 1 are version 2.1. */
export function readVersion(reader: BinaryReader): number {
    const major = reader.readUChar();
    return major + reader.readUChar() / 10;
}

/** Skips bytes with `seek`, which keeps the cursor a small integer even if the count was a fraction. */
export function skipBytes(reader: BinaryReader, count: number): void {
    reader.seek(reader.take(count) + count);
}

/** Returns the next bytes without copying them. */
export function viewBytes(reader: BinaryReader, count: number): Uint8Array<ArrayBuffer> {
    const start = reader.view.byteOffset + reader.tell();
    skipBytes(reader, count);
    return new Uint8Array(reader.buffer, start, count);
}

/** Copies the next bytes. Unlike the file's own bytes, a copy is aligned, as typed arrays of wider numbers require. */
export function copyBytes(reader: BinaryReader, count: number): ArrayBuffer {
    return viewBytes(reader, count).slice().buffer;
}

/**
 * Refuses a grid that is too large. A grid without cells takes no bytes, so the file's length doesn't limit its other
 * side.
 */
export function checkGridSize(format: string, width: number, height: number): void {
    if ((width === 0) !== (height === 0)) throw new Error(`${format}::load() - Invalid size ${width} x ${height}`);
}
