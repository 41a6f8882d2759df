/*
 * Copies signboard texts and their translations into LoadedTables.SignBoardData, with the text as
 * the key. Entries join those already there, and a text that occurs again gets the newer
 * translation.
 */
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { serverName } from '../machine/luaText';

const PASS =
    'for text, translation in pairs(SignBoardData) do if not AddSignBoardData(text, translation) then return end end';

const globals = {
    AddSignBoardData(text: unknown, translation: unknown): number {
        Object.assign(LoadedTables.SignBoardData, { [String(serverName(text))]: serverName(translation) });
        return 1;
    },
};

/** Loads the translations of the signboards' texts. */
export async function loadSignBoardData(path: string): Promise<void> {
    await loadLuaTable({ name: 'loadSignBoardData', path, mountedAs: 'Sign_Data.lub', globals, pass: PASS });
}
