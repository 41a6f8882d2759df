import type { RawFile } from '../../core/files/ThreadMessages';
import { normalizeName } from './gameFileName';

const INDEX = '/asset-index.json';
const UNREADABLE = 'Unable to read bundled asset';
/** These are played from their address, without being read here. */
const SOUND = /\.(mp3|wav)$/i;

/** Paths below the app's root by normalised name. */
type AssetIndex = Readonly<Record<string, string>>;

let index: Promise<AssetIndex> | undefined;

async function fetchFile(address: string): Promise<Response> {
    const response = await fetch(address).catch(() => undefined);
    if (!response?.ok) throw new Error(UNREADABLE);
    return response;
}

async function fetchIndex(): Promise<AssetIndex> {
    try {
        const response = await fetchFile(INDEX);
        return await response.json();
    } catch {
        // All shipped files hang on it, so the next one that is wanted asks for it again.
        index = undefined;
        throw new Error(UNREADABLE);
    }
}

/** Reads one of the game files that ship with the app; nothing when there is no such file. */
export async function readBundledFile(name: string): Promise<RawFile | undefined> {
    index ??= fetchIndex();
    const paths = await index;
    const key = normalizeName(name);
    if (!Object.hasOwn(paths, key)) return undefined;
    const address = `/${paths[key]}`;
    return SOUND.test(key) ? address : (await fetchFile(address)).arrayBuffer();
}
