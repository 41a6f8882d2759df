/*
 * Checks that `readText` and `decodeLine` both give back a text encoded in Korean or western
 * bytes, while the server's code page stays western.
 */
import { expect, test, vi } from 'vitest';
import { TextEncoding } from '../../core/bytes/TextEncoding';
import { decodeLine, receivedTexts } from '../../network/packets/layout/packetTexts';
import { readText } from './ContainerView';
import { findRecordedCharset } from './findRecordedCharset';

// Vitest hoists this above the imports, so `findRecordedCharset` sees a Latin code page, without
// which it would never try Korean.
vi.mock('../../core/text/serverCharset', () => ({ serverCharset: 'windows-1252' }));

test.each([
    ['★기사 Bo ㅋㅋ', 'windows-949'],
    // In the Korean code page, these would be "햘varo", "Concei豫o" and "≠ndale".
    ['Álvaro', 'windows-1252'],
    ['Conceição', 'windows-1252'],
    ['¡Ándale', 'windows-1252'],
    ['Bjø', 'windows-1252'],
])('on a server with western texts, a recording shows the text %s', (text, charset) => {
    const bytes = TextEncoding.encode(text, charset);
    receivedTexts.findCharset = findRecordedCharset;
    expect([readText(bytes), decodeLine(bytes)]).toEqual([text, text]);
});
