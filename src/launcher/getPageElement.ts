/** An element that the start page must have. */
export function getPageElement<Kind extends HTMLElement = HTMLElement>(id: string): Kind {
    const element = document.getElementById(id);
    if (!element) throw new Error(`The start page has no element "${id}"`);
    return element as Kind;
}
