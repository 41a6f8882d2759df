/*
 * Builds a small ground file, compiles it and draws it with GroundRenderer, then compares pixels
 * with colours worked out by hand. The view and the map preferences are set up and reset around
 * each test, because the renderer and the preferences are shared modules. Textures load
 * asynchronously, so tests that read ground colours first wait until the first tile shows some
 * red.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type GroundSurface, writeGnd } from '../../../../tools/sample-game/writers/writeGnd';
import { createColorImage, createTestView } from '../../../../tools/testing/createTestView';
import type { GroundData } from '../../../core/files/ThreadMessages';
import { GND } from '../../../Loaders/map/GND';
import { MapPreferences } from '../../../preferences/MapPreferences';
import { GroundRenderer } from './GroundRenderer';

/**
 * A lightmap has 8 × 8 texels: 64 bytes of shadow, and 192 bytes of colour in which only each
 * third byte, the red one, is set.
 */
const lightmap = (shadow: number, red: number) => ({
    shadow: new Uint8Array(64).fill(shadow),
    colour: Uint8Array.from({ length: 192 }, (_, i) => (i % 3 ? 0 : red)),
});
/**
 * The tile colour lowers red to 102 / 255 = 0.4 and leaves green and blue as they are.
 */
const tile = (texture: number, light: number) =>
    ({ u: [0, 1, 0, 1], v: [0, 0, 1, 1], texture, light, colour: [102, 255, 255, 255] }) as const;
const surface = (height: number, top: number, front = -1): GroundSurface => ({
    heights: [height, height, height, height],
    top,
    front,
    right: -1,
});

/** Three tiles in a row, and three more lower down. There is a wall between the first ones of both rows. */
function createGround(textures: GroundData['textures'], [first, second, third] = [0, 1, 2]): GroundData {
    const file = writeGnd({
        width: 3,
        height: 2,
        textures: ['a', 'b', 'c'],
        lightmaps: [lightmap(255, 0), lightmap(51, 40)],
        tiles: [tile(first, 0), tile(second, 0), tile(third, 1)],
        surfaces: [surface(0, 0, 0), surface(0, 1), surface(0, 2), surface(10, 0), surface(10, 1), surface(10, 2)],
    });
    // The names from the file are replaced by pictures that can be loaded directly.
    return { ...new GND(file).compile(0, 0), textures };
}

const RED = createColorImage('#f00');
const WHITE = createColorImage('#fff');
const BLUE = createColorImage('#00f');
/**
 * This data can't be decoded as a picture, so its slot in the atlas stays empty.
 */
const BROKEN = 'data:image/png;base64,AAAA';
let view: ReturnType<typeof createTestView>;

function draw(projection = view.fromAbove): void {
    // The background is a dark blue of 51, so a hole in the ground reads as [0, 0, 51].
    view.clear(0, 0, 0.2);
    GroundRenderer.render(view.gl, view.modelView, projection, [] as never, view.fog, view.light);
}

/** Draws the ground and returns the colours in the middle of the three tiles. */
const drawTiles = () => {
    draw();
    // A ground tile is two units wide, so the middles are at 1, 3 and 5.
    return [1, 3, 5].map((x) => view.colorAt(x, 1));
};

const initWhenLoaded = async (ground: GroundData) => {
    GroundRenderer.init(view.gl, ground);
    // Only the first tile is waited for, and its texture must contain red or the poll never
    // succeeds.
    await expect.poll(() => drawTiles()[0][0]).toBeGreaterThan(0);
};

beforeEach(() => {
    view = createTestView(6);
    view.light.ambient = [0.5, 0.5, 0.5];
    vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
    GroundRenderer.free(view.gl);
    Object.assign(MapPreferences, { lightmap: true, smoothlight: 0 });
    vi.restoreAllMocks();
});

