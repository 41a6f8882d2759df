/*
 * Builds a tiny effect file in memory and compares everything the reader takes from it with
 * literal values. The second test feeds the same reader a foreign header, another version number
 * and a file cut short, and expects each to throw.
 */
import { expect, test } from 'vitest';
import { STR } from './STR';

/**
 * Gives the four bytes of each number in the machine's own byte order, spread into a plain array
 * so that pieces can be joined.
 */
const i32 = (...values: number[]) => [...new Uint8Array(Int32Array.from(values).buffer)];
const f32 = (...values: number[]) => [...new Uint8Array(Float32Array.from(values).buffer)];
/**
 * Past the end of the text `charCodeAt` gives NaN, which `|| 0` turns into a zero byte, so the
 * field has 128 bytes whatever the name's length.
 */
const name = (value: string) => Array.from({ length: 128 }, (_, i) => value.charCodeAt(i) || 0);

/**
 * The sixteen nines are filler that the reader must skip. The first layer has no textures and no
 * keyframes, which checks that empty lists don't shift the second.
 */
const effectFile = (version = 148) =>
    Uint8Array.from([
        ...[0x53, 0x54, 0x52, 0x4d, ...i32(version, 60, 30, 2), ...Array(16).fill(9)],
        ...i32(0, 0),
        ...[...i32(2), ...name('\xba\xd2.bmp'), ...name('b.tga'), ...i32(1)],
        ...[...i32(5, 1), ...f32(320, 290), ...f32(0, 0, 1, 0, 1, 1, 0, 1), ...f32(-1, 1, 1, -1, -2, -2, 2, 2)],
        ...[...f32(1), ...i32(3), ...f32(0.5, 256, 255, 51, 0, 255), ...i32(5, 7, 0)],
    ]);

test('reads layers and keyframes', () => {
    const effect = new STR(effectFile(), 'fire/');
    expect(effect).toMatchObject({ header: 'STRM', version: 148, fps: 60, maxKey: 30, layernum: 2 });
    expect(effect.layers).toEqual([
        { texcnt: 0, texname: [], anikeynum: 0, animations: [] },
        {
            texcnt: 2,
            texname: ['data\\texture\\effect\\fire/\xba\xd2.bmp', 'data\\texture\\effect\\fire/b.tga'],
            anikeynum: 1,
            animations: [
                {
                    frame: 5,
                    type: 1,
                    pos: [320, 290],
                    uv: [0, 0, 1, 0, 1, 1, 0, 1],
                    xy: [-1, 1, 1, -1, -2, -2, 2, 2],
                    aniframe: 1,
                    anitype: 3,
                    delay: 0.5,
                    angle: 90,
                    color: [1, 0.2, 0, 1],
                    srcalpha: 5,
                    destalpha: 7,
                    mtpreset: 0,
                },
            ],
        },
    ]);
});

test('refuses other files, other versions and files cut short', () => {
    expect(() => new STR(new TextEncoder().encode('GIF8'))).toThrow(
        'STR::load() - Incorrect header "GIF8", must be "STRM"',
    );
    expect(() => new STR(effectFile(149))).toThrow('STR - Invalid version "149", not supported');
    // The missing byte belongs to `mtpreset`, the last number, so every read before it succeeds.
    expect(() => new STR(effectFile().slice(0, -1))).toThrow(RangeError);
});
