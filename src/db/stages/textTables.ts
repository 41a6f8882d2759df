/*
 * Describes the game's text files as data: each entry pairs a path and field count with a callback
 * that stores one record. The lists do no reading themselves; a loader is expected to split a file
 * and call `onRecord` for each record. The callbacks write into the shared item, map and quest
 * records or into `LoadedTables`, creating missing entries on the way. Item tables each fill a
 * different field of the same record, so their results add up.
 */
import { ensureEntry } from '../ensureEntry';
import { ensureItem } from '../ensureItem';
import { ensureMap } from '../ensureMap';
import type { RecordListener } from '../loaders/loadTxtTable';
import { createUnknownQuest } from '../lookups/contents';
import { LoadedTables } from '../state/LoadedTables';
import type { ItemRecord } from '../tables/items/ItemTable';
import { SKID } from '../tables/skills/SKID';

export interface TextTable {
    readonly path: string;
    readonly fieldCount: number;
    readonly onRecord: RecordListener;
    /** Whether the table has texts for players. Other tables have ids and names of files. */
    readonly isServerText: boolean;
    readonly separator?: string;
}

type SetItemField = (item: ItemRecord, value: string) => void;

/**
 * Both fields arrive as text: the item's id and one value. The record number is ignored, because
 * the id alone decides which item `setField` changes.
 */
const itemTable = (path: string, isServerText: boolean, setField: SetItemField): TextTable => ({
    path,
    fieldCount: 2,
    isServerText,
    onRecord: (_index, itemId, value) => setField(ensureItem(itemId), value),
});

const lineList = (path: string, listName: 'JokeList' | 'ScreamList'): TextTable => ({
    path,
    separator: '\t',
    fieldCount: 1,
    isServerText: true,
    // The record's number is its position in the list, so loading the file again overwrites lines
    // instead of appending them. The list is looked up on each call because loaders may replace
    // it.
    onRecord: (index, line) => {
        LoadedTables[listName][index] = line;
    },
});

const toName = (text: string) => text.replaceAll('_', ' ');

function addSkillDescription(_index: number, skillName: string, description: string): void {
    const skillId = SKID[skillName as keyof typeof SKID];
    // Names without an id in `SKID` are skipped. The comparison with undefined, rather than a test
    // for truth, would also let an id of 0 through.
    if (skillId !== undefined) LoadedTables.SkillDescriptionTable[skillId] = description.replace('\r\n', '\n');
}

function addQuest(_index: number, questId: string, ...texts: string[]): void {
    const [Title, Group, Image, description, Summary] = texts;
    // Starts from a complete unknown quest, so fields that this table lacks still have values. The
    // assignment below then replaces just the five text fields and keeps the rest of an existing
    // record.
    const quest = ensureEntry(LoadedTables.QuestTable, questId, createUnknownQuest);
    Object.assign(quest, { Title, Group, Image, Description: description.split('\n'), Summary });
}

function addFog(_index: number, map: string, near: string, far: string, colour: string, factor: string): void {
    // The colour is hexadecimal with red in the highest byte: ff8000 gives 255, 128 and 0, stored
    // as 1, about 0.5 and 0. Text that can't be parsed gives NaN, which the shifts turn into
    // black.
    const rgb = Number.parseInt(colour, 16);
    ensureMap(map).fog = {
        near: Number.parseFloat(near),
        far: Number.parseFloat(far),
        color: [(rgb >> 16) & 0xff, (rgb >> 8) & 0xff, rgb & 0xff].map((channel) => channel / 255),
        factor: Number.parseFloat(factor),
    };
}

/** Tables for clients without Lua files. */
export const tablesWithoutLua: readonly TextTable[] = [
    itemTable('data/num2itemdisplaynametable.txt', true, (item, name) => {
        item.unidentifiedDisplayName = toName(name);
    }),
    itemTable('data/num2itemresnametable.txt', false, (item, name) => {
        item.unidentifiedResourceName = name;
    }),
    itemTable('data/num2itemdesctable.txt', true, (item, text) => {
        item.unidentifiedDescriptionName = text.split('\n');
    }),
    itemTable('data/idnum2itemdisplaynametable.txt', true, (item, name) => {
        item.identifiedDisplayName = toName(name);
    }),
    itemTable('data/idnum2itemresnametable.txt', false, (item, name) => {
        item.identifiedResourceName = name;
    }),
    itemTable('data/idnum2itemdesctable.txt', true, (item, text) => {
        item.identifiedDescriptionName = text.split('\n');
    }),
    itemTable('data/itemslotcounttable.txt', false, (item, count) => {
        item.slotCount = count;
    }),
    { path: 'data/skilldesctable.txt', fieldCount: 2, isServerText: true, onRecord: addSkillDescription },
    { path: 'data/questid2display.txt', fieldCount: 6, isServerText: true, onRecord: addQuest },
];

/** Tables for all clients. */
export const commonTables: readonly TextTable[] = [
    itemTable('data/metalprocessitemlist.txt', true, (item, text) => {
        item.processitemlist = text.split('\n');
    }),
    itemTable('data/num2cardillustnametable.txt', false, (item, name) => {
        item.illustResourcesName = name;
    }),
    itemTable('data/cardprefixnametable.txt', true, (item, name) => {
        item.prefixName = name;
    }),
    {
        path: 'data/cardpostfixnametable.txt',
        fieldCount: 1,
        isServerText: true,
        onRecord: (_index, itemId) => {
            ensureItem(itemId).isPostfix = true;
        },
    },
    { path: 'data/fogparametertable.txt', fieldCount: 5, isServerText: false, onRecord: addFog },
    {
        path: 'data/indoorrswtable.txt',
        fieldCount: 1,
        isServerText: false,
        onRecord: (_index, map) => {
            // Maps are keyed by their world file, so "prontera.gat" in the table must become
            // "prontera.rsw" to reach the same record.
            ensureMap(map.replace('.gat', '.rsw')).indoor = true;
        },
    },
    lineList('data/ba_frostjoke.txt', 'JokeList'),
    lineList('data/dc_scream.txt', 'ScreamList'),
];

export const buyingStoreItems: TextTable = {
    path: 'data/buyingstoreitemlist.txt',
    fieldCount: 1,
    isServerText: false,
    onRecord: (_index, itemId) => {
        // This appends, so loading the table twice would leave every id in the list twice.
        LoadedTables.BuyingStoreItemList.push(Number.parseInt(itemId, 10));
    },
};
