/*
 * Checks curve sampling by itself, then the whole way from curves through local transforms to
 * world and skinning matrices, on a box of two bones.
 */
import { mat4 } from 'gl-matrix';
import { expect, test } from 'vitest';
import { IDENTITY_TRANSFORM } from '../objects/readValues';
import { type GR2Rig, poseAt } from './poseAt';
import type { GR2Animation } from './readAnimations';
import type { GR2Curve } from './readCurve';
import { sampleCurve } from './sampleCurve';

const curve = (degree: number, knots: number[], controls: number[]): GR2Curve => ({
    codec: 'LegacyCurve32f',
    format: -1,
    degree,
    dimension: controls.length / knots.length,
    knotControlCount: knots.length + controls.length,
    sampleValue: new Float32Array(0),
    knots: Float32Array.from(knots),
    controls: Float32Array.from(controls),
});

// Columns: name, degree, knots, time, expected value. Past the end, the last slope goes on: 20 a
// second from 40 at time 3 gives 60 at time 4.
test.each([
    ['before the first knot', 1, [1, 2, 3], 0, 10],
    ['at a knot', 1, [1, 2, 3], 2, 20],
    ['past the last knot, straight on', 1, [1, 2, 3], 4, 60],
    ['between equal knots', 1, [1, 2, 2], 5, 20],
    ['in steps', 0, [1, 2, 3], 1.5, 20],
    ['blending three controls', 2, [1, 2, 3], 2.5, 23.75],
    ['of a higher degree', 3, [1, 2, 3], 2.5, 40],
])('a curve %s', (_, degree, knots, time, value) => {
    expect(sampleCurve(curve(degree, knots, [10, 20, 40]), time)).toEqual([value]);
});

test('a mixed quaternion is brought one step closer to unit length', () => {
    // The even mix (0.5, 0.5, 0, 0) has the squared length 0.5, and (3 - 0.5) / 2 = 1.25 scales it
    // to 0.625.
    expect(sampleCurve(curve(1, [0, 1], [1, 0, 0, 0, 0, 1, 0, 0]), 0.5)).toEqual([0.625, 0.625, 0, 0]);
});

test('bones follow their animation and their parents', () => {
    const bone = (index: number, name: string, parentIndex: number, position: number[]) => ({
        index,
        name,
        parentIndex,
        transform: { ...IDENTITY_TRANSFORM, position },
        inverseWorldTransform: index === 1 ? [...mat4.fromTranslation(mat4.create(), [-1, 0, 0])] : [],
    });
    // The position has four numbers instead of three, so it is replaced by the identity's. The
    // orientation is a half turn about z.
    const track = {
        name: 'Base',
        positionCurve: curve(0, [0], [9, 9, 9, 9]),
        orientationCurve: curve(0, [0], [0, 0, 1, 0]),
        scaleShearCurve: curve(0, [0], [2, 1, 1]),
    };
    // Base names a later bone as its parent; the expected places show that it counts as a root.
    const bones = [bone(0, 'Base', 1, [0, 5, 0]), bone(1, 'Lid', 0, [3, 0, 0])];
    const rig: GR2Rig = {
        skeletons: [{ name: 'Box', lodType: 0, bones }],
        animations: [{ trackGroups: [{ transformTracks: [track] }] } as unknown as GR2Animation],
    };
    const lidAt = (index: number) => {
        const { worldMatrices, skinningMatrices } = poseAt(rig, index, 0);
        // Adding 0 turns -0 into 0, which toEqual tells apart.
        return [worldMatrices[1], skinningMatrices[1]].map((matrix) => [matrix[12], matrix[13] + 0]);
    };
    expect(lidAt(-1)).toEqual([
        [3, 5],
        [2, 5],
    ]);
    // Lid's x of 3 is doubled and turned to -6. For skinning, the inverse first makes it 2, hence
    // -4.
    expect(lidAt(0)).toEqual([
        [-6, 0],
        [-4, 0],
    ]);
    expect(() => poseAt({ ...rig, skeletons: [] }, 0, 0)).toThrow('poseAt: parsed.skeletons[0] is missing');
});
