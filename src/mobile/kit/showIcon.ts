import { stripColorCodes } from '../../core/text/formatText';
import { DBManager } from '../../db/DBManager';
import type { BareItem } from '../../db/lookups/items/ItemEntry';
import { loadInterfacePicture } from '../../ui/elements/interfacePictures';
import { createMarkup } from '../../ui/kit/gameText';
import { setHidden } from './writeChanges';

const icons = new Map<string, Promise<string | undefined>>();
const wanted = new WeakMap<HTMLImageElement, string | undefined>();

/** The address of an item's or skill's icon by its resource name; each file is asked for once. */
export function loadIcon(name: string): Promise<string | undefined> {
    let icon = icons.get(name);
    if (!icon) {
        icon = new Promise((resolve) => loadInterfacePicture(`item/${name}.bmp`, resolve, () => resolve(undefined)));
        icons.set(name, icon);
    }
    return icon;
}

/** The image is hidden until the icon has come, and stays so without one. The newest name wins. */
export function showIcon(image: HTMLImageElement, name: string | undefined): void {
    if (wanted.has(image) && wanted.get(image) === name) return;
    wanted.set(image, name);
    setHidden(image, true);
    if (!name) return;
    void loadIcon(name).then((address) => {
        if (!address || wanted.get(image) !== name) return;
        image.src = address;
        image.hidden = false;
    });
}

export function getItemIconName({ ITID, IsIdentified }: BareItem): string | undefined {
    const record = DBManager.getItemInfo(ITID);
    return IsIdentified ? record.identifiedResourceName : record.unidentifiedResourceName;
}

/** The display name as plain text, without colour codes and without the markup around a maker's name. */
export function getPlainItemName(...item: Parameters<typeof DBManager.getItemName>): string {
    const name = stripColorCodes(DBManager.getItemName(...item));
    return /[<&]/.test(name) ? (createMarkup(name).textContent ?? '') : name;
}
