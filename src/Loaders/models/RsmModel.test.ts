/*
 * Builds small model files byte by byte and checks what `RsmModel` makes of them, from the fields
 * it reads to the vertices it places. The writers at the top turn plain objects into bytes in the
 * order in which the loader reads them, leaving out what a version lacks, so a change to the read
 * order has to be repeated here. Tests of the geometry then either add an instance or pass a
 * matrix of their own, and compare rounded vertex floats. Cases that differ only by version or by
 * kind of damage come from tables.
 */
import { mat4 } from 'gl-matrix';
import { expect, test } from 'vitest';
import { RsmModel } from './RsmModel';

const i32 = (...values: number[]) => [...new Uint8Array(Int32Array.from(values).buffer)];
const f32 = (...values: number[]) => [...new Uint8Array(Float32Array.from(values).buffer)];
const u16 = (...values: number[]) => [...new Uint8Array(Uint16Array.from(values).buffer)];
/**
 * The result is 40 bytes long whatever the text: past its end `charCodeAt` gives NaN, which
 * becomes 0.
 */
const shortName = (text: string) => Array.from({ length: 40 }, (_, i) => text.charCodeAt(i) || 0);
/**
 * The length counts UTF-16 units while the text is written as UTF-8, so the two agree only for
 * ASCII names.
 */
const longName = (text: string) => [...i32(text.length), ...new TextEncoder().encode(text)];
const IDENTITY = [1, 0, 0, 0, 1, 0, 0, 0, 1];

interface Node {
    name?: string;
    parent?: string;
    /**
     * A number is written as an index into the model's list of textures, a string as a name with
     * its length in front.
     */
    textures?: (number | string)[];
    offset?: number[];
    pos?: number[];
    vertices?: number[][];
    /** The faces: for each, three vertices, the texture slot and the smoothing group. */
    faces?: number[][];
    /**
     * Rotation keys: for each, the frame and then the x, y, z and w of a quaternion.
     */
    turns?: number[][];
}

const TRIANGLE = [
    [0, 0, 0],
    [2, 0, 0],
    [2, 0, 4],
];

/**
 * `faceLength` counts the bytes of a face after the length itself. From version 1.2 on the known
 * fields take 24 bytes: eight 16-bit numbers, one 32-bit number and the group. A length of 36
 * therefore adds 12 filler bytes, and 0 adds none because the difference is held at zero. Only one
 * texture vertex is written, so all corners of a face refer to number 0.
 */
function writeTriangles(node: Node, version: number, faceLength: number): number[] {
    const { vertices = TRIANGLE, faces = [[0, 1, 2, 0, 0]] } = node;
    const writeFace = ([a, b, c, texture, group]: number[]) => [
        ...(version >= 2.2 ? i32(faceLength) : []),
        ...[...u16(a, b, c, 0, 0, 0, texture, 0), ...i32(1)],
        ...(version >= 1.2 ? i32(group) : []),
        ...Array(Math.max(0, faceLength - 24)).fill(5),
    ];
    return [
        ...[...i32(vertices.length), ...f32(...vertices.flat())],
        ...[...i32(1), ...(version >= 1.2 ? [255, 0, 51, 255] : []), ...f32(0, 1)],
        ...[...i32(faces.length), ...faces.flatMap(writeFace)],
    ];
}

function writeClassicNode(node: Node, version: number): number[] {
    const { name = 'root', parent = '', textures = [0], offset = [0, 0, 0], pos = [0, 0, 0], turns = [] } = node;
    const from = (since: number, ...bytes: number[]) => (version >= since ? bytes : []);
    const writeName = version >= 2.2 ? longName : shortName;
    // The last entry is a nested list of texture keys: one texture (0) with one kind of key (3),
    // which has one key at frame 10 with the value 0.5.
    return [
        ...[...writeName(name), ...writeName(parent), ...i32(textures.length)],
        ...textures.flatMap((texture) => (typeof texture === 'number' ? i32(texture) : longName(texture))),
        ...f32(...IDENTITY, ...offset),
        ...(version < 2.2 ? f32(...pos, 0, 0, 0, 0, 1, 1, 1) : []),
        ...writeTriangles(node, version, version >= 2.2 ? 36 : 0),
        ...from(1.6, ...i32(0)),
        ...[...i32(turns.length), ...turns.flatMap(([frame, ...q]) => [...i32(frame), ...f32(...q)])],
        ...from(2.2, ...i32(0)),
        ...from(2.3, ...i32(1, 0, 1, 3, 1, 10), ...f32(0.5)),
    ];
}

