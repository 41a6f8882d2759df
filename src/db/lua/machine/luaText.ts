import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { serverCharset } from '../../../core/text/serverCharset';

function decode(value: unknown, charset?: string): string {
    if (value instanceof Uint8Array) return TextEncoding.decode(value, charset);
    return value === null || value === undefined ? '' : String(value);
}

/** Reads a text for players. A missing one is empty. */
export const serverText = (value: unknown): string => decode(value, serverCharset);

/** Reads the name of a file, a map or a key. A missing one is empty. */
export const userText = (value: unknown): string => decode(value);

/** The code page that is decoded fastest. ASCII texts are the same in all of them. */
const PLAIN_CHARSET = 'windows-1252';

const splitTexts = (joined: Uint8Array, charset?: string) => TextEncoding.decodeAll(joined, '\0', charset).split('\0');

/** Reads several texts that are joined by zero bytes. */
export const serverTexts = (joined: Uint8Array, isPlain: boolean): string[] =>
    splitTexts(joined, isPlain ? PLAIN_CHARSET : serverCharset);
export const userTexts = (joined: Uint8Array, isPlain: boolean): string[] =>
    splitTexts(joined, isPlain ? PLAIN_CHARSET : undefined);

const isShort = (value: unknown) => !(value instanceof Uint8Array) || value.length <= 1;

/** Reads a name. Files write a single character instead of a missing one. */
export const userName = (value: unknown): string | null => (isShort(value) ? null : userText(value));
export const serverName = (value: unknown): string | null => (isShort(value) ? null : serverText(value));

/** Reads a text; null for any other value. */
export const textOrNull = (value: unknown): string | null => (value instanceof Uint8Array ? userText(value) : null);

/** Reads a text, and returns any other value unchanged. */
export const plainValue = (value: unknown): unknown => (value instanceof Uint8Array ? userText(value) : value);

/** Reads a number, which some files write as text. */
export const toNumber = (value: unknown): number =>
    Number(value instanceof Uint8Array ? userText(value) : (value ?? 0)) || 0;
