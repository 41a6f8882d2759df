import { MinHeap } from '../../../core/MinHeap';
import { getNaviLinkDistanceTable, getNaviLinkTable } from '../../../db/lookups/navigation';
import type { NaviRecord } from '../../../db/state/worldRecords';
import type { MapWarp } from '../../../worker/route/findRoute';
import { withoutGat } from '../mapNames';

const LINK_VALUES = 11;
const PASSAGE = 200;

/** A map of a route, with the cell to walk to there: the link to the next map, or on the last map the target. */
interface RouteHop {
    readonly map: string;
    readonly x: number;
    readonly y: number;
    readonly warpId?: number;
}

interface MapLink extends MapWarp {
    readonly id: number;
    readonly type: number;
    readonly srcMap: string;
    readonly destMap: string;
}

interface Edge {
    readonly distance: number;
    readonly warpId: number;
    readonly hopCount: number;
}

/** A map that at least one link leaves. */
interface MapNode {
    readonly name: string;
    /**
     * The map's place in the game's tables. Of two maps that are equally near, the search takes the earlier one first.
     */
    readonly order: number;
    readonly links: Map<number, MapLink>;
    readonly edges: Map<string, Edge>;
}

type Graph = ReadonlyMap<string, MapNode>;

/** The best known way to a map. */
interface Visit {
    readonly node: MapNode;
    readonly hops: number;
    readonly distance: number;
    readonly from?: { readonly visit: Visit; readonly link: MapLink };
}

const isList = (value: unknown, length: number): value is readonly unknown[] =>
    Array.isArray(value) && value.length >= length;

const readLink = (record: NaviRecord): MapLink => ({
    srcMap: String(record[0] ?? ''),
    id: Number(record[1]),
    type: Number(record[2]),
    srcX: Number(record[6]),
    srcY: Number(record[7]),
    destMap: String(record[8] ?? ''),
    destX: Number(record[9]),
    destY: Number(record[10]),
});

const linksByTable = new WeakMap<object, readonly MapLink[]>();

function listLinks(): readonly MapLink[] {
    const table = getNaviLinkTable();
    const links = linksByTable.get(table) ?? table.filter((record) => isList(record, LINK_VALUES)).map(readLink);
    linksByTable.set(table, links);
    return links;
}

/** An entry of the distance table: a link's id, then the maps that are reached through it. */
function addReaches({ links, edges }: MapNode, [id, ...reaches]: readonly unknown[]): void {
    const warpId = Number(id);
    if (!links.has(warpId)) return;
    for (const reach of reaches) {
        if (!isList(reach, 3) || !reach[0]) continue;
        const [map, hopCount, distance] = [String(reach[0]), Number(reach[1]) || 0, Number(reach[2]) || 0];
        const known = edges.get(map);
        const isBetter = !known || (hopCount - known.hopCount || distance - known.distance) < 0;
        if (isBetter) edges.set(map, { distance, warpId, hopCount });
    }
}

function buildGraph(links: readonly MapLink[], distances: readonly unknown[], types: readonly number[]): Graph {
    const graph = new Map<string, MapNode>();
    for (const link of links) {
        const { srcMap, destMap, id, type } = link;
        if (!srcMap || !destMap || !types.includes(type)) continue;
        const node = graph.get(srcMap) ?? { name: srcMap, order: graph.size, links: new Map(), edges: new Map() };
        graph.set(srcMap, node);
        node.links.set(id, link);
        if (!node.edges.has(destMap)) node.edges.set(destMap, { distance: 1, warpId: id, hopCount: 1 });
    }
    for (let at = 0; at < distances.length; at += typeof distances[at] === 'string' ? 3 : 1) {
        const [map, entries] = [distances[at], distances[at + 2]];
        const node = typeof map === 'string' && graph.get(map);
        if (!node || !isList(entries, 0)) continue;
        for (const entry of entries) if (isList(entry, 2)) addReaches(node, entry);
    }
    return graph;
}

