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
    const response = await fetchFile(INDEX);
    return response.json().catch(() => {
        throw new Error(UNREADABLE);
    });
}

/** Reads one of the game files that ship with the app. */
export async function readBundledFile(name: string): Promise<RawFile> {
    index ??= fetchIndex();
    const paths = await index;
    const key = normalizeName(name);
    if (!Object.hasOwn(paths, key)) throw new Error(`Missing game asset: ${name}`);
    const address = `/${paths[key]}`;
    return SOUND.test(key) ? address : (await fetchFile(address)).arrayBuffer();
}
