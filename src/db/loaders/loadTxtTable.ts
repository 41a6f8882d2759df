import { TextEncoding } from '../../core/bytes/TextEncoding';
import { serverCharset } from '../../core/text/serverCharset';
import { readDataFile } from './readDataFile';

/** Gets the position of the record's first field among all fields, then the fields. */
export type RecordListener = (index: number, ...fields: string[]) => void;

const COMMENTS = /\n\/\/[^\n]+/g;

/**
 * Reads a table whose fields each end with the separator; line breaks don't part records. What follows the last
 * separator is no field.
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
        for (let start = 0; start + fieldCount < pieces.length; start += fieldCount) {
            onRecord(start, ...pieces.slice(start, start + fieldCount).map((piece) => piece.trim()));
        }
    };
    return readDataFile(path, read);
}
