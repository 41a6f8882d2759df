import { mat4, type ReadonlyMat4, vec3, vec4 } from 'gl-matrix';
import type { AltitudeData } from '../../../core/files/ThreadMessages';
import { MouseState } from '../../../core/input/MouseState';
import { GAT } from '../../../Loaders/map/GAT';
import { VerticalFlip } from '../../postprocess/VerticalFlip';
import { PathFinding } from './PathFinding';

const NUMBERS_PER_CELL = 5;
/** The corners of a cell's two triangles. The first bit means right, the second one down. */
const PLANE_CORNERS = [0, 1, 3, 3, 2, 0];
/** The floats in one vertex: x, height, z, u and v. */
const FLOATS_PER_PLANE_VERTEX = 5;
const FLOATS_PER_PLANE_CELL = PLANE_CORNERS.length * FLOATS_PER_PLANE_VERTEX;
/** The most steps of the pointer's ray, each one unit long. */
const MAX_INTERSECT_COUNT = 200;
/** How often the last step is halved to find the exact place on the ground, up to a thousandth of a cell. */
const HALVINGS = 10;
/** The map server's number for a type that always blocks the cell. */
const BLOCKED_TYPE = 0xffffffff;

let heights = new Float32Array(0);
let types = new Uint8Array(0);
const cell = new Float32Array(NUMBERS_PER_CELL);
/** Reused vertices for patches of ground, by their side in cells. These are the sizes of the usual ground effects. */
const planes = new Map([1, 5, 7, 13].map((side) => [side, new Float32Array(side * side * FLOATS_PER_PLANE_CELL)]));

const viewModel = mat4.create();
const unproject = mat4.create();
const pointer = vec4.create();
const direction = vec3.create();
const position = vec3.create();
const probe = vec3.create();

const isInside = (x: number, y: number) => x >= 0 && y >= 0 && x < WalkGrid.width && y < WalkGrid.height;

/** Sets `position` to the camera and `direction` to the ray through the pointer. */
function aimRay(modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
    const { x, y, width, height } = MouseState.screen;
    mat4.getTranslation(position, mat4.invert(viewModel, modelView) ?? mat4.identity(viewModel));
    mat4.multiply(unproject, projection, modelView);
    mat4.invert(unproject, unproject);
    const pointerY = 1 - (y / height) * 2;
    vec4.set(pointer, (x / width) * 2 - 1, VerticalFlip.isActive() ? -pointerY : pointerY, 1, 1);
    vec4.transformMat4(pointer, pointer, unproject);
    vec3.set(direction, pointer[0] / pointer[3], pointer[1] / pointer[3], pointer[2] / pointer[3]);
    vec3.normalize(direction, vec3.subtract(direction, direction, position));
}

/** Limits a place of the world to the map. */
const clampToMap = (place: number, size: number) => Math.min(Math.max(place, 0), size - 0.001);

/**
 * Whether a place lies under the ground. Outside the map, the ground continues like its edge, so that the ray can't
 * come from below.
 */
function isUnderGround(place: vec3): boolean {
    const x = clampToMap(place[0], WalkGrid.width);
    const z = clampToMap(place[2], WalkGrid.height);
    // In the world, cells begin at whole numbers, and heights count downwards.
    return place[1] > -WalkGrid.getCellHeight(x - 0.5, z - 0.5);
}

/** Moves `position` back to the point where the last step went into the ground. */
function returnToSurface(): void {
    for (let halving = 1; halving <= HALVINGS; halving++) {
        vec3.scaleAndAdd(probe, position, direction, -(0.5 ** halving));
        if (isUnderGround(probe)) vec3.copy(position, probe);
    }
}

/** Writes one cell of a patch. Its part of the texture goes from (u, v) to (u + step, v + step). */
function writePlaneCell(plane: Float32Array, start: number, x: number, z: number, u: number, v: number, step: number) {
    const corners = WalkGrid.getCell(x, z);
    for (let vertex = 0; vertex < PLANE_CORNERS.length; vertex++) {
        const corner = PLANE_CORNERS[vertex];
        const right = corner & 1;
        const lower = corner >> 1;
        const at = start + vertex * FLOATS_PER_PLANE_VERTEX;
        plane[at] = x + right;
        plane[at + 1] = corners[corner];
        plane[at + 2] = z + lower;
        plane[at + 3] = u + right * step;
        plane[at + 4] = v + lower * step;
    }
}

