import { BinaryReader } from '../core/bytes/BinaryReader';

/** A reader over a game file, whose errors begin with the format's name. A window of a larger buffer is read in place. */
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

/** By `seek`, which keeps the cursor a small integer whatever the count was computed from. */
export function skipBytes(reader: BinaryReader, count: number): void {
    reader.seek(reader.take(count) + count);
}

/** The next bytes, still in the file's own buffer. */
export function viewBytes(reader: BinaryReader, count: number): Uint8Array<ArrayBuffer> {
    const start = reader.view.byteOffset + reader.tell();
    skipBytes(reader, count);
    return new Uint8Array(reader.buffer, start, count);
}

/** A copy of the next bytes. Unlike the file's own they are aligned, so that typed arrays of wider numbers fit. */
export function copyBytes(reader: BinaryReader, count: number): ArrayBuffer {
    return viewBytes(reader, count).slice().buffer;
}

/** A grid without cells takes no bytes, so the file's length does not limit its other side. */
export function checkGridSize(format: string, width: number, height: number): void {
    if ((width === 0) !== (height === 0)) throw new Error(`${format}::load() - Invalid size ${width} x ${height}`);
}
