import { APP_ORIGIN } from '../../platform/appOrigin';
import { installArchiveReaders } from '../archive/installArchiveReaders';
import { AssetStore } from './AssetStore';
import { installPatchOverlay, type PatchIndex } from './installPatchOverlay';

const PATCH_INDEX = '/_mobile_patches/index.json';

let isPatched = false;

function readPatchIndex(): PatchIndex {
    const request = new XMLHttpRequest();
    try {
        request.open('GET', PATCH_INDEX, false);
        request.send();
        if (request.status === 200) return JSON.parse(request.responseText);
    } catch (error) {
        console.error('[FileSystem]', error);
    }
    throw new Error('Cannot read installed game patches');
}

/** Opens the archives anew and, the first time at the app's own origin, lays the installed game patches over them. */
export function openGameFiles(dpkList: string | readonly string[]): void {
    AssetStore.clean();
    AssetStore.init(dpkList);
    installArchiveReaders(AssetStore);
    if (isPatched || location.origin !== APP_ORIGIN) return;
    installPatchOverlay(AssetStore, readPatchIndex());
    isPatched = true;
}
