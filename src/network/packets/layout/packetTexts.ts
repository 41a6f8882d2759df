// This client writes UTF-8, others write the server's code page, and servers cut both where a field ends.

import { dropHalfCharacter } from '../../../core/bytes/dropHalfCharacter';
import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { spans } from '../../../core/state/spans';
import { serverCharset } from '../../../core/text/serverCharset';

/** What the protocol gives to the name of a character, a guild or a party. */
export const NAME_BYTES = 24;
const REPLACEMENT_CHARACTER = '\ufffd';
const ONLY_PLAIN_OR_DAMAGED = /^[\p{ASCII}\ufffd]*$/u;
const ACCENTS_CHARSET = 'windows-1252';
/** Between a speaker's name and what is said. */
const COLON = ' : ';
const COLON_BYTES = [0x20, 0x3a, 0x20];
const FIRST_LONG_LEAD = 0xe0;
const MAX_NAMES = 1000;

const utf8 = new TextDecoder();

/** The names that reading has changed, with their bytes as they came, by what the player sees. The newest is last. */
const receivedNames = new Map<string, Uint8Array>();
spans.server.onEnd(() => receivedNames.clear());

const isDamaged = (text: string) => text.includes(REPLACEMENT_CHARACTER);

/** Reads what is not UTF-8 as a whole. `isFull`: there was no room for more. */
function decodeOther(bytes: Uint8Array, isFull: boolean): string {
    const whole = dropHalfCharacter(bytes);
    const cutText = utf8.decode(whole);
    const restLength = bytes.length - whole.length;
    // After plain letters alone, one odd byte is as well a letter of another code page.
    const isHalf = restLength > 1 || bytes[whole.length] < FIRST_LONG_LEAD;
    const isCut = restLength > 0 && (cutText.length < whole.length || (isFull && isHalf));
    if (isCut && !isDamaged(cutText)) return cutText;
    const text = TextEncoding.decode(bytes, serverCharset);
    // Among plain letters, bytes that the server's code page lacks are a player's accents.
    if (ONLY_PLAIN_OR_DAMAGED.test(text)) return TextEncoding.decode(bytes, ACCENTS_CHARSET);
    return text.endsWith(REPLACEMENT_CHARACTER) ? text.slice(0, -1) : text;
}

function decode(bytes: Uint8Array, isFull: boolean): string {
    const text = utf8.decode(bytes);
    return isDamaged(text) ? decodeOther(bytes, isFull) : text;
}

/** Reads a field of a fixed size, up to its first zero byte. */
export function decodeField(bytes: Uint8Array, size: number): string {
    const exactText = utf8.decode(bytes);
    const isExact = !isDamaged(exactText);
    // Some servers keep the last byte for a zero.
    const text = isExact ? exactText : decodeOther(bytes, bytes.length >= size - 1);
    if (size === NAME_BYTES) {
        receivedNames.delete(text);
        if (!isExact) receivedNames.set(text, bytes.slice());
        if (receivedNames.size > MAX_NAMES) receivedNames.delete(receivedNames.keys().next().value!);
    }
    return text;
}

/** Reads a text of any length. What follows a speaker's name may be in another code page than the name. */
export function decodeLine(bytes: Uint8Array): string {
    const text = utf8.decode(bytes);
    if (!isDamaged(text)) return text;
    const nameEnd = bytes.findIndex((_, at) => COLON_BYTES.every((byte, i) => bytes[at + i] === byte));
    if (nameEnd < 0) return decode(bytes, false);
    // What is longer than a name is a sentence with a colon, of which nothing was cut.
    const isFull = nameEnd === NAME_BYTES - 1 || nameEnd === NAME_BYTES;
    const name = decode(bytes.subarray(0, nameEnd), isFull);
    return name + COLON + decode(bytes.subarray(nameEnd + COLON_BYTES.length), false);
}

/** A name as the server knows it: with the bytes that it sent, though the player sees or types something else. */
export function encodeName(name: string): Uint8Array {
    const encoded = TextEncoding.encode(name, 'utf-8');
    const whole = dropHalfCharacter(encoded.subarray(0, NAME_BYTES));
    return receivedNames.get(whole.length < encoded.length ? utf8.decode(whole) : name) ?? whole;
}

/** A line that begins with its speaker's name, which the server compares with its own. */
export function encodeLine(line: string): Uint8Array {
    const nameEnd = line.indexOf(COLON);
    const name = nameEnd < 0 ? undefined : receivedNames.get(line.slice(0, nameEnd));
    if (!name) return TextEncoding.encode(line, 'utf-8');
    return Uint8Array.of(...name, ...TextEncoding.encode(line.slice(nameEnd), 'utf-8'));
}
