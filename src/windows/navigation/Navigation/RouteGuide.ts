import { Emitter } from '../../../core/Emitter';
import { Client } from '../../../core/files/Client';
import type { AltitudeData } from '../../../core/files/ThreadMessages';
import { getPlayer } from '../../../entities/getPlayer';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { mapState } from '../../../renderer/map/mapState';
import { requestFiles } from '../../../ui/elements/interfacePictures';
import type { RouteMap, RouteStep } from '../../../worker/route/findRoute';
import { normaliseMapName, toBaseName } from '../mapNames';
import { resolveMapFile } from '../mapPictures';
import { NavigationView } from '../mapViews';
import { type Cell, findClosestWalkableCell } from './findClosestWalkableCell';
import { NavigationRoute } from './NavigationRoute';
import { PathSearch } from './PathSearch';

const WALKED_LINKS = [200, 201];
const SERVICE_LINKS = [...WALKED_LINKS, 202, 203, 204, 205];
const RENEW_MS = 500;
const NUMBERS_PER_CELL = 5;
const TYPE_AT = 4;

interface Place extends Cell {
    /** The map's normalised name. */
    readonly map: string;
}

export interface Target extends Place {
    readonly displayName?: string;
    /** Whether the player has clicked on the map. Such a target ends when the player leaves the map. */
    readonly isMapClick?: boolean;
}

interface Grid extends RouteMap {
    readonly map: string;
    readonly view: NavigationView;
}

export type GuideEvent =
    { readonly kind: 'cleared' } | { readonly kind: 'retargeted' | 'found' | 'noPath'; readonly target: Target };

export const getCurrentMap = (): string => normaliseMapName(mapState.currentMap);

export function getPlayerPlace(): Place {
    const position = getPlayer()?.position;
    return { map: getCurrentMap(), x: Math.ceil(position?.[0] ?? 0), y: Math.ceil(position?.[1] ?? 0) };
}

const isSamePlace = (a: Place, b: Place): boolean => a.map === b.map && a.x === b.x && a.y === b.y;

function readGrid(map: string, { width, height, cells }: AltitudeData): Grid {
    const cellTypes = new Uint8Array(width * height);
    for (let cell = 0; cell < cellTypes.length; cell++) cellTypes[cell] = cells[cell * NUMBERS_PER_CELL + TYPE_AT];
    const view = new NavigationView(width, height);
    return { map, width, height, cellTypes, walkableType: WalkGrid.TYPE.WALKABLE, view };
}

/**
 * Leads the player to a target over several maps, and on the current map to the next link. It does not touch the page.
 */
export class RouteGuide {
    target: Target | undefined;
    /** The place where the walk on the current map ends. */
    walkTarget: Place | undefined;
    path: readonly RouteStep[] = [];
    /** The cells of the current map; undefined until its file has loaded. */
    grid: Grid | undefined;
    usesServices = false;
    readonly search = new PathSearch();

    private readonly changed = new Emitter<[GuideEvent]>();
    readonly onChange = this.changed.on;
    private mapFile = '';
    private lastTick = 0;
    private whenGridComes: (() => void) | undefined;
    private lastSearch: { readonly start: Place; readonly usesServices: boolean } | undefined;

    loadMap(mapName: string): void {
        const map = normaliseMapName(mapName);
        const file = `data/${resolveMapFile(`${toBaseName(mapName)}.gat`)}`;
        if (this.target?.isMapClick && this.target.map !== map) this.clear();
        if (file === this.mapFile && this.grid?.map === map) return;
        this.mapFile = file;
        this.grid = this.walkTarget = undefined;
        const take = (altitude: AltitudeData) => {
            if (file !== this.mapFile || !altitude.cells || !altitude.width || !altitude.height) return;
            this.grid = readGrid(map, altitude);
            const waiting = this.whenGridComes;
            this.whenGridComes = undefined;
            waiting?.();
        };
        requestFiles(() => Client.loadFile(file, take));
    }

    navigate(start: Place, target: Target): void {
        const isAnother = this.target !== undefined && !isSamePlace(this.target, target);
        this.target = target;
        if (isAnother) {
            this.clearPath();
            this.walkTarget = undefined;
            this.search.stop();
            this.search.start();
            this.changed.emit({ kind: 'retargeted', target });
        }
        this.lastSearch = { start, usesServices: this.usesServices };
        const types = this.usesServices ? SERVICE_LINKS : WALKED_LINKS;
        const route = NavigationRoute.findPathBetweenMaps(
            start.map,
            start.x,
            start.y,
            target.map,
            target.x,
            target.y,
            types,
        );
        if (route) this.waitForMapData(() => this.walkTo(start, route[0], target));
        else this.stray(target);
    }

    /** Searches the way again from the player's place, if there is a target. */
    resume(): void {
        if (this.target) this.navigate(getPlayerPlace(), this.target);
    }

    /** Updates the path as the player moves. */
    update(tick: number): void {
        if (!this.target || tick - this.lastTick <= RENEW_MS || this.search.isPending) return;
        this.lastTick = tick;
        if (!this.isUpToDate()) this.resume();
    }

    /** Whether a search would only find the same path again. */
    private isUpToDate(): boolean {
        const { path, lastSearch, usesServices } = this;
        if (path.length === 0 || lastSearch?.usesServices !== usesServices) return false;
        return isSamePlace(lastSearch.start, getPlayerPlace());
    }

    /** Runs a function once the current map's grid is there. If several are waiting, only the newest runs. */
    waitForMapData(run: () => void): void {
        if (this.grid?.map === getCurrentMap()) run();
        else this.whenGridComes = run;
    }

    findPath(startX: number, startY: number, endX: number, endY: number): void {
        if (!this.grid || this.search.isPending) return;
        const { map, width, height, cellTypes, walkableType } = this.grid;
        const mapData = { width, height, cellTypes, walkableType, warps: NavigationRoute.listWarps(map) };
        const hasArrived = Math.floor(startX) === endX && Math.floor(startY) === endY;
        this.search.request({ startX, startY, endX, endY, mapData, existingPath: this.path }, (path) => {
            if (!this.target) return;
            this.path = path;
            this.changed.emit({ kind: path.length > 0 || hasArrived ? 'found' : 'noPath', target: this.target });
        });
    }

    clearPath(): void {
        this.path = [];
        this.lastTick = 0;
        this.whenGridComes = undefined;
        this.search.forget();
    }

    clear(): void {
        this.clearPath();
        this.target = this.walkTarget = undefined;
        this.changed.emit({ kind: 'cleared' });
    }

    /** Clears the path when no way leads to the target. `update` tries again later. */
    private stray(target: Target): void {
        this.path = [];
        this.walkTarget = this.whenGridComes = undefined;
        this.search.forget();
        this.changed.emit({ kind: 'noPath', target });
    }

    private walkTo(start: Cell, hop: Place, target: Target): void {
        const cell = this.grid && findClosestWalkableCell(this.grid, hop.x, hop.y);
        if (!cell) {
            this.stray(target);
            return;
        }
        const walkTarget = { ...cell, map: hop.map };
        // The worker continues the path that it gets, so a path to another place must be cleared first.
        if (this.walkTarget && !isSamePlace(this.walkTarget, walkTarget)) this.clearPath();
        this.walkTarget = walkTarget;
        this.findPath(start.x, start.y, cell.x, cell.y);
    }
}
