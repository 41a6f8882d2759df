import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { serverCharset } from '../../../core/text/serverCharset';

function decode(value: unknown, charset?: string): string {
    if (value instanceof Uint8Array) return TextEncoding.decode(value, charset);
    return value === null || value === undefined ? '' : String(value);
}

/** Reads a text that players see. What is missing is empty. */
export const serverText = (value: unknown): string => decode(value, serverCharset);

/** Reads the name of a file, a map or a key. What is missing is empty. */
export const userText = (value: unknown): string => decode(value);

/** Read faster than any other, and plain texts are the same in every code page. */
const PLAIN_CHARSET = 'windows-1252';

const splitTexts = (joined: Uint8Array, charset?: string) => TextEncoding.decodeAll(joined, '\0', charset).split('\0');

/** Texts that are joined by zero bytes. */
export const serverTexts = (joined: Uint8Array, isPlain: boolean): string[] =>
    splitTexts(joined, isPlain ? PLAIN_CHARSET : serverCharset);
export const userTexts = (joined: Uint8Array, isPlain: boolean): string[] =>
    splitTexts(joined, isPlain ? PLAIN_CHARSET : undefined);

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
