const MAX_WALKPATH = 32;
const MAX_HEAP = 150;
const STRAIGHT_COST = 10;
const DIAGONAL_COST = 14;
const SLOT_COUNT = 1024;
/** A search with this many open cells is given up. */
const GIVE_UP_HEAP = 145;
const MAX_ROUTE = 100;

/** Type bits of the map's cells, row by row. */
interface PathGrid {
    readonly width: number;
    readonly height: number;
    readonly cells: Uint8Array;
    readonly types: { readonly NONE: number; readonly WALKABLE: number; readonly SNIPABLE: number };
}

/** A list that receives cells as pairs of x and y. A typed array takes as many as fit, a plain one takes all. */
export type CellList = number[] | Int16Array | Uint16Array | Int32Array;

interface StraightWalk {
    /** Whether the target comes within range and can be seen. */
    success: boolean;
    /** Whether the target was within range from the start. */
    inRange: boolean;
    /**
     * The first cell from which the target is within range. If there is none, or no walk is needed, it is the start.
     */
    targetCell: [x: number, y: number];
    /** The number of steps in the list. */
    pathLength: number;
}

let grid: PathGrid = {
    width: 0,
    height: 0,
    cells: new Uint8Array(0),
    types: { NONE: 1, WALKABLE: 2, SNIPABLE: 8 },
};

// The cells that a search has reached. A cell's position decides its slot. If two cells need the same slot, the search
// ends; this keeps it near its start.
const isUsed = new Uint8Array(SLOT_COUNT);
const isClosed = new Uint8Array(SLOT_COUNT);
const slotX = new Uint16Array(SLOT_COUNT);
const slotY = new Uint16Array(SLOT_COUNT);
const parentSlot = new Uint16Array(SLOT_COUNT);
/** The cost of the way from the start to each cell. */
const cost = new Uint16Array(SLOT_COUNT);
/** The same cost, plus the estimated cost of the rest of the way to the target. */
const estimate = new Uint16Array(SLOT_COUNT);

/** The open slots as a binary heap, with the lowest estimate on top. One step of the search adds up to eight. */
const heap = new Uint16Array(GIVE_UP_HEAP + 8);
let heapSize = 0;
let hasClash = false;

const route = new Uint16Array(MAX_ROUTE);
const unusedCells = new Int32Array(2);
let targetX = 0;
let targetY = 0;

const capacityOf = (list: CellList) => (Array.isArray(list) ? Number.POSITIVE_INFINITY : list.length >> 1);

function writeCell(list: CellList, index: number, x: number, y: number): void {
    list[index * 2] = x;
    list[index * 2 + 1] = y;
}

function typeAt(x: number, y: number): number {
    return x >= 0 && y >= 0 && x < grid.width && y < grid.height ? grid.cells[x + y * grid.width] : grid.types.NONE;
}

const isWalkable = (x: number, y: number) => (typeAt(x, y) & grid.types.WALKABLE) !== 0;

const isNear = (x: number, y: number, x1: number, y1: number, range: number) =>
    Math.sqrt((x1 - x) ** 2 + (y1 - y) ** 2) <= range;

/**
 * Whether a straight walk ends at a cell of this type. Once the target is within range, it continues over cells that
 * only let shots pass.
 */
function stopsWalk(type: number, isWithinRange: boolean): boolean {
    return type === grid.types.NONE || (!isWithinRange && type === grid.types.SNIPABLE);
}

function walkStraight(
    x0: number,
    y0: number,
    x1: number,
    y1: number,
    range: number,
    out: CellList,
    obeysTypes: boolean,
): StraightWalk {
    const isInRange = isNear(x0, y0, x1, y1, range);
    const walk: StraightWalk = { success: isInRange, inRange: isInRange, targetCell: [x0, y0], pathLength: 0 };
    const capacity = capacityOf(out);
    if (capacity > 0) writeCell(out, 0, x0, y0);
    let x = x0;
    let y = y0;
    for (let step = 1; step <= MAX_WALKPATH; step++) {
        x += Math.sign(x1 - x);
        y += Math.sign(y1 - y);
        // A target within range may stand on a cell where nobody can walk.
        if (walk.success && x === x1 && y === y1) break;
        if (obeysTypes && stopsWalk(typeAt(x, y), walk.success)) {
            walk.success = false;
            break;
        }
        if (!walk.success) {
            if (step < capacity) {
                writeCell(out, step, x, y);
                walk.pathLength = step;
            }
            if (isNear(x, y, x1, y1, range)) {
                walk.success = true;
                walk.targetCell = [x, y];
            }
        }
        if (x === x1 && y === y1) break;
    }
    return walk;
}

/** Moves a slot up in the heap until its parent has a lower or equal estimate. */
function siftUp(place: number, slot: number): void {
    let at = place;
    while (at > 0) {
        const parent = (at - 1) >> 1;
        if (estimate[heap[parent]] <= estimate[slot]) break;
        heap[at] = heap[parent];
        at = parent;
    }
    heap[at] = slot;
}

function pushSlot(slot: number): void {
    siftUp(heapSize++, slot);
}

function raiseSlot(slot: number): void {
    for (let place = 0; place < heapSize; place++) {
        if (heap[place] === slot) {
            siftUp(place, slot);
            return;
        }
    }
    throw new Error('PathFinding::update_heap_path() - Error updating head path');
}

/**
 * Takes the slot with the lowest estimate. The treatment of equal estimates decides between routes of the same cost.
 */
function popSlot(): number {
    const top = heap[0];
    const last = heap[--heapSize];
    let hole = 0;
    let right = 2;
    while (right < heapSize) {
        const child = estimate[heap[right]] > estimate[heap[right - 1]] ? right - 1 : right;
        heap[hole] = heap[child];
        hole = child;
        right = hole * 2 + 2;
    }
    if (right === heapSize) {
        heap[hole] = heap[right - 1];
        hole = right - 1;
    }
    siftUp(hole, last);
    return top;
}

