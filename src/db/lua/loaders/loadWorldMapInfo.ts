/*
 * Rebuilds WorldMapList from three Lua files. All of them run before the old list is emptied; then
 * PASS adds a picture for each world, followed by its main maps and its dungeons. AddMapToWorld
 * finds the picture through the name of the world's main table, which createGlobals remembers for
 * the length of one load.
 */
import { WorldMapList, type WorldMapPicture } from '../../tables/world/WorldMapList';
import { fetchLuaSource, readTogether, runPass, runSources, setGlobals, takeTurn } from '../luaLoads';
import { serverText, userText } from '../machine/luaText';

const FILES = ['worldviewdata_language.lub', 'worldviewdata_list.lub', 'worldviewdata_table.lub'];
const LAST_EPISODE = 99;

/**
 * Main maps are sent with type 0 and their file name, dungeons with type 1 and no file name.
 * Dungeons come second because they take their id from a main map. They are also sent under
 * main_table, as the picture is stored by that name.
 */
const PASS = `
for _, world in in_order(World_List or {}) do
    local name, main_table, dungeon_table, background = world[1], world[2], world[3], world[4]
    if not AddWorldMapCategory(background, name, main_table) then return end
    for _, map in in_order(main_table and _G[main_table] or {}) do
        if not AddMapToWorld(map[1], main_table, map[2], map[3], map[4], map[5], map[6], map[7] or '', map[8] or 0, 0)
            then return end
    end
    for _, map in in_order(dungeon_table and _G[dungeon_table] or {}) do
        if not AddMapToWorld(map[1], main_table, '', map[2], map[3], map[4], map[5], map[6], map[7], 1)
            then return end
    end
end`;

/** Creates the functions that fill the list of pictures. They remember the Lua table from which each picture came. */
function createGlobals() {
    const pictures = new Map<string, WorldMapPicture>();
    return {
        AddWorldMapCategory(background: unknown, name: unknown, tableName: unknown): number {
            const table = userText(tableName);
            // A world without a background uses its table's name as its id.
            const id = userText(background) || table;
            const picture = { id, ep_from: 0, ep_to: LAST_EPISODE, name: serverText(name), maps: [] };
            WorldMapList.push(picture);
            pictures.set(table, picture);
            return 1;
        },
        AddMapToWorld(index: number, tableName: unknown, mapFile: unknown, ...rest: unknown[]): number {
            // The corners become a size: left 100 and right 160 give a width of 60, top 50 and
            // bottom 90 a height of 40.
            const [left, top, right, bottom] = rest as number[];
            const [name, level, type] = rest.slice(4);
            const maps = pictures.get(userText(tableName))?.maps;
            // A dungeon takes the id of the main map with the same index, or an empty one if there
            // is none. For a main map, 'Prontera.RSW' becomes 'prontera'.
            const id =
                type === 1
                    ? (maps?.find((map) => map.type === 0 && map.index === index)?.id ?? '')
                    : userText(mapFile)
                          .toLowerCase()
                          .replace(/\.(rsw|gat)$/, '');
            maps?.push({
                index,
                id,
                ep_from: 0,
                ep_to: LAST_EPISODE,
                name: serverText(name),
                top,
                left,
                width: right - left,
                height: bottom - top,
                moblevel: level instanceof Uint8Array ? serverText(level) : '',
                type: type as number,
            });
            return 1;
        },
    };
}

/** Loads the pictures of the world map and the maps on them, which replace the built-in ones. */
export async function loadWorldMapInfo(folder: string): Promise<void> {
    const base = folder.endsWith('/') ? folder : `${folder}/`;
    const sources = FILES.map((name) => fetchLuaSource(base + name, name));
    await takeTurn(async (machine) => {
        const codes = await readTogether('loadWorldMapInfo', sources);
        if (!codes) return;
        try {
            setGlobals(machine, createGlobals());
            await runSources(
                machine,
                FILES.map((name, i) => ({ name, code: codes[i] })),
            );
            // Emptied in place, because other modules hold the same array. If a file fails, this
            // line isn't reached and the old list stays; an error in PASS leaves a partly filled
            // one.
            WorldMapList.length = 0;
            await runPass(machine, PASS);
        } catch (error) {
            console.error('[loadWorldMapInfo] Lua Error:', error);
        }
    });
}
