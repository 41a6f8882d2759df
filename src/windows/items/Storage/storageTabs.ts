import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';

export const TAB = { ITEM: 0, KAFRA: 1, ARMOR: 2, ARMS: 3, AMMO: 4, CARD: 5, ETC: 6 } as const;

interface StorageTab {
    readonly tabClass: string;
    readonly filterClass: string;
    readonly title: string;
    /** The Korean word for the tab in the file names of its filter button's pictures, in the Korean code page. */
    readonly word: string;
    readonly types: readonly number[];
}

const { HEALING, USABLE, DELAYCONSUME, CASH, ARMOR, SHADOWGEAR, PETEGG, WEAPON, PETARMOR, AMMO, CARD } = ItemTypes;

const tab = (tabClass: string, filter: string, title: string, word: string, types: number[]): StorageTab => ({
    tabClass,
    filterClass: `filter-${filter}`,
    title,
    word,
    types,
});

/** The storage's tabs, in the order of their numbers. The last one is for all item types that no other tab has. */
export const STORAGE_TABS: readonly StorageTab[] = [
    tab('item', 'use', 'Use', '\xBC\xD2\xBA\xF1', [HEALING, USABLE, DELAYCONSUME]), // 소비
    tab('kafra', 'kafra', 'Cash', '\xC4\xB3\xBD\xC3', [CASH]), // 캐시
    tab('armor', 'armor', 'Armor', '\xC0\xC7\xBB\xF3', [ARMOR, SHADOWGEAR, PETEGG]), // 의상
    tab('arms', 'arms', 'Weapon', '\xB9\xAB\xB1\xE2', [WEAPON, PETARMOR]), // 무기
    tab('ammo', 'ammo', 'Ammo', '\xC5\xF5\xBB\xE7\xC3\xBC', [AMMO]), // 투사체
    tab('card', 'card', 'Card', '\xC4\xAB\xB5\xE5', [CARD]), // 카드
    tab('etc', 'etc', 'Etc', '\xB1\xE2\xC5\xB8', []), // 기타
];

export function findStorageTab({ type }: ItemEntry): number {
    const found = STORAGE_TABS.findIndex(({ types }) => types.includes(type));
    return found < 0 ? TAB.ETC : found;
}

const getPlainName = (entry: ItemEntry) => getItemName(entry, { plainText: true });

export const matchesSearch = (entry: ItemEntry, text: string): boolean =>
    getPlainName(entry).toLowerCase().includes(text.toLowerCase());

/** Sorts by name for "UPGRADE", and the other way round for "DOWNGRADE". Entries with equal names keep their order. */
export function sortEntries(entries: readonly ItemEntry[], order: string): readonly ItemEntry[] {
    if (order !== 'UPGRADE' && order !== 'DOWNGRADE') return entries;
    const sign = order === 'UPGRADE' ? 1 : -1;
    const { compare } = new Intl.Collator();
    return entries
        .map((entry) => ({ entry, name: getPlainName(entry) }))
        .sort((a, b) => sign * compare(a.name, b.name))
        .map(({ entry }) => entry);
}
