import { TextEncoding } from '../../core/bytes/TextEncoding';
import { serverCharset } from '../../core/text/serverCharset';
import { readDataFile } from './readDataFile';

/** Called for each record with its fields, and the position of the first one among all fields. */
export type RecordListener = (index: number, ...fields: string[]) => void;

const COMMENTS = /\n\/\/[^\n]+/g;

/**
 * Reads a table in which every field ends with the separator. Records don't end at line breaks. Anything after the last
 * separator is ignored.
 */
export function loadTxtTable(
    path: string,
    separator: string,
    fieldCount: number,
    onRecord: RecordListener,
    isServerText = false,
): Promise<void> {
    const read = (bytes: Uint8Array) => {
        const text = TextEncoding.decodeAll(bytes, separator, isServerText ? serverCharset : undefined);
        const pieces = `\n${text}`.replace(COMMENTS, '').split(separator);
        const fields = pieces.map((piece) => piece.trim());
        for (let start = 0; start + fieldCount < fields.length; start += fieldCount) {
            onRecord(start, ...fields.slice(start, start + fieldCount));
        }
    };
    return readDataFile(path, read);
}