function classicFile(version: number, nodes: Node[], shading = 2): Uint8Array {
    const from = (since: number, ...bytes: number[]) => (version >= since ? bytes : []);
    // The minor version must be rounded: 1.4 % 1 * 10 comes out just below 4, and a byte array
    // would cut it to 3. The byte 51 is the opacity, 51 / 255 = 0.2. The model's own position keys
    // exist only before version 1.6.
    return Uint8Array.from([
        ...[0x44, 0x50, 0x53, 0x4d, Math.floor(version), Math.round((version % 1) * 10), ...i32(100, shading)],
        ...from(1.4, 51),
        ...(version < 2.2 ? [...Array(16).fill(9), ...i32(2), ...shortName('a.bmp'), ...shortName('b.bmp')] : []),
        ...(version < 2.2 ? shortName(nodes[0]?.name ?? 'root') : [...f32(24), ...i32(1), ...longName('root')]),
        ...[...i32(nodes.length), ...nodes.flatMap((node) => writeClassicNode(node, version))],
        ...(version < 1.6 ? [...i32(1, 7), ...f32(1, 2, 3, 4)] : []),
        ...[...i32(1), ...f32(1, 2, 3, 4, 5, 6, 7, 8, 9), ...from(1.3, ...i32(10))],
    ]);
}

interface PlacedNode extends Node {
    translation?: number[];
}

function rsm2File(minor: number, roots: string[], nodes: PlacedNode[]): Uint8Array {
    const writeNode = (node: PlacedNode) => [
        ...[...longName(node.name ?? 'root'), ...longName(node.parent ?? ''), ...i32(node.textures?.length ?? 0)],
        ...(node.textures ?? []).flatMap((texture) => (typeof texture === 'number' ? i32(texture) : longName(texture))),
        ...f32(...IDENTITY, ...(node.translation ?? [0, 0, 0])),
        ...writeTriangles(node, 2.2, 36),
        ...i32(0, 0, 0),
        ...(minor === 3 ? [...i32(1, 0, 1, 3, 1, 10), ...f32(0.5)] : []),
    ];
    // The zero at the end is an empty list of volume boxes, which the loader leaves unread in this
    // layout.
    return Uint8Array.from([
        ...[0x44, 0x50, 0x53, 0x58, 2, minor, ...i32(100, 2), 255, ...f32(24)],
        ...(minor <= 2 ? [...i32(2), ...longName('a.bmp'), ...longName('b.bmp')] : []),
        ...[...i32(roots.length), ...roots.flatMap(longName)],
        ...[...i32(nodes.length), ...nodes.flatMap(writeNode), ...i32(0)],
    ]);
}

const NO_TURN = { position: [0, 0, 0], rotation: [0, 0, 0], scale: [1, 1, 1] } as const;

/** Rounds to two decimals, without negative zero. */
const round = (value: number) => Math.round(value * 100) / 100 + 0;

/** The numbers from `start` to `end` of every vertex of the first instance. */
function compileFirst(model: RsmModel, node: number, texture: number, start: number, end: number): number[][] {
    // `texture` is an index into the model's textures, not a slot of the node. The instance must
    // have been created before.
    const mesh = model.nodes[node].compile(model.instances[0])[texture];
    return Array.from({ length: mesh.length / 9 }, (_, i) =>
        Array.from(mesh.slice(i * 9 + start, i * 9 + end), (value) => round(value)),
    );
}

/**
 * The versions lie on either side of the points where fields appear: texture colours and smoothing
 * groups at 1.2, the box flag at 1.3, opacity at 1.4 and the end of the model's position keys at
 * 1.6.
 */
const classicVersions = [
    { version: 1.1, alpha: 1, color: [0, 0, 0, 0], group: undefined, flag: 0 },
    { version: 1.3, alpha: 1, flag: 10 },
    { version: 1.5, alpha: 0.2, flag: 10 },
    { version: 2.1, alpha: 0.2, flag: 10, keys: 0 },
];
for (const { version, alpha, color = [1, 0, 0.2, 1], flag, keys = 1, ...rest } of classicVersions) {
    test(`reads version ${version}`, () => {
        // A default in the destructuring would turn the explicit `undefined` of version 1.1 into
        // 3, so the presence of the key is tested instead.
        const group = 'group' in rest ? rest.group : 3;
        const model = new RsmModel(classicFile(version, [{ textures: [1], faces: [[0, 1, 2, 0, 3]] }]));
        expect(model).toMatchObject({ animLen: 100, alpha, textures: ['a.bmp', 'b.bmp'] });
        expect(model.posKeyframes).toHaveLength(keys);
        expect(model.volumebox).toEqual([{ size: [1, 2, 3], pos: [4, 5, 6], rot: [7, 8, 9], flag }]);
        const [node] = model.nodes;
        expect(node).toMatchObject({ textures: [1], vertices: TRIANGLE, is_only: true });
        // The expected numbers are rounded to single precision, since values such as 0.2 and 0.01
        // have no exact form there.
        expect([...node.tvertices]).toEqual([...color, 0.01, 0.99].map(Math.fround));
        expect(node.faces).toEqual([
            { vertidx: [0, 1, 2], tvertidx: [0, 0, 0], texid: 0, padding: 0, twoSide: 1, smoothGroup: group },
        ]);
    });
}

