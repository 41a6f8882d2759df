/*
 * Prepares the file store in a fixed order: it is emptied, given its archive list, fitted with
 * archive readers, and finally overlaid with patches. The patch index is requested once and then
 * shared by all later calls.
 */
import { APP_ORIGIN } from '../../platform/appOrigin';
import { installArchiveReaders } from '../archive/installArchiveReaders';
import { AssetStore } from './AssetStore';
import { installPatchOverlay, type PatchIndex } from './installPatchOverlay';

const PATCH_INDEX = '/_mobile_patches/index.json';

let patches: PatchIndex | undefined;

function readPatchIndex(): PatchIndex {
    const request = new XMLHttpRequest();
    try {
        // The `false` makes the request synchronous, so the index can be returned directly and
        // `openGameFiles` needs no promise.
        request.open('GET', PATCH_INDEX, false);
        request.send();
        if (request.status === 200) return JSON.parse(request.responseText);
    } catch (error) {
        console.error('[FileSystem]', error);
    }
    throw new Error('Cannot read installed game patches');
}

/** Opens the archives. At the app's own address, installed game patches are used too. */
export function openGameFiles(dpkList: string | readonly string[]): void {
    AssetStore.clean();
    AssetStore.init(dpkList);
    installArchiveReaders(AssetStore);
    if (location.origin !== APP_ORIGIN) return;
    // If reading throws, nothing is assigned, so the next call requests the index again.
    patches ??= readPatchIndex();
    installPatchOverlay(AssetStore, patches);
}
