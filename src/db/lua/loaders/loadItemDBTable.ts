/*
 * Copies the file's ItemDBNameTbl into LoadedTables, where the item reforms look up ids by name.
 */
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { userName } from '../machine/luaText';

/**
 * The loop would end at a false result, but AddDBItemName returns 1, which counts as true in Lua.
 */
const PASS = 'for name, id in pairs(ItemDBNameTbl) do if not AddDBItemName(name, id) then return end end';

const globals = {
    AddDBItemName(name: unknown, id: number): number {
        LoadedTables.ItemDBNameTbl[String(userName(name))] = id;
        return 1;
    },
};

/** Loads the item ids by the names that other files use. */
export async function loadItemDBTable(path: string): Promise<void> {
    const load = { name: 'loadItemDBTable', path, mountedAs: 'ItemDBNameTbl.lub', globals, pass: PASS };
    await loadLuaTable(load);
}
