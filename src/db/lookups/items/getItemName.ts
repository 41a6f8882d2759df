import type { ItemSlot } from '../../../network/packets/items/itemRecords';
import { DBState } from '../../state/DBState';
import { LoadedTables } from '../../state/LoadedTables';
import { GEAR_TYPES } from '../../tables/items/ItemTypes';
import { awaitOwnerName } from '../characterNames';
import { type BareItem, BOUND, listOptions } from './ItemEntry';
import { getItemInfo } from './itemInfo';
import { isPetEgg } from './itemRecipes';

export interface ItemNameOptions {
    readonly showItemRefine?: boolean;
    readonly showItemGrade?: boolean;
    readonly showItemSlots?: boolean;
    readonly showItemPrefix?: boolean;
    readonly showItemPostfix?: boolean;
    readonly showItemOptions?: boolean;
    /**
     * Whether to add the cards that have no prefix or postfix, in brackets. For lists from which the player chooses
     * what to give up, because two items can differ in nothing else.
     */
    readonly showAllCards?: boolean;
    /** Whether to write the maker's name without markup. */
    readonly plainText?: boolean;
}

/** An item that a player has forged has this number in place of its first card. */
const FORGED = 255;
/** An item that a player has brewed or named has one of these numbers in place of its first card, and no cards. */
const WITHOUT_CARDS = [254, 65_280];

const MSG_BOUND = 756;
export const GRADE_LETTERS = ['', 'D', 'C', 'B', 'A'];
const MULTIPLIERS = ['', '', 'Double ', 'Triple ', 'Quadruple '];
/** Messages for the strength of a forged item, by the lowest value of its second card. */
const STRENGTHS = [
    [3840, 461],
    [2560, 460],
    [1024, 459],
] as const;
/** Messages for the element of a forged item, by the last digit of its second card. */
const ELEMENTS: Readonly<Record<number, number>> = { 1: 452, 2: 454, 3: 451, 4: 453 };
const NO_ELEMENT = 450;

const MARKUP: Readonly<Record<string, string>> = {
    '&': '&amp;',
    '<': '&lt;',
    '>': '&gt;',
    '"': '&quot;',
    "'": '&#39;',
};

const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (character) => MARKUP[character]);

const message = (id: number | undefined) => (id === undefined ? '' : (LoadedTables.MsgStringTable[id] ?? ''));

/** The maker's name. If it isn't known yet, the server is asked. */
function getOwnerText(owner: number, isPlain: boolean): string {
    const name = DBState.CNameTable[owner];
    if (name === undefined) awaitOwnerName(owner);
    if (isPlain) return name ?? 'Unknown';
    const colour = name === undefined ? 'red' : '#87cefa';
    return `<font color="${colour}" class="owner-${owner}">${escapeMarkup(name ?? 'Unknown')}</font>`;
}

function getForgedText({ card2, card3, card4 }: ItemSlot, isPlain: boolean): string {
    const strength = message(STRENGTHS.find(([least]) => card2 >= least)?.[1]);
    const element = message(ELEMENTS[Math.abs(card2) % 10] ?? NO_ELEMENT);
    return `${strength} ${getOwnerText(card4 * 65_536 + card3, isPlain)}${element} `;
}

/**
 * The texts that cards add before and after the item's name, and the names of those that add none. A card that occurs
 * several times is named once.
 */
function getCardTexts({ card1, card2, card3, card4 }: ItemSlot): Record<'prefix' | 'postfix' | 'others', string> {
    const counts = new Map<number, number>();
    for (const card of [card1, card2, card3, card4]) {
        if (card > BOUND) counts.set(card, (counts.get(card) ?? 0) + 1);
    }
    const texts = { prefix: '', postfix: '', others: '' };
    for (const [card, count] of counts) {
        const { prefixName, isPostfix, identifiedDisplayName } = getItemInfo(card);
        const name = MULTIPLIERS[count] + (prefixName || identifiedDisplayName);
        if (!prefixName) texts.others += ` (${name})`;
        else if (isPostfix) texts.postfix += ` ${name}`;
        else texts.prefix += `${name} `;
    }
    return texts;
}

/**
 * An item's full name, with additions for refining, forging, cards and options. It may contain markup unless
 * `plainText` is set.
 */
export function getItemName(item: BareItem, options: ItemNameOptions = {}): string {
    const { showItemRefine = true, showItemGrade = true, showItemSlots = true, showItemOptions = true } = options;
    const { showItemPrefix = true, showItemPostfix = true, showAllCards = false, plainText = false } = options;
    const info = getItemInfo(item.ITID);
    if (!item.IsIdentified) return info.unidentifiedDisplayName;

    const { RefiningLevel = 0, enchantgrade = 0, slot } = item;
    const grade = showItemGrade ? GRADE_LETTERS[enchantgrade] : '';
    const isForged = slot?.card1 === FORGED;
    const isBound = slot?.card4 === BOUND;
    const cards = slot && !isForged && !WITHOUT_CARDS.includes(slot.card1) ? getCardTexts(slot) : undefined;
    const optionCount = listOptions(item).length;

    let name = RefiningLevel && showItemRefine ? `+${RefiningLevel} ` : '';
    if (grade) name += `[${grade}] `;
    if (isForged) name += getForgedText(slot, plainText);
    if (isBound) name = `${message(MSG_BOUND)} ${name}`;
    if (cards && showItemPrefix) name += cards.prefix;
    name += info.identifiedDisplayName;
    if (cards && showItemPostfix) name += cards.postfix;
    if (Number(info.slotCount) > 0 && showItemSlots && !isForged && !isBound) name += ` [${info.slotCount}]`;
    if (optionCount > 0 && showItemOptions) name += ` [${optionCount} Option]`;
    // The slots of a pet egg describe the pet.
    if (cards && showAllCards && GEAR_TYPES.includes(item.type) && !isPetEgg(Number(item.ITID))) name += cards.others;
    return name;
}
