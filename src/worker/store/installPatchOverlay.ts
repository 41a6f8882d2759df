import type { AssetStore } from './AssetStore';
import { normalizeName } from './gameFileName';

const FOLDER = '/_mobile_patches/';
/** Sounds are played from their address, so they aren't read here. */
const SOUND = /\.(mp3|wav|ogg)$/;

interface PatchedFile {
    readonly hash: string;
    readonly size: number;
}

/** Patched files by normalised name; null for a file that an update removed. */
export type PatchIndex = Readonly<Record<string, PatchedFile | null>>;

async function readPatchedFile({ hash, size }: PatchedFile): Promise<ArrayBuffer> {
    const response = await fetch(`${FOLDER}${hash}.bin`).catch(() => undefined);
    const bytes = response?.ok ? await response.arrayBuffer().catch(() => undefined) : undefined;
    if (!bytes) throw new Error('Patched resource is missing; open Patcher → Repair files');
    if (bytes.byteLength !== size) throw new Error('Patched resource is incomplete; open Patcher → Repair files');
    return bytes;
}

/** Makes the store look for installed game patches before all other sources. */
export function installPatchOverlay(
    store: Pick<typeof AssetStore, 'sources' | 'onDamagedPatch'>,
    patches: PatchIndex,
): void {
    /** The patched file. Undefined when no update has changed it. */
    const find = (name: string) => (Object.hasOwn(patches, name) ? patches[name] : undefined);
    const patchedNames = Object.keys(patches).filter((name) => patches[name]);
    store.sources.unshift({
        async read(name) {
            const key = normalizeName(name);
            const patch = find(key);
            if (patch === undefined) return undefined;
            if (!patch) throw new Error('This resource was removed by a game update');
            if (SOUND.test(key)) return `${FOLDER}${patch.hash}.bin`;
            return readPatchedFile(patch).catch((error) => {
                store.onDamagedPatch();
                throw error;
            });
        },
        search(pattern, found) {
            const kept = found.filter((name) => find(normalizeName(name)) !== null);
            const added = patchedNames.map((name) => name.replaceAll('/', '\\'));
            return [...kept, ...added.filter((name) => name.search(pattern) >= 0)];
        },
        readIndex: async () => ({ version: JSON.stringify(patches), files: patches }),
    });
}
