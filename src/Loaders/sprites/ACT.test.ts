/*
 * Builds small action files byte by byte and checks what the ACT reader makes of them. One builder
 * adds later fields only from the version that has them, so the table of versions tells stored
 * values from defaults. A second table holds inputs that must make the constructor throw, one of
 * them cut from the builder's output.
 */
import { expect, test } from 'vitest';
import { ACT } from './ACT';

const i32 = (...values: number[]) => [...new Uint8Array(Int32Array.from(values).buffer)];
const f32 = (...values: number[]) => [...new Uint8Array(Float32Array.from(values).buffer)];
/**
 * Past the end of the text, `charCodeAt` gives NaN, which `|| 0` turns into the zero bytes that
 * pad the field to 40.
 */
const name = (text: string) => Array.from({ length: 40 }, (_, i) => text.charCodeAt(i) || 0);

/** An action file of the given version with one action, one frame and one layer. */
function actFile(minor: number, major: number): Uint8Array {
    // A whole number keeps the comparisons exact: 2.3 becomes 23.
    const version = major * 10 + minor;
    const from = (since: number, ...bytes: number[]) => (version >= since ? bytes : []);
    return Uint8Array.from([
        ...[0x41, 0x43, minor, major, 1, 0, ...Array(10).fill(9)],
        ...i32(1),
        ...Array(32).fill(9),
        ...i32(1, -3, 4, 6, 1),
        ...from(20, 255, 0, 51, 255, ...f32(2)),
        ...from(24, ...f32(3)),
        ...from(20, ...i32(90, 1)),
        ...from(25, ...i32(16, 17)),
        ...from(20, ...i32(0)),
        ...from(23, ...i32(1, 9, -5, 6, 9)),
        ...from(21, ...i32(2), ...name('step.wav'), ...name('x'.repeat(40))),
        ...from(22, ...f32(4)),
    ]);
}

const plain = { color: [1, 1, 1, 1], scale: [1, 1], angle: 0, spr_type: 0, width: 0, height: 0 };
/**
 * The colour byte 51 gives 51 / 255 = 0.2.
 */
const tinted = { ...plain, color: [1, 0, 0.2, 1], scale: [2, 2], angle: 90, spr_type: 1 };
/**
 * From 2.2 on, the stored delay of 4 gives 4 x 25 = 100 ms; older versions keep the default.
 * Before 2.4, the one stored scale serves both axes.
 */
const versions = [
    { version: [0, 1], layer: plain, sound: -1, pos: [], sounds: 0, delay: 150 },
    { version: [0, 2], layer: tinted, sound: 0, pos: [], sounds: 0, delay: 150 },
    { version: [1, 2], layer: tinted, sound: 0, pos: [], sounds: 2, delay: 150 },
    { version: [2, 2], layer: tinted, sound: 0, pos: [], sounds: 2, delay: 100 },
    { version: [3, 2], layer: tinted, sound: 0, pos: [{ x: -5, y: 6 }], sounds: 2, delay: 100 },
    { version: [4, 2], layer: { ...tinted, scale: [2, 3] }, sound: 0, pos: [{ x: -5, y: 6 }], sounds: 2, delay: 100 },
    {
        version: [5, 2],
        layer: { ...tinted, scale: [2, 3], width: 16, height: 17 },
        sound: 0,
        pos: [{ x: -5, y: 6 }],
        sounds: 2,
        delay: 100,
    },
];
for (const { version, layer, sound, pos, sounds, delay } of versions) {
    const [minor, major] = version as [number, number];
    test(`reads version ${major}.${minor}`, () => {
        const layers = [{ pos: [-3, 4], index: 6, is_mirror: 1, ...layer }];
        expect(new ACT(actFile(minor, major)).compile()).toEqual({
            actions: [{ delay, animations: [{ layers, sound, pos }] }],
            sounds: ['step.wav', 'x'.repeat(40)].slice(0, sounds),
        });
    });
}

/**
 * The byte cut off belongs to the delay, the last field. The negative count follows an empty
 * action list, so reading gets as far as the sounds.
 */
const damaged = [
    { name: 'another signature', bytes: Uint8Array.of(0x53, 0x50, 1, 2), error: 'Incorrect header "SP", must be "AC"' },
    { name: 'a file cut short', bytes: actFile(5, 2).slice(0, -1), error: RangeError },
    {
        name: 'a negative sound count',
        bytes: Uint8Array.from([0x41, 0x43, 1, 2, 0, 0, ...Array(10).fill(0), ...i32(-1)]),
        error: RangeError,
    },
];
for (const { name, bytes, error } of damaged) {
    test(`refuses ${name}`, () => expect(() => new ACT(bytes)).toThrow(error));
}
