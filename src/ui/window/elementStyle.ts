export type StyleValue = string | number;

const UNITLESS = new Set([
    'z-index',
    'opacity',
    'font-weight',
    'line-height',
    'column-count',
    'fill-opacity',
    'orphans',
    'widows',
    'zoom',
]);

const toPropertyName = (name: string): string => name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

/** The computed value of a CSS property. Its name can be written as "zIndex" or "z-index". */
export function readStyle(element: HTMLElement, name: string): string {
    const property = toPropertyName(name);
    return getComputedStyle(element).getPropertyValue(property) || element.style.getPropertyValue(property);
}

/** Sets inline styles. A number means pixels if the property has a unit. */
export function writeStyles(element: HTMLElement, styles: Readonly<Record<string, StyleValue>>): void {
    for (const [name, value] of Object.entries(styles)) {
        const property = toPropertyName(name);
        const isLength = typeof value === 'number' && !UNITLESS.has(property);
        element.style.setProperty(property, isLength ? `${value}px` : String(value));
    }
}

/** Whether the pointer is in an area of the page. */
export const isPointerIn = ({ left, top, right, bottom }: DOMRect, { clientX: x, clientY: y }: MouseEvent): boolean =>
    x >= left && x <= right && y >= top && y <= bottom;

/** Whether the element is in the page and takes up space. */
export const isLaidOut = (element: Element): boolean => element.isConnected && element.getClientRects().length > 0;
