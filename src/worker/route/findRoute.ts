/** A passage from one cell of the map to another. */
export interface MapWarp {
    readonly id: number | string;
    readonly srcX: number;
    readonly srcY: number;
    readonly destX: number;
    readonly destY: number;
}

export interface RouteMap {
    readonly width: number;
    readonly height: number;
    /** The type bits of each cell, row by row. */
    readonly cellTypes: ArrayLike<number>;
    /** The type bits of walkable cells; a cell needs at least one of them. */
    readonly walkableType: number;
    readonly warps?: readonly MapWarp[];
}

/** A step of a route, with the cell from which it starts. The first entry is only the start. */
export interface RouteStep {
    readonly x: number;
    readonly y: number;
    readonly isWarp?: boolean;
    readonly warpId?: MapWarp['id'];
}

export interface RouteRequest {
    readonly startX: number;
    readonly startY: number;
    readonly endX: number;
    readonly endY: number;
    readonly mapData: RouteMap;
    /** The last route, which may be partly reused. */
    readonly existingPath?: readonly RouteStep[];
}

/** The last route is reused if its first cell is at most this many cells away. */
const KEEP_DISTANCE = 3;
/** A new way may join the last route only after this part of it. */
const SKIPPED_PART = 0.25;
const NONE = -1;

const distance = (x0: number, y0: number, x1: number, y1: number) => Math.max(Math.abs(x1 - x0), Math.abs(y1 - y0));

/** Cells sorted by priority; equal ones keep their order. Each cell is returned once. */
class CellQueue {
    private readonly following: Int32Array;
    private readonly first: number[] = [];
    private readonly last: number[] = [];
    private lowest = 0;

    constructor(cellCount: number) {
        this.following = new Int32Array(cellCount).fill(NONE);
    }

    push(cell: number, priority: number): void {
        const previous = this.last[priority] ?? NONE;
        if (previous === NONE) this.first[priority] = cell;
        else this.following[previous] = cell;
        this.last[priority] = cell;
        this.lowest = Math.min(this.lowest, priority);
    }

    shift(): number {
        while (this.lowest < this.first.length && (this.first[this.lowest] ?? NONE) === NONE) this.lowest++;
        const cell = this.first[this.lowest] ?? NONE;
        if (cell === NONE) return NONE;
        this.first[this.lowest] = this.following[cell];
        if (this.following[cell] === NONE) this.last[this.lowest] = NONE;
        return cell;
    }
}

class RouteSearch {
    private readonly map: RouteMap;
    private readonly warps: readonly MapWarp[];
    private readonly end: { readonly x: number; readonly y: number };
    private readonly queue: CellQueue;
    private readonly isClosed: Uint8Array;
    /** The cost of each cell; -1 for cells that were not reached yet. */
    private readonly cost: Int32Array;
    private readonly previous: Int32Array;
    /** For each cell that was reached by a warp, the warp's index. */
    private readonly usedWarp: Int32Array;

    constructor(map: RouteMap, end: { readonly x: number; readonly y: number }) {
        const cellCount = map.width * map.height;
        this.map = map;
        this.warps = map.warps ?? [];
        this.end = end;
        this.queue = new CellQueue(cellCount);
        this.isClosed = new Uint8Array(cellCount);
        this.cost = new Int32Array(cellCount).fill(NONE);
        this.previous = new Int32Array(cellCount).fill(NONE);
        this.usedWarp = new Int32Array(cellCount).fill(NONE);
    }

    /** Searches from `start` until `isDone` accepts a cell. Returns that cell, or -1. */
    run(start: number, isDone: (cell: number) => boolean): number {
        this.cost[start] = 0;
        this.queue.push(start, 0);
        for (let cell = this.queue.shift(); cell !== NONE; cell = this.queue.shift()) {
            if (isDone(cell)) return cell;
            this.isClosed[cell] = 1;
            this.visitNeighbours(cell);
        }
        return NONE;
    }

    /** The steps from the start to a cell. */
    trace(reached: number): RouteStep[] {
        const steps: RouteStep[] = [];
        let cell = reached;
        for (; this.previous[cell] !== NONE; cell = this.previous[cell]) {
            const place = this.usedWarp[cell];
            const step = { ...this.toPoint(this.previous[cell]), isWarp: place !== NONE };
            steps.push(place === NONE ? step : { ...step, warpId: this.warps[place].id });
        }
        return [this.toPoint(cell), ...steps.reverse()];
    }

    private toPoint(cell: number): { x: number; y: number } {
        return { x: cell % this.map.width, y: Math.floor(cell / this.map.width) };
    }

    private visitNeighbours(cell: number): void {
        const { x, y } = this.toPoint(cell);
        this.walkTo(x, y + 1, cell);
        this.walkTo(x + 1, y, cell);
        this.walkTo(x, y - 1, cell);
        this.walkTo(x - 1, y, cell);
        this.warps.forEach(({ srcX, srcY, destX, destY }, place) => {
            if (distance(x, y, srcX, srcY) <= 1) this.reach(destX, destY, cell, place);
        });
    }

    private walkTo(x: number, y: number, from: number): void {
        if (isWalkable(this.map, x, y)) this.reach(x, y, from, NONE);
    }

    private reach(x: number, y: number, from: number, warp: number): void {
        if (!isInside(this.map, x, y)) return;
        const cell = x + y * this.map.width;
        const newCost = this.cost[from] + 1;
        const isOpen = this.cost[cell] !== NONE;
        if (this.isClosed[cell] || (isOpen && this.cost[cell] <= newCost)) return;
        if (!isOpen) this.queue.push(cell, newCost + distance(x, y, this.end.x, this.end.y));
        this.cost[cell] = newCost;
        this.previous[cell] = from;
        this.usedWarp[cell] = warp;
    }
}

const isInside = ({ width, height }: RouteMap, x: number, y: number) => x >= 0 && y >= 0 && x < width && y < height;

const isWalkable = (map: RouteMap, x: number, y: number) =>
    isInside(map, x, y) && (map.cellTypes[x + y * map.width] & map.walkableType) !== 0;

/** Finds a way across a whole map. The list is empty when there is none. */
export function findRoute({ mapData: map, existingPath = [], ...request }: RouteRequest): readonly RouteStep[] {
    const start = { x: Math.floor(request.startX), y: Math.floor(request.startY) };
    const end = { x: Math.floor(request.endX), y: Math.floor(request.endY) };
    if (!isInside(map, start.x, start.y) || !isWalkable(map, end.x, end.y)) return [];
    if (start.x === end.x && start.y === end.y) return [];
    const [first] = existingPath;
    if (first && distance(start.x, start.y, first.x, first.y) <= KEEP_DISTANCE) return existingPath;

    const toCell = ({ x, y }: { readonly x: number; readonly y: number }) => x + y * map.width;
    const knownSteps = new Map(existingPath.map((step, position) => [toCell(step), position]));
    const joinFrom = Math.floor(existingPath.length * SKIPPED_PART);
    const search = new RouteSearch(map, end);
    const target = toCell(end);
    const reached = search.run(toCell(start), (cell) => cell === target || (knownSteps.get(cell) ?? NONE) >= joinFrom);
    if (reached === NONE) return [];
    const route = search.trace(reached);
    return reached === target ? route : [...route, ...existingPath.slice((knownSteps.get(reached) ?? NONE) + 1)];
}
