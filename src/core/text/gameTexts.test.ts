/*
 * Checks the text helpers and the parser with tables of inputs, where each parsed part is first
 * flattened to a short string. Further cases cover the time that unclosed links take and the
 * replacement of links in chat.
 */
import { expect, test } from 'vitest';
import { fillPlaceholders, groupThousands, stripColorCodes } from './formatText';
import { type GameTextOptions, parseGameText, replaceItemLinks, type TextRun } from './parseGameText';

// A value is inserted literally, even with "%d" or "$&" in it. 2.25 with one decimal gives "2.3",
// and "% d" is no placeholder because of its space.
test.each<[string, (string | number)[], string]>([
    ['%s gave %d', ['%d$&', 3], '%d$& gave 3'],
    ['%02d:%02d, %.1f%%', [7, 30, 2.25], '07:30, 2.3%'],
    ['%s and %s', ['one'], 'one and %s'],
    ['50% done by %s', ['Ann'], '50% done by Ann'],
])('"%s" is filled', (message, values, filled) => expect(fillPlaceholders(message, ...values)).toBe(filled));

test('thousands are grouped only before the decimal point', () => {
    const values = [999, -123_456, 1234.5678, 12_345_678_901_234_567_890n];
    const texts = ['999', '-123,456', '1,234.5678', '12,345,678,901,234,567,890'];
    expect(values.map((value) => groupThousands(value))).toEqual(texts);
});

// "^12345 " has only five digits and stays; of "^^000000" only the first "^" is left.
test('a colour code has six digits', () => expect(stripColorCodes('^FF00aa1^12345 ^^000000')).toBe('1^12345 ^'));

const describeRun = ({ text, color = '' }: TextRun) => text + color;

// In the nested row, the first "^000000" returns to red, the second empties the stack and the
// third changes nothing. In the dialog row with "\n", the red that begins inside the link's name
// still colours "c" after it.
test.each<[string, GameTextOptions, string[]]>([
    ['a^ff0000b^000000c', {}, ['a', 'b#ff0000', 'c#000000']],
    ['^ff0000a^00ff00b^000000c^000000^000000d', { colors: 'nested' }, ['a#ff0000', 'b#00ff00', 'c#ff0000', 'd']],
    ['<ITEM>a<INFO>1</INFO></ITEM>', {}, ['<ITEM>a<INFO>1</INFO></ITEM>']],
    ['<ITEM>^ff0000a\nb<INFO>7</INFO></ITEM>c', { links: 'dialog' }, ['item a\nb#ff0000 7', 'c#ff0000']],
    ['<NAVI>inn<INFO>town,1,2</INFO></NAVI><NAVI>x', { links: 'dialog' }, ['navigation inn town,1,2', '<NAVI>x']],
    ['<ITEM>a<INFO>1</INFO></ITEMLINK>', { links: 'dialog' }, ['<ITEM>a<INFO>1</INFO></ITEMLINK>']],
    ['^ff0000<iteml>1</ITEML>a', { links: 'chat', colors: 'none' }, ['chatItem <iteml>1</ITEML>', 'a']],
])('splits the text %j with the options %j', (text, options, parts) => {
    const described = parseGameText(text, options).map((part) => {
        if (part.kind === 'text') return describeRun(part);
        return part.kind === 'chatItem'
            ? `chatItem ${part.tag}`
            : `${part.kind} ${part.name.map(describeRun)} ${part.info}`;
    });
    expect(described).toEqual(parts);
});

test.each(['dialog', 'chat'] as const)(
    'a %s full of unclosed links costs no time',
    (links) => {
        // Each piece lacks a closing tag that fits. Without the remembered misses, each of the
        // 10,000 openings would scan the rest of the text again.
        for (const piece of ['<ITEM>', '<ITEML>', '<ITEM><INFO>', '<NAVI>a<INFO>', '<ITEM><INFO></INFO></ITEMLINK>']) {
            const text = piece.repeat(10_000);
            expect(parseGameText(text, { links })).toMatchObject([{ kind: 'text', text }]);
        }
    },
    5000,
);

test('each link of a chat line is replaced', () => {
    const line = '<ITEM>a</ITEM> and <ITEML>b</ITEML><ITEM>c';
    // The lengths prove that whole tags are passed on: 6 + 1 + 7 = 14 and 7 + 1 + 8 = 16.
    expect(replaceItemLinks(line, (tag) => `[${tag.length}]`)).toBe('[14] and [16]<ITEM>c');
});
