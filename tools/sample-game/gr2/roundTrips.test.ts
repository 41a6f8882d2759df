// The writers here and the game's readers were made apart from each other, so each checks the other.

import { quat, vec3 } from 'gl-matrix';
import { describe, expect, test } from 'vitest';
import { poseAt } from '../../../src/Loaders/gr2/animation/poseAt';
import { decompressGr2Lz } from '../../../src/Loaders/gr2/codes/decompressGr2Lz';
import { GR2Loader } from '../../../src/Loaders/gr2/GR2Loader';
import { parseGR2AnimationFile, parseGR2File } from '../../../src/Loaders/gr2/parseGR2File';
import { decodeIGCTexture } from '../../../src/Loaders/gr2/textures/decodeIGCTexture';
import { decodePlane } from '../../../src/Loaders/gr2/textures/decodePlane';
import { Canvas } from '../art/Canvas';
import { createDice } from '../art/noise';
import { paintMaterials } from './Carving';
import { buildTreasureBox } from './gr2Files';
import { type Keys, packLegacy, packPoints, packPointsInLine, packTurns } from './packCurves';
import { describeBlock, type LzStep, packGr2Lz, writeLzBlocks } from './packGr2Lz';
import { listBands, packPlane } from './packPlane';
import { packTexture } from './packTexture';
import type { Gr2Format, Gr2Object } from './writeGr2';
import { type Bone, writeGr2Model } from './writeGr2Model';

/**
 * Both pointer sizes occur in both byte orders. The last entry also turns packing off, so the
 * reader meets sections that are stored as they are.
 */
const FORMATS: Gr2Format[] = [
    { pointerBytes: 4, isByteReversed: false },
    { pointerBytes: 8, isByteReversed: false },
    { pointerBytes: 4, isByteReversed: true },
    { pointerBytes: 8, isByteReversed: true, isPacked: false },
];

/**
 * Returns the largest absolute difference between two lists, so 0 means that they are equal. The
 * length is checked first, because a shorter list of actual values could otherwise pass unnoticed.
 * Two empty lists give 0. A NaN carries through to the result and fails the comparisons of the
 * callers.
 */
function largestGap(actual: ArrayLike<number>, expected: ArrayLike<number>): number {
    expect(actual).toHaveLength(expected.length);
    return Array.from(actual).reduce((most, value, i) => Math.max(most, Math.abs(value - expected[i])), 0);
}

