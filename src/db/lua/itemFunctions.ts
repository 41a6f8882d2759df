import { findEntry } from '../findEntry';
import { type ItemRecord, ItemTable } from '../tables/items/ItemTable';
import { BatchFunction, type LuaBatch } from './machine/LuaBatch';
import { plainValue, serverText, serverTexts, userText, userTexts } from './machine/luaText';

/** Numbers as a rule, but kept as the file gives them. */
const toValue = (value: unknown) => plainValue(value) as number;

function setItem(id: number, description: ItemRecord): void {
    const item = findEntry(ItemTable, id);
    if (item) Object.assign(item, description);
    else ItemTable[id] = description;
}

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

const setValue =
    (field: 'EffectID' | 'costume' | 'PackageID') =>
    (id: number, value: unknown): number => {
        findItem(id)[field] = toValue(value);
        return 1;
    };

/** Names files, unlike the other texts of the items, which players read. */
let resourceNames: LuaBatch | undefined;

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

/** What item files and the pass over them call. Files that hand over their items themselves do so one by one. */
export const itemFunctions = {
    SetItemResources: new BatchFunction((batch) => {
        resourceNames = batch.decode(userTexts);
    }),
    AddItems: new BatchFunction((batch) => addItems(batch.decode(serverTexts), resourceNames!)),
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
