import { expect, test } from 'vitest';
import { GND } from './GND';

const i32 = (...values: number[]) => [...new Uint8Array(Int32Array.from(values).buffer)];
const f32 = (...values: number[]) => [...new Uint8Array(Float32Array.from(values).buffer)];
const name = (value: string) => Array.from({ length: 8 }, (_, i) => value.charCodeAt(i) || 0);

const tile = (texture: number, light: number, ...color: number[]) => [
    ...f32(0, 1, 0, 1, 0, 0, 1, 1),
    ...[texture, 0, light, 0, ...color],
];
/** The cell's height in world units, then its tiles on top, in front and at the right. */
const surface = (height: number, ...tiles: number[]) => [...f32(...Array(4).fill(height * 5)), ...i32(...tiles)];

/** Texel i of lightmap k has the shadow 100 + k + i and the colours k + 3i, k + 3i + 1 and k + 3i + 2. */
const lightmap = (k: number) => [
    ...Array.from({ length: 64 }, (_, i) => 100 + k + i),
    ...Array.from({ length: 192 }, (_, i) => k + i),
];

function groundFile(minor: number, width: number, height: number, surfaces: number[][]): Uint8Array {
    return Uint8Array.from([
        ...[0x44, 0x50, 0x47, 0x4e, 1, minor, ...i32(width, height), ...f32(10)],
        ...[...i32(3, 8), ...name('a.bmp'), ...name('b.bmp'), ...name('a.bmp')],
        ...[...i32(10, 8, 8, 1), ...Array.from({ length: 10 }, (_, k) => lightmap(k)).flat()],
        ...[...i32(2), ...tile(1, 4, 10, 20, 30, 255), ...tile(2, 0, 0, 0, 0, 0)],
        ...surfaces.flat(),
        ...(minor >= 8 ? [...f32(-10), ...i32(3), ...f32(5, 2, 50), ...i32(4, 1, 2)] : []),
        ...(minor >= 9 ? [...Array(2)].flatMap(() => [...f32(-10), ...i32(3), ...f32(5, 2, 50), ...i32(4)]) : []),
    ]);
}

/** Splits a mesh into its vertices and returns the numbers from `start` to `end` of each. */
const vertices = (mesh: Float32Array, size: number, start: number, end: number) =>
    Array.from({ length: mesh.length / size }, (_, i) => [...mesh.slice(i * size + start, i * size + end)]);

/** Describes each quad of a mesh as a text: its six vertices without their last numbers. */
const quads = (mesh: Float32Array, size: number, numbers: number) =>
    Array.from({ length: mesh.length / size / 6 }, (_, i) =>
        vertices(mesh.slice(i * size * 6, (i + 1) * size * 6), size, 0, numbers)
            .map((vertex) => vertex.map((value) => Number(value.toFixed(3))).join())
            .join(' '),
    );

test('builds tops, walls and water', () => {
    const ground = new GND(
        groundFile(7, 2, 2, [surface(0, 0, 1, 1), surface(2, -1, 1, 1), surface(1, 0, 1, -1), surface(3, 99, 1, 1)]),
    );
    const { mesh, meshVertCount, waterMesh, waterVertCount } = ground.compile(1, 0.5);
    expect(quads(mesh, 12, 3)).toEqual([
        '0,0,0 2,0,0 2,0,2 2,0,2 0,0,2 0,0,0',
        '0,1,2 2,0,2 2,1,2 0,1,2 2,0,2 0,0,2',
        '2,0,0 2,0,2 2,2,0 2,2,0 2,2,2 2,0,2',
        '2,3,2 4,2,2 4,3,2 2,3,2 4,2,2 2,2,2',
        '0,1,2 2,1,2 2,1,4 2,1,4 0,1,4 0,1,2',
    ]);
    expect(quads(waterMesh, 5, 5)).toEqual([
        '0,1,2,0,0.2 2,1,2,0.2,0.2 2,1,4,0.2,0.4 2,1,4,0.2,0.4 0,1,4,0,0.4 0,1,2,0,0.2',
    ]);
    expect([meshVertCount, waterVertCount]).toEqual([30, 6]);
});

test('walls face the next cell and show their tile upright', () => {
    const bare = surface(0, -1, -1, -1);
    const { mesh } = new GND(groundFile(7, 2, 2, [surface(0, -1, 1, 1), bare, bare, bare])).compile(0, 0);
    const isFar = (value: number) => Number(value > 0.1);
    // Each vertex has a digit for u and v of the texture, then of the lightmap: 1 on the side away from the tile's
    // first corner.
    expect(vertices(mesh, 12, 6, 10).map((vertex) => vertex.map(isFar).join(''))).toEqual([
        ...['0101', '1010', '1111', '0101', '1010', '0000'],
        ...['1010', '0000', '1111', '1111', '0101', '0000'],
    ]);
    const around = vertices(mesh, 12, 3, 6);
    expect([around[0], around[6]]).toEqual([
        [0, 0, 1],
        [1, 0, 0],
    ]);
});

