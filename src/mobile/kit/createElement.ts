export interface ElementOptions {
    readonly id?: string;
    readonly className?: string;
    /** Always set as text, never as markup. */
    readonly text?: string;
    /** The name for assistive technology. */
    readonly label?: string;
    readonly title?: string;
    readonly role?: string;
    readonly hidden?: boolean;
    readonly data?: Readonly<Record<string, string | number>>;
    readonly attributes?: Readonly<Record<string, string | number | boolean>>;
}

/** Children that are texts become text nodes; `undefined` and `false` are left out. */
export function createElement<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    { id, className, text, label, title, role, hidden, data = {}, attributes = {} }: ElementOptions = {},
    ...children: readonly (Node | string | undefined | false)[]
): HTMLElementTagNameMap[Tag] {
    const element = document.createElement(tag);
    if (tag === 'button') element.setAttribute('type', 'button');
    if (element instanceof HTMLImageElement) Object.assign(element, { alt: '', draggable: false });
    const named = { id, class: className, 'aria-label': label, title, role, ...attributes };
    for (const [name, value] of Object.entries(named)) {
        if (value !== undefined) element.setAttribute(name, String(value));
    }
    for (const [name, value] of Object.entries(data)) element.dataset[name] = String(value);
    if (hidden) element.hidden = true;
    if (text) element.textContent = text;
    element.append(...children.filter((child) => child !== undefined && child !== false));
    return element;
}

/** A button of a panel. A control that lies over the map takes its taps from `onTap` instead. */
export function createButton(text: string, action: () => void, options: ElementOptions = {}): HTMLButtonElement {
    const button = createElement('button', { text, ...options });
    button.addEventListener('click', () => action());
    return button;
}