test('the ground has the colours of its tile, its lightmap and the light, and a broken texture leaves a hole', async () => {
    await initWhenLoaded(createGround([RED, BROKEN, WHITE]));
    // White on the third tile is 255 × 0.4 × 0.5 = 51 in red and 128 in the rest. The shadow of
    // 0.2 makes that 10 and 26, and the lightmap's red of 40, rounded down to 32, is added: 42.
    expect(drawTiles()).toEqual([
        [51, 0, 0],
        [0, 0, 51],
        [42, 26, 26],
    ]);
    MapPreferences.smoothlight = 1;
    // Without rounding, the full 40 is added to 10.
    expect(drawTiles()[2]).toEqual([50, 26, 26]);
    MapPreferences.smoothlight = 2;
    // The power of 1.1 turns 40 into about 33, so red is 43.
    expect(drawTiles()[2]).toEqual([43, 26, 26]);
    MapPreferences.lightmap = false;
    expect(drawTiles()[2]).toEqual([51, 128, 128]);
    view.light.diffuse = [0.5, 0, 0];
    expect(drawTiles()[2]).toEqual([102, 128, 128]);
    view.fog.exist = true;
    expect(drawTiles()[2]).toEqual([0, 0, 255]);
});

test('walls have no tile colour', async () => {
    await initWhenLoaded(createGround([RED, WHITE, WHITE]));
    draw(view.fromFront);
    // Red is halved by the ambient light only. With the tile colour it would be 51.
    expect(view.colorAt(1, 4)).toEqual([128, 0, 0]);
});

test('sprites are as dark as the ground under them', () => {
    expect(GroundRenderer.getShadowFactor(4, 0)).toBe(1);
    GroundRenderer.init(view.gl, createGround([RED, WHITE, WHITE]));
    const places = [
        [3.4, 0],
        [3.5, 0],
        [5.4, 1.4],
        [5.5, 0],
        [4, 2],
        [4, 4],
        [4, -1],
    ];
    // A position of 3.4 falls into shadow column 15, the last of the second tile, and 3.5 into
    // column 16, the first of the dark third tile. Column 24, row 18 and row -2 are outside the
    // map and count as fully lit.
    expect(places.map(([x, y]) => GroundRenderer.getShadowFactor(x, y))).toEqual([1, 0.2, 0.2, 1, 0.2, 1, 1]);
});

test('leaving a map while it loads does not affect the next one', async () => {
    await initWhenLoaded(createGround([RED, WHITE, WHITE]));
    const alive = view.countObjects();
    // These maps are replaced before their pictures arrive. If a late white or red one were still
    // copied, it would fill the slots that the broken textures leave empty.
    for (let i = 0; i < 3; i++) GroundRenderer.init(view.gl, createGround([WHITE, RED, RED]));
    await initWhenLoaded(createGround([RED, BROKEN, BROKEN]));
    expect(drawTiles()).toEqual([
        [51, 0, 0],
        [0, 0, 51],
        [0, 0, 51],
    ]);
    expect(view.countObjects()).toBe(alive);
    GroundRenderer.free(view.gl);
    // The one object left is the shader program, which is kept between maps.
    expect(view.countObjects()).toBe(1);
});

test('the edge of a tile shows no colours of the next texture in the atlas', async () => {
    // This new view doesn't get the ambient light of 0.5 from beforeEach, so red is 255 × 0.4 =
    // 102 below.
    view = createTestView(6, { antialias: true });
    MapPreferences.lightmap = false;
    await initWhenLoaded(createGround([RED, BLUE, BLUE], [0, 0, 0]));
    // With this shift, the tiles meet inside pixels instead of between them.
    draw(mat4.translate(mat4.create(), view.fromAbove, [0.03, 0, 0.03]));
    // The samples run from 0.5 to 5.4 and so cross both joins between tiles, at 2 and 4.
    const colors = Array.from({ length: 50 }, (_, pixel) => view.colorAt(0.5 + pixel / 10, 1).join());
    expect([...new Set(colors)]).toEqual(['102,0,0']);
});
