import type { WorldMapArea } from '../../../db/tables/world/WorldMapList';

/** The size of a world's picture, in the units of its boxes. */
export const FRAME_WIDTH = 1280;
export const FRAME_HEIGHT = 1024;
const TITLE_HEIGHT = 17;
const DEFAULT_EPISODE = 98;
const DUNGEON = 1;

export interface WorldMapSettings {
    readonly episode: number;
    /** Maps that are always shown, whatever their episodes. */
    readonly add: readonly string[];
    /** Maps that are never shown. */
    readonly remove: readonly string[];
}

/** A line from a dungeon's box to its map. */
export interface Connector {
    readonly x: number;
    readonly y: number;
    readonly length: number;
    readonly radians: number;
}

export interface Section {
    readonly area: WorldMapArea;
    readonly kind: 'map' | 'dungeon' | 'stacked';
    readonly connector?: Connector;
}

export function readSettings(configured: Partial<WorldMapSettings> | null | undefined): WorldMapSettings {
    const listOf = (value: unknown) => (Array.isArray(value) ? value : []);
    return {
        episode: configured?.episode ?? DEFAULT_EPISODE,
        add: listOf(configured?.add),
        remove: listOf(configured?.remove),
    };
}

export const isInEpisode = (range: Pick<WorldMapArea, 'ep_from' | 'ep_to'>, episode: number): boolean =>
    range.ep_from <= episode && episode < range.ep_to;

/** The largest view that fits below the title bar of a screen. */
export function fitView(screenWidth: number, screenHeight: number, titleHeight = TITLE_HEIGHT) {
    const scale = Math.min(screenWidth / FRAME_WIDTH, (screenHeight - titleHeight) / FRAME_HEIGHT);
    return { width: FRAME_WIDTH * scale, height: FRAME_HEIGHT * scale };
}

function connect(from: WorldMapArea, to: WorldMapArea): Connector | undefined {
    const [x, y] = [from.left + from.width / 2, from.top + from.height / 2];
    const [dx, dy] = [to.left + to.width / 2 - x, to.top + to.height / 2 - y];
    const radians = Math.atan2(dy, dx);
    const [cos, sin] = [Math.cos(radians), Math.sin(radians)];
    const toEdge = ({ width, height }: WorldMapArea) =>
        width * Math.abs(sin) <= height * Math.abs(cos) ? width / (2 * Math.abs(cos)) : height / (2 * Math.abs(sin));
    const length = Math.hypot(dx, dy) - toEdge(from) - toEdge(to);
    return length > 0 ? { x: x + cos * toEdge(from), y: y + sin * toEdge(from), length, radians } : undefined;
}

/** The boxes that a world shows. If a dungeon's box belongs to a map, that map counts as a dungeon too. */
export function listSections(areas: readonly WorldMapArea[], { episode, add, remove }: WorldMapSettings): Section[] {
    const anchors = new Map(areas.filter(({ type }) => type === DUNGEON).map((area) => [area.index, area]));
    const taken = new Set<string>();
    const isShown = (area: WorldMapArea) =>
        (isInEpisode(area, episode) || add.includes(area.id)) && !remove.includes(area.id);
    return areas.filter(isShown).map((area): Section => {
        const anchor = anchors.get(area.index);
        if (!anchor) return { area, kind: 'map' };
        const corner = `${area.left},${area.top}`;
        const kind = taken.has(corner) ? 'stacked' : 'dungeon';
        taken.add(corner);
        return { area, kind, connector: area.type === DUNGEON ? undefined : connect(anchor, area) };
    });
}
