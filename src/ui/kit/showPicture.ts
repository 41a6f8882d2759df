import { loadInterfacePicture, toBackground } from '../elements/interfacePictures';

const newestRequests = new WeakMap<HTMLElement, object>();

function paint(element: HTMLElement, address: string | undefined): void {
    element.toggleAttribute('data-pictured', address !== undefined);
    if (!(element instanceof HTMLImageElement)) element.style.backgroundImage = toBackground(address);
    else if (address) element.src = address;
    else element.removeAttribute('src');
}

/**
 * Gives an element a picture of the interface folder, as its background or as the source of an `img`; no name takes it
 * away. Of several requests the newest wins, in whatever order the files come, and a missing file leaves no older one.
 * One that was only lost on its way is shown when it comes.
 */
export function showPicture(element: HTMLElement, name: string | undefined, onShown?: (address: string) => void): void {
    const request = {};
    newestRequests.set(element, request);
    const ifNewest = (address?: string) => {
        if (newestRequests.get(element) !== request) return;
        paint(element, address);
        if (address) onShown?.(address);
    };
    const leaveBlank = () => {
        ifNewest();
        if (name) loadInterfacePicture(name, ifNewest);
    };
    if (name) loadInterfacePicture(name, ifNewest, leaveBlank);
    else ifNewest();
}
