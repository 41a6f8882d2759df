/*
 * Draws the cell marker on a map of 4 × 4 cells and reads back the pixels to see which cells it
 * covers, in which colour and at what height. Image loading is replaced by a white image, so no
 * game files are needed. The last test compares counts of graphics objects to find leaks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createColorImage, createTestView } from '../../../../tools/testing/createTestView';
import { Client } from '../../../core/files/Client';
import { WalkGrid } from '../grid/WalkGrid';
import { CellHighlight } from './CellHighlight';

let view: ReturnType<typeof createTestView>;
beforeEach(() => {
    view = createTestView(4);
    // Corner heights count downwards: the first three rows are flat, and the last one falls from 0
    // to 1.
    const cells = Array.from({ length: 16 }, (_, i) => (i < 12 ? [0, 0, 0, 0, 2] : [0, 0, 1, 1, 2]));
    WalkGrid.init({ width: 4, height: 4, cells: Float32Array.from(cells.flat()) });
    vi.spyOn(Client, 'loadFile').mockImplementation((_, onload) => {
        onload?.(createColorImage('#fff', 3) as never);
        return undefined;
    });
});
afterEach(() => {
    // After the last test this is a second `free` in a row, which must do no harm.
    CellHighlight.free(view.gl);
    vi.restoreAllMocks();
});

function draw(x: number, y: number, projection = view.fromAbove): void {
    view.clear();
    CellHighlight.render(view.gl, view.modelView, projection, view.fog, x, y);
}

/** The cells that are coloured when the marker is drawn on one of them. */
function litCells(column: number, row: number): string[] {
    draw(column, row);
    const cells = Array.from({ length: 16 }, (_, i) => [i % 4, Math.floor(i / 4)]);
    return cells.filter(([x, y]) => view.colorAt(x + 0.5, y + 0.5)[1] > 0).map((cell) => cell.join());
}

test('the marker follows the pointer at the height of its cell', async () => {
    CellHighlight.init(view.gl);
    await expect.poll(() => litCells(1, 2)).toEqual(['1,2']);
    // The white image is coloured with 0.6 of the marker's tint, and drawn with an opacity of 0.6.
    const [red, green, blue] = view.colorAt(1.5, 2.5);
    // Dividing by 4 leaves room for rounding: 20 stands for 78 to 81.
    expect([red, green, blue].map((value) => Math.round(value / 4))).toEqual([20, 37, 30]);
    expect(litCells(3, 0)).toEqual(['3,0']);
    // The cells in the lowest row fall by one unit towards the front.
    draw(2, 3, view.fromFront);
    // The shader lifts the marker by 0.1, so its heights run from -0.1 to 0.9 instead of 0 to 1.
    expect([1.85, 2.15, 2.8, 3.1].map((y) => view.colorAt(2.5, y)[1] > 0)).toEqual([false, true, true, false]);
});

test('an image that arrives after the map was left is freed', async () => {
    const before = view.countObjects();
    CellHighlight.init(view.gl);
    CellHighlight.free(view.gl);
    CellHighlight.init(view.gl);
    await expect.poll(() => litCells(0, 0)).toEqual(['0,0']);
    CellHighlight.free(view.gl);
    expect(view.countObjects()).toBe(before);
});
