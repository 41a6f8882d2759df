/*
 * Checks heights, cell types, patches of ground and the search for the cell under the pointer on
 * small made-up maps. The map, the path search, the pointer and the flip are shared module state,
 * so a fresh slope is loaded before each test and the flip is reset after it. The pointer tests
 * mostly project a place of the world onto the screen and expect the ray through that point to
 * find the same cell.
 */
import { mat4, type ReadonlyMat4, type ReadonlyVec3, vec3 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { MouseState } from '../../../core/input/MouseState';
import { VerticalFlip } from '../../postprocess/VerticalFlip';
import { PathFinding } from './PathFinding';
import { WalkGrid } from './WalkGrid';

const { NONE, WALKABLE, WATER, SNIPABLE } = WalkGrid.TYPE;

/** A slope that falls by 1 a cell to the right and by 2 a cell down. */
function createSlope(width: number, height: number) {
    // Cell (2, 1) begins with 2 + 2 * 1 = 4 and holds 4, 5, 6 and 7. Neighbours share corner
    // heights, so the ground has no steps.
    const cells = Array.from({ length: width * height }, (_, i) => {
        const corner = (i % width) + 2 * Math.floor(i / width);
        return [corner, corner + 1, corner + 2, corner + 3, WALKABLE | SNIPABLE];
    });
    return { width, height, cells: Float32Array.from(cells.flat()) };
}

beforeEach(() => WalkGrid.init(createSlope(4, 3)));
afterEach(() => VerticalFlip.setActive(false));

test('heights are positive upwards, and are measured in the middle of cells', () => {
    expect([...WalkGrid.getCell(2.9, 1.2)]).toEqual([4, 5, 6, 7, 10]);
    expect(WalkGrid.getCellHeight(2, 1)).toBe(-5.5);
    expect(WalkGrid.getCellHeight(1.5, 0.5)).toBe(-4);
    expect(WalkGrid.getCellHeight(1.75, 0.5)).toBe(-4.25);
    // This is the map's first corner, with height 0. Negating it gives -0, which `toBe` tells
    // apart from 0.
    expect(WalkGrid.getCellHeight(-0.5, -0.5)).toBe(-0);
});

test('there are no cells outside the map', () => {
    for (const [x, y] of [
        [-1, 0],
        [0, -1],
        [4, 0],
        [0, 3],
    ]) {
        // Without a check of x, (4, 0) would have index 4 and so mean cell (0, 1).
        WalkGrid.setCellType(x, y, 0);
        expect([WalkGrid.getCellType(x, y), WalkGrid.getCellHeight(x, y)]).toEqual([NONE, 0]);
        expect([...WalkGrid.getCell(x, y)]).toEqual([0, 0, 0, 0, 0]);
    }
    expect(WalkGrid.getCellsInSquareRange(0, 0, 9)).toHaveLength(12);
});

/**
 * Types are read as unsigned: -1 becomes 0xffffffff, and the negative `0x80000003 | 0` becomes
 * 0x80000003 again.
 */
const RAW_TYPES = [
    { raw: 4, bits: WALKABLE | SNIPABLE },
    { raw: 5, bits: SNIPABLE },
    { raw: 7, bits: 0 },
    { raw: -1, bits: NONE },
    { raw: 0x80000003 | 0, bits: WALKABLE | SNIPABLE | WATER },
    { raw: 0x80000004, bits: NONE },
];
test.each(RAW_TYPES)('the server turns a cell into type $raw', ({ raw, bits }) => {
    WalkGrid.setCellType(1, 0, raw);
    expect([WalkGrid.getCellType(1, 0), WalkGrid.getCell(1, 0)[4]]).toEqual([bits, bits]);
});

test('the path search knows the changed cells', () => {
    WalkGrid.setCellType(1, 0, 1);
    // The straight way has 3 cells. The detour is (0, 0), (0, 1), (1, 1), (2, 1), (2, 0), because
    // a diagonal step needs both cells beside it to be walkable.
    expect(PathFinding.search(0, 0, 2, 0, 0, [])).toBe(5);
});

test('a patch follows the ground, and is flat outside the map', () => {
    const patch = WalkGrid.generatePlane(0.7, 0, 5)!;
    // Patches are stored column by column, 30 floats a cell. This one starts at (-2, -2), so
    // column 3, row 2 is cell (1, 0).
    const cell = (column: number, row: number) => [
        ...patch.slice((column * 5 + row) * 30, (column * 5 + row + 1) * 30),
    ];
    expect(
        cell(3, 2)
            .slice(0, 15)
            .map((value) => +value.toFixed(3)),
    ).toEqual(
        [
            [1, 1, 0, 0.6, 0.4],
            [2, 2, 0, 0.8, 0.4],
            [2, 4, 1, 0.8, 0.6],
        ].flat(),
    );
    expect(cell(1, 2).filter((_, i) => i % 5 === 1)).toEqual([0, 0, 0, 0, 0, 0]);
    expect(WalkGrid.generatePlane(2, 2, 5)).toBe(patch);
    expect(WalkGrid.generatePlane(2, 2, 2)).toHaveLength(9 * 30);
});

const SCREEN_SIDE = 1000;
const projection = mat4.perspective(mat4.create(), Math.PI / 4, 1, 1, 1000);

/** The cell under a point of the screen, as text; empty when there is none. */
function cellAt(modelView: ReadonlyMat4, x: number, y: number): string {
    Object.assign(MouseState.screen, { x, y, width: SCREEN_SIDE, height: SCREEN_SIDE });
    const out = new Uint16Array(2);
    return WalkGrid.intersect(modelView, projection, out) ? out.join() : '';
}

/** The cell that is found when the pointer is over a place of the world. */
function cellUnder(modelView: ReadonlyMat4, place: ReadonlyVec3): string {
    const [x, y] = vec3.transformMat4(vec3.create(), vec3.transformMat4(vec3.create(), place, modelView), projection);
    return cellAt(modelView, ((x + 1) / 2) * SCREEN_SIDE, ((1 - y) / 2) * SCREEN_SIDE);
}

test('finds the cell under the pointer, even on slopes and at the edges', () => {
    const side = 24;
    const heightAt = (x: number, z: number) => 2 * Math.sin(x / 3) + Math.cos(z / 2);
    const cells = Array.from({ length: side * side }, (_, i) => {
        const [x, z] = [i % side, Math.floor(i / side)];
        return [heightAt(x, z), heightAt(x + 1, z), heightAt(x, z + 1), heightAt(x + 1, z + 1), WALKABLE];
    });
    WalkGrid.init({ width: side, height: side, cells: Float32Array.from(cells.flat()) });
    const modelView = mat4.lookAt(mat4.create(), [12, -40, -14], [12, 0, 12], [0, -1, 0]);
    const missed: string[] = [];
    for (let i = 0; i < side * side; i++) {
        const [x, z] = [i % side, Math.floor(i / side)];
        for (const [partX, partZ] of [
            [0.1, 0.1],
            [0.9, 0.9],
        ]) {
            // `getCellHeight` puts whole numbers in the middle of cells and counts upwards, so
            // both are converted to the world's way.
            const height = -WalkGrid.getCellHeight(x + partX - 0.5, z + partZ - 0.5);
            const found = cellUnder(modelView, [x + partX, height, z + partZ]);
            if (found !== `${x},${z}`) missed.push(`${x},${z} -> ${found}`);
        }
    }
    expect(missed).toEqual([]);
    // The ground continues beyond the edge for the ray, which therefore lands at z = -1, outside
    // the map.
    expect(cellUnder(modelView, [12, heightAt(12, 0), -1])).toBe('');
});

test('finds no cell in the sky, and the right one in a picture that is upside down', () => {
    WalkGrid.init({ width: 40, height: 40, cells: new Float32Array(40 * 40 * 5) });
    // The 0.01 keeps the view direction from being parallel to the up vector, which `lookAt` can't
    // handle. Pixel 200 lies 0.6 of the half screen above the middle: 30 * tan(22.5°) * 0.6 ≈ 7.5
    // cells, so row 12.
    const modelView = mat4.lookAt(mat4.create(), [20, -30, 20.01], [20, 0, 20], [0, -1, 0]);
    expect([cellAt(modelView, 500, 200), cellAt(modelView, 500, 800)]).toEqual(['20,12', '20,27']);
    VerticalFlip.setActive(true);
    expect(cellAt(modelView, 500, 200)).toBe('20,27');
    // The camera now looks upwards, so the ray uses up its steps without reaching the ground.
    mat4.lookAt(modelView, [20, -30, 20], [20, -60, 21], [0, -1, 0]);
    expect(cellAt(modelView, 500, 500)).toBe('');
});
