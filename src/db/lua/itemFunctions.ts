import { findEntry } from '../findEntry';
import { type ItemRecord, ItemTable } from '../tables/ItemTable';
import { plainValue, serverText, serverTexts, userText, userTexts } from './luaText';

const VALUES_PER_ITEM = 8;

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

/**
 * Takes many items at once. For each, the values are its id and the numbers of its lines, then its other fields; the
 * texts are its two names and its lines. Tells whether the texts could be told apart: one with a zero byte of its own
 * looks like two.
 */
function addItems(
    joinedTexts: Uint8Array,
    joinedNames: Uint8Array,
    textCount: number,
    nameCount: number,
    ...values: unknown[]
): boolean {
    const texts = serverTexts(joinedTexts);
    const names = userTexts(joinedNames);
    if (texts.length !== textCount || names.length !== nameCount) return false;
    for (let at = 0, name = 0, text = 0; at < values.length; at += VALUES_PER_ITEM, name += 2) {
        const firstUnidentifiedLine = text + 2;
        const firstIdentifiedLine = firstUnidentifiedLine + (values[at + 1] as number);
        const end = firstIdentifiedLine + (values[at + 2] as number);
        setItem(values[at] as number, {
            unidentifiedDisplayName: texts[text],
            unidentifiedResourceName: names[name],
            identifiedDisplayName: texts[text + 1],
            identifiedResourceName: names[name + 1],
            unidentifiedDescriptionName: texts.slice(firstUnidentifiedLine, firstIdentifiedLine),
            identifiedDescriptionName: texts.slice(firstIdentifiedLine, end),
            slotCount: toValue(values[at + 3]),
            ClassNum: toValue(values[at + 4]),
            EffectID: toValue(values[at + 5]),
            costume: toValue(values[at + 6]),
            PackageID: toValue(values[at + 7]),
        });
        text = end;
    }
    return true;
}

/** What item files and the pass over them call. Files that hand over their items themselves do so one by one. */
export const itemFunctions = {
    AddItems: addItems,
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
