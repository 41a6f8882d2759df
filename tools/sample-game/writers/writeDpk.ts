import { zlibSync } from 'fflate';

const HEADER_BYTES = 46;
const CIPHER_BLOCK = 8;
const TYPE_FILE = 1;
/** Version 0x200 stores its record count this much too high. */
const COUNT_SURPLUS = 7;

export type DpkVersion = 0x200 | 0x300;

export interface DpkRecord {
    readonly name: Uint8Array;
    readonly packSize: number;
    readonly storedSize: number;
    readonly realSize: number;
    readonly type: number;
    /** Position of the stored data, counted from the end of the header. */
    readonly offset: number;
}

/** The byte of each windows-1252 character. Without `stream`, some Node versions decode bytes as Latin-1 instead. */
const singleBytes = new Map(
    Array.from({ length: 256 }, (_, byte) => [
        new TextDecoder('windows-1252').decode(Uint8Array.of(byte), { stream: true }),
        byte,
    ]),
);

/** Encodes a file name: as windows-1252 if that has all its characters, otherwise as UTF-8. */
export function encodeName(name: string): Uint8Array {
    const bytes = [...name].map((character) => singleBytes.get(character));
    return bytes.includes(undefined) ? new TextEncoder().encode(name) : Uint8Array.from(bytes as number[]);
}

export function concat(parts: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
    const whole = new Uint8Array(parts.reduce((total, part) => total + part.length, 0));
    let at = 0;
    for (const part of parts) {
        whole.set(part, at);
        at += part.length;
    }
    return whole;
}

export function writeHeader(version: DpkVersion, count: number, tablePosition: number): Uint8Array {
    const header = new Uint8Array(HEADER_BYTES);
    const view = new DataView(header.buffer);
    header.set(new TextEncoder().encode('Master of Magic'));
    view.setUint32(30, tablePosition % 2 ** 32, true);
    view.setUint32(34, version === 0x300 ? Math.floor(tablePosition / 2 ** 32) : 0, true);
    view.setUint32(38, version === 0x300 ? count : count + COUNT_SURPLUS, true);
    view.setUint32(42, version, true);
    return header;
}

/** The directory as it is before compression. */
export function writeDirectory(version: DpkVersion, records: readonly DpkRecord[]): Uint8Array {
    const recordBytes = version === 0x300 ? 21 : 17;
    const nameBytes = records.reduce((total, { name }) => total + name.length + 1, 0);
    const directory = new Uint8Array(nameBytes + records.length * recordBytes);
    const view = new DataView(directory.buffer);
    let at = 0;
    for (const { name, packSize, storedSize, realSize, type, offset } of records) {
        directory.set(name, at);
        at += name.length + 1;
        view.setUint32(at, packSize, true);
        view.setUint32(at + 4, storedSize, true);
        view.setUint32(at + 8, realSize, true);
        view.setUint8(at + 12, type);
        view.setUint32(at + 13, offset % 2 ** 32, true);
        if (version === 0x300) view.setUint32(at + 17, Math.floor(offset / 2 ** 32), true);
        at += recordBytes;
    }
    return directory;
}

/** The file table: its two lengths, then the compressed directory. */
export function writeFileTable(version: DpkVersion, directory: Uint8Array): Uint8Array {
    const packed = zlibSync(directory);
    const lengths = new Uint8Array(new Uint32Array([packed.length, directory.length]).buffer);
    return concat([new Uint8Array(version === 0x300 ? 4 : 0), lengths, packed]);
}

/** A whole archive of plain files, by their paths ("data\\sprite\\cursors.spr"). */
export function writeDpk(files: ReadonlyMap<string, Uint8Array>): Uint8Array<ArrayBuffer> {
    const records: DpkRecord[] = [];
    const stored: Uint8Array[] = [];
    let offset = 0;
    for (const [path, content] of files) {
        const packed = zlibSync(content);
        const data = new Uint8Array(Math.ceil(packed.length / CIPHER_BLOCK) * CIPHER_BLOCK);
        data.set(packed);
        stored.push(data);
        records.push({
            name: encodeName(path.replaceAll('/', '\\')),
            packSize: packed.length,
            storedSize: data.length,
            realSize: content.length,
            type: TYPE_FILE,
            offset,
        });
        offset += data.length;
    }
    const table = writeFileTable(0x200, writeDirectory(0x200, records));
    return concat([writeHeader(0x200, records.length, offset), ...stored, table]);
}
