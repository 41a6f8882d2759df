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

/** The computed value of a property, given in either spelling ("zIndex" or "z-index"). */
export function readStyle(element: HTMLElement, name: string): string {
    const property = toPropertyName(name);
    return getComputedStyle(element).getPropertyValue(property) || element.style.getPropertyValue(property);
}

/** Writes inline styles; a number counts as pixels where the property has a unit. */
export function writeStyles(element: HTMLElement, styles: Readonly<Record<string, StyleValue>>): void {
    for (const [name, value] of Object.entries(styles)) {
        const property = toPropertyName(name);
        const isLength = typeof value === 'number' && !UNITLESS.has(property);
        element.style.setProperty(property, isLength ? `${value}px` : String(value));
    }
}

/** The element is in the page and has a laid-out box. */
export const isLaidOut = (element: Element): boolean => element.isConnected && element.getClientRects().length > 0;
