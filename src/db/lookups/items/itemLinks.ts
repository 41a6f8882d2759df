import { PACKETVER } from '../../../core/state/PACKETVER';
import { findNamedLinks } from '../../../core/text/parseGameText';
import type { ItemOption, ItemSlot } from '../../../network/packets/items/itemRecords';
import { ItemTypes } from '../../tables/items/ItemTypes';
import { getItemName } from './getItemName';
import { type BareItem, listOptions } from './ItemEntry';

/** An item rebuilt from a link. */
interface LinkedItem extends BareItem {
    /** The item's id; a text when the link comes from an early client. */
    ITID: number | string;
    name: string;
    type: number;
    location: number;
    slot: ItemSlot;
    Options: ItemOption[];
    nRandomOptionCnt: number;
    RefiningLevel: number;
    enchantgrade: number;
    IsIdentified: number;
    IsDamaged: number;
    wItemSpriteNumber: number;
}

interface Separators {
    readonly card: string;
    readonly option: string;
    readonly param: string;
    readonly value: string;
}

const DIGITS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';
const ANY_SEPARATOR = /[%&')(*+,-]/;
const CODED = { opening: '<ITEML>', closing: '</ITEML>' };

/** The client dates since which links have another form or an additional field. */
const SHORT_TAG_DATE = 20_151_104;
const CODED_DATE = 20_160_113;
const SPRITE_NUMBER_DATE = 20_161_116;
const GRADE_DATE = 20_200_724;

const LOCATION_LENGTH = 5;
const CARD_KEYS = ['card1', 'card2', 'card3', 'card4'] as const;
const MAX_OPTIONS = 5;
const UNKNOWN_ITEM = 512;
const NO_OPTION: ItemOption = { index: 0, value: 0, param: 0 };

function getSeparators(): Separators {
    const date = PACKETVER.value;
    if (date >= GRADE_DATE) return { card: ')', option: '+', param: ',', value: '-' };
    if (date >= SPRITE_NUMBER_DATE) return { card: '(', option: '*', param: '+', value: ',' };
    return { card: "'", option: ')', param: '*', value: '+' };
}

/** Writes a number in base 62 with at least `length` digits. */
function encode(value: number, length = 0): string {
    let text = '';
    for (let rest = value; rest > 0; rest = Math.floor(rest / DIGITS.length))
        text = DIGITS[rest % DIGITS.length] + text;
    return text.padStart(length, '0');
}

function decode(text: string): number {
    let value = 0;
    for (const character of text) {
        const digit = DIGITS.indexOf(character);
        if (digit < 0) throw new Error(`"${character}" is no digit of an item link`);
        value = value * DIGITS.length + digit;
    }
    return value;
}

/** The cards up to the last one. Empty slots before it are included, or else the later cards would move forward. */
function listCards(slot: ItemSlot | undefined): number[] {
    const cards = slot ? CARD_KEYS.map((key) => slot[key] || 0) : [];
    return cards.slice(0, cards.findLastIndex((card) => card > 0) + 1);
}

function encodeItem(item: BareItem): string {
    const date = PACKETVER.value;
    const { card, option, param, value } = getSeparators();
    let body = encode(item.location ?? 0, LOCATION_LENGTH) + (item.type === ItemTypes.WEAPON ? '1' : '0');
    body += encode(Number(item.ITID ?? UNKNOWN_ITEM));
    if (item.RefiningLevel) body += `%${encode(item.RefiningLevel, 2)}`;
    if (date >= SPRITE_NUMBER_DATE) body += `&${encode(item.wItemSpriteNumber ?? 0, 2)}`;
    if (date >= GRADE_DATE && item.enchantgrade) body += `'${encode(item.enchantgrade, 2)}`;
    for (const id of listCards(item.slot)) body += card + encode(id, 2);
    for (const entry of listOptions(item)) {
        body += option + encode(entry.index, 2) + param + encode(entry.param, 2) + value + encode(entry.value, 2);
    }
    return body;
}

/** Writes an item as a link for a chat line, in the form of the current client date. */
export function createItemLink(item: BareItem | null | undefined): string | null {
    if (!item) return null;
    const date = PACKETVER.value;
    if (date >= CODED_DATE) return `<ITEML>${encodeItem(item)}</ITEML>`;
    const tag = date >= SHORT_TAG_DATE ? 'ITEM' : 'ITEMLINK';
    return `<${tag}>${item.name}<INFO>${item.ITID}</INFO></${tag}>`;
}

/** Reads the coded part of a link from left to right. */
class LinkReader {
    private readonly body: string;
    private position = 0;

    constructor(body: string) {
        this.body = body;
    }

    take(length: number): string {
        this.position += length;
        return this.body.slice(this.position - length, this.position);
    }

    /** Reads a number up to the next separator of any kind. */
    number(): number {
        const length = this.body.slice(this.position).search(ANY_SEPARATOR);
        return decode(this.take(length < 0 ? this.body.length - this.position : length));
    }

    /** Skips the separator if it comes next. */
    skip(separator: string): boolean {
        if (this.body[this.position] !== separator) return false;
        this.position++;
        return true;
    }
}

function createLinkedItem(): LinkedItem {
    return {
        ITID: UNKNOWN_ITEM,
        name: 'Unknown Item',
        type: 1,
        location: 0,
        slot: { card1: 0, card2: 0, card3: 0, card4: 0 },
        nRandomOptionCnt: 0,
        Options: [{ ...NO_OPTION }],
        RefiningLevel: 0,
        enchantgrade: 0,
        IsIdentified: 1,
        IsDamaged: 0,
        wItemSpriteNumber: 0,
    };
}

function readOptions(link: LinkReader, { option, param, value }: Separators): ItemOption[] {
    const options: ItemOption[] = [];
    while (options.length < MAX_OPTIONS && link.skip(option)) {
        const index = link.number();
        if (!link.skip(param)) break;
        const parameter = link.number();
        if (!link.skip(value)) break;
        options.push({ index, value: link.number(), param: parameter });
    }
    return options;
}

function decodeItem(body: string): LinkedItem {
    const date = PACKETVER.value;
    const separators = getSeparators();
    const link = new LinkReader(body);
    const item = createLinkedItem();
    item.location = decode(link.take(LOCATION_LENGTH));
    item.type = link.take(1) === '1' ? ItemTypes.WEAPON : 0;
    item.ITID = link.number();
    if (link.skip('%')) item.RefiningLevel = decode(link.take(2));
    if (date >= SPRITE_NUMBER_DATE && link.skip('&')) item.wItemSpriteNumber = link.number();
    if (date >= GRADE_DATE && link.skip("'")) item.enchantgrade = decode(link.take(2));
    const [card1 = 0, card2 = 0, card3 = 0, card4 = 0] = readCards(link, separators.card);
    item.slot = { card1, card2, card3, card4 };
    const options = readOptions(link, separators);
    item.nRandomOptionCnt = options.length;
    item.Options.push(...options);
    while (item.Options.length <= MAX_OPTIONS) item.Options.push({ ...NO_OPTION });
    item.name = getItemName(item, { plainText: true });
    return item;
}

function readCards(link: LinkReader, separator: string): number[] {
    const cards: number[] = [];
    while (cards.length < CARD_KEYS.length && link.skip(separator)) cards.push(link.number());
    return cards;
}

/**
 * Reads the first item link in a text. Without a link, the item is called "Unknown Item"; a damaged link gives null.
 */
export function parseItemLink(text: string): LinkedItem | null {
    if (!text) return null;
    const early = findNamedLinks(text).find(({ kind }) => kind === 'item');
    if (early) return { ...createLinkedItem(), name: early.name, ITID: early.info };
    const start = text.indexOf(CODED.opening);
    const end = start < 0 ? -1 : text.indexOf(CODED.closing, start);
    if (end < 0) return createLinkedItem();
    try {
        return decodeItem(text.slice(start + CODED.opening.length, end));
    } catch (error) {
        console.error('Error parsing item link:', error);
        return null;
    }
}

export function getItemNameFromLink(text: string): string | null {
    return parseItemLink(text)?.name ?? null;
}
