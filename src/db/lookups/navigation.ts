import { LoadedTables } from '../state/LoadedTables';
import type { NaviRecord } from '../state/worldRecords';

export type NavigationKind = 'ALL' | 'NPC' | 'MOB';

/** A person, monster or map to which the navigation can lead. Monsters have no cell. */
export interface NavigationMatch {
    readonly type: 'NPC' | 'MOB' | 'MAP';
    readonly id: number;
    readonly name: string;
    readonly mapName: string;
    readonly x: number | null;
    readonly y: number | null;
}

const SHORTEST_SEARCH = 2;
const MAX_MATCHES = 50;

const nameOf = (record: NaviRecord) => String(record[4] ?? '');

const readNpc = (record: NaviRecord): NavigationMatch => ({
    type: 'NPC',
    id: record[1] as number,
    name: nameOf(record),
    mapName: record[0] as string,
    x: record[6] as number,
    y: record[7] as number,
});

const readMonster = (record: NaviRecord): NavigationMatch => ({
    type: 'MOB',
    id: record[3] as number,
    name: nameOf(record),
    mapName: record[0] as string,
    x: null,
    y: null,
});

/** Finds people or monsters by a part of their name: at most 50, sorted by name. */
export function searchNavigation(text: string, kind: NavigationKind): NavigationMatch[] {
    if (!text || text.length < SHORTEST_SEARCH) return [];
    const wanted = text.toLowerCase();
    const isMatch = (record: NaviRecord) => nameOf(record).toLowerCase().includes(wanted);
    const matches = [
        ...(kind === 'MOB' ? [] : LoadedTables.Navi_Npc.filter(isMatch).map(readNpc)),
        ...(kind === 'NPC' ? [] : LoadedTables.Navi_Mob.filter(isMatch).map(readMonster)),
    ];
    return matches.sort((a, b) => a.name.localeCompare(b.name)).slice(0, MAX_MATCHES);
}

/** A whole map as a goal, which is reached where the first passage into the map ends. */
export function findNavigationMap(mapName: string, name: string): NavigationMatch {
    const link = LoadedTables.Navi_Link.find((record) => record[8] === mapName);
    const [x, y] = link ? [Number(link[9]), Number(link[10])] : [null, null];
    return { type: 'MAP', id: 0, name, mapName, x, y };
}

export function getNaviLinkTable(): readonly NaviRecord[] {
    return LoadedTables.Navi_Link;
}

export function getNaviLinkDistanceTable(): readonly unknown[] {
    return LoadedTables.Navi_Distance;
}

export function getNaviNpcDistanceTable(): readonly unknown[] {
    return LoadedTables.Navi_NpcDistance;
}
