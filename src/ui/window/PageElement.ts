/** The base of the window elements. Outside a page, where modules are tested, it is an empty class. */
export const PageElement: typeof HTMLElement = globalThis.HTMLElement ?? class {};
