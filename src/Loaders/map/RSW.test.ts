import { expect, test } from 'vitest';
import { RSW } from './RSW';

const i32 = (...values: number[]) => [...new Uint8Array(Int32Array.from(values).buffer)];
const f32 = (...values: number[]) => [...new Uint8Array(Float32Array.from(values).buffer)];
const text = (value: string, length: number) => Array.from({ length }, (_, i) => value.charCodeAt(i) || 0);

/** A world with one object of each kind and one unknown one, in the layout of the given version. */
function worldFile(major: number, minor: number, build = 0): Uint8Array {
    const version = major * 10 + minor;
    const from = (since: number, ...bytes: number[]) => (version >= since ? bytes : []);
    const water = (since: number, ...bytes: number[]) => (version < 26 ? from(since, ...bytes) : []);
    return Uint8Array.from([
        ...[0x44, 0x50, 0x53, 0x57, major, minor],
        ...from(25, ...i32(build)),
        ...from(22, 9),
        ...text('a.ini', 40),
        ...text('a.gnd', 40),
        ...text('a.gat', 40),
        ...from(14, ...text('a.src', 40)),
        ...water(13, ...f32(-10)),
        ...water(18, ...i32(4), ...f32(5, 3, 40)),
        ...water(19, ...i32(6)),
        ...from(15, ...i32(30, 60), ...f32(1, 0.5, 0, 0, 0.5, 1)),
        ...from(17, ...f32(0.25)),
        ...from(16, ...i32(1, 2, 3, 4)),
        ...(version >= 27 && build >= 221 ? i32(2, 9, 9) : []),
        ...i32(5),
        ...i32(1),
        ...from(13, ...text('tree', 40), ...i32(2), ...f32(3), ...i32(4)),
        ...(version >= 26 && build >= 186 ? [7] : []),
        ...from(27, ...i32(8)),
        ...text('\xb3\xaa.rsm', 80),
        ...text('root', 80),
        ...f32(10, -5, 20, 90, 0, 45, 5, 5, 5),
        ...i32(99),
        ...[...i32(2), ...text('lamp', 80), ...f32(5, 0, 0), ...i32(1, 2, 3), ...f32(60)],
        ...[...i32(3), ...text('sea', 80), ...text('sea.wav', 80), ...f32(5, 0, 0, 0.5), ...i32(6, 7), ...f32(50)],
        ...from(20, ...f32(4)),
        ...[...i32(4), ...text('smoke', 80), ...f32(0, 5, 0), ...i32(44), ...f32(1.5, 1, 2, 3, 4)],
    ]);
}

const noWater = { level: 0, type: 0, waveHeight: 0, waveSpeed: 0, wavePitch: 0, animSpeed: 0 };
const oldWater = { ...noWater, waveHeight: 1, waveSpeed: 2, wavePitch: 50, animSpeed: 3 };
const ownWater = { level: -2, type: 4, waveHeight: 1, waveSpeed: 3, wavePitch: 40, animSpeed: 6 };
const oldLight = { longitude: 45, latitude: 45, diffuse: [1, 1, 1], ambient: [0, 0, 0], opacity: 1 };
const ownLight = { longitude: 30, latitude: 60, diffuse: [1, 0.5, 0], ambient: [0, 0.5, 1], opacity: 0.25 };
const oldBounds = { top: -500, bottom: 500, left: -500, right: 500 };
const ownBounds = { top: 1, bottom: 2, left: 3, right: 4 };
const noName = { name: null, animType: 0, animSpeed: 1, blockType: 0, UnknownByte: 0, UnknownByte2: 0 };
const named = { ...noName, name: 'tree', animType: 2, animSpeed: 3, blockType: 4 };

const versions = [
    { version: [1, 2], water: oldWater, light: oldLight, ground: oldBounds, model: noName, cycle: 0 },
    { version: [1, 5], water: { ...oldWater, level: -2 }, light: { ...ownLight, opacity: 1 }, ground: oldBounds },
    { version: [1, 8], water: { ...ownWater, animSpeed: 3 }, light: ownLight, cycle: 0 },
    { version: [2, 0], water: ownWater },
    { version: [2, 2], water: ownWater },
    { version: [2, 6], build: 185, water: noWater },
    { version: [2, 6], build: 186, water: noWater, model: { ...named, UnknownByte: 7 } },
    { version: [2, 7], build: 221, water: noWater, model: { ...named, UnknownByte: 7, UnknownByte2: 8 } },
];
for (const { version, build, water, light = ownLight, ground = ownBounds, model = named, cycle } of versions) {
    const [major, minor] = version as [number, number];
    test(`reads version ${major}.${minor}, build ${build}`, () => {
        const world = new RSW(worldFile(major, minor, build));
        const source = major > 1 || minor >= 4 ? 'a.src' : null;
        expect(world.files).toEqual({
            buildnumber: build ?? null,
            ini: 'a.ini',
            gnd: 'a.gnd',
            gat: 'a.gat',
            src: source,
        });
        expect(world.ground).toEqual(ground);
        expect(world.models).toEqual([
            {
                ...model,
                filename: '\xb3\xaa.rsm',
                nodename: 'root',
                position: [2, -1, 4],
                rotation: [90, 0, 45],
                scale: [1, 1, 1],
            },
        ]);
        expect(world.lights).toEqual([{ name: 'lamp', pos: [1, 0, 0], color: [1, 2, 3], range: 60 }]);
        const wave = { vol: 0.5, width: 6, height: 7, range: 50, cycle: major >= 2 ? 4 : (cycle ?? 0) };
        expect(world.compile()).toEqual({
            water: { ...water, splitWidth: 0, splitHeight: 0, images: Array(32).fill(null) },
            light: { ...light, direction: [0, 0, 0] },
            sound: [{ name: 'sea', file: 'sea.wav', pos: [1, 0, 0], ...wave }],
            effect: [{ name: 'smoke', pos: [0, 1, 0], id: 44, delay: 15, param: [1, 2, 3, 4] }],
        });
    });
}

test('refuses other files and files cut short', () => {
    expect(() => new RSW(Uint8Array.from([0x44, 0x50, 0x47, 0x4e, 1, 7]))).toThrow(
        'RSW::load() - Invalid header "DPGN", must be "DPSW"',
    );
    expect(() => new RSW(worldFile(2, 1).slice(0, -1))).toThrow(RangeError);
});
