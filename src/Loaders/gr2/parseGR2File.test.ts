import { expect, test } from 'vitest';
import { floats, Gr2Fixture, type Member, type Word } from '../../../tools/testing/gr2Fixture';
import { loadGR2Sections } from './container/loadGR2Sections';
import { readGR2Header } from './container/readGR2Header';
import { GR2Loader } from './GR2Loader';
import { readString } from './objects/readValues';
import { parseGR2AnimationFile, parseGR2File } from './parseGR2File';

const [INLINE, REFERENCE, ARRAY, REFERENCES, VARIANT_ARRAY, STRING, TRANSFORM] = [1, 2, 3, 4, 7, 8, 9];
const [REAL, UINT8, NORMAL_UINT8, INT] = [10, 12, 14, 19];
const NAME: Member = [STRING, 'Name'];
const AT_REST = [0, ...floats(0, 0, 0, 0, 0, 0, 1, 1, 0, 0, 0, 1, 0, 0, 0, 1)];

function parseRoot(build: (f: Gr2Fixture) => [type: number, object: number]) {
    const fixture = new Gr2Fixture();
    const [type, object] = build(fixture);
    return parseGR2File(fixture.toFile(type, object)).root;
}

test('reads members without a name, with a dangerous name, and beyond the end of the section', () => {
    const root = parseRoot((f) => [
        f.type([INT, ''], [INT, '__proto__'], [REAL, 'Last'], [INT, 'Cut']),
        f.words(-1, 2, { float: 1.5 }),
    ]);
    expect(Object.entries(root).map(([name, field]) => [name, field?.value])).toEqual([
        ['member_0', -1],
        ['__proto__', 2],
        ['Last', 1.5],
    ]);
});

test('an array of references skips null pointers and ends at its limit', () => {
    const { List } = parseRoot((f) => {
        const list = f.words({ to: 8 }, 0, ...Array<Word>(298).fill({ to: 12 }));
        return [f.type([REFERENCES, 'List']), f.words(300, { to: list })];
    });
    expect([List?.count, List?.truncated, List?.element_refs?.length, List?.element_refs?.[1].offset]).toEqual([
        300,
        true,
        255,
        12,
    ]);
});

test.each([
    ['hello\0x', 'hello'],
    ['\x03\0\0\0abcd', 'abc'],
    ['a'.repeat(2000), 'a'.repeat(1024)],
    ['ab\x01c\0', ''],
])('reads a text up to its end or its limit: text %#', (stored, text) => {
    const fixture = new Gr2Fixture();
    const offset = fixture.raw(new TextEncoder().encode(stored));
    expect(readString(loadGR2Sections(readGR2Header(fixture.toFile())), { section: 0, offset })).toBe(text);
});

function nest(f: Gr2Fixture, depth: number, width: number): [number, number] {
    let type = f.type();
    for (let i = 0; i < depth; i++) type = f.type(...Array<Member>(width).fill([INLINE, 'Inner', type]));
    return [type, 0];
}

test('types may contain each other 64 levels deep, but not themselves, and not in endless numbers', () => {
    expect(parseRoot((f) => nest(f, 64, 1)).Inner?.inline?.Inner?.type).toBe('inline');
    expect(() => parseRoot((f) => nest(f, 65, 1))).toThrow('exceeds MAX_INLINE_DEPTH (64) at section 0 offset 0x0');
    expect(() => parseRoot((f) => [f.type([INLINE, '', 0]), 0])).toThrow(
        'self-referential inline type [0, 0] at section 0',
    );
    expect(() => parseRoot((f) => nest(f, 40, 20))).toThrow('budget');
}, 60_000);

/**
 * A file with two bones, a mesh of two vertices whose material finds its texture through a map, and a curve of each
 * kind.
 */
