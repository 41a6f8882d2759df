/*
 * Holds the navigation data as Lua text, keyed by archive path. The tables refer to each other by
 * map name and link number: link 1 leads from the meadow to the orchard, links 2 and 3 lead back,
 * and the distance table lists them under the map they start from. A new map needs its row in
 * Navi_Map and, with the ending .rsw, in mapInfo, where its display name is repeated.
 */
import { LUA_FOLDER } from '../archiveFolders';

/**
 * inFile('map') gives the path ending in navigation\navi_map_krpri.lub.
 */
const inFile = (name: string) => `${LUA_FOLDER}\\navigation\\navi_${name}_krpri.lub`;

/** Lua tables for the navigation, by their file: the NPCs of the practice server and the connections of its maps. */
export const navigationTables: Readonly<Record<string, string>> = {
    [inFile('map')]: `Navi_Map = {
    { "new_zone01", "Hearth Meadow", 5001, 88, 88 },
    { "new_zone03", "Old Orchard", 5001, 48, 48 },
}`,
    [inFile('npc')]: `Navi_Npc = {
    { "new_zone01", 1, 101, 46, "Miller", "", 50, 51 },
    { "new_zone01", 2, 101, 105, "Guide", "", 42, 44 },
    { "new_zone01", 3, 101, 112, "Storekeeper", "", 45, 49 },
    { "new_zone03", 4, 101, 83, "Old Orchard Gardener", "", 20, 26 },
}`,
    [inFile('mob')]: 'Navi_Mob = { { "new_zone01", 1, 300, 1002, "Thistleback", "", 1, 0 } }',
    [inFile('link')]: `Navi_Link = {
    { "new_zone01", 1, 200, 45, "To the orchard", "", 44, 19, "new_zone03", 24, 33 },
    { "new_zone03", 2, 200, 45, "To the meadow", "", 24, 37, "new_zone01", 44, 23 },
    { "new_zone03", 3, 200, 45, "The long way round", "", 24, 12, "new_zone01", 44, 44 },
}`,
    [inFile('linkdistance')]: `Navi_Distance = {
    "new_zone01", 1, { { 1, { "new_zone03", 1, 1 } } },
    "new_zone03", 2, { { 2, { "new_zone01", 1, 1 } }, { 3, { "new_zone01", 1, 20 } } },
}`,
    [inFile('npcdistance')]: 'Navi_NpcDistance = {}',
    'System\\mapInfo.lub': `
local maps = {
    ["new_zone01.rsw"] = { "Hearth Meadow", "Where every road begins" },
    ["new_zone03.rsw"] = { "Old Orchard", "South of the meadow" },
}
function main()
    for file, names in pairs(maps) do
        AddMapDisplayName(file, names[1], true)
        AddMapSignName(file, names[2], names[1])
        AddMapBackgroundBmp(file, "field")
    end
end`,
};
