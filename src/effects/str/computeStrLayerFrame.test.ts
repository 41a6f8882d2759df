/*
 * Samples small hand-made layers at three frames each, with a fresh state every time, so no result
 * can leak from one frame into the next.
 */
import { expect, test } from 'vitest';
import type { StrKeyframe } from '../../Loaders/sprites/STR';
import { computeStrLayerFrame, StrLayerState } from './computeStrLayerFrame';

/**
 * Only x varies in the position. `fields` is spread last, so a test can override any default.
 */
const key = (frame: number, type: number, x: number, fields: Partial<StrKeyframe> = {}): StrKeyframe => ({
    ...{ frame, type, pos: [x, 0], uv: [], xy: new Array(8).fill(0), color: [0, 0, 0, 0], angle: 0 },
    ...{ aniframe: 0, anitype: 0, delay: 0, srcalpha: 5, destalpha: 6, mtpreset: 0, ...fields },
});

function lookAt(frame: number, animations: StrKeyframe[]): StrLayerState | undefined {
    const state = new StrLayerState();
    const layer = { texcnt: 4, texname: [], anikeynum: animations.length, animations };
    // A hidden layer becomes undefined, so it can stand in the same list of expected values as a
    // position.
    return computeStrLayerFrame(layer, frame, state) ? state : undefined;
}

test.each([
    [
        'moves at its rate until its last key',
        [key(10, 0, 100), key(10, 1, 2), key(20, 0, 7)],
        [undefined, 110, undefined],
    ],
    ['holds still between two keys', [key(0, 0, 100), key(20, 0, 7)], [100, 100, undefined]],
    ['rests and moves on', [key(0, 0, 1), key(0, 1, 1), key(12, 0, 50), key(20, 0, 9), key(20, 1, 2)], [6, 50, 19]],
    ['without keys shows nothing', [], [undefined, undefined, undefined]],
])('a layer %s', (_, keys, places) => {
    // In the first row, frame 15 is 5 steps after the key at 10, so x is 100 + 2 * 5 = 110.
    expect([5, 15, 25].map((frame) => lookAt(frame, keys)?.pos[0])).toEqual(places);
});

test.each([
    [0, [0, 0, 0]],
    [1, [0.5, 1.5, 2.5]],
    [2, [1, 3, 3]],
    [3, [1, 3, 1]],
    [4, [3, 1, 3]],
])('the textures of mode %i', (anitype, textures) => {
    // With 4 textures and a delay of 1, frame 5 gives min(5, 3) = 3 in mode 2 and 5 % 4 = 1 in
    // mode 3.
    const keys = [key(0, 0, 0), key(0, 1, 0, { anitype, aniframe: 0.5, delay: 1 })];
    expect([1, 3, 5].map((frame) => lookAt(frame, keys)?.aniframe)).toEqual(textures);
});
