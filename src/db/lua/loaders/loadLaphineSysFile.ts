/*
 * Fills LoadedTables.LaphineSysList with exchange boxes. loadLuaTable runs the Lua file and then
 * PASS, which calls the first function in globals to create a box and the second once for each of
 * its source items. Records are written during the run, so an error midway leaves the boxes added
 * until then.
 */
import { findEntry } from '../../findEntry';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { serverName, userName } from '../machine/luaText';

/**
 * A nil or false result ends the whole pass, so both functions have to return something truthy.
 */
const PASS = `
for key, box in pairs(tblLapineDdukddakBox.sources) do
    if not AddLaphineSysItem(key, box.ItemID, box.NeedCount, box.NeedRefineMin, box.NeedRefineMax,
        box.NeedSource_String) then return end
    for _, item in in_order(box.SourceItems) do
        if not AddLaphineSysSourceItem(key, item[1], item[2], item[3]) then return end
    end
end`;

const globals = {
    AddLaphineSysItem(
        key: unknown,
        ItemID: number,
        NeedCount: number,
        NeedRefineMin: number,
        NeedRefineMax: number,
        text: unknown,
    ): number {
        // Replaces a box with the same key and starts with an empty item list, so a repeated load
        // doesn't double the items.
        LoadedTables.LaphineSysList[String(userName(key))] = {
            ItemID,
            NeedCount,
            NeedRefineMin,
            NeedRefineMax,
            SourceItems: [],
            NeedSource_String: serverName(text) ?? '',
        };
        return 1;
    },
    AddLaphineSysSourceItem(key: unknown, name: unknown, count: number, id: number): number {
        const box = findEntry(LoadedTables.LaphineSysList, String(userName(key)));
        if (!box) throw new Error(`box ${userName(key)} was not added`);
        box.SourceItems.push({ name: userName(name) ?? '', count, id });
        return 1;
    },
};

/** Loads the boxes that exchange items for others. */
export async function loadLaphineSysFile(path: string): Promise<void> {
    const load = { name: 'loadLaphineSysFile', path, mountedAs: 'lapineddukddakbox.lub', globals, pass: PASS };
    await loadLuaTable(load);
}
