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

/**
 * A text in place of the options is the element's classes. Children that are texts become text nodes, never markup;
 * empty ones, `undefined` and `false` are left out.
 */
export function createElement<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    classesOrOptions: string | ElementOptions = {},
    ...children: readonly (Node | string | undefined | false)[]
): HTMLElementTagNameMap[Tag] {
    const options: ElementOptions =
        typeof classesOrOptions === 'string' ? { className: classesOrOptions } : classesOrOptions;
    const { id, className, text, label, title, role, hidden, data = {}, attributes = {} } = options;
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
    element.append(...children.filter((child): child is Node | string => Boolean(child)));
    return element;
}

/** It acts on a click, which a second finger never gets: not for a control that lies over the map. */
export function createButton(text: string, action: () => void, options: ElementOptions = {}): HTMLButtonElement {
    const button = createElement('button', { text, ...options });
    button.addEventListener('click', () => action());
    return button;
}
