/*
 * Checks conversion in both directions, and what happens with characters, bytes and code pages
 * that cannot be converted. `TextEncoding` is one shared object, so a code page set in one test
 * would carry over to the next without the reset below.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { TextEncoding } from './TextEncoding';

afterEach(() => {
    vi.restoreAllMocks();
    TextEncoding.userCharset = 'windows-1252';
    TextEncoding.warned = false;
});

/**
 * Some second bytes equal ASCII characters, such as 0x5c, the backslash, in `纊`. `windows-932`
 * also exercises the mapping to the platform's `shift_jis`.
 */
const texts: [charset: string, text: string, bytes: number[]][] = [
    ['windows-1252', 'é€™a\n', [0xe9, 0x80, 0x99, 0x61, 0x0a]],
    ['windows-1251', 'Мир', [0xcc, 0xe8, 0xf0]],
    ['windows-949', '유a뷁', [0xc0, 0xaf, 0x61, 0x94, 0xee]],
    ['shift-jis', 'ｱ日\\', [0xb1, 0x93, 0xfa, 0x5c]],
    ['windows-932', '纊', [0xfa, 0x5c]],
    ['gbk', '中€', [0xd6, 0xd0, 0x80]],
    ['big5', '十中', [0xa4, 0x51, 0xa4, 0xa4]],
    ['utf-8', 'é한', [0xc3, 0xa9, 0xed, 0x95, 0x9c]],
    ['utf-16be', 'é', [0x00, 0xe9]],
];
test.each(texts)('%s keeps "%s"', (charset, text, bytes) => {
    expect([...TextEncoding.encode(text, charset)]).toEqual(bytes);
    expect(TextEncoding.decode(Uint8Array.from(bytes), charset)).toBe(text);
});

test('characters that a code page lacks become question marks', () => {
    // The emoji is two UTF-16 units but must give a single question mark.
    expect(TextEncoding.encode('a한😀b')).toEqual(Uint8Array.from('a??b', (c) => c.charCodeAt(0)));
});

test("bytes that are no valid UTF-8 are read in the user's code page as a whole", () => {
    expect(TextEncoding.decode(Uint8Array.of(0xc3, 0xa9, 0xe9), 'utf-8')).toBe('Ã©é');
    // These bytes are valid UTF-8 for U+FFFD itself, but `decode` detects damage by that character
    // and so falls back too.
    expect(TextEncoding.decode(Uint8Array.of(0xef, 0xbf, 0xbd), 'utf-8')).toBe('ï¿½');
    expect(TextEncoding.decodeString('\xc3\xa9')).toBe('Ã©');
    // The fallback names no charset, so it runs once and cannot recurse endlessly, even when the
    // user's code page is UTF-8.
    TextEncoding.userCharset = 'utf-8';
    expect(TextEncoding.decode(Uint8Array.of(0xe9), 'utf-8')).toBe('\ufffd');
});

test("an unknown code page is logged, gives an empty result and never becomes the user's code page", () => {
    const error = vi.spyOn(console, 'error').mockReturnValue();
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    TextEncoding.setCharset('klingon');
    // `big5` would warn as well, but the first call has already set `warned`.
    TextEncoding.setCharset('big5');
    TextEncoding.setCharset('klingon');
    expect(TextEncoding.userCharset).toBe('big5');
    expect(TextEncoding.decode(Uint8Array.of(0x61), 'klingon')).toBe('');
    expect(TextEncoding.encode('a', 'klingon')).toHaveLength(0);
    // Two failed `setCharset` calls, one `decode` and one `encode` make four.
    expect(error).toHaveBeenCalledTimes(4);
    expect(warn).toHaveBeenCalledOnce();
});

test('a server without Korean texts uses windows-1252 for every language', () => {
    // 17 is not in the table and gets the default.
    expect([0, 3, 17, 240].map((type) => TextEncoding.detectEncodingByLangtype(type))).toEqual([
        'windows-949',
        'gbk',
        'windows-1252',
        'utf-8',
    ]);
    expect(TextEncoding.detectEncodingByLangtype(0, true)).toBe('windows-1252');
});
