import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { createItemLink, parseItemLink } from './itemLinks';

vi.mock('../nameRequests', () => ({ sendNameRequest: vi.fn(), hookNameReplies: vi.fn() }));

const cards = (card1: number, card2: number, card3 = 0, card4 = 0) => ({ card1, card2, card3, card4 });
const ITEM = {
    ITID: 1201,
    name: 'Knife',
    location: 2,
    type: 5,
    RefiningLevel: 7,
    enchantgrade: 2,
    wItemSpriteNumber: 0,
    slot: cards(4001, 4001),
    Options: [{ index: 1, value: 10, param: 0 }],
};

beforeAll(() => void vi.spyOn(console, 'log').mockImplementation(() => {}));
afterAll(() => vi.restoreAllMocks());

test.each([
    { date: 20_151_103, link: '<ITEMLINK>Knife<INFO>1201</INFO></ITEMLINK>' },
    { date: 20_160_112, link: '<ITEM>Knife<INFO>1201</INFO></ITEM>' },
    { date: 20_161_115, link: "<ITEML>000021jn%07'12x'12x)01*00+0a</ITEML>" },
    { date: 20_161_116, link: '<ITEML>000021jn%07&00(12x(12x*01+00,0a</ITEML>' },
    { date: 20_200_724, link: "<ITEML>000021jn%07&00'02)12x)12x+01,00-0a</ITEML>" },
])('the form of an item link for the client date $date', ({ date, link }) => {
    PACKETVER.value = date;
    expect(createItemLink(ITEM)).toBe(link);
});

test.each([
    { name: 'a forged item', slot: cards(255, 0, 7, 2), Options: ITEM.Options },
    { name: 'an option above two digits', slot: cards(0, 0), Options: [{ index: 3, value: 30_000, param: 1 }] },
    { name: 'a sprite above two digits', slot: cards(0, 4001), Options: ITEM.Options, wItemSpriteNumber: 5000 },
])('a link of $name is read back completely', ({ slot, Options, wItemSpriteNumber = 0 }) => {
    PACKETVER.value = 20_200_724;
    const item = parseItemLink(`Look: ${createItemLink({ ...ITEM, slot, Options, wItemSpriteNumber })}!`);
    expect(item).toMatchObject({
        ITID: 1201,
        location: 2,
        type: 5,
        RefiningLevel: 7,
        enchantgrade: 2,
        slot,
        wItemSpriteNumber,
    });
    expect(item).toMatchObject({ nRandomOptionCnt: 1, Options: [{ index: 0 }, Options[0], {}, {}, {}, {}] });
});

test('a forged item is named without markup, and many unclosed links are read quickly', () => {
    PACKETVER.value = 20_200_724;
    const link = createItemLink({ ...ITEM, slot: cards(255, 1283, 7, 2) });
    expect(parseItemLink(link!)?.name).not.toContain('<');
    const unclosed = '<ITEM><INFO></INFO>'.repeat(5000);
    expect(parseItemLink(`${unclosed}</ITEMLINK>`)).toMatchObject({ name: 'Unknown Item' });
}, 5000);

test('texts without a whole link', () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(parseItemLink('')).toBeNull();
    expect(parseItemLink('hello')).toMatchObject({ ITID: 512, name: 'Unknown Item' });
    expect(parseItemLink('<ITEM>Apple<INFO>512</INFO></ITEMLINK>')).toMatchObject({ name: 'Unknown Item' });
    expect(parseItemLink('<ITEMLINK>Apple<INFO>512</INFO></ITEMLINK>')).toMatchObject({ name: 'Apple', ITID: '512' });
    expect(parseItemLink('<ITEML>000001jn+01,00-0a+02,00</ITEML>')).toMatchObject({ nRandomOptionCnt: 1 });
    expect(parseItemLink('<ITEML>Ä</ITEML>')).toBeNull();
    expect(error).toHaveBeenCalledOnce();
});