describe('sections', () => {
    const literals = (text: string) => [...text].map((c): LzStep => ({ kind: 'literal', byte: c.charCodeAt(0) }));
    const copy = (length: number, distance: number): LzStep => ({ kind: 'copy', length, distance });
    const expand = (stored: Uint8Array, expanded_size: number, first_16bit = 0, first_8bit = 0) =>
        decompressGr2Lz({ expanded_size, first_16bit, first_8bit }, stored);

    test('the encoder makes a stream that was coded elsewhere, bit for bit', () => {
        const steps = [...literals('mill'), copy(8, 4), ...literals('!'), copy(5, 1)];
        // The overrides stand after the spread, so they replace what describeBlock gives for these
        // fields. The steps expand to 18 bytes: mill three times, then six exclamation marks.
        const block = { ...describeBlock(steps), byteRange: 256, maxOffset: 16, uniqueLengths: [65, 65, 65, 65] };
        const stored = writeLzBlocks([describeBlock([]), describeBlock([]), block]);
        // The hex text starts at byte 24, so the first 24 bytes of the stream are not compared.
        expect(Buffer.from(stored).toString('hex', 24)).toBe('002100000402000041414141800de25e0a5157553e030000');
    });

    test('every length of a copy, and copies that cross from one block into the next', () => {
        const lengths = [...Array.from({ length: 60 }, (_, i) => i + 2), 128, 192, 256, 512];
        // The blocks are to end at bytes 10 and 15, but the first copy fills bytes 3 to 11 and the
        // second bytes 12 to 17, so each runs over an end. Each copy reaches back 3 bytes, which
        // keeps repeating abc whatever its length.
        const blocks = [[...literals('abc'), copy(9, 3)], [copy(6, 3)], lengths.map((length) => copy(length, 3))];
        // The sum starts at 18 for the first two blocks, 3 + 9 and 6 bytes. The lengths from 2 to
        // 61 and the four long ones add 2978, which makes 2996.
        const size = lengths.reduce((sum, length) => sum + length, 18);
        const bytes = expand(writeLzBlocks(blocks.map(describeBlock)), size, 10, 15);
        expect(Buffer.from(bytes).toString()).toBe('abc'.repeat(size).slice(0, size));
    });

    test.each<[string, (i: number, dice: () => number) => number]>([
        ['noise', (_, dice) => dice() * 256],
        ['values that fall out of use and come back', (i, dice) => dice() * 40 + (i < 2000 || i > 190_000 ? 150 : 0)],
        ['few values and rare ones', (_, dice) => (dice() < 0.001 ? dice() * 256 : dice() * 4)],
        ['nothing but zeros', () => 0],
    ])('200,000 bytes of %s in three blocks', (_, byteAt) => {
        const dice = createDice(1);
        // Storing a number in a Uint8Array drops its fraction, so 3.7 becomes 3.
        const bytes = Uint8Array.from({ length: 200_000 }, (_, i) => byteAt(i, dice));
        // The ends at 400 and 1002 make blocks of 400, 602 and 198,998 bytes. The packer and the
        // expander must get the same two numbers.
        expect(largestGap(expand(packGr2Lz(bytes, 400, 1002), bytes.length, 400, 1002), bytes)).toBe(0);
    });
});

describe('textures', () => {
    const spread = (dice: () => number, most: number) => Math.round((dice() * 2 - 1) * most);

    // The functions return steps, which the test multiplies by the quantiser. In the case with
    // long runs of zeros, steps at places 600 and 1700 of a band leave 1099 zeros between them.
    test.each<[string, number, number, quantiser: number, (i: number, dice: () => number) => number]>([
        ['bands of one coefficient', 16, 16, 1, (_, dice) => spread(dice, 9)],
        ['bands one coefficient wide', 16, 256, 3, (_, dice) => (dice() < 0.5 ? 0 : spread(dice, 90))],
        ['bands one coefficient high', 256, 16, 2, (_, dice) => (dice() < 0.7 ? 0 : spread(dice, 90))],
        ['constant bands', 32, 48, 5, () => -7],
        ['runs across rows', 80, 48, 1, (_, dice) => (dice() < 0.95 ? 0 : spread(dice, 300))],
        ['the long runs of zeros', 256, 256, 1, (i) => ([600, 1700, 3800, 7000].includes(i) ? -2 : 0)],
        ['the long runs of coefficients', 128, 128, 1, (i, dice) => (i % 1990 > 1980 ? 0 : 1 + spread(dice, 1))],
        ['rescales that drop values', 512, 256, 8, (_, dice) => spread(dice, dice() < 0.02 ? 2000 : 2)],
        ['the largest contexts', 32, 32, 16, (_, dice) => spread(dice, 2040)],
    ])('coefficients come back exactly: %s', (_, width, height, quantiser, stepAt) => {
        const dice = createDice(2);
        const coefficients = new Int16Array(width * height);
        // Outside the first band, coefficients are multiples of the quantiser, so dividing by it
        // loses nothing: step -5 with quantiser 3 is -15. The first band takes its steps
        // unmultiplied. The largest product, 2040 * 16 = 32640, still fits an Int16Array.
        for (const [band, { places }] of listBands(width, height).entries())
            for (const [i, place] of places.entries()) coefficients[place] = stepAt(i, dice) * (band ? quantiser : 1);
        const mask = Array.from({ length: height }, () => Number(dice() < 0.7));
        const stored = packPlane({ width, height, coefficients, quantiser, mask });
        const plane = decodePlane(stored, 0, width, height, true);
        expect(largestGap(plane.coefficients, coefficients)).toBe(0);
        // The mask has one entry for each row. The next offset must equal the stored length, which
        // shows that the decoder used up exactly the bytes that the packer wrote.
        expect([[...(plane.mask ?? [])], plane.nextOffset]).toEqual([mask, stored.length]);
    });

    test.each([
        { filters: 'the long filter only', Width: 128, Height: 128, Alpha: 1 },
        { filters: 'both filters', Width: 48, Height: 16, Alpha: 1 },
        { filters: 'both filters and no alpha', Width: 16, Height: 80, Alpha: 0 },
    ])('a picture with plain and busy rows comes back within rounding through $filters', (image) => {
        const dice = createDice(3);
        const picture = new Canvas(image.Width, image.Height).fill((_, y) => {
            // The upper half has one grey per row, 40 in row 0 and 42 in row 1. Below it, each
            // call draws a new number, so the channels of a pixel differ.
            const channel = () => (y < image.Height / 2 ? 40 + y * 2 : dice() * 255);
            // Without alpha the fourth channel must be 255 here, because the comparison covers all
            // four channels of the decoded pixels.
            return [channel(), channel(), channel(), image.Alpha ? channel() : 255];
        });
        const pixels = decodeIGCTexture({ ...image, ImageData: packTexture(picture, image.Alpha === 1) });
        expect(largestGap(pixels, picture.data)).toBeLessThanOrEqual(6);
    });
});

