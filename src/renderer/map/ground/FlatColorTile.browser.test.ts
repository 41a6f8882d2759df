/*
 * Draws single-colour tiles into a test view and reads pixels back, to check where a tile lies,
 * what colour it has and what remains after it is freed. A second test checks that incomplete or
 * out-of-range colours are refused.
 */
import { expect, test } from 'vitest';
import { createTestView } from '../../../../tools/testing/createTestView';
import { FlatColorTile } from './FlatColorTile';

test('a kind of tile keeps its first colour and fills cells with it, at the height of each object', () => {
    const view = createTestView(4);
    const Red = FlatColorTile('test red', { r: 1, g: 0, b: 0 });
    expect(FlatColorTile('test red', { r: 0, g: 1, b: 0 })).toBe(Red);
    const position = [1, 2, 0];
    const tile = new Red(position);
    const draw = (projection: typeof view.fromAbove) => {
        view.clear();
        Red.beforeRender(view.gl, view.modelView, projection, view.fog, 0, null);
        tile.render(view.gl, 0);
        Red.afterRender(view.gl);
    };
    draw(view.fromAbove);
    // Before init there is no painter, so drawing is harmless and leaves the background black.
    expect(view.colorAt(1.5, 2.5)).toEqual([0, 0, 0]);

    Red.init(view.gl);
    draw(view.fromAbove);
    const lit = [
        [1.05, 2.05],
        [1.95, 2.95],
        [0.95, 2.5],
        [2.05, 2.5],
    ].map(([x, y]) => view.colorAt(x, y)[0]);
    // The first two points lie just inside the corners of cell (1, 2), the others just outside its
    // sides. Red at the default opacity of 0.5 over black gives 128.
    expect(lit).toEqual([128, 128, 0, 0]);
    // The tile keeps the list itself and not a copy, so this moves it to cell (3, 2).
    position[0] = 3;
    draw(view.fromAbove);
    expect(view.colorAt(3.5, 2.5)).toEqual([128, 0, 0]);

    Red.free(view.gl);
    expect(view.countObjects()).toBe(0);
    expect(Red.ready).toBe(false);
});

test.each([
    [{ r: 1.2, g: 0, b: 0 }, 'FlatColorTile: r, g, b, a need to be 0.0-1.0'],
    [{ r: 1, b: 0 }, 'FlatColorTile: need to pass r, g, b, a'],
])('%j is no colour', (color, message) => {
    expect(() => FlatColorTile('test wrong', color as never)).toThrow(message);
});
