/*
 * Checks the matrices that `ModelPose` computes for each node and copy, without any WebGL. The
 * helpers build small models from neutral nodes, so that a test states only what matters to it.
 * `posedAt` then updates the pose and applies each matrix to one point, which makes the expected
 * values plain positions.
 */
import { expect, test } from 'vitest';
import type { AnimatedModelData, AnimatedModelNode } from '../../../core/files/ThreadMessages';
import { ModelPose } from './ModelPose';

const IDENTITY = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];
/**
 * Matrices are stored column by column, so the last four numbers hold the movement.
 */
const moveBy = (x: number, y = 0, z = 0) => [...IDENTITY.slice(0, 12), x, y, z, 1];

const createNode = (name: string, changes: Partial<AnimatedModelNode> = {}): AnimatedModelNode => ({
    name,
    parentname: '',
    is_only: false,
    textures: [],
    vertices: [],
    tvertices: [],
    faces: [],
    pos: [0, 0, 0],
    rotangle: 0,
    rotaxis: [0, 0, 0],
    scale: [1, 1, 1],
    offset: [0, 0, 0],
    mat3: [1, 0, 0, 0, 1, 0, 0, 0, 1],
    rotKeyframes: [],
    posKeyframes: [],
    scaleKeyFrames: [],
    ...changes,
});

/**
 * `top` is the largest y of the model's box. Only the fields given here are filled in, hence the
 * cast.
 */
function createPose(nodes: AnimatedModelNode[], instances = [IDENTITY], top = 0): ModelPose {
    const box = { center: [0, 0, 0], max: [0, top, 0], min: [0, 0, 0], offset: [0, 0, 0], range: [0, 0, 0] };
    const model = { nodes, instances, box } as unknown as AnimatedModelData;
    return new ModelPose(model, new Float32Array(nodes.length * instances.length * 16));
}

/** The place to which each matrix moves a point, after one or more updates. */
function posedAt(pose: ModelPose, time: number, [x, y, z] = [0, 0, 0]): number[][] {
    pose.update(time);
    return Array.from({ length: pose.matrices.length / 16 }, (_, i) => {
        const m = pose.matrices.subarray(i * 16, i * 16 + 16);
        // Rounding hides small errors from the rotations. Adding 0 turns -0 into 0, which
        // `toEqual` would treat as different.
        return [0, 1, 2].map(
            (row) => Math.round((m[row] * x + m[row + 4] * y + m[row + 8] * z + m[row + 12]) * 1e4) / 1e4 + 0,
        );
    });
}

test('the first and last keys also hold outside the animation, and poses between keys are mixed', () => {
    const pose = createPose([
        createNode('moved', {
            pos: [9, 9, 9],
            posKeyframes: [
                { frame: 10, px: 1, py: 0, pz: 0 },
                { frame: 20, px: 3, py: 0, pz: 0 },
            ],
        }),
        createNode('turned', {
            rotKeyframes: [
                { frame: 0, q: [0, 0, 0, 1] },
                { frame: 20, q: [0, 0, 1, 0] },
            ],
        }),
        createNode('scaled', {
            scaleKeyFrames: [
                { Frame: 0, Scale: [1, 1, 1] },
                { Frame: 20, Scale: [3, 1, 1] },
            ],
        }),
        createNode('still', { pos: [0, 4, 0], rotangle: Math.PI / 2, rotaxis: [0, 0, 1], scale: [2, 2, 2] }),
    ]);
    // The point (1, 0, 0) is doubled to (2, 0, 0), turned by 90 degrees to (0, 2, 0) and moved by
    // 4 to (0, 6, 0).
    const still = [0, 6, 0];
    // Time 0 is before the first key of `moved`, whose px of 1 already applies: 1 + 1 = 2. Its
    // `pos` of 9 is ignored because it has keys.
    expect(posedAt(pose, 0, [1, 0, 0])).toEqual([[2, 0, 0], [1, 0, 0], [1, 0, 0], still]);
    // Halfway, the half turn has become a quarter turn, and the scale is the mean of 1 and 3.
    expect(posedAt(pose, 10, [1, 0, 0])).toEqual([[2, 0, 0], [0, 1, 0], [2, 0, 0], still]);
    // Halfway between the keys at 10 and 20, px is 2, so the point is at 3.
    expect(posedAt(pose, 15, [1, 0, 0])[0]).toEqual([3, 0, 0]);
    expect(posedAt(pose, 99, [1, 0, 0])).toEqual([[4, 0, 0], [-1, 0, 0], [3, 0, 0], still]);
});

test('a child moves with its parent, whatever their order in the list', () => {
    const arm = createNode('arm', { parentname: 'tower', pos: [1, 0, 0], offset: [0, 0, 5] });
    // A node that names itself as its parent counts as a root. It comes second in the list, so its
    // child can't rely on an earlier entry.
    const tower = createNode('tower', {
        parentname: 'tower',
        posKeyframes: [
            { frame: 0, px: 10, py: 0, pz: 0 },
            { frame: 10, px: 20, py: 0, pz: 0 },
        ],
    });
    const pose = createPose([arm, tower]);
    // The arm adds its own 1 to the tower's 10, and its offset of 5 along z. At time 10 the tower
    // is at 20, which gives 21.
    expect(posedAt(pose, 0)).toEqual([
        [11, 0, 5],
        [10, 0, 0],
    ]);
    expect(posedAt(pose, 10)[0]).toEqual([21, 0, 5]);
});

test('a node with its own matrix ignores its parent, and parents that name each other cause no endless loop', () => {
    const free = createPose([
        createNode('root', { baseMatrix: moveBy(5) }),
        createNode('wheel', { parentname: 'root', baseMatrix: moveBy(0, 7), is_only: true, offset: [9, 9, 9] }),
    ]);
    // The wheel would be at x = 5 if it followed its root. Its offset of 9 isn't applied either.
    expect(posedAt(free, 0)).toEqual([
        [5, 0, 0],
        [0, 7, 0],
    ]);

    const circle = createPose([
        createNode('a', { parentname: 'b', pos: [1, 0, 0] }),
        createNode('b', { parentname: 'a', pos: [2, 0, 0] }),
    ]);
    const first = posedAt(circle, 0);
    // A second update gives the same result, so nothing adds up from one update to the next.
    expect(posedAt(circle, 1)).toEqual(first);
});

test('each node is placed once for every copy, with the lowest point of the model on the ground', () => {
    const pose = createPose([createNode('a'), createNode('b', { pos: [1, 0, 0] })], [moveBy(10), moveBy(20)], 3);
    // All copies of the first node come before those of the second. The vertex shader depends on
    // this order when it adds the copy's number to a node's first index. As y points down, the
    // lowest point is at y = 3, and moving by -3 brings it to the ground.
    expect(posedAt(pose, 0)).toEqual([
        [10, -3, 0],
        [20, -3, 0],
        [11, -3, 0],
        [21, -3, 0],
    ]);
});
