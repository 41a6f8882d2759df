/** The base class of the custom elements in windows. Tests without a page get an empty class instead. */
export const PageElement: typeof HTMLElement = globalThis.HTMLElement ?? class {};
