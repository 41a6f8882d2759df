const TITLE_BAR_PICTURE = 'basic_interface/titlebar_mid.bmp';
const FOOTER_PICTURE = 'basic_interface/btnbar_mid2.bmp';
const GRIP_PICTURE = 'btn_resize.bmp';

/** Replaces a short form, such as `<ui-footer>`, by a plain element with the same attributes and content. */
function replacePiece(piece: Element, tag: string, classes: readonly string[], picture: string): HTMLElement {
    const element = document.createElement(tag);
    for (const { name, value } of piece.attributes) element.setAttribute(name, value);
    element.classList.add(...classes);
    element.dataset.background = piece.getAttribute('bg') ?? picture;
    element.append(...piece.childNodes);
    piece.replaceWith(element);
    return element;
}

function createTitleButton(name: string): HTMLElement {
    const button = document.createElement('button');
    button.className = `${name} ui-titlebutton`;
    button.tabIndex = -1;
    button.ariaLabel = name;
    button.dataset.noDrag = '';
    button.dataset.background = `basic_interface/sys_${name}_off.bmp`;
    button.dataset.hover = `basic_interface/sys_${name}_on.bmp`;
    return button;
}

/**
 * Replaces a `<ui-titlebar>` by a plain element with a title and buttons. The title is the short form's text or
 * message. Other elements inside go between the title and the buttons.
 */
function expandTitleBar(piece: Element): void {
    const bar = replacePiece(piece, 'div', ['titlebar', 'ui-titlebar'], TITLE_BAR_PICTURE);
    const extras = [...bar.children];
    for (const extra of extras) extra.remove();
    const title = document.createElement('span');
    title.className = 'text';
    title.textContent = bar.textContent.trim();
    const message = bar.getAttribute('msg');
    if (message) title.dataset.text = message;
    const wanted = (bar.getAttribute('buttons') ?? 'base close').split(' ');
    const buttons = (...names: string[]) => names.filter((name) => wanted.includes(name)).map(createTitleButton);
    bar.replaceChildren(...buttons('base'), title, ...extras, ...buttons('mini', 'close'));
}

function expandButton(button: Element): void {
    const name = button.getAttribute('picture');
    const pictures = { bg: `${name}.bmp`, hover: `${name}_a.bmp`, down: `${name}_b.bmp` };
    for (const [state, picture] of Object.entries(pictures)) {
        if (!button.hasAttribute(state)) button.setAttribute(state, picture);
    }
    button.classList.add('ui-textbutton');
}

/** Replaces the short forms in a window's markup by plain elements, before its pictures and texts are applied. */
export function expandKitMarkup(root: ParentNode): void {
    for (const piece of root.querySelectorAll('ui-titlebar')) expandTitleBar(piece);
    for (const piece of root.querySelectorAll('ui-footer')) {
        replacePiece(piece, 'div', ['footer', 'ui-footer'], FOOTER_PICTURE);
    }
    for (const piece of root.querySelectorAll('ui-grip')) {
        replacePiece(piece, 'button', ['extend', 'ui-grip'], GRIP_PICTURE).tabIndex = -1;
    }
    for (const button of root.querySelectorAll('ui-button[picture]')) expandButton(button);
}
