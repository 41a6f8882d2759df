import { TextEncoding } from '../../core/bytes/TextEncoding';
import { serverCharset } from '../../core/text/serverCharset';
import { readDataFile } from './readDataFile';

function decodeBase64(value: string): string {
    try {
        const bytes = Uint8Array.from(atob(value), (character) => character.charCodeAt(0));
        return TextEncoding.decode(bytes, 'utf-8', serverCharset);
    } catch (error) {
        console.warn('Base64 UTF-8 decode failed:', value, error);
        return value;
    }
}

/**
 * Reads a table with one record in each line, separated by tabs, or by commas with the values in base64. The values are
 * numbered from 0; their keys are ignored.
 */
export function loadCsvTable(
    path: string,
    target: Record<number, string>,
    keyColumn: number,
    valueColumn: number,
): Promise<void> {
    const read = (bytes: Uint8Array) => {
        const byteText = TextEncoding.decode(bytes);
        const isBase64 = byteText.trimEnd().endsWith('=');
        const text = isBase64 ? byteText : TextEncoding.decodeAll(bytes, '\n', 'utf-8', serverCharset);
        let position = 0;
        for (const line of text.split(/\r?\n/)) {
            const record = line.trim();
            if (!record || record.startsWith('//')) continue;
            const columns = record.split(isBase64 ? ',' : '\t');
            if (columns.length <= Math.max(keyColumn, valueColumn)) continue;
            const value = columns[valueColumn].trim();
            target[position++] = isBase64 ? decodeBase64(value) : value;
        }
    };
    return readDataFile(path, read);
}