function modelFile({ isVertexEmpty = false, encoding = 1 } = {}): Uint8Array {
    const f = new Gr2Fixture();
    const to = (...words: Word[]) => ({ to: f.words(...words) });
    const listOf = (object: Word) => [1, to(object)];

    const boneType = f.type(NAME, [INT, 'ParentIndex'], [TRANSFORM, 'Transform']);
    const skeleton = to(2, to('Base', -1, ...AT_REST, 'Lid', 0, ...AT_REST));

    const imageType = f.type([ARRAY, 'MIPLevels', f.type([ARRAY, 'PixelBytes'])]);
    const textureType = f.type(
        [STRING, 'FromFileName'],
        [INT, 'Width'],
        [INT, 'Height'],
        [INT, 'Encoding'],
        [ARRAY, 'Images', imageType],
    );
    const texture = to('wood.bmp', 1, 1, encoding, 1, to(1, to(4, to(0x04030201))));
    const materialType = f.type([REFERENCE, 'Texture', textureType], [ARRAY, 'Maps', f.type([REFERENCE, 'Map'])]);
    const material = to(0, 1, to(to(texture, 0, 0)));

    const vertexType = isVertexEmpty
        ? f.type()
        : f.type(
              [REAL, 'Position', undefined, 3],
              [NORMAL_UINT8, 'BoneWeights', undefined, 4],
              [UINT8, 'BoneIndices', undefined, 4],
          );
    const vertices = to({ to: vertexType }, 2, to(...floats(1, 2, 3), 0x331166, 0x020001, ...floats(4, 5, 6), 0, 0));
    const meshType = f.type(
        NAME,
        [REFERENCE, 'PrimaryVertexData', f.type([VARIANT_ARRAY, 'Vertices'])],
        [REFERENCE, 'PrimaryTopology', f.type([ARRAY, 'Indices16'], [ARRAY, 'Indices'])],
        [ARRAY, 'BoneBindings', f.type([STRING, 'BoneName'])],
        [ARRAY, 'MaterialBindings', f.type([REFERENCE, 'Material'])],
    );
    const mesh = to('BackPLANE', vertices, to(0, 0, 3, to(0, 1, 65_537)), 2, to('Lid', 'Nobody'), 1, to(material));

    const header = f.type([UINT8, 'Format'], [UINT8, 'Degree']);
    const curveType = (codec: string, ...members: Member[]) => ({
        to: f.type([INLINE, `CurveDataHeader_${codec}`, header], [16, 'Word'], ...members, [ARRAY, 'KnotsControls']),
    });
    const turning = [
        curveType('D4nK8uC7u', [REAL, 'OneOverKnotScale']),
        to(0x77770100, { float: 4 }, 4, to(0x7f808002)),
    ];
    const moving = [
        curveType('D3K16uC16u', [REAL, 'ControlScales', undefined, 3], [REAL, 'ControlOffsets', undefined, 3]),
        to(0x40000100, ...floats(1, 2, 3, 10, 20, 30), 10, to(0x00040000, 0x00010001, 0x00020001, 0x00020002, 0)),
    ];
    const legacy = [1, 1, to(...floats(0)), 3, to(...floats(2, 2, 2))];
    const trackType = f.type(
        NAME,
        [5, 'OrientationCurve'],
        [5, 'PositionCurve'],
        [INT, 'ScaleShearCurve', undefined, 5],
    );
    const groupType = f.type(NAME, [ARRAY, 'TransformTracks', trackType]);
    const group = to('All', 1, to('Lid', ...turning, ...moving, ...legacy));
    const animationType = f.type([REAL, 'Duration'], [REFERENCES, 'TrackGroups', groupType]);
    const animation = to({ float: 2 }, 2, to(group, to('Unlisted', 0, 0)));

    const rootType = f.type(
        [REFERENCES, 'Skeletons', f.type([ARRAY, 'Bones', boneType])],
        [REFERENCES, 'Textures', textureType],
        [REFERENCES, 'Materials', materialType],
        [REFERENCES, 'Meshes', meshType],
        [REFERENCES, 'TrackGroups', groupType],
        [REFERENCES, 'Animations', animationType],
    );
    return f.toFile(rootType, f.words(...[skeleton, texture, material, mesh, group, animation].flatMap(listOf)));
}

const rounded = (values: Iterable<number>) => Array.from(values, (value) => Math.round(value * 1000) / 1000 + 0);

test('a model is read and packed', () => {
    const { parsed, meshes, boneCount, duration, ipRow } = new GR2Loader(modelFile());
    expect([boneCount, duration, ipRow]).toEqual([2, 2, undefined]);
    expect(parsed.textures).toMatchObject([{ name: 'wood.bmp', alpha: 1, pixels: Uint8Array.of(3, 2, 1, 4) }]);
    const [{ texFile, emblem, indices, bind, nrm, bidx, bw }] = meshes;
    expect([texFile, emblem, [...indices]]).toEqual(['wood.bmp', true, [0, 1, 1]]);
    expect([...bind, ...nrm]).toEqual([1, 2, 3, 4, 5, 6, 0, 0, 1, 0, 0, 1]);
    // The first vertex is bound to a bone that doesn't exist, and loses that weight. The second has no weights, and
    // gets the first bone.
    expect([...bidx]).toEqual([0, 1, 0, 0, 1, 0, 0, 0]);
    expect(rounded(bw)).toEqual([0.857, 0.143, 0, 0, 1, 0, 0, 0]);
});

test('curves are unpacked, even from a file whose textures cannot be read', () => {
    const file = modelFile({ encoding: 2 });
    expect(() => parseGR2File(file)).toThrow(/^extractTextures: S3TC textures .* Texture: tex0-img0-mip0$/);
    const [{ trackGroupNames, trackGroups }] = parseGR2AnimationFile(file).animations;
    expect([trackGroupNames, trackGroups.length]).toEqual([['All', 'Unlisted'], 1]);
    const [{ orientationCurve, positionCurve, scaleShearCurve }] = trackGroups[0].transformTracks;
    expect(
        [orientationCurve, positionCurve, scaleShearCurve].map((curve) => [curve!.knots, curve!.controls].map(rounded)),
    ).toEqual([
        [[0.5], [0, 0.177, -0.984, 0]],
        [
            [0, 2],
            [11, 22, 33, 12, 24, 36],
        ],
        [[0], [2, 2, 2]],
    ]);
});

test('a mesh whose vertices have no bytes is left out', () => {
    expect(parseGR2File(modelFile({ isVertexEmpty: true })).meshes).toEqual([]);
});

test('the initial placement uses only the parts in its flags, with a negated position and the scale-shear by columns', () => {
    const parts = { position: [1, 2, 3], orientation: [0, 0, 1, 0], scaleShear: [1, 2, 3, 4, 5, 6, 7, 8, 9] };
    const place = (flags: number) => rounded(GR2Loader.ipRowFromTransform({ flags, ...parts }));
    expect(place(5)).toEqual([1, 2, 3, 0, 4, 5, 6, 0, 7, 8, 9, 0, -1, -2, -3, 1]);
    expect(place(2)).toEqual([-1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);
});
