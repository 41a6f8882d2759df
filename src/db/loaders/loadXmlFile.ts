import { TextEncoding } from '../../core/bytes/TextEncoding';
import { serverCharset } from '../../core/text/serverCharset';
import { readDataFile } from './readDataFile';
import { XmlConverter, type XmlTree } from './XmlConverter';

/** Characters before the XML declaration. Some of the game's files have them by mistake. */
const BEFORE_DECLARATION = /^.*?(?=<\?xml)/;

export function loadXmlFile(path: string, onDocument: (tree: XmlTree) => void): Promise<void> {
    const read = (bytes: Uint8Array) => {
        const text = TextEncoding.decodeAll(bytes, '\n', serverCharset).replace(BEFORE_DECLARATION, '');
        onDocument(XmlConverter.xml2json(new DOMParser().parseFromString(text, 'application/xml')));
    };
    return readDataFile(path, read);
}
