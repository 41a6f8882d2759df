import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { DBState } from '../../state/DBState';
import { LoadedTables } from '../../state/LoadedTables';
import { ItemTable } from '../../tables/items/ItemTable';
import { ItemTypes } from '../../tables/items/ItemTypes';
import { sendNameRequest } from '../nameRequests';
import { getItemName } from './getItemName';
import { getItemInfo } from './itemInfo';

vi.mock('../nameRequests', () => ({ sendNameRequest: vi.fn(), hookNameReplies: vi.fn() }));

const BLADE = 1101;
const BLOODY = 4001;
const OF_FIRE = 4002;
const RUNE = 4700;
const PET_EGG = 9001;
const OWNER = 65_536 * 2 + 7;
const cards = (card1 = 0, card2 = 0, card3 = 0, card4 = 0) => ({ slot: { card1, card2, card3, card4 } });

beforeAll(() => {
    vi.useFakeTimers();
    ItemTable[BLADE] = { identifiedDisplayName: 'Blade', unidentifiedDisplayName: 'Sword', slotCount: '2' };
    ItemTable[BLOODY] = { prefixName: 'Bloody' };
    ItemTable[OF_FIRE] = { prefixName: 'of Fire', isPostfix: true };
    ItemTable[RUNE] = { identifiedDisplayName: 'Rune' };
    ItemTable[PET_EGG] = { identifiedDisplayName: 'Egg' };
    Object.assign(LoadedTables.MsgStringTable, { 450: '', 451: "'s Fire", 459: 'Strong', 756: 'Bound' });
});
afterAll(() => void vi.useRealTimers());
beforeEach(() => {
    delete DBState.CNameTable[OWNER];
});

test.each([
    { name: 'Sword', item: { IsIdentified: 0, RefiningLevel: 7, enchantgrade: 2 } },
    { name: 'Blade [2]', item: {} },
    { name: '+7 [C] Triple Bloody Blade [2]', item: { RefiningLevel: 7, enchantgrade: 2, ...cards(4001, 4001, 4001) } },
    { name: 'Bloody Blade Double of Fire [2]', item: cards(4002, 4001, 4002) },
    { name: 'Blade [2]', item: cards(254, 4001) },
    { name: 'Bound +4 Blade', item: { RefiningLevel: 4, ...cards(0, 0, 0, 1) } },
    {
        name: 'Blade [2] [1 Option]',
        item: { Options: [0, 5, 0].map((index) => ({ index, value: 1, param: 0 })) },
    },
])('an item is called $name', ({ name, item }) => {
    expect(getItemName({ ITID: BLADE, IsIdentified: 1, ...item }, { plainText: true })).toBe(name);
});

test.each([
    ['Bloody Blade [2] (Double Rune)', cards(BLOODY, 0, RUNE, RUNE)],
    ['Bound Blade (Rune)', cards(0, 0, RUNE, 1)],
    ['Egg', { ITID: PET_EGG, ...cards(256, RUNE) }],
])('%s is told apart from its twin by all its cards', (name, item) => {
    const gear = { ITID: BLADE, type: ItemTypes.ARMOR, IsIdentified: 1, ...item };
    expect(getItemName(gear, { showAllCards: true })).toBe(name);
});

test('a forged item shows its maker when the server has sent the name, and never as markup', () => {
    const item = { ITID: BLADE, IsIdentified: 1, ...cards(255, 1283, 7, 2) };
    expect(getItemName(item)).toBe(`Strong <font color="red" class="owner-${OWNER}">Unknown</font>'s Fire Blade`);
    expect(sendNameRequest).toHaveBeenCalledExactlyOnceWith(OWNER);

    DBState.CNameTable[OWNER] = '<img>';
    expect(getItemName(item)).toContain('>&lt;img&gt;</font>');
    expect(getItemName(item, { plainText: true })).toBe("Strong <img>'s Fire Blade");
});

test('unknown items share a record, and no id finds properties that all objects inherit', () => {
    expect(getItemInfo('__proto__')).toBe(getItemInfo(99_999_999));
    expect(getItemInfo(99_999_999).identifiedDescriptionName).toBe('...');
    expect(({} as { prefixName?: string }).prefixName).toBeUndefined();
});

test('lines that are loaded after an item was first shown are also joined', () => {
    getItemInfo(BLADE);
    Object.assign(ItemTable[BLADE] ?? {}, { identifiedDescriptionName: ['A blade.', 'Sharp.'] });
    expect(getItemInfo(BLADE).identifiedDescriptionName).toBe('A blade.\nSharp.');
});
