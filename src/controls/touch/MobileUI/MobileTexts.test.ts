import { expect, test } from 'vitest';
import { parseMobileTexts } from './MobileTexts';

test.each([
    ['KEY = a = b', { KEY: 'a = b' }],
    ['  // A = comment\n= no key\nno separator\n\nA=1', { A: '1' }],
    ['A = one\\ntwo\\nthree\r\nB =\r\n', { A: 'one\ntwo\nthree', B: '' }],
    ['A = first\nA = second', { A: 'second' }],
])('reads %j', (text, texts) => {
    expect(Object.fromEntries(parseMobileTexts(text))).toEqual(texts);
});
