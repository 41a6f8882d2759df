/*
 * Collects the signboards of a Lua list in an array and then indexes them by map, x and y. The new
 * index replaces LoadedTables.SignboardIndex only after the whole list has been read, so an error
 * keeps the earlier signs.
 */
import { createTable } from '../../state/createTable';
import { LoadedTables } from '../../state/LoadedTables';
import type { MapSignboards, SignboardRecord } from '../../state/worldRecords';
import { loadLuaTable } from '../luaLoads';
import { serverName, userName } from '../machine/luaText';

const PASS = `
for _, sign in pairs(SignBoardList) do
    if not AddSignBoard(sign[1], sign[2], sign[3], sign[4], sign[5], sign[6], sign[7] or '', sign[8] or '')
        then return end
end`;

function indexSigns(signs: readonly SignboardRecord[]): Record<string, MapSignboards> {
    const index = createTable<MapSignboards>();
    for (const sign of signs) {
        const map = String(sign.mapname);
        index[map] ??= {};
        index[map][sign.x] ??= {};
        // A sign at x 150 and y 120 on prontera is stored at index.prontera[150][120]. A second
        // sign on the same cell replaces the first.
        index[map][sign.x][sign.y] = sign;
    }
    return index;
}

/** Loads the signboards on the maps, which replace all earlier ones. */
export async function loadSignBoardList(path: string): Promise<void> {
    const signs: SignboardRecord[] = [];
    // Created anew for each load, so that it fills this load's own array.
    const AddSignBoard = (map: unknown, x: number, y: number, height: number, type: number, ...texts: unknown[]) => {
        const [icon, description, color] = texts;
        signs.push({
            mapname: userName(map),
            x,
            y,
            height,
            type,
            icon_location: userName(icon),
            description: serverName(description),
            color: userName(color),
        });
        return 1;
    };
    const load = { name: 'loadSignBoardList', path, mountedAs: 'SignBoardList.lub', pass: PASS };
    const end = await loadLuaTable({ ...load, globals: { AddSignBoard } });
    if (end === 'loaded') LoadedTables.SignboardIndex = indexSigns(signs);
}
