import { stripColorCodes } from '../../core/text/formatText';
import { getItemName } from '../../db/lookups/items/getItemName';
import type { BareItem } from '../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../db/lookups/items/itemInfo';
import { loadInterfacePicture } from '../../ui/elements/interfacePictures';
import { createMarkup } from '../../ui/kit/gameText';
import { setHidden } from './writeChanges';

const icons = new Map<string, Promise<string | undefined>>();
const wanted = new WeakMap<HTMLImageElement, string | undefined>();

const toPicture = (name: string) => `item/${name}.bmp`;

/** The address of an item's or skill's icon by its resource name; each file that can be had is asked for once. */
export function loadIcon(name: string): Promise<string | undefined> {
    let icon = icons.get(name);
    if (!icon) {
        icon = new Promise((resolve) => loadInterfacePicture(toPicture(name), resolve, () => resolve(undefined)));
        icons.set(name, icon);
        void icon.then((address) => address || icons.delete(name));
    }
    return icon;
}

/** The image is hidden until the icon has come, and stays so without one. The newest name wins. */
export function showIcon(image: HTMLImageElement, name: string | undefined): void {
    if (wanted.has(image) && wanted.get(image) === name) return;
    wanted.set(image, name);
    setHidden(image, true);
    if (!name) return;
    const show = (address: string) => {
        if (wanted.get(image) !== name) return;
        image.src = address;
        image.hidden = false;
    };
    void loadIcon(name).then((address) => (address ? show(address) : loadInterfacePicture(toPicture(name), show)));
}

export function getItemIconName({ ITID, IsIdentified }: BareItem): string | undefined {
    const record = getItemInfo(ITID);
    return IsIdentified ? record.identifiedResourceName : record.unidentifiedResourceName;
}

/** The display name as plain text, without colour codes and without the markup around a maker's name. */
export function getPlainItemName(...item: Parameters<typeof getItemName>): string {
    const name = stripColorCodes(getItemName(...item));
    return /[<&]/.test(name) ? (createMarkup(name).textContent ?? '') : name;
}
