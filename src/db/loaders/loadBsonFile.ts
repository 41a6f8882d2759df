import { type Document, deserialize } from 'bson';
import { readDataFile } from './readDataFile';

/** The size of an empty document: its length field and a zero byte at the end. */
const SHORTEST_DOCUMENT = 5;

function readDocuments(bytes: Uint8Array): Document[] {
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    const documents: Document[] = [];
    for (let offset = 0; offset < bytes.length; ) {
        const length = offset + 4 <= bytes.length ? view.getInt32(offset, true) : 0;
        if (length < SHORTEST_DOCUMENT || offset + length > bytes.length) {
            throw new Error(`A document of ${length} bytes at offset ${offset} of ${bytes.length}`);
        }
        documents.push(deserialize(bytes.subarray(offset, offset + length)));
        offset += length;
    }
    return documents;
}

/** Returns a single document, or the list of several. If a single key contains everything else, its value is used. */
function unwrap(documents: Document[]): Document {
    if (documents.length !== 1) return documents;
    const values = Object.values(documents[0]);
    return values.length === 1 ? values[0] : documents[0];
}

/** Replaces the content of a table by the documents of a file. A damaged file changes nothing. */
export function loadBsonFile(path: string, target: Record<string, unknown>): Promise<void> {
    const read = (bytes: Uint8Array) => {
        try {
            const content = unwrap(readDocuments(bytes));
            for (const key of Object.keys(target)) delete target[key];
            Object.assign(target, content);
        } catch (error) {
            console.error('BSON parse error:', error);
        }
    };
    return readDataFile(path, read);
}
