import { findPhonePlugins } from '../platform/PhonePlugins';

/** Chooses the archives that the phone has saved, unless the player has picked others. */
export async function takeSavedArchives(): Promise<void> {
    const phone = findPhonePlugins();
    if (!phone || globalThis.mobileDpkFiles?.length) return;
    globalThis.mobileDpkFiles = (await phone.WoFiles.getSavedArchives()).files;
}
