/*
 * Checks the key search and the node matrices of RsmEffectModel without a graphics context. The
 * first test calls createLoopedSpan directly with a loop of 60 frames. The others write a small
 * RSM file in memory, load it and follow the first corner of a mesh through its matrix.
 */
import { vec3 } from 'gl-matrix';
import { expect, test } from 'vitest';
import { type ModelNode, writeRsm } from '../../../tools/sample-game/writers/writeRsm';
import { createLoopedSpan, RsmEffectModel } from './RsmEffectModel';

/**
 * Sine and cosine of 45°, which as y and w of a quaternion make a quarter turn around the vertical
 * axis.
 */
const HALF = Math.SQRT1_2;

test.each([
    { name: 'between two keys', frames: [0, 40], time: 10, from: 0, to: 40, part: 0.25 },
    { name: 'on a key', frames: [0, 20, 40], time: 20, from: 20, to: 20, part: 0 },
    { name: 'after the last key', frames: [0, 40], time: 50, from: 40, to: 0, part: 0.5 },
    { name: 'on the first key', frames: [0, 40], time: 0, from: 40, to: 0, part: 1 },
    { name: 'before the first key', frames: [10, 40], time: 5, from: 40, to: 10, part: 25 / 30 },
    { name: 'before the start of the effect', frames: [0, 40], time: -10, from: 40, to: 0, part: 0.5 },
    { name: 'one key', frames: [10], time: 30, from: 10, to: 10, part: 0 },
])('in a loop of 60 frames: $name', ({ frames, time, from, to, part }) => {
    // Starts with impossible values, so that a field the function forgets to set fails the test.
    const span = { from: -1, to: -1, part: -1 };
    createLoopedSpan(60)(span, frames, time);
    // The span holds indexes, while the table names frames. After the last key, at 50, the way
    // from 40 to 60 is half done, hence 0.5.
    expect({ from: frames[span.from], to: frames[span.to], part: span.part }).toEqual({ from, to, part });
});

/**
 * A square with a side of 40 units, which the scale of 0.075 makes 3 cells wide.
 */
const createNode = (changes: Partial<ModelNode>): ModelNode => ({
    name: 'base',
    textures: [0],
    vertices: [
        [-20, 0, -20],
        [20, 0, -20],
        [20, 0, 20],
        [-20, 0, 20],
    ],
    uvs: [[0, 0]],
    faces: [
        { vertices: [0, 1, 2], uvs: [0, 0, 0], texture: 0 },
        { vertices: [0, 2, 3], uvs: [0, 0, 0], texture: 0 },
    ],
    ...changes,
});

const corner = (model: RsmEffectModel, mesh: number) => {
    const { vertOffset, modelMat } = model.meshes[mesh];
    const vertex = model.vertices.subarray(vertOffset * 9, vertOffset * 9 + 3);
    // Rounds away float errors. Adding 0 turns -0 into 0, which toEqual would tell apart.
    return [...vec3.transformMat4(vec3.create(), vertex, modelMat)].map((value) => Math.round(value * 1000) / 1000 + 0);
};

test('a model without keys stands as its parents place it', () => {
    // The child lies 40 units higher, as heights grow downward in the file: -40 * -0.075 = 3.
    const child = createNode({ name: 'child', parent: 'base', position: [0, -40, 0] });
    const model = new RsmEffectModel(writeRsm({ textures: ['a.bmp'], nodes: [createNode({}), child] }));
    expect([corner(model, 0), corner(model, 1)]).toEqual([
        [1.5, 0, -1.5],
        [1.5, 3, -1.5],
    ]);
});

test('an animated model turns by its own frames and starts again at the end', () => {
    const turns = [
        { frame: 0, quaternion: [0, 0, 0, 1] },
        { frame: 30, quaternion: [0, HALF, 0, HALF] },
    ];
    const node = createNode({ turns });
    const model = new RsmEffectModel(writeRsm({ textures: ['a.bmp'], animationLength: 60, nodes: [node] }));
    const cornerAt = (ms: number) => {
        model.update(ms);
        return corner(model, 0);
    };
    const start = [1.5, 0, -1.5];
    // Frame 0 is posed by the constructor already, so this update changes nothing.
    expect(cornerAt(0)).toEqual(start);
    expect(cornerAt(1000)).toEqual([1.5, 0, 1.5]);
    // At 30 frames a second these are frames 15 and 45: halfway to the turn, and halfway back from
    // it to the first key.
    expect(cornerAt(500)).toEqual(cornerAt(1500));
    expect(cornerAt(2000)).toEqual(start);
});
