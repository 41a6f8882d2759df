import { TownInfoTable } from '../../tables/world/TownInfoTable';
import { loadLuaTable } from '../luaLoads';
import { serverText, userText } from '../machine/luaText';

/** Loads the markers of shops and services in towns. They replace all earlier markers of the same town. */
export async function loadTownInfoFile(path: string): Promise<void> {
    const towns = new Set<string>();
    const AddTownInfo = (town: unknown, name: unknown, X: number, Y: number, Type: number): void => {
        const map = userText(town);
        if (!towns.has(map)) TownInfoTable[map] = [];
        towns.add(map);
        TownInfoTable[map]!.push({ Name: serverText(name), X, Y, Type });
    };
    const globals = { AddTownInfo, main: undefined };
    await loadLuaTable({ name: 'loadTownInfoFile', path, globals, pass: 'main()' });
}
