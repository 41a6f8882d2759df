/*
 * Checks that joined texts are decoded one by one, so a wrong code page affects only its own text.
 */
import { expect, test, vi } from 'vitest';
import { serverTexts, userTexts } from './luaText';

vi.mock('../../../core/text/serverCharset', () => ({ serverCharset: 'utf-8' }));

test('a text in another code page does not damage the texts beside it', () => {
    const utf8 = (text: string) => [...new TextEncoder().encode(text), 0];
    const korean = [0xb9, 0xb0, 0xbe, 0xe0, 0];
    const joined = Uint8Array.from([...utf8('Poção'), ...korean, ...utf8(''), ...utf8('Маслo')]);
    // The zero after the last text leaves one more, empty text.
    expect(serverTexts(joined, false)).toEqual(['Poção', '¹°¾à', '', 'Маслo', '']);
    expect(userTexts(Uint8Array.from(korean), false)).toEqual(['¹°¾à', '']);
});
