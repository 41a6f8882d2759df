/** Adds a style sheet to the page's head or to a window. As the last sheet it overrides the window's own. */
export function addStyle(parent: ParentNode, text: string): HTMLStyleElement {
    const style = document.createElement('style');
    style.textContent = text;
    parent.append(style);
    return style;
}