const slotOf = (x: number, y: number) => (x + y * 32) & (SLOT_COUNT - 1);

/** Adds a cell to the search, or stores a cheaper way to it. */
function addCell(x: number, y: number, newCost: number, parent: number): void {
    const slot = slotOf(x, y);
    const isKnown = isUsed[slot] !== 0;
    if (isKnown && (slotX[slot] !== x || slotY[slot] !== y)) {
        hasClash = true;
        return;
    }
    if (isKnown && cost[slot] <= newCost) return;
    const isOpen = isKnown && isClosed[slot] === 0;
    isUsed[slot] = 1;
    isClosed[slot] = 0;
    slotX[slot] = x;
    slotY[slot] = y;
    parentSlot[slot] = parent;
    cost[slot] = newCost;
    estimate[slot] = newCost + STRAIGHT_COST * (Math.abs(targetX - x) + Math.abs(targetY - y));
    if (isOpen) raiseSlot(slot);
    else pushSlot(slot);
}

/** Adds the neighbours of a cell to the search. Their order decides between routes of the same cost. */
function expand(slot: number): void {
    const x = slotX[slot];
    const y = slotY[slot];
    const straight = cost[slot] + STRAIGHT_COST;
    const diagonal = cost[slot] + DIAGONAL_COST;
    const south = isWalkable(x, y + 1);
    const west = isWalkable(x - 1, y);
    const north = isWalkable(x, y - 1);
    const east = isWalkable(x + 1, y);
    if (south) addCell(x, y + 1, straight, slot);
    if (west) addCell(x - 1, y, straight, slot);
    if (north) addCell(x, y - 1, straight, slot);
    if (east) addCell(x + 1, y, straight, slot);
    if (south && west && isWalkable(x - 1, y + 1)) addCell(x - 1, y + 1, diagonal, slot);
    if (west && north && isWalkable(x - 1, y - 1)) addCell(x - 1, y - 1, diagonal, slot);
    if (north && east && isWalkable(x + 1, y - 1)) addCell(x + 1, y - 1, diagonal, slot);
    if (east && south && isWalkable(x + 1, y + 1)) addCell(x + 1, y + 1, diagonal, slot);
    isClosed[slot] = 1;
}

function findTarget(x0: number, y0: number): boolean {
    isUsed.fill(0);
    heapSize = 0;
    hasClash = false;
    addCell(x0, y0, 0, 0);
    while (heapSize > 0 && heapSize < GIVE_UP_HEAP && !hasClash) {
        const slot = popSlot();
        if (slotX[slot] === targetX && slotY[slot] === targetY) return true;
        expand(slot);
    }
    return false;
}

/** Lists the slots from the target back to the first step. Returns their number, or 0 when the way is too long. */
function traceBack(startSlot: number): number {
    let steps = 0;
    for (let slot = slotOf(targetX, targetY); slot !== startSlot; slot = parentSlot[slot]) {
        if (steps === MAX_ROUTE) return 0;
        route[steps++] = slot;
    }
    return steps;
}

/** The number of last steps that aren't needed, because the target is within range and can be seen earlier. */
function countSpareSteps(steps: number, range: number): number {
    if (range <= 0) return 0;
    let spare = 0;
    while (spare + 1 < steps) {
        const slot = route[spare + 1];
        const walk = walkStraight(slotX[slot], slotY[slot], targetX, targetY, range, unusedCells, true);
        if (!walk.success || !walk.inRange) break;
        spare++;
    }
    return spare;
}

/** Finds the cells that an entity walks through. Coordinates are whole cells, and a range is a distance in cells. */
export const PathFinding = {
    MAX_WALKPATH,
    MAX_HEAP,

    /** Uses the cells of a map. They stay shared with the caller. */
    setGat(record: PathGrid): void {
        grid = record;
    },

    updateGat(x: number, y: number, bits: number): void {
        if (x >= 0 && y >= 0 && x < grid.width && y < grid.height) grid.cells[x + y * grid.width] = bits;
    },

    /**
     * Walks straight to the target until it is within range. On the rest of the line, cells need only let shots pass.
     */
    searchLong(x0: number, y0: number, x1: number, y1: number, range: number, out: CellList): StraightWalk {
        return walkStraight(x0, y0, x1, y1, range, out, true);
    },

    /** Like `searchLong`, but for units that fly over everything: no cell stops them. */
    searchLongIgnoreCellType(
        x0: number,
        y0: number,
        x1: number,
        y1: number,
        range: number,
        out: CellList,
    ): StraightWalk {
        return walkStraight(x0, y0, x1, y1, range, out, false);
    },

    /**
     * Finds the way to the first cell from which the target is within range. Returns the number of cells with the
     * start, or 0.
     */
    search(x0: number, y0: number, x1: number, y1: number, range: number, out: CellList): number {
        const walk = walkStraight(x0, y0, x1, y1, range, out, true);
        if (walk.success) return walk.pathLength + 1;
        targetX = x1;
        targetY = y1;
        if (!findTarget(x0, y0)) return 0;
        const steps = traceBack(slotOf(x0, y0));
        const kept = steps - countSpareSteps(steps, range);
        const capacity = capacityOf(out);
        for (let step = 1; step <= steps && step < capacity; step++) {
            const slot = route[steps - step];
            if (step <= kept) writeCell(out, step, slotX[slot], slotY[slot]);
            else writeCell(out, step, 0, 0);
        }
        return steps === 0 ? 0 : Math.min(kept + 1, capacity);
    },
};
