/*
 * Copies the names in title_tbl to LoadedTables.TitleTable by their ids. Titles from earlier loads
 * stay unless the same id comes again, and a nil title_tbl adds nothing.
 */
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { serverText } from '../machine/luaText';

const PASS = 'for id, name in pairs(title_tbl or {}) do if not AddTitle(id, name) then return end end';

const globals = {
    AddTitle(id: number, name: unknown): number {
        LoadedTables.TitleTable[id] = serverText(name);
        return 1;
    },
};

/** Loads the titles that characters can have. */
export async function loadTitleTable(path: string): Promise<void> {
    await loadLuaTable({ name: 'loadTitleTable', path, globals, pass: PASS });
}
