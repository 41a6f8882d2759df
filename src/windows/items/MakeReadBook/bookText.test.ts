/*
 * Checks how a book's text is split into pages and turned into spoken lines.
 */
import { expect, test } from 'vitest';
import { listSpokenLines, readBookText } from './bookText';

const short = (count: number) => Array<string>(count).fill('a');

// The counts include the empty line left by the colour, so forty lines make 15 + 15 + 11 = 41. In
// the third case the first page has 19 characters, and 443 more would pass 460.
test.each<[string, string[], number[]]>([
    ['only a colour', [], [1]],
    ['forty short lines', short(40), [15, 15, 11]],
    ['a tenth line that overflows', [...short(9), 'b'.repeat(442), ...Array<string>(20).fill('')], [10, 18, 3]],
    ['a page that takes what the first has left', ['b'.repeat(457), ...short(29)], [2, 28, 1]],
    ['a line longer than a page', ['a', 'b'.repeat(500), 'a'], [2, 1, 1]],
])('the lines of each page of %s', (_, lines, counts) => {
    const { pages } = readBookText(['%f8edd3', ...lines].join('\n'));
    expect(pages.map((page) => page.split('\n').length - 1)).toEqual(counts);
    // Joined again, the pages must give back the whole text, so no line is lost or doubled.
    expect(pages.join('')).toBe(['', '', ...lines].join('\n'));
});

// Removing colours before decoding would take "^ and m" for a mark and leave "ore".
test('colours are taken from a spoken line only once it is decoded', () => {
    const { pages } = readBookText('%f8edd3\r\n^ff0000Red^000000\r\n\r\n\x81^ and more');
    const decode = (line: string) => line.replace('\x81^', '／');
    expect(listSpokenLines(pages, decode)).toEqual(['   ', '  ', '  ', 'Red', '  ', '／ and more']);
});
