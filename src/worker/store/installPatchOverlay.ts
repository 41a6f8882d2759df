import type { RawFile } from '../../core/files/ThreadMessages';
import type { AssetStore } from './AssetStore';
import { normalizeName } from './gameFileName';

const FOLDER = '/_mobile_patches/';
/** These are played from their address, without being read here. */
const SOUND = /\.(mp3|wav|ogg)$/;

export interface PatchedFile {
    readonly hash: string;
    readonly size: number;
}

/** Patched files by normalised name; null where an update removed the file. */
export type PatchIndex = Readonly<Record<string, PatchedFile | null>>;

async function readPatchedFile({ hash, size }: PatchedFile): Promise<ArrayBuffer> {
    const response = await fetch(`${FOLDER}${hash}.bin`).catch(() => undefined);
    const bytes = response?.ok ? await response.arrayBuffer().catch(() => undefined) : undefined;
    if (!bytes) throw new Error('Patched resource is missing; open Patcher → Repair files');
    if (bytes.byteLength !== size) throw new Error('Patched resource is incomplete; open Patcher → Repair files');
    return bytes;
}

async function readPatch(name: string, patch: PatchedFile | null): Promise<RawFile> {
    if (!patch) throw new Error('This resource was removed by a game update');
    return SOUND.test(name) ? `${FOLDER}${patch.hash}.bin` : readPatchedFile(patch);
}

/** Lays the installed game patches over every other source of files. */
export function installPatchOverlay(store: Pick<typeof AssetStore, 'get' | 'search'>, patches: PatchIndex): void {
    const { get, search } = store;
    const patchedNames = Object.keys(patches).filter((name) => patches[name]);

    store.get = (name, callback) => {
        const key = normalizeName(name);
        if (!Object.hasOwn(patches, key)) {
            get(name, callback);
            return;
        }
        readPatch(key, patches[key] ?? null).then(
            (content) => callback(content, null),
            (error) => callback(null, error.message),
        );
    };

    store.search = (pattern) => {
        const isRemoved = (name: string) => {
            const key = normalizeName(name);
            return Object.hasOwn(patches, key) && !patches[key];
        };
        const kept = search(pattern).filter((name) => !isRemoved(name));
        const added = patchedNames
            .map((name) => name.replaceAll('/', '\\'))
            .filter((name) => name.search(pattern) >= 0);
        return [...new Set([...kept, ...added])];
    };
}
