import { findEntry } from '../findEntry';
import { LoadedTables } from '../state/LoadedTables';
import type { MapRecord, MapSignboards, SignboardRecord } from '../state/worldRecords';
import { MapInfo, type MapInfoRecord } from '../tables/world/MapInfo';
import { MonsterNameTable } from '../tables/world/MonsterNameTable';
import { TownInfoTable, type TownMarker } from '../tables/world/TownInfoTable';
import { getMessage } from './messages';

const MSG_UNKNOWN_MAP = 187;

const toWorldFile = (mapName: string) => mapName.replace('.gat', '.rsw');

/** The record of a map by the name of its world or altitude file. */
export function getMap(mapName: string): MapRecord | null {
    return LoadedTables.MapTable[toWorldFile(mapName)] ?? null;
}

export function getMapName(mapName: string | null | undefined, fallback?: string): string {
    return (mapName && getMap(mapName)?.name) || (fallback ?? getMessage(MSG_UNKNOWN_MAP));
}

/** Whether a map is indoors; -1 without a name. */
export function isIndoor(mapName?: string): boolean | -1 {
    if (!mapName) return -1;
    return LoadedTables.MapTable[mapName.replace(/\.gat$/, '.rsw')]?.indoor ?? false;
}

export function getMapInfo(worldFile: string): MapInfoRecord | null {
    return findEntry(MapInfo, worldFile) ?? null;
}

/** The shops and services of a town, by its map's name without extension. */
export function getTownInfo(mapName: string): TownMarker[] | null {
    return findEntry(TownInfoTable, mapName) ?? null;
}

export function getMonsterName(monsterId: number, otherName = 'Unknown'): string {
    return findEntry(MonsterNameTable, monsterId) ?? otherName;
}

export function getAllSignboardsForMap(mapName: string): MapSignboards | null {
    return LoadedTables.SignboardIndex[mapName] ?? null;
}

/** A signboard near a cell, at most `tolerance` cells away in each direction. */
export function findSignboard(mapName: string, x: number, y: number, tolerance = 1): SignboardRecord | null {
    const columns = getAllSignboardsForMap(mapName);
    if (!columns) return null;
    for (const [boardX, column] of Object.entries(columns)) {
        if (Math.abs(Number(boardX) - x) > tolerance) continue;
        const boardY = Object.keys(column).find((key) => Math.abs(Number(key) - y) <= tolerance);
        if (boardY !== undefined) return column[Number(boardY)];
    }
    return null;
}

export function getTranslatedSignBoard(text: string): string {
    return LoadedTables.SignBoardData[text] || text;
}
