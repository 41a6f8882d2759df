// For what is refreshed again and again: the page is written to only where it differs. `classList.toggle(name, isOn)`
// does so by itself.

export function setText(node: Node, text: string): void {
    if (node.textContent !== text) node.textContent = text;
}

/** `undefined` takes the attribute away. */
export function setAttribute(element: Element, name: string, value: string | number | boolean | undefined): void {
    if (value === undefined) element.removeAttribute(name);
    else if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value));
}

export function setHidden(element: Element, isHidden: boolean): void {
    element.toggleAttribute('hidden', isHidden);
}

/** An empty value takes the property away. */
export function setStyle({ style }: HTMLElement, property: string, value: string): void {
    if (style.getPropertyValue(property) !== value) style.setProperty(property, value);
}

/** The name for assistive technology and the tooltip. */
export function setLabel(element: Element, label: string): void {
    setAttribute(element, 'aria-label', label);
    setAttribute(element, 'title', label);
}
