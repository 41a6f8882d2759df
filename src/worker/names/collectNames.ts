import { NAME_KINDS, type NameKind, type NamePlace } from '../../core/files/nameSearch';
import type { DirectoryIndex } from '../archive/DirectoryIndex';
import { normalizeName } from '../store/gameFileName';

export type CollectedNames = Readonly<Record<NameKind, Set<string>>>;

/** Called from time to time during a search, which continues when the returned promise has settled. */
export type Pause = () => Promise<void> | undefined;
export const noPause: Pause = () => undefined;

const NAMES_PER_ROUND = 4096;
const FILE_FLAG = 1;
/** The position of a record's flags, counted from the end of its name. */
const FLAGS_AT = 13;
const BACKSLASH = 0x5c;
const SLASH = 0x2f;

export const createNames = (): CollectedNames => {
    const entries = NAME_KINDS.map((kind) => [kind, new Set<string>()]);
    return Object.fromEntries(entries);
};

/** Changes a byte for comparison: ASCII letters to lower case, and "\" to "/". */
function readByte(byte: number): number {
    if (byte === BACKSLASH) return SLASH;
    return byte >= 0x41 && byte <= 0x5a ? byte + 0x20 : byte;
}

const toBytes = (text: string) => Uint8Array.from(text, (letter) => readByte(letter.charCodeAt(0)));

/** Compares from the end, because most names begin alike. */
function hasBytesAt(bytes: Uint8Array, position: number, wanted: Uint8Array): boolean {
    for (let i = wanted.length - 1; i >= 0; i--) if (readByte(bytes[position + i]) !== wanted[i]) return false;
    return true;
}

function readText(bytes: Uint8Array): string {
    let text = '';
    for (const byte of bytes) text += String.fromCharCode(byte === BACKSLASH ? SLASH : byte);
    return text;
}

/**
 * Adds an archive's names that have the folder and the ending of one of the places. It compares the directory's bytes,
 * since decoding every name takes ten times as long.
 */
export async function collectFromArchive(
    { bytes, count, recordBytes }: Pick<DirectoryIndex, 'bytes' | 'count' | 'recordBytes'>,
    places: readonly NamePlace[],
    names: CollectedNames,
    pause: Pause = noPause,
): Promise<void> {
    const wanted = places.map(({ kind, folder, ending }) => {
        return { names: names[kind], folder: toBytes(folder), ending: toBytes(ending) };
    });
    let position = 0;
    for (let i = 0; i < count; i++) {
        const end = bytes.indexOf(0, position);
        for (const { names, folder, ending } of wanted) {
            const start = position + folder.length;
            const stop = end - ending.length;
            if (start >= stop || !hasBytesAt(bytes, stop, ending) || !hasBytesAt(bytes, position, folder)) continue;
            if (bytes[end + FLAGS_AT] & FILE_FLAG) names.add(readText(bytes.subarray(start, stop)));
        }
        position = end + 1 + recordBytes;
        if (i % NAMES_PER_ROUND === NAMES_PER_ROUND - 1) await pause();
    }
}

/**
 * Corrects the names by an index: adds its ASCII names and drops the files that it removes. Its other names can't be
 * used: they were changed to lower case, which turns Korean words into others.
 */
export async function collectFromIndex(
    files: Readonly<Record<string, unknown>>,
    places: readonly NamePlace[],
    names: CollectedNames,
    pause: Pause = noPause,
): Promise<void> {
    const wanted = places.map(({ kind, folder, ending }) => {
        return { names: names[kind], folder: normalizeName(folder), ending: normalizeName(ending) };
    });
    for (const { names, folder, ending } of wanted) {
        for (const name of names) if (files[normalizeName(folder + name + ending)] === null) names.delete(name);
    }
    let count = 0;
    for (const key in files) {
        for (const { names, folder, ending } of wanted) {
            if (!key.endsWith(ending) || !key.startsWith(folder) || files[key] === null) continue;
            const name = key.slice(folder.length, -ending.length);
            if (/^[ -~]+$/.test(name)) names.add(name);
        }
        if (++count % NAMES_PER_ROUND === 0) await pause();
    }
}
