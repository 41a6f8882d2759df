/*
 * Stores the items that Lua code describes in ItemTable. They arrive in batches of many items or
 * through separate calls for each item, line and value. With batches, SetItemResources has to run
 * before AddItems, which takes the picture names from the batch kept in resourceNames. With
 * separate calls, AddItem has to come first, because the others change a record that must exist.
 */
import { findEntry } from '../findEntry';
import { type ItemRecord, ItemTable } from '../tables/items/ItemTable';
import { BatchFunction, type LuaBatch } from './machine/LuaBatch';
import { plainValue, serverText, serverTexts, userText, userTexts } from './machine/luaText';

/** Keeps a value as the file has it. It is usually a number. */
const toValue = (value: unknown) => plainValue(value) as number;

/**
 * A known item is changed in place, so it keeps the fields that the description doesn't mention.
 */
function setItem(id: number, description: ItemRecord): void {
    const item = findEntry(ItemTable, id);
    if (item) Object.assign(item, description);
    else ItemTable[id] = description;
}

/**
 * Throws for an unknown id, so a line or value that comes before its item isn't lost silently.
 */
function findItem(id: number): ItemRecord {
    const item = findEntry(ItemTable, id);
    if (!item) throw new Error(`item ${id} was not added`);
    return item;
}

const addLineTo =
    (list: 'unidentifiedDescriptionName' | 'identifiedDescriptionName') =>
    (id: number, line: unknown): number => {
        const lines = findItem(id)[list];
        if (!Array.isArray(lines)) throw new Error(`item ${id} was not added`);
        lines.push(serverText(line));
        return 1;
    };

/**
 * AddItem sets these fields to null, and they stay so unless one of these functions follows.
 */
const setValue =
    (field: 'EffectID' | 'costume' | 'PackageID') =>
    (id: number, value: unknown): number => {
        findItem(id)[field] = toValue(value);
        return 1;
    };

/** The names of the items' picture files. They need another code page than the texts for players. */
let resourceNames: LuaBatch | undefined;

/**
 * The fields are read from top to bottom, so their order here is the format of the batches and
 * must match the Lua code that fills them. Each list of lines has its length in front. An item
 * with 2 unidentified and 3 identified lines takes 8 + 1 + 2 + 1 + 3 = 15 values from fields and 2
 * from resources.
 */
function addItems(fields: LuaBatch, resources: LuaBatch): void {
    while (!fields.isAtEnd) {
        const id = fields.read() as number;
        setItem(id, {
            unidentifiedDisplayName: fields.readText(),
            unidentifiedResourceName: resources.readText(),
            identifiedDisplayName: fields.readText(),
            identifiedResourceName: resources.readText(),
            slotCount: fields.read() as number,
            ClassNum: fields.read() as number,
            EffectID: fields.read() as number | null,
            costume: fields.read() as number | null,
            PackageID: fields.read() as number | null,
            unidentifiedDescriptionName: fields.readTexts(),
            identifiedDescriptionName: fields.readTexts(),
        });
    }
}

/**
 * The functions that item files, or the code run after them, call. Some files call them for each item by themselves.
 */
export const itemFunctions = {
    SetItemResources: new BatchFunction((batch) => {
        // Kept for the AddItems call that follows, which reads two names from it for each item.
        resourceNames = batch.decode(userTexts);
    }),
    AddItems: new BatchFunction((batch) => addItems(batch.decode(serverTexts), resourceNames!)),
    // The lists of lines start empty, so adding an item again replaces its old lines instead of
    // appending to them.
    AddItem(id: number, ...fields: unknown[]): number {
        const [unidentifiedName, unidentifiedResource, name, resource, slotCount, classNumber] = fields;
        setItem(id, {
            unidentifiedDisplayName: serverText(unidentifiedName),
            unidentifiedResourceName: userText(unidentifiedResource),
            identifiedDisplayName: serverText(name),
            identifiedResourceName: userText(resource),
            unidentifiedDescriptionName: [],
            identifiedDescriptionName: [],
            slotCount: toValue(slotCount),
            ClassNum: toValue(classNumber),
            EffectID: null,
            costume: null,
            PackageID: null,
        });
        return 1;
    },
    AddItemUnidentifiedDesc: addLineTo('unidentifiedDescriptionName'),
    AddItemIdentifiedDesc: addLineTo('identifiedDescriptionName'),
    AddItemEffectInfo: setValue('EffectID'),
    AddItemIsCostume: setValue('costume'),
    AddItemPackageID: setValue('PackageID'),
};
