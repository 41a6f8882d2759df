import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { serverCharset } from '../../serverCharset';

function decode(value: unknown, charset?: string): string {
    if (value instanceof Uint8Array) return TextEncoding.decode(value, charset);
    return value === null || value === undefined ? '' : String(value);
}

/** Reads a text that players see. What is missing is empty. */
export const serverText = (value: unknown): string => decode(value, serverCharset);

/** Reads the name of a file, a map or a key. What is missing is empty. */
export const userText = (value: unknown): string => decode(value);

/** Read faster than any other. */
const SIMPLE_CHARSET = 'windows-1252';

const REPLACEMENT_CHARACTER = '\ufffd';

/**
 * Reads texts that are joined by zero bytes, for a decoder's call takes longer than most texts. Plain ones are the same
 * in every code page. Where a text is damaged each is read for itself, as a decoder may then choose another code page.
 */
function splitTexts(bytes: Uint8Array, isPlain: boolean, charset?: string): string[] {
    const joined = TextEncoding.decode(bytes, isPlain ? SIMPLE_CHARSET : charset);
    if (!joined.includes(REPLACEMENT_CHARACTER)) return joined.split('\0');
    const texts: string[] = [];
    for (let start = 0; start <= bytes.length; ) {
        const zero = bytes.indexOf(0, start);
        const end = zero < 0 ? bytes.length : zero;
        texts.push(TextEncoding.decode(bytes.subarray(start, end), charset));
        start = end + 1;
    }
    return texts;
}

export const serverTexts = (joined: Uint8Array, isPlain: boolean): string[] =>
    splitTexts(joined, isPlain, serverCharset);
export const userTexts = (joined: Uint8Array, isPlain: boolean): string[] => splitTexts(joined, isPlain);

const isShort = (value: unknown) => !(value instanceof Uint8Array) || value.length <= 1;

/** Files write a single character where there is no name. */
export const userName = (value: unknown): string | null => (isShort(value) ? null : userText(value));
export const serverName = (value: unknown): string | null => (isShort(value) ? null : serverText(value));

/** Only what the file gives as text. */
export const textOrNull = (value: unknown): string | null => (value instanceof Uint8Array ? userText(value) : null);

/** A value as the file gives it. */
export const plainValue = (value: unknown): unknown => (value instanceof Uint8Array ? userText(value) : value);

/** A value that should be a number, which files also write as text. */
export const toNumber = (value: unknown): number =>
    Number(value instanceof Uint8Array ? userText(value) : (value ?? 0)) || 0;
