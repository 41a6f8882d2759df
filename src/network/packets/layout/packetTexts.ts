// This client sends texts as UTF-8, other clients use the server's code page, and servers cut both at the end of a
// field. So a received text may be in either, with half a character at its end.

import { dropHalfCharacter } from '../../../core/bytes/dropHalfCharacter';
import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { spans } from '../../../core/state/spans';
import { serverCharset } from '../../../core/text/serverCharset';

/** The size of a field for the name of a character, guild or party. */
export const NAME_BYTES = 24;
const REPLACEMENT_CHARACTER = '\ufffd';
const ONLY_PLAIN_OR_DAMAGED = /^[\p{ASCII}\ufffd]*$/u;
const ACCENTS_CHARSET = 'windows-1252';
/** In an Asian code page, two accented letters side by side, as in "süß", may read as one ideograph. */
const LETTERS_AND_IDEOGRAPHS = /^(?:[a-z]\p{Script=Han}|[\p{ASCII}\ufffd])*$/iu;
const ONLY_SMALL_ACCENTS = /^[\p{ASCII}ß-öø-ÿ]*$/u;
/** Separates the speaker's name from the words in a chat line. */
const COLON = ' : ';
const COLON_BYTES = [0x20, 0x3a, 0x20];
const FIRST_LONG_LEAD = 0xe0;
const MAX_NAMES = 1000;

const utf8 = new TextDecoder();

/**
 * Finds the code page of a text that isn't UTF-8. Set while a recording plays, because that may come from another
 * server.
 */
export const receivedTexts: { findCharset?: (text: Uint8Array) => string } = {};

/**
 * Received names that don't encode back to the same bytes: the original bytes by the name that the player sees. The
 * newest is last.
 */
const receivedNames = new Map<string, Uint8Array>();
spans.server.onEnd(() => receivedNames.clear());

const isDamaged = (text: string) => text.includes(REPLACEMENT_CHARACTER);

/** Whether a text has accented letters that a player has typed, and that the server's code page lacks. */
const hasAccents = (text: string, accented: string): boolean =>
    ONLY_PLAIN_OR_DAMAGED.test(text) || (LETTERS_AND_IDEOGRAPHS.test(text) && ONLY_SMALL_ACCENTS.test(accented));

/** Reads a text that isn't valid UTF-8. `isFull` says that it fills its field, so that its end may be cut off. */
function decodeOther(bytes: Uint8Array, isFull: boolean): string {
    const whole = dropHalfCharacter(bytes);
    const cutText = utf8.decode(whole);
    const restLength = bytes.length - whole.length;
    // If only ASCII letters stand before it, a single odd byte at the end may be a whole letter of another code page.
    const isHalf = restLength > 1 || bytes[whole.length] < FIRST_LONG_LEAD;
    const isCut = restLength > 0 && (cutText.length < whole.length || (isFull && isHalf));
    if (isCut && !isDamaged(cutText)) return cutText;
    const text = TextEncoding.decode(bytes, receivedTexts.findCharset?.(bytes) ?? serverCharset);
    const accented = TextEncoding.decode(bytes, ACCENTS_CHARSET);
    if (hasAccents(text, accented)) return accented;
    return text.endsWith(REPLACEMENT_CHARACTER) ? text.slice(0, -1) : text;
}

function decode(bytes: Uint8Array, isFull: boolean): string {
    const text = utf8.decode(bytes);
    return isDamaged(text) ? decodeOther(bytes, isFull) : text;
}

/** Reads a text field of a fixed size, up to its first zero byte. */
export function decodeField(bytes: Uint8Array, size: number): string {
    const exactText = utf8.decode(bytes);
    const isExact = !isDamaged(exactText);
    // Some servers always keep the last byte for a zero, so a field counts as full one byte earlier.
    const text = isExact ? exactText : decodeOther(bytes, bytes.length >= size - 1);
    if (size === NAME_BYTES) {
        receivedNames.delete(text);
        if (!isExact) receivedNames.set(text, bytes.slice());
        if (receivedNames.size > MAX_NAMES) receivedNames.delete(receivedNames.keys().next().value!);
    }
    return text;
}

/** Reads a text of any length. In a chat line, the words may be in another code page than the speaker's name. */
export function decodeLine(bytes: Uint8Array): string {
    const text = utf8.decode(bytes);
    if (!isDamaged(text)) return text;
    const nameEnd = bytes.findIndex((_, at) => COLON_BYTES.every((byte, i) => bytes[at + i] === byte));
    if (nameEnd < 0) return decode(bytes, false);
    // If the part before the colon is longer than a name, it is an ordinary sentence, and nothing was cut off.
    const isFull = nameEnd === NAME_BYTES - 1 || nameEnd === NAME_BYTES;
    const name = decode(bytes.subarray(0, nameEnd), isFull);
    return name + COLON + decode(bytes.subarray(nameEnd + COLON_BYTES.length), false);
}

/** Encodes a name with the bytes that the server has sent for it, even if the player sees something else. */
export function encodeName(name: string): Uint8Array {
    const whole = dropHalfCharacter(TextEncoding.encode(name, 'utf-8').subarray(0, NAME_BYTES));
    // The player may type the end of a name that the server has cut off.
    return receivedNames.get(name) ?? receivedNames.get(utf8.decode(whole)) ?? whole;
}

/**
 * Encodes a chat line. Its speaker's name must have the bytes that the server knows, because the server compares it.
 */
export function encodeLine(line: string): Uint8Array {
    const nameEnd = line.indexOf(COLON);
    const name = nameEnd < 0 ? undefined : receivedNames.get(line.slice(0, nameEnd));
    if (!name) return TextEncoding.encode(line, 'utf-8');
    return Uint8Array.of(...name, ...TextEncoding.encode(line.slice(nameEnd), 'utf-8'));
}
