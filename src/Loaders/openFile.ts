import { BinaryReader, SEEK_CUR } from '../core/bytes/BinaryReader';

/** A reader over a game file. A window of a larger buffer is read in place. */
export function openFile(bytes: ArrayBuffer | Uint8Array): BinaryReader {
    const reader = new BinaryReader(bytes);
    reader.reset(bytes);
    return reader;
}

/** Major and minor version as one number: bytes 2 and 1 are version 2.1. */
export function readVersion(reader: BinaryReader): number {
    const major = reader.readUChar();
    return major + reader.readUChar() / 10;
}

export function skipBytes(reader: BinaryReader, count: number): void {
    const left = reader.length - reader.tell();
    if (!(count >= 0 && count <= left)) {
        throw new RangeError(`${count} bytes expected at offset ${reader.tell()}, found ${left}`);
    }
    reader.seek(count, SEEK_CUR);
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