test('reads version 3.0, whose textures are named by its nodes', () => {
    const child = { name: 'child', parent: 'root', textures: ['c.bmp', 'a.bmp'] };
    const model = new RsmModel(classicFile(3, [{ textures: ['a.bmp', 'b.bmp'] }, child]));
    expect(model).toMatchObject({ frameRatePerSecond: 24, textures: ['a.bmp', 'b.bmp', 'c.bmp'] });
    // The child's second texture, `a.bmp`, is already known from the root, so it gets place 0
    // again rather than a new one.
    expect(model.nodes.map((node) => node.textures)).toEqual([
        [0, 1],
        [2, 0],
    ]);
    // Both fields come from the filler bytes of value 5 that follow the first 24 bytes of a face.
    expect(model.nodes[1].faces[0]).toMatchObject({ smoothGroup_1: 0x05050505, smoothGroup_2: 0x05050505 });
    expect(model.nodes[1].textureKeyFrameGroup).toEqual([{ 0: { 3: [{ frame: 10, offset: 0.5 }] } }]);
    expect(model.volumebox).toHaveLength(1);
});

/**
 * With minor version 2, nodes give indices: 7 lies outside the two names, so a third entry is
 * added and used at place 2. Later minor versions give names, and a repeated name shares one
 * entry.
 */
const rsm2Versions = [
    { minor: 2, textures: [1, 7], names: ['a.bmp', 'b.bmp', ''], indices: [1, 2] },
    { minor: 3, textures: ['c.bmp', 'd.bmp'], names: ['c.bmp', 'd.bmp'], indices: [0, 1] },
    { minor: 5, textures: ['c.bmp', 'c.bmp'], names: ['c.bmp'], indices: [0, 0] },
];
for (const { minor, textures, names, indices } of rsm2Versions) {
    test(`reads version 2.${minor}`, () => {
        const nodes = [{ name: 'first' }, { name: 'second', parent: 'first', textures }];
        const model = new RsmModel(rsm2File(minor, ['gone', 'second', 'first'], nodes));
        expect(model).toMatchObject({ textures: names, frameRatePerSecond: 24 });
        // No node is called `gone`, so the next root name decides, although `first` comes earlier
        // among the nodes.
        expect(model.main_node.name).toBe('second');
        expect(model.nodes.map((node) => node.parentname)).toEqual([null, 'first']);
        expect(model.nodes[1].textures).toEqual(indices);
    });
}

test('places a model on the map, with child nodes moved by their parents', () => {
    const child = { name: 'child', parent: 'root', offset: [0, 1, 0], pos: [0, -10, 0] };
    const model = new RsmModel(classicFile(1.4, [{ pos: [5, 0, 0] }, child]));
    // The root spans x 5 to 7 and z 0 to 4 at height 0. The child inherits the 5 and adds its own
    // offset and position, 1 - 10 = -9, which gives the lower bound in y.
    expect(model.box).toMatchObject({ min: [5, -9, 0], max: [7, 0, 4], center: [6, -4.5, 2] });
    model.createInstance({ position: [1, 2, 3], rotation: [0, 90, 0], scale: [2, 2, 2] }, 10, 20);
    // The first vertex, (5, 0, 0), lies at (-1, 0, -2) from the middle of the box in x and z.
    // Doubled and turned by 90 degrees about y it becomes (-4, 0, 2), and the instance stands at
    // (1 + 10, 2, 3 + 20), so it ends at (7, 2, 25).
    expect(compileFirst(model, 0, 0, 0, 3)).toEqual([
        [7, 2, 25],
        [7, 2, 21],
        [15, 2, 21],
    ]);
    // The child's height is doubled as well: 2 - 9 * 2 = -16.
    expect(compileFirst(model, 1, 0, 0, 3)[0]).toEqual([7, -16, 25]);
});

