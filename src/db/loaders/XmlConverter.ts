/**
 * Turns a DOM element into plain objects and writes such objects as XML again. Reading first
 * merges adjacent texts and removes blank ones, then descends through `Converter`, which picks a
 * string, null or a tree by counting an element's child nodes. Content that a tree can't hold in
 * order is kept as a string of markup. Writing walks the same shapes, telling attributes, text and
 * children apart by their key.
 */
export type XmlValue = string | null | XmlTree | XmlValue[];

/**
 * An XML element as an object: attributes under "@" and their name, the text under "#text" or "#cdata", children by
 * name.
 */
export interface XmlTree {
    [name: string]: XmlValue;
}

/**
 * A no-break space isn't in this set, so a text made of one counts as content.
 */
const NOT_BLANK = /[^ \f\n\r\t\v]/;

function removeBlankTexts(parent: Element): void {
    // The copy is needed because `childNodes` is live: removing a node while looping over it would
    // skip the next one.
    for (const node of [...parent.childNodes]) {
        if (node.nodeType === Node.TEXT_NODE && !NOT_BLANK.test(node.nodeValue ?? '')) node.remove();
        else if (node instanceof Element) removeBlankTexts(node);
    }
}

/** The content of an element as text, with entities resolved. */
function getInnerXml(parent: Node): string {
    return [...parent.childNodes].map(toXml).join('');
}

/**
 * Works with `getInnerXml` in mutual recursion. Texts are written as the parser resolved them, not
 * escaped again, and comments yield nothing.
 */
function toXml(node: Node): string {
    if (node.nodeType === Node.TEXT_NODE) return node.nodeValue ?? '';
    if (node.nodeType === Node.CDATA_SECTION_NODE) return `<![CDATA[${node.nodeValue}]]>`;
    if (!(node instanceof Element)) return '';
    const attributes = [...node.attributes].map(({ name, value }) => ` ${name}="${value}"`).join('');
    const content = getInnerXml(node);
    return content
        ? `<${node.nodeName}${attributes}>${content}</${node.nodeName}>`
        : `<${node.nodeName}${attributes}/>`;
}

/**
 * The first child of a name is stored alone, the second turns the member into an array, and later
 * ones are appended: "1", then ["1", "2"]. No converted value is itself an array, so an array here
 * means repetition.
 */
function addChild(tree: XmlTree, name: string, value: XmlValue): void {
    const earlier = tree[name];
    if (!Object.hasOwn(tree, name)) tree[name] = value;
    else if (Array.isArray(earlier)) earlier.push(value);
    else tree[name] = [earlier, value];
}

const memberName = (node: Node) => (node.nodeType === Node.CDATA_SECTION_NODE ? '#cdata' : node.nodeName);

const countChildren = (element: Element, nodeType: number) =>
    [...element.childNodes].filter((node) => node.nodeType === nodeType).length;

class Converter {
    private readonly indent: string;

    constructor(indent: string) {
        this.indent = indent;
    }

    convert(element: Element): XmlValue {
        // Without a prototype, an element named "__proto__" becomes an ordinary member instead of
        // changing the object.
        const tree: XmlTree = Object.create(null);
        for (const { name, value } of element.attributes) tree[`@${name}`] = value;
        const hasAttributes = element.attributes.length > 0;
        if (!element.hasChildNodes()) return hasAttributes ? tree : null;

        const texts = countChildren(element, Node.TEXT_NODE);
        const sections = countChildren(element, Node.CDATA_SECTION_NODE);
        // One text beside elements still fits under "#text", but two would lose their places among
        // the elements, so the content stays markup: "x<b/>z".
        const isMixed = element.childElementCount > 0 && (texts > 1 || sections > 1);
        const isText = element.childElementCount === 0 && texts > 0;
        if (element.childElementCount === 0 && texts === 0 && sections > 1) return this.toValue(getInnerXml(element));
        if (isMixed || isText) {
            const text = this.toValue(getInnerXml(element));
            if (!hasAttributes) return text;
            tree['#text'] = text;
            return tree;
        }
        // Reached with elements and at most one text and one section, or with a single section
        // alone.
        for (const node of element.childNodes) addChild(tree, memberName(node), this.convertNode(node));
        return tree;
    }

    private convertNode(node: Node): XmlValue {
        if (node instanceof Element) return this.convert(node);
        if (node.nodeType === Node.TEXT_NODE || node.nodeType === Node.CDATA_SECTION_NODE) {
            return this.toValue(node.nodeValue ?? '');
        }
        console.warn(`unhandled node type: ${node.nodeType}`);
        return {};
    }

    private toValue(text: string): string {
        return text.replaceAll('\t', this.indent);
    }
}

function writeElement(name: string, value: XmlValue, tabs: string): string {
    // Entries of an array repeat the element's name. The line breaks between them are removed
    // later if no indent is given.
    if (Array.isArray(value)) return value.map((entry) => `${writeElement(name, entry, tabs)}\n`).join('');
    if (typeof value === 'string') return `${tabs}<${name}>${value}</${name}>`;
    // Null has no members and so ends as a self-closing tag, while an empty string gives an
    // opening and a closing tag.
    const members = Object.entries(value ?? {});
    const attributes = members.filter(([key]) => key.startsWith('@'));
    const children = members.filter(([key]) => !key.startsWith('@'));
    const start = `${tabs}<${name}${attributes.map(([key, text]) => ` ${key.slice(1)}="${text}"`).join('')}`;
    if (children.length === 0) return `${start}/>`;
    const content = children.map(([key, child]) => {
        if (key === '#text') return child;
        if (key === '#cdata') return `<![CDATA[${child}]]>`;
        return writeElement(key, child, `${tabs}\t`);
    });
    return `${start}>${content.join('')}</${name}>`;
}

/** Converts between XML documents and plain objects. */
export const XmlConverter = {
    /** The root element as an object, under its name. Tabs in texts become the indent. */
    xml2json(document: Document | Element, indent = ''): XmlTree {
        const root = document instanceof Element ? document : document.documentElement;
        // Merges adjacent text nodes, so that the counts in `convert` see one node per stretch of
        // text. This and the next step change the caller's document.
        root.normalize();
        removeBlankTexts(root);
        return { [root.nodeName]: new Converter(indent).convert(root) };
    },

    /** Writes an object as XML. Texts are not escaped. Without an indent, the result is one line. */
    json2xml(tree: XmlTree, indent?: string): string {
        const xml = Object.entries(tree)
            .map(([name, value]) => writeElement(name, value, ''))
            .join('');
        // Without an indent, tabs and line breaks inside texts are removed too.
        return indent === undefined ? xml.replace(/[\t\n]/g, '') : xml.replaceAll('\t', indent);
    },
};
