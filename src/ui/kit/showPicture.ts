import { loadInterfacePicture, toBackground } from '../elements/interfacePictures';

const newestRequests = new WeakMap<HTMLElement, object>();

function paint(element: HTMLElement, address: string | undefined): void {
    element.toggleAttribute('data-pictured', address !== undefined);
    if (!(element instanceof HTMLImageElement)) element.style.backgroundImage = toBackground(address);
    else if (address) element.src = address;
    else element.removeAttribute('src');
}

/**
 * Shows a picture of the interface folder in an element, as its background or as the source of an `img`. Without a
 * name, it removes the picture. The newest request always wins, and a missing file also removes the old picture. A file
 * that was lost because the connection failed is shown when it arrives.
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
