/*
 * Converts small XML documents to objects and back, one case for each shape that an element's
 * content can take.
 */
import { expect, test, vi } from 'vitest';
import { XmlConverter } from './XmlConverter';

const convert = (xml: string) => XmlConverter.xml2json(new DOMParser().parseFromString(xml, 'application/xml'));

// Blank text between elements vanishes, repeated names become an array, and text on both sides of
// an element keeps the whole content as one string. Tabs disappear because the default indent is
// empty.
test.each([
    { xml: '<a>hello</a>', tree: { a: 'hello' } },
    { xml: '<a x="1">hello</a>', tree: { a: { '@x': '1', '#text': 'hello' } } },
    { xml: '<a>\n\t<b>1</b>\n\t<b>2</b> <b/>\n</a>', tree: { a: { b: ['1', '2', null] } } },
    { xml: '<a>x<b c="d">y</b>z<e/></a>', tree: { a: 'x<b c="d">y</b>z<e/>' } },
    { xml: '<a><![CDATA[<x>]]></a>', tree: { a: { '#cdata': '<x>' } } },
    { xml: '<a>one\ttwo\nthree &amp; four</a>', tree: { a: 'onetwo\nthree & four' } },
    { xml: '<a><__proto__>1</__proto__></a>', tree: { a: JSON.parse('{"__proto__":"1"}') } },
])('$xml', ({ xml, tree }) => {
    // Comparing the JSON also checks the order of members and an own "__proto__" key.
    expect(JSON.stringify(convert(xml))).toBe(JSON.stringify(tree));
});

test('a comment becomes an empty member', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    expect(convert('<a><b/><!-- c --></a>')).toEqual({ a: { b: null, '#comment': {} } });
    expect(warn).toHaveBeenCalledOnce();
});

test('a tree becomes XML again', () => {
    const xml = '<a id="1"><b>x</b><b c="d"/><e><![CDATA[<y>]]></e></a>';
    expect(XmlConverter.json2xml(convert(xml))).toBe(xml);
});
