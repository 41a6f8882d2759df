// These functions write to the page only if something differs, so they can be called again and again. For classes,
// `classList.toggle(name, isOn)` does the same.

export function setText(node: Node, text: string): void {
    if (node.textContent !== text) node.textContent = text;
}

/** Sets an attribute, or removes it when the value is `undefined`. */
export function setAttribute(element: Element, name: string, value: string | number | boolean | undefined): void {
    if (value === undefined) element.removeAttribute(name);
    else if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value));
}

export function setHidden(element: Element, isHidden: boolean): void {
    element.toggleAttribute('hidden', isHidden);
}

/** Sets a style property, or removes it when the value is empty. */
export function setStyle({ style }: HTMLElement, property: string, value: string): void {
    if (style.getPropertyValue(property) !== value) style.setProperty(property, value);
}

/** Sets the name for screen readers and the tooltip. */
export function setLabel(element: Element, label: string): void {
    setAttribute(element, 'aria-label', label);
    setAttribute(element, 'title', label);
}
