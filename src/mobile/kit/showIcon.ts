import { stripColorCodes } from '../../core/text/formatText';
import { getItemName } from '../../db/lookups/items/getItemName';
import { loadInterfacePicture } from '../../ui/elements/interfacePictures';
import { createMarkup } from '../../ui/kit/gameText';
import { setHidden } from './writeChanges';

const icons = new Map<string, Promise<string | undefined>>();
const wanted = new WeakMap<HTMLImageElement, string | undefined>();

const toPicture = (name: string) => `item/${name}.bmp`;

/** Loads the icon of an item or skill by its resource name, and returns its address. Each file is loaded only once. */
export function loadIcon(name: string): Promise<string | undefined> {
    let icon = icons.get(name);
    if (!icon) {
        icon = new Promise((resolve) => loadInterfacePicture(toPicture(name), resolve, () => resolve(undefined)));
        icons.set(name, icon);
        void icon.then((address) => address || icons.delete(name));
    }
    return icon;
}

/** Shows an icon in an image, which stays hidden until the icon has loaded. Only the last requested icon is shown. */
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

/** An item's display name as plain text, without colour codes and without the markup around a maker's name. */
export function getPlainItemName(...item: Parameters<typeof getItemName>): string {
    const name = stripColorCodes(getItemName(...item));
    return /[<&]/.test(name) ? (createMarkup(name).textContent ?? '') : name;
}
