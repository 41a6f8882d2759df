/*
 * Checks where a `Flight` puts a part at a given progress: on straight and curved paths, on
 * orbits, towards a moving target and in the lanes of a bolt. `offsetAt` builds a flight as the
 * effect does, with the tracks first and the lane last, and reads one offset. The last test relies
 * on lanes remembered between flights, so the order of its calls matters.
 */
import { expect, test } from 'vitest';
import type { Part3D } from '../EffectPart';
import { drawReal } from '../effectMath';
import { placePart } from '../spawning/placePart';
import { Flight } from './Flight';
import { readTrack } from './Track';

/** Calculates the offset of a flight whose target stands five cells to the east. */
function offsetAt(progress: number, fields: Partial<Part3D>, duplicateID = 0, startTick = 0): number[] {
    const effect: Part3D = { ...fields, type: '3D' };
    const Init = { effectId: 1, startTick, position: [10, 10, 0], otherPosition: [15, 10, 0] };
    const instance = placePart({ effect, Inst: { effectID: 1, duplicateID, startTick }, Init })!;
    const track = (name: 'posx' | 'posy' | 'posz') => readTrack(effect, name, drawReal);
    const flight = new Flight([track('posx'), track('posy'), track('posz')], effect, instance);
    if (effect.soulStrikePattern) flight.enterLane(effect, instance);
    const offset = new Float32Array(3);
    flight.writeOffset(offset, progress);
    return [...offset];
}

/**
 * `closeTo` compares to two decimals, which absorbs the rounding of `Float32Array`.
 */
const near = (values: number[]) => values.map((value) => expect.closeTo(value));

// The second party is 5 away in x, so at 0.2 a flight to it has come 1, and a flight from it is
// still at 4. In the arch, half the way is 2.5, and the `retreat` of 3 takes it back to -0.5.
test.each<[string, number, Partial<Part3D>, number[]]>([
    ['moves evenly, or fast at first', 0.5, { posxEnd: 10, posyEnd: 10, posySmooth: true }, [5, 7.404, 0]],
    ['flies to the second party', 0.2, { fromSrc: true, posx: 9, zOffset: 1 }, [1, 0, 1]],
    ['comes from there when it says both', 0.2, { fromSrc: true, toSrc: true, zOffsetStart: 5 }, [4, 0, 4]],
    ['arches and swings back', 0.5, { fromSrc: true, arc: 4, retreat: 3 }, [-0.5, 0, 4]],
    ['cannot swing back on the spot', 0.5, { posx: 2, retreat: 3 }, [2, 0, 0]],
    ['orbits 350 degrees', 1, { rotatePosX: 3, rotatePosY: 3, posx: -2 }, [2.954, -0.521, 0]],
    [
        'orbits the other way, and late',
        0,
        { rotatePosX: 3, rotatePosY: 3, rotateLate: 2, rotationClockwise: true },
        [3, 0, 0],
    ],
])('a part %s', (_, progress, fields, expected) => {
    expect(offsetAt(progress, fields)).toEqual(near(expected));
});

test('a homing missile starts where its shooter then stands, and follows the target', () => {
    const [target, shooter] = [Float32Array.of(10, 10, 0), Float32Array.of(15, 10, 0)];
    const effect: Part3D = { type: '3D', toSrc: true, homing: true, attachedEntity: true, zOffset: 1 };
    const Init = { effectId: 1, startTick: 0, position: target, otherPosition: shooter };
    const instance = placePart({ effect, Inst: { effectID: 1, duplicateID: 0, startTick: 0 }, Init })!;
    const track = () => readTrack({}, 'posx', drawReal);
    const flight = new Flight([track(), track(), track()], effect, instance);
    const placeAt = (progress: number) => {
        const offset = new Float32Array(3);
        flight.writeOffset(offset, progress);
        return [...offset].map((distance, i) => distance + instance.position[i]);
    };
    shooter[1] = 14; // before the start
    // This first call fixes the start, so the shooter's later move to 20 has no effect. Halfway
    // from (15, 14) to the target at (10, 12) is (12.5, 13).
    expect(placeAt(0)).toEqual([15, 14, 1]);
    shooter[1] = 20;
    target[1] = 12;
    expect(placeAt(0.5)).toEqual([12.5, 13, 1]);
    target[0] = 4;
    expect(placeAt(1)).toEqual([4, 12, 1]);
});

test('the copies of a bolt follow the lane of the first, and the next bolt takes the next lane', () => {
    const bolt = { soulStrikePattern: true, duration: 250 };
    // The lanes start 2 from the centre, the second one 72 degrees further on, at (0.618, 1.902).
    // Copy 1 stays in the first lane even at a later tick; a new copy 0 moves on.
    expect([offsetAt(0, bolt, 0, 240), offsetAt(0, bolt, 1, 260), offsetAt(0, bolt, 0, 260)]).toEqual(
        [
            [2, 0, 0],
            [2, 0, 0],
            [0.618, 1.902, 0],
        ].map(near),
    );
});