test('places every node of the second layout by its own matrix', () => {
    const nodes = [{ textures: [0] }, { name: 'top', parent: 'root', textures: [0], translation: [0, 10, 0] }];
    const model = new RsmModel(rsm2File(2, ['root'], nodes));
    model.createInstance(NO_TURN, 0, 0);
    expect(compileFirst(model, 0, 0, 0, 3)).toEqual([
        [0, 0, 0],
        [2, 0, 0],
        [2, 0, 4],
    ]);
    // The translation of 10 comes out as -10, because this layout's heights are flipped when an
    // instance is created.
    expect(compileFirst(model, 1, 0, 0, 3)).toEqual([
        [0, -10, 0],
        [2, -10, 0],
        [2, -10, 4],
    ]);
});

test('groups faces by model texture and shades them', () => {
    // Slots 0 and 2 both lead to model texture 1, so the first two faces end up in one mesh and
    // the third in another. Smoothing group 40 is outside the 32 that are summed, so that face
    // keeps its flat normal.
    const roof = {
        textures: [1, 0, 1],
        vertices: [
            [0, 0, 0],
            [1, 0, 0],
            [1, 0, 1],
            [0, 1, 0],
        ],
        // The second and third face stand upright; the last one names a vertex that does not exist.
        faces: [
            [0, 1, 2, 0, 1],
            [0, 3, 1, 2, 1],
            [0, 3, 1, 1, 40],
            [0, 1, 9, 0, 1],
        ],
    };
    const up = [0, -1, 0];
    const back = [0, 0, -1];
    // Vertices 0 and 1 belong to both faces of group 1. Their sum (0, -1, -1) has the length √2,
    // and 1 / √2 rounds to 0.71.
    const between = [0, -0.71, -0.71];
    const shades = [
        { shading: 0, first: [up, up, up, up, up, up], second: up },
        { shading: 1, first: [up, up, up, back, back, back], second: back },
        { shading: 2, first: [between, between, up, between, back, between], second: back },
    ];
    for (const { shading, first, second } of shades) {
        const model = new RsmModel(classicFile(1.4, [roof], shading));
        // The scale of 3 shows that normals keep their length when the model is enlarged.
        model.createInstance({ ...NO_TURN, scale: [3, 3, 3] }, 0, 0);
        expect(compileFirst(model, 0, 1, 3, 6)).toEqual(first);
        expect(compileFirst(model, 0, 0, 3, 9)).toEqual(Array(3).fill([...second, 0.01, 0.99, 0.2]));
    }
});

test('mixes neighbouring key frames, and holds the first and last one outside their range', () => {
    // A quaternion with y and w at this value is a turn of 90 degrees about y.
    const half = Math.SQRT1_2;
    const model = new RsmModel(
        classicFile(1.4, [
            {
                turns: [
                    [10, 0, 0, 0, 1],
                    [20, 0, half, 0, half],
                ],
            },
        ]),
    );
    // The second model still has a position key of its own, but only the keys of nodes count as
    // animation.
    expect([model.hasAnimation(), new RsmModel(classicFile(1.4, [{}])).hasAnimation()]).toEqual([true, false]);
    const tips = [0, 10, 15, 20, 99].map((frame) => {
        const mesh = model.nodes[0].compileAtFrame(mat4.create(), frame, 100)[0];
        // The difference between the first two vertices gives the direction of the edge that
        // starts out as (2, 0, 0), whatever shift the node adds. At frame 15 it has turned by 45
        // degrees, hence 1.41 in x and -1.41 in z.
        return [mesh[9] - mesh[0], mesh[11] - mesh[2]].map(round);
    });
    expect(tips).toEqual([
        [2, 0],
        [2, 0],
        [1.41, -1.41],
        [0, -2],
        [0, -2],
    ]);
});

test('does not loop forever when parents name each other', () => {
    const nodes = [
        { name: 'a', parent: 'b' },
        { name: 'b', parent: 'a' },
    ];
    expect(new RsmModel(classicFile(1.4, nodes)).nodes).toHaveLength(2);
});

test('the compiled model can be copied between page and worker', () => {
    const model = new RsmModel(classicFile(1.4, [{}]));
    // `structuredClone` throws on functions held in fields and drops the class, so only plain data
    // survives the copy.
    expect(structuredClone(model).nodes[0].vertices).toEqual(TRIANGLE);
});

/**
 * Four bytes are enough for the first case, because the signature is checked before anything else
 * is read. The cut at byte 300 falls among the floats of the only node.
 */
const damaged = [
    {
        name: 'another signature',
        file: new TextEncoder().encode('DPSW'),
        error: 'Incorrect header "DPSW", must be "DPSM"',
    },
    { name: 'no nodes', file: classicFile(1.4, []), error: 'RSM::load() - Model contains no nodes' },
    { name: 'a file cut short', file: classicFile(1.4, [{}]).slice(0, 300), error: RangeError },
];
for (const { name, file, error } of damaged) {
    test(`refuses ${name}`, () => expect(() => new RsmModel(file)).toThrow(error));
}