test('repeats the water texture every five cells', () => {
    const ground = new GND(groundFile(7, 6, 1, Array(6).fill(surface(1, 0, -1, -1))));
    const { waterMesh } = ground.compile(0, 0);
    const spans = [0, 1, 2, 3, 4, 5].map((quad) => [waterMesh[quad * 30 + 3], waterMesh[quad * 30 + 8]]);
    expect([spans[0], spans[4], spans[5]]).toEqual(
        [
            [0, 0.2],
            [0.8, 1],
            [0, 0.2],
        ].map((span) => span.map(Math.fround)),
    );
});

test('finds textures and lightmaps in their atlases', () => {
    const ground = new GND(groundFile(7, 1, 1, [surface(0, 0, -1, -1)]));
    expect(ground).toMatchObject({ textures: ['a.bmp', 'b.bmp'], textureIndexes: [0, 1, 0] });
    const { mesh, lightmap, lightmapSize, tileColor, shadowMap } = ground.compile(-9, 0);
    const [left, right, top, bottom] = [1 / 512, 257 / 512, 259 / 1024, 515 / 1024];
    const [near, far] = [9 / 32, 15 / 32];
    expect(vertices(mesh, 12, 3, 12)).toEqual([
        [0, -1, 0, left, top, near, near, 0.5, 0.5],
        [0, -1, 0, right, top, far, near, 1.5, 0.5],
        [0, -1, 0, right, bottom, far, far, 1.5, 1.5],
        [0, -1, 0, right, bottom, far, far, 1.5, 1.5],
        [0, -1, 0, left, bottom, near, far, 0.5, 1.5],
        [0, -1, 0, left, top, near, near, 0.5, 0.5],
    ]);
    expect([lightmap.length, lightmapSize]).toEqual([32 * 32 * 4, 10]);
    // Lightmap 4 lies in the second column of the atlas's second row.
    const texels = Array.from({ length: 64 }, (_, i) => ((8 + (i >> 3)) * 32 + 8 + (i & 7)) * 4);
    expect(texels.map((at) => [...lightmap.slice(at, at + 4)])).toEqual(
        texels.map((_, i) => [4 + 3 * i, 5 + 3 * i, 6 + 3 * i, 104 + i]),
    );
    expect([...tileColor]).toEqual([30, 20, 10, 255]);
    expect([...shadowMap]).toEqual(Array.from({ length: 64 }, (_, i) => 104 + i));
});

test('normals are smoothed over the cells that have a top, and all other cells are fully lit', () => {
    const slope = [...f32(0, 10, 0, 10), ...i32(0, -1, -1)];
    const ground = new GND(groundFile(7, 3, 1, [slope, surface(2, 0, -1, -1), surface(0, -1, -1, -1)]));
    const normals = vertices(ground.getSmoothNormal(), 3, 0, 3);
    const sloped = [Math.SQRT1_2, -Math.SQRT1_2, 0];
    const between = [Math.sin(Math.PI / 8), -Math.cos(Math.PI / 8), 0];
    const expected = [sloped, between, [0, -1, 0], [0, 0, 0]];
    normals.forEach((normal, corner) => {
        normal.forEach((value, axis) => {
            expect(value).toBeCloseTo(expected[corner % 4][axis]);
        });
    });
    const { shadowMap, tileColor } = ground.compile(0, 0);
    const firstRow = [104, 105, 106, 107, 108, 109, 110, 111];
    expect([...shadowMap.slice(0, 24)]).toEqual([...firstRow, ...firstRow, ...Array(8).fill(255)]);
    expect([...tileColor.slice(8)]).toEqual([0, 0, 0, 0]);
});

test('reads the water of later versions', () => {
    const water = { level: -2, type: 3, waveHeight: 1, waveSpeed: 2, wavePitch: 50, animSpeed: 4 };
    const zone = { ...water, level: -10, waveHeight: 5 };
    const record = { ...water, splitWidth: 1, splitHeight: 2 };
    expect(new GND(groundFile(7, 0, 0, [])).water).toBeUndefined();
    expect(new GND(groundFile(8, 0, 0, [])).water).toEqual({ ...record, images: [] });
    expect(new GND(groundFile(9, 0, 0, [])).water).toEqual({ ...record, images: [], Zones: [zone, zone] });
});

test('refuses other files and files cut short', () => {
    expect(() => new GND(new TextEncoder().encode('DPSW\x01\x02'))).toThrow('GND::load() - Invalid header "DPSW"');
    expect(() => new GND(groundFile(7, 2, 1, [surface(0, 0, 0, 0)]))).toThrow(RangeError);
});

test.each([
    { name: 'a huge width without a height', at: 6, values: [2 ** 30, 0], error: 'Invalid size 1073741824 x 0' },
    { name: 'endless texture names of no length', at: 18, values: [-1, 0], error: 'texture names of no length' },
    { name: 'a negative number of lightmaps', at: 50, values: [-1, 0], error: 'Negative lightmap count' },
])('refuses $name', ({ at, values, error }) => {
    const file = groundFile(7, 0, 0, []);
    file.set(i32(...values), at);
    expect(() => new GND(file)).toThrow(error);
});
