export interface ElementOptions {
    readonly id?: string;
    readonly className?: string;
    /** The element's text. Markup in it isn't interpreted. */
    readonly text?: string;
    /** The element's name for screen readers. */
    readonly label?: string;
    readonly title?: string;
    readonly role?: string;
    readonly hidden?: boolean;
    readonly data?: Readonly<Record<string, string | number>>;
    readonly attributes?: Readonly<Record<string, string | number | boolean>>;
}

/**
 * Creates an element. A text instead of the options is its class names. Texts among the children become text without
 * markup; empty ones, `undefined` and `false` are left out.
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

/** Creates a button that acts on a click. Don't use it over the map: a second finger never causes a click. */
export function createButton(text: string, action: () => void, options: ElementOptions = {}): HTMLButtonElement {
    const button = createElement('button', { text, ...options });
    button.addEventListener('click', () => action());
    return button;
}