/** The graph of the last search. A shown route is searched twice a second, but the tables hardly ever change. */
let kept: { links: readonly MapLink[]; distances: readonly unknown[]; types: string; graph: Graph } | undefined;

function getGraph(usableTypes: readonly number[]): Graph {
    const [links, distances, types] = [listLinks(), getNaviLinkDistanceTable(), usableTypes.join()];
    if (kept?.links !== links || kept.distances !== distances || kept.types !== types) {
        kept = { links, distances, types, graph: buildGraph(links, distances, usableTypes) };
    }
    return kept.graph;
}

const isNearer = (a: Visit, b: Visit): boolean =>
    (a.hops - b.hops || a.distance - b.distance || a.node.order - b.node.order) < 0;

/** Finds the route with the fewest maps, and the shortest of these. */
function search(graph: Graph, start: MapNode, x: number, y: number, goal: MapNode): Visit | undefined {
    const first: Visit = { node: start, hops: 0, distance: 0 };
    const open = new Map<MapNode, Visit>([[start, first]]);
    const closed = new Set<MapNode>();
    // If a better way to a map is found, the older one stays in this queue and is skipped when its turn comes.
    const queue = new MinHeap<Visit>(isNearer);
    queue.push(first);
    for (let visit = queue.pop(); visit; visit = queue.pop()) {
        if (visit.node === goal) return visit;
        if (closed.has(visit.node)) continue;
        open.delete(visit.node);
        closed.add(visit.node);
        for (const [map, edge] of visit.node.edges) {
            const [node, link] = [graph.get(map), visit.node.links.get(edge.warpId)];
            if (!node || !link || closed.has(node)) continue;
            const approach = visit.node === start ? Math.hypot(link.srcX - x, link.srcY - y) : 0;
            const hops = visit.hops + (edge.hopCount || 1);
            const distance = visit.distance + edge.distance + approach;
            const known = open.get(node);
            const isBetter = !known || (hops - known.hops || distance - known.distance) < 0;
            if (!isBetter) continue;
            const better = { node, hops, distance, from: { visit, link } };
            open.set(node, better);
            queue.push(better);
        }
    }
    return undefined;
}

/** The links of the last map that was asked for, because a walker's path is searched again and again. */
let keptWarps: { map: string; links: readonly MapLink[]; warps: readonly MapWarp[] } | undefined;

/** Finds the chain of maps to a place in the game's navigation tables. */
export const NavigationRoute = {
    findPathBetweenMaps(
        startMap: string | undefined,
        startX: number | undefined,
        startY: number | undefined,
        endMap: string | undefined,
        endX: number | undefined,
        endY: number | undefined,
        usableTypes: readonly number[] = [PASSAGE],
    ): RouteHop[] | undefined {
        if (!startMap || !endMap || startX === undefined || startY === undefined) return undefined;
        if (endX === undefined || endY === undefined) return undefined;
        const [from, to] = [withoutGat(startMap), withoutGat(endMap)];
        const route: RouteHop[] = [{ map: to, x: endX, y: endY }];
        if (from === to) return route;

        const graph = getGraph(usableTypes);
        const [start, goal] = [graph.get(from), graph.get(to)];
        const arrival = start && goal && search(graph, start, startX, startY, goal);
        if (!arrival) return undefined;
        for (let step = arrival.from; step; step = step.visit.from) {
            route.unshift({ map: step.visit.node.name, x: step.link.srcX, y: step.link.srcY, warpId: step.link.id });
        }
        return route;
    },

    /** The links of any type that begin and end on a map, given by its normalised name. */
    listWarps(map: string): readonly MapWarp[] {
        const links = listLinks();
        if (keptWarps?.map !== map || keptWarps.links !== links) {
            const isMap = (name: string) => name.length >= map.length && withoutGat(name).toLowerCase() === map;
            keptWarps = { map, links, warps: links.filter(({ srcMap, destMap }) => isMap(srcMap) && isMap(destMap)) };
        }
        return keptWarps.warps;
    },
};
