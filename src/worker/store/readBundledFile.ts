import type { RawFile } from '../../core/files/ThreadMessages';
import type { FileIndex } from './FileSource';
import { normalizeName } from './gameFileName';

const INDEX = '/asset-index.json';
const UNREADABLE = 'Unable to read bundled asset';
/** These are played from their address, without being read here. */
const SOUND = /\.(mp3|wav)$/i;

/** Its files are paths below the app's root. */
interface AssetIndex extends FileIndex {
    readonly files: Readonly<Record<string, string>>;
}

let index: Promise<AssetIndex> | undefined;

async function fetchFile(address: string): Promise<Response> {
    const response = await fetch(address).catch(() => undefined);
    if (!response?.ok) throw new Error(UNREADABLE);
    return response;
}

async function fetchIndex(): Promise<AssetIndex> {
    try {
        const response = await fetchFile(INDEX);
        const text = await response.text();
        const dates = [response.headers.get('etag'), response.headers.get('last-modified')];
        return { version: [...dates, text.length].join(), files: JSON.parse(text) };
    } catch {
        // All shipped files hang on it, so the next one that is wanted asks for it again.
        index = undefined;
        throw new Error(UNREADABLE);
    }
}

export function readBundledIndex(): Promise<AssetIndex> {
    index ??= fetchIndex();
    return index;
}

/** Reads one of the game files that ship with the app; nothing when there is no such file. */
export async function readBundledFile(name: string): Promise<RawFile | undefined> {
    const { files } = await readBundledIndex();
    const key = normalizeName(name);
    if (!Object.hasOwn(files, key)) return undefined;
    const address = `/${files[key]}`;
    return SOUND.test(key) ? address : (await fetchFile(address)).arrayBuffer();
}
