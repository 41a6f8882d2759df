const KEPT_ELEMENTS = ['font', 'i', 'b'];
const KEPT_ATTRIBUTES = ['color', 'size', 'face'];
/** Marks the name of an item's maker, which is filled in when the server has told it. */
const OWNER_CLASS = /^owner-\d+$/;

/** A form gives a field that is named "childNodes" in place of its content, and a document a picture named "body". */
const readMember = <Type extends Node, Key extends keyof Type>(type: { prototype: Type }, key: Key, node: Type) =>
    Reflect.get(type.prototype, key, node) as Type[Key];

/** Copies text and the kept elements; of any other element only its content. */
function copyContent(from: Element, to: Element): void {
    for (const node of readMember(Node, 'childNodes', from)) {
        if (node instanceof Text) {
            to.append(node.data);
        } else if (node instanceof Element) {
            const name = readMember(Element, 'localName', node).toLowerCase();
            copyContent(node, KEPT_ELEMENTS.includes(name) ? to.appendChild(copyElement(node, name, to)) : to);
        }
    }
}

function copyElement(element: Element, name: string, parent: Element): Element {
    const copy = parent.ownerDocument.createElement(name);
    for (const attribute of KEPT_ATTRIBUTES) {
        const value = element.getAttribute(attribute);
        if (value !== null) copy.setAttribute(attribute, value);
    }
    const owner = [...element.classList].find((className) => OWNER_CLASS.test(className));
    if (owner) copy.className = owner;
    return copy;
}

/** The markup of a server's text with nothing left but coloured, slanted and bold text. */
export function sanitizeMarkup(text: string): string {
    // In a document of its own: an element of the page would load pictures and run their handlers even while detached.
    const inert = new DOMParser().parseFromString(text, 'text/html');
    const clean = document.createElement('template').content.ownerDocument.createElement('div');
    copyContent(readMember(Document, 'body', inert), clean);
    return clean.innerHTML;
}
