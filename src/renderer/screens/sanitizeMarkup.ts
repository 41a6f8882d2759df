const KEPT_ELEMENTS = ['font', 'i', 'b'];
const KEPT_ATTRIBUTES = ['color', 'size', 'face'];
/** The class of an item maker's name. The name is filled in when the server has sent it. */
const OWNER_CLASS = /^owner-\d+$/;

/**
 * Reads a property of a node safely. In a form, a field named "childNodes" would replace the property; in a document, a
 * picture named "body" would.
 */
const readMember = <Type extends Node, Key extends keyof Type>(type: { prototype: Type }, key: Key, node: Type) =>
    Reflect.get(type.prototype, key, node) as Type[Key];

/** Copies text and allowed elements. Of all other elements, only the content is copied. */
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

/** Cleans the markup of a server's text. Only coloured, slanted and bold text remains. */
export function sanitizeMarkup(text: string): string {
    // The text is parsed in a separate document: an element of the page would load pictures and run their scripts even
    // before it is added. Without the tag, the parser would drop spaces at the beginning of the text.
    const inert = new DOMParser().parseFromString(`<body>${text}`, 'text/html');
    const clean = document.createElement('template').content.ownerDocument.createElement('div');
    copyContent(readMember(Document, 'body', inert), clean);
    return clean.innerHTML;
}
