/*
 * Fills LoadedTables.LaphineUpgList with upgrade boxes. After the Lua file has run, PASS creates
 * each box through the first function in globals and then appends its target items through the
 * second. That order matters, because an item can only join a box that is already in the list.
 * Nothing is undone when a later entry fails.
 */
import { findEntry } from '../../findEntry';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { serverName, userName } from '../machine/luaText';

const PASS = `
for key, box in pairs(tblLapineUpgradeBox.targets) do
    if not AddLaphineUpgradeItem(key, box.ItemID, box.NeedCount, box.NeedRefineMin, box.NeedRefineMax,
        box.NeedSource_String, box.NeedOptionNumMin, box.NotSocketEnchantItem) then return end
    for _, item in in_order(box.TargetItems) do
        if not AddLaphineUpgradeTargetItem(key, item[1], item[2]) then return end
    end
end`;

const globals = {
    AddLaphineUpgradeItem(
        key: unknown,
        ItemID: number,
        NeedCount: number,
        NeedRefineMin: number,
        NeedRefineMax: number,
        text: unknown,
        NeedOptionNumMin: number,
        NotSocketEnchantItem: boolean,
    ): number {
        // Overwrites an earlier box with the same key, including its target items.
        LoadedTables.LaphineUpgList[String(userName(key))] = {
            ItemID,
            NeedCount,
            NeedRefineMin,
            NeedRefineMax,
            NeedOptionNumMin,
            NotSocketEnchantItem,
            TargetItems: [],
            NeedSource_String: serverName(text) ?? '',
        };
        return 1;
    },
    AddLaphineUpgradeTargetItem(key: unknown, name: unknown, id: number): number {
        // The key needs the same conversion as in AddLaphineUpgradeItem, or the box would not be
        // found. Throwing here makes the load end as failed instead of dropping the item silently.
        const box = findEntry(LoadedTables.LaphineUpgList, String(userName(key)));
        if (!box) throw new Error(`box ${userName(key)} was not added`);
        box.TargetItems.push({ name: userName(name) ?? '', id });
        return 1;
    },
};

/** Loads the boxes that improve items. */
export async function loadLaphineUpgFile(path: string): Promise<void> {
    const load = { name: 'loadLaphineUpgFile', path, mountedAs: 'lapineupgradebox.lub', globals, pass: PASS };
    await loadLuaTable(load);
}
