/** The innermost element under a point of the viewport, also inside the windows' isolated subtrees. */
export function deepElementFromPoint(x: number, y: number): Element | null {
    let element = document.elementFromPoint(x, y);
    while (element?.shadowRoot) {
        const inner = element.shadowRoot.elementFromPoint(x, y);
        if (!inner || inner === element) break;
        element = inner;
    }
    return element;
}
