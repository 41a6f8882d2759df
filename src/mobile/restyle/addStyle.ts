/** Adds a style sheet to the page's head or to the end of a window, where it stands above the window's own. */
export function addStyle(parent: ParentNode, text: string): HTMLStyleElement {
    const style = document.createElement('style');
    style.textContent = text;
    parent.append(style);
    return style;
}