describe.each(FORMATS)('a file with $pointerBytes-byte pointers, byte-reversed: $isByteReversed', (format) => {
    const texture = paintMaterials();
    const { model, banks } = buildTreasureBox(texture);

    test('the game reads the box as it was written', () => {
        const { meshes, boneCount, duration, parsed } = new GR2Loader(writeGr2Model(model, format));
        const { vertices = [], indices } = model.meshes?.[0] ?? {};
        expect([boneCount, meshes[0].texFile, [...meshes[0].indices]]).toEqual([2, texture.name, indices]);
        // The loader's arrays are joined in the order position, normal, uv, and the duration comes
        // last, to line up with the written values and the 2.4 seconds. The small tolerance leaves
        // room for rounding to 32-bit floats.
        const packed = [...meshes[0].bind, ...meshes[0].nrm, ...meshes[0].uv, duration];
        const written = (['position', 'normal', 'uv'] as const).flatMap((part) => vertices.flatMap((v) => v[part]));
        expect(largestGap(packed, [...written, 2.4])).toBeLessThan(1e-6);
        // Each vertex has four bone indices, and the writer uses the first. The file numbers bones
        // per mesh, so this also checks that the loader turns those numbers into places in the
        // model's bone list.
        const firstBones = [...meshes[0].bidx.filter((_, i) => i % 4 === 0)];
        expect(firstBones).toEqual(vertices.map(({ bone }) => model.bones.indexOf(bone)));
        expect(largestGap(parsed.textures[0].pixels, texture.picture.data)).toBeLessThan(16);
    });

    test('the game reads a bank that turns the lid about its hinge', () => {
        const bank = parseGR2AnimationFile(writeGr2Model({ bones: model.bones, animations: banks }, format));
        const [, lid] = poseAt(bank, 1, 0.4).skinningMatrices;
        // A quarter turn about the line at y 2.5 and z 3.6 gives these numbers: a point 5 before
        // the line in y ends up 5 above it in z, and x stays 1.
        expect(largestGap(vec3.transformMat4(vec3.create(), [1, -2.5, 3.6], lid), [1, 2.5, 8.6])).toBeLessThan(0.01);
    });

    // The table below draws its keys from this one source while the tests are being collected, so
    // a new row changes the numbers of the rows after it.
    const dice = createDice(4);
    // The 40 knots run from 0 to 39 / 13 = 3, which matches the 3 seconds of the animation that
    // holds the curve.
    const keys = (degree: number, control: () => number[]): Keys => ({
        degree,
        knots: Array.from({ length: 40 }, (_, i) => i / 13),
        controls: Array.from({ length: 40 }, control),
    });
    const toUnit = (parts: number[]) => [...quat.normalize(quat.create(), parts)];
    const anyTurn = () => toUnit([0, 0, 0, 0].map(() => dice() - 0.5));
    // The fourth part stays the largest and negative. A quaternion and its negative are the same
    // turn, but the test compares part by part, so the sign has to survive too.
    const slightTurn = () => toUnit([0.2 + dice() * 0.3, -dice() * 0.1, (dice() - 0.5) * 0.1, -1]);
    // The points lie on one line: share 0 gives [0, 5, 1] and share 0.5 gives [1.5, 5, -3].
    const along = (share: number) => [share * 3, 5, 1 - share * 8];

    test.each<[string, Keys, (keys: Keys) => Gr2Object, tolerance: number]>([
        ['D3K16uC16u', keys(2, () => [dice() * 50, -4, dice() - 9]), packPoints, 0.001],
        ['D3I1K16uC16u', keys(1, () => along(dice())), packPointsInLine, 0.001],
        ['D4nK16uC15u', keys(2, anyTurn), (turns) => packTurns(turns, 16), 0.0001],
        ['D4nK8uC7u', keys(1, anyTurn), (turns) => packTurns(turns, 8), 0.02],
        ['D4nK8uC7u', keys(0, slightTurn), (turns) => packTurns(turns, 8), 0.006],
        ['LegacyCurve32f', keys(3, () => [dice(), dice()]), packLegacy, 1e-6],
    ])('holds a curve as %s', (codec, written, pack, tolerance) => {
        const bone: Bone = { name: 'Bone', at: [0, 0, 0] };
        // Turns go into the position slot as well. The slot takes a curve of any of these codecs,
        // so one test body serves all rows.
        const animations = [{ name: 'sway', seconds: 3, tracks: [{ bone, position: pack(written) }] }];
        // The flag changes the curve type of the whole file, so it must agree with the packer. The
        // comparison works because that row passes packLegacy itself and not a wrapper.
        const file = writeGr2Model({ bones: [bone], animations, hasLegacyCurves: pack === packLegacy }, format);
        const [track] = parseGR2File(file).animations[0].trackGroups[0].transformTracks;
        const { knots = [], controls = [] } = track.positionCurve ?? {};
        expect(track).toMatchObject({ positionCurve: { codec, degree: written.degree }, orientationCurve: null });
        // Knots and controls share one tolerance, so it has to cover the rounding of both.
        const gap = largestGap([...knots, ...controls], [...written.knots, ...written.controls.flat()]);
        expect(gap).toBeLessThan(tolerance);
    });
});

test('a raw texture that lies beyond the first MiB of its section is found', () => {
    const { bones, meshes = [] } = buildTreasureBox(paintMaterials()).model;
    // Without a quantiser the pixels are stored raw, 512 * 512 * 4 bytes or exactly 1 MiB each.
    // The second texture therefore starts 1 MiB into the section.
    const textures = [1, 2].map((n) => ({ name: `${n}.bmp`, picture: new Canvas(512, 512).fill(() => [n, 20, 30]) }));
    const model = { bones, meshes: textures.map((texture) => ({ ...meshes[0], texture })) };
    const parsed = parseGR2File(writeGr2Model(model, { isPacked: false }));
    // The first channel differs between the pictures, so reading the wrong place would show. The
    // last pixel also proves that the data is there to its end.
    expect(parsed.textures.map(({ pixels }) => pixels.slice(-4).join())).toEqual(['1,20,30,255', '2,20,30,255']);
});
