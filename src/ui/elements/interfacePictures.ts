import { errorText } from '../../core/errorText';
import { Client } from '../../core/files/Client';
import { Targa } from '../../core/images/Targa';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';

export type PictureFile = string | Uint8Array | ArrayBuffer;

/** The address of a loaded picture. TGA files arrive undecoded, and a damaged one throws. */
export function toPictureAddress(file: PictureFile): string {
    if (typeof file === 'string') return file;
    const image = new Targa();
    image.load(file);
    return image.getDataURL();
}

let isWarned = false;

/**
 * Requests files. An error is ignored, because windows can appear before the file worker runs; they then have no
 * pictures.
 */
export function requestFiles(request: () => void): void {
    try {
        request();
    } catch (error) {
        if (!isWarned) console.warn(`[GUIComponent] Windows have no pictures yet: ${errorText(error)}`);
        isWarned = true;
    }
}

/** Loads a picture from the game's interface folder and passes on its address. */
export function loadInterfacePicture(name: string, use: (address: string) => void, onMissing?: () => void): void {
    const onload = (file: PictureFile) => {
        let address: string;
        try {
            address = toPictureAddress(file);
        } catch (error) {
            console.error(errorText(error));
            onMissing?.();
            return;
        }
        use(address);
    };
    requestFiles(() => Client.loadFile(INTERFACE_PATH + name, onload, onMissing));
}

export const toBackground = (address: string | undefined): string => (address ? `url("${address}")` : '');
