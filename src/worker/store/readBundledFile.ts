import { errorText } from '../../core/errorText';
import type { RawFile } from '../../core/files/ThreadMessages';
import { type FileIndex, LostFileError } from './FileSource';
import { normalizeName } from './gameFileName';

const INDEX = '/asset-index.json';
const UNREADABLE = 'Unable to read bundled asset';
/** Sounds are played from their address, so they aren't read here. */
const SOUND = /\.(mp3|wav)$/i;

/** The index of the shipped files. Each entry is a path below the app's root. */
interface AssetIndex extends FileIndex {
    readonly files: Readonly<Record<string, string>>;
}

let index: Promise<AssetIndex> | undefined;

/** Whether the server's error may be over soon: it is overloaded or being restarted. */
const isPassing = (status: number): boolean => status >= 500 || status === 408 || status === 429;

async function fetchFile<Content>(address: string, read: (response: Response) => Promise<Content>): Promise<Content> {
    let isLost = true;
    try {
        const response = await fetch(address);
        if (response.ok) return await read(response); // the connection may still fail here
        isLost = isPassing(response.status);
    } catch {
        // The connection has failed, or the answer is damaged. `isLost` is still true, so the file may be requested
        // again.
    }
    throw isLost ? new LostFileError(UNREADABLE) : new Error(UNREADABLE);
}

/** Operators write the index by hand, so the log tells where it has a typing error. */
function parseIndex(text: string): AssetIndex['files'] {
    try {
        return JSON.parse(text);
    } catch (error) {
        console.error(`${INDEX} cannot be read: ${errorText(error)}`);
        throw error;
    }
}

async function readIndex(response: Response): Promise<AssetIndex> {
    const text = await response.text();
    const dates = [response.headers.get('etag'), response.headers.get('last-modified')];
    return { version: [...dates, text.length].join(), files: parseIndex(text) };
}

function fetchIndex(): Promise<AssetIndex> {
    return fetchFile(INDEX, readIndex).catch((error) => {
        // Without the index no shipped file is found, so the next request tries again.
        index = undefined;
        throw error;
    });
}

export function readBundledIndex(): Promise<AssetIndex> {
    index ??= fetchIndex();
    return index;
}

/** Reads a game file that ships with the app. Undefined when there is no such file. */
export async function readBundledFile(name: string): Promise<RawFile | undefined> {
    const { files } = await readBundledIndex();
    const key = normalizeName(name);
    if (!Object.hasOwn(files, key)) return undefined;
    const address = `/${files[key]}`;
    return SOUND.test(key) ? address : fetchFile(address, (response) => response.arrayBuffer());
}
