/*
 * Fills MapInfo with display names, banners and background images, then copies the display names
 * to the map records that ensureMap returns. The Lua file does the passing itself: its main()
 * calls the functions in globals.
 */
import { ensureMap } from '../../ensureMap';
import { findEntry } from '../../findEntry';
import { MapInfo, type MapInfoRecord } from '../../tables/world/MapInfo';
import { loadLuaTable } from '../luaLoads';
import { serverText, userText } from '../machine/luaText';

/**
 * Keeps an absent title as null, so that it doesn't become text.
 */
const textOf = (value: unknown) => (value === null || value === undefined ? null : serverText(value));

function findMap(name: unknown): MapInfoRecord {
    const map = findEntry(MapInfo as Record<string, MapInfoRecord | undefined>, userText(name));
    if (!map) throw new Error(`map ${userText(name)} has no display name`);
    return map;
}

const globals = {
    AddMapDisplayName(map: unknown, name: unknown, notifyEnter: boolean): number {
        // Starts a fresh record without banner or background, so this call has to come before the
        // other two for the same map.
        const record = { displayName: serverText(name), notifyEnter, signName: null, backgroundBmp: null };
        MapInfo[userText(map)] = record;
        return 1;
    },
    AddMapSignName(map: unknown, subTitle: unknown, mainTitle: unknown): number {
        findMap(map).signName = { subTitle: textOf(subTitle), mainTitle: textOf(mainTitle) };
        return 1;
    },
    AddMapBackgroundBmp(map: unknown, image: unknown): number {
        // An empty image name becomes 'field'.
        findMap(map).backgroundBmp = userText(image) || 'field';
        return 1;
    },
    main: undefined,
};

/** Gives the maps the names from the game's map information. */
function renameMaps(): void {
    for (const [worldFile, info] of Object.entries(MapInfo)) {
        if (info) ensureMap(worldFile).name = info.displayName;
    }
}

/** Loads the maps' names and banners. Returns whether the file exists, even if it has errors. */
export async function loadMapTbl(path: string): Promise<boolean> {
    const end = await loadLuaTable({ name: 'loadMapTbl', path, globals, pass: 'main()' });
    // After an error the records added until then stay in MapInfo, but no names are copied.
    if (end === 'loaded') renameMaps();
    return end !== 'missing';
}