/** The cells of the current map: the heights of their corners, and who can pass them. */
export const WalkGrid = {
    TYPE: GAT.TYPE,
    MAX_INTERSECT_COUNT,
    width: 0,
    height: 0,

    init({ width, height, cells }: AltitudeData): void {
        WalkGrid.width = width;
        WalkGrid.height = height;
        heights = cells;
        types = new Uint8Array(width * height);
        for (let i = 0; i < types.length; i++) types[i] = cells[i * NUMBERS_PER_CELL + 4];
        PathFinding.setGat({ width, height, cells: types, types: WalkGrid.TYPE });
    },

    /** Four corner heights, positive downwards, and the type bits. The next call overwrites the result. */
    getCell(x: number, y: number): Float32Array {
        const column = Math.floor(x);
        const row = Math.floor(y);
        if (!isInside(column, row)) return cell.fill(0);
        const index = column + row * WalkGrid.width;
        const start = index * NUMBERS_PER_CELL;
        for (let corner = 0; corner < 4; corner++) cell[corner] = heights[start + corner];
        cell[4] = types[index];
        return cell;
    },

    getCellType(x: number, y: number): number {
        return isInside(x, y) ? types[x + y * WalkGrid.width] : WalkGrid.TYPE.NONE;
    },

    isWalkable(x: number, y: number): boolean {
        return (WalkGrid.getCellType(x, y) & WalkGrid.TYPE.WALKABLE) !== 0;
    },

    /** The ground's height at a position, positive upwards. Whole numbers are the middles of cells. */
    getCellHeight(x: number, y: number): number {
        const column = Math.floor(x + 0.5);
        const row = Math.floor(y + 0.5);
        if (!isInside(column, row)) return 0;
        const partX = x + 0.5 - column;
        const partY = y + 0.5 - row;
        const start = (column + row * WalkGrid.width) * NUMBERS_PER_CELL;
        const upper = heights[start] + (heights[start + 1] - heights[start]) * partX;
        const lower = heights[start + 2] + (heights[start + 3] - heights[start + 2]) * partX;
        return -(upper + (lower - upper) * partY);
    },

    /** Changes the type of a cell. `rawType` is the number from the altitude file or the map server. */
    setCellType(x: number, y: number, rawType: number): void {
        const type = rawType >>> 0;
        const bits = type === BLOCKED_TYPE ? WalkGrid.TYPE.NONE : (GAT.TYPE_TABLE[type] ?? 0);
        // The path search uses the same `types`, and ignores cells outside the map.
        PathFinding.updateGat(x, y, bits);
    },

    /** Writes the cell under the pointer to `out`. False when there is none. */
    intersect(modelView: ReadonlyMat4, projection: ReadonlyMat4, out: Uint16Array | number[]): boolean {
        if (WalkGrid.width === 0) return false;
        aimRay(modelView, projection);
        let isUnder = isUnderGround(position);
        for (let step = 0; step < MAX_INTERSECT_COUNT; step++) {
            const wasUnder = isUnder;
            vec3.add(position, position, direction);
            isUnder = isUnderGround(position);
            if (!isUnder || wasUnder) continue;
            returnToSurface();
            if (isInside(position[0], position[2])) {
                out[0] = Math.floor(position[0]);
                out[1] = Math.floor(position[2]);
                return true;
            }
        }
        return false;
    },

    /**
     * Creates a patch of `size` × `size` cells around a cell, which follows the ground. It consists of triangles with
     * x, height, z, u and v. The next patch of the same size may overwrite it.
     */
    generatePlane(x: number, y: number, size: number): Float32Array | null {
        if (WalkGrid.width === 0) return null;
        const half = Math.floor(size / 2);
        const side = 2 * half + 1;
        const plane = planes.get(size) ?? new Float32Array(side * side * FLOATS_PER_PLANE_CELL);
        const left = Math.floor(x) - half;
        const top = Math.floor(y) - half;
        for (let i = 0; i < side; i++) {
            for (let j = 0; j < side; j++) {
                const start = (i * side + j) * FLOATS_PER_PLANE_CELL;
                writePlaneCell(plane, start, left + i, top + j, i / size, j / size, 1 / size);
            }
        }
        return plane;
    },

    /** The walkable cells in a square around a cell, up to `range` cells away. */
    getCellsInSquareRange(x: number, y: number, range: number): { x: number; y: number }[] {
        const found: { x: number; y: number }[] = [];
        for (let column = x - range; column <= x + range; column++) {
            for (let row = y - range; row <= y + range; row++) {
                if (WalkGrid.isWalkable(column, row)) found.push({ x: column, y: row });
            }
        }
        return found;
    },
};
