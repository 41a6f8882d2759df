/*
 * Loads item reforms and the list of reforms for each item. PASS first adds each reform, then its
 * information texts and materials, and at the end links items to reform ids. Items are named by
 * their database names, which are turned into ids through LoadedTables.ItemDBNameTbl while the
 * file loads.
 */
import { findEntry } from '../../findEntry';
import { createTable } from '../../state/createTable';
import type { ReformRecord } from '../../state/itemRecords';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { serverName, userName } from '../machine/luaText';

/**
 * AddReformInfo has to come first for each id, because the functions for texts and materials throw
 * if the reform doesn't exist. Reform ids are read with in_order, since pairs promises no order.
 */
const PASS = `
for id, info in pairs(ReformInfo) do
    if not AddReformInfo(id, info.BaseItem, info.ResultItem, info.NeedRefineMin, info.NeedRefineMax,
        info.NeedOptionNumMin, info.IsEmptySocket, info.ChangeRefineValue, info.RandomOptionCode,
        info.PreserveSocketItem, info.PreserveGrade) then return end
    if type(info.InformationString) == 'table' then
        for _, text in pairs(info.InformationString) do
            if not ReformInfoAddInformationString(id, text) then return end
        end
    end
    if type(info.Material) == 'table' then
        for name, amount in pairs(info.Material) do
            if not ReformInfoAddMaterial(id, name, amount) then return end
        end
    end
end
for item, ids in pairs(ReformItemList) do
    for _, id in in_order(ids) do
        if not AddReformItem(item, id) then return end
    end
end`;

/**
 * Undefined for a missing name as well as for one that isn't in the table. The result is stored in
 * the reform, so names loaded later don't change it.
 */
function idOf(itemName: string | null): number | undefined {
    return itemName === null ? undefined : findEntry(LoadedTables.ItemDBNameTbl, itemName);
}

function findReform(id: number): ReformRecord {
    const reform = findEntry(LoadedTables.ItemReformTable.ReformInfo, id);
    if (!reform) throw new Error(`reform ${id} was not added`);
    return reform;
}

const globals = {
    AddReformInfo(id: number, baseItem: unknown, resultItem: unknown, ...rest: unknown[]): number {
        const [BaseItem, ResultItem] = [userName(baseItem), userName(resultItem)];
        // The order is that of the arguments in PASS, from NeedRefineMin on. A change in one place
        // needs the same change in the other.
        const [refineMin, refineMax, optionNumMin, isEmptySocket, changeRefine, optionCode, keepSocket, keepGrade] =
            rest;
        // A reform that is loaded again gets a new record with empty lists, so its materials and
        // texts aren't doubled.
        LoadedTables.ItemReformTable.ReformInfo[id] = {
            BaseItem,
            BaseItemId: idOf(BaseItem),
            ResultItem,
            ResultItemId: idOf(ResultItem),
            NeedRefineMin: refineMin as number,
            NeedRefineMax: refineMax as number,
            NeedOptionNumMin: optionNumMin as number,
            IsEmptySocket: isEmptySocket as boolean,
            ChangeRefineValue: changeRefine as number,
            RandomOptionCode: userName(optionCode),
            PreserveSocketItem: keepSocket as boolean,
            PreserveGrade: keepGrade as boolean,
            Materials: [],
            InformationString: [],
        };
        return 1;
    },
    ReformInfoAddInformationString(id: number, text: unknown): number {
        findReform(id).InformationString.push(serverName(text));
        return 1;
    },
    ReformInfoAddMaterial(id: number, name: unknown, amount: number): number {
        const Material = userName(name);
        // The name is kept next to the id, so a material with an unknown name is still listed,
        // with an undefined id.
        findReform(id).Materials.push({ Material, Amount: amount, MaterialItemID: idOf(Material) });
        return 1;
    },
};

/**
 * Creates the function that adds reforms to an item's list. The first call for an item in each load replaces its old
 * list.
 */
function createListFunction() {
    // Holds the lists of one load. For reforms 3 and 5 of an item, the first call stores the new
    // list [3], and the second adds 5 to that same list. Items that the file doesn't mention keep
    // the lists they had.
    const lists = createTable<number[]>();
    return (item: unknown, id: number): number => {
        const name = String(userName(item));
        lists[name] ??= [];
        lists[name].push(id);
        LoadedTables.ItemReformTable.ReformItemList[name] = lists[name];
        return 1;
    };
}

/** Loads the items that other items can be turned into. The items' database names must be loaded before. */
export async function loadItemReformFile(path: string): Promise<void> {
    const load = { name: 'loadItemReformFile', path, mountedAs: 'ItemReformSystem.lub', pass: PASS };
    // The function is created anew for each load, because its lists must start empty.
    await loadLuaTable({ ...load, globals: { ...globals, AddReformItem: createListFunction() } });
}
