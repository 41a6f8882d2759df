/*
 * Decodes one animation curve into flat arrays of knot times and control values. `readCurve` first
 * tries the legacy layout and, if its checks fail, takes the same bytes as two pointers, one to a
 * type and one to a data record. The name of the type's first member selects the codec, and the
 * type also gives the places of the record's members. Packed codecs fill knots and controls, while
 * constant and identity curves fill only `sampleValue`.
 */
import { fits, followPointer, type GR2LoadedFile } from '../container/loadGR2Sections';
import { advance, type SectionRef } from '../container/pointers';
import { spendValues } from '../objects/readBudget';
import { type GR2Type, readTypeTree, typeSize } from '../objects/readTypeTree';
import { IDENTITY_TRANSFORM, readFloats, readNumbers, readScalar } from '../objects/readValues';

const CODEC_PREFIX = /^CurveDataHeader_/;
const MAX_LEGACY_DEGREE = 3;
const MAX_LEGACY_DIMENSION = 16;

/** The ranges for components of a packed quaternion, each as scale and offset. */
const QUATERNION_RANGES = [
    [Math.SQRT2, -Math.SQRT1_2],
    [Math.SQRT1_2, -0.3535533905],
    [0.3535533905, -0.53033008575],
    [0.3535533905, -0.17677669525],
    [0.3535533905, 0.17677669525],
    [0.17677669525, -0.17677669525],
    [0.17677669525, -0.088388347625],
    [0.17677669525, 0],
    [-Math.SQRT2, Math.SQRT1_2],
    [-Math.SQRT1_2, 0.3535533905],
    [-0.3535533905, 0.53033008575],
    [-0.3535533905, 0.17677669525],
    [-0.3535533905, -0.17677669525],
    [-0.17677669525, 0.17677669525],
    [-0.17677669525, 0.088388347625],
    [-0.17677669525, 0],
];

export interface GR2Curve {
    readonly codec: string;
    /**
     * A legacy curve has -1 here; otherwise this is the first byte of the record.
     */
    readonly format: number;
    readonly degree: number;
    /** The number of values in each control point. */
    readonly dimension: number;
    /**
     * The stored number of knots and control values together. It is kept even when the codec is
     * unknown and both arrays stay empty.
     */
    readonly knotControlCount: number;
    /** The value of a constant curve. */
    readonly sampleValue: Float32Array;
    /** The times of the curve's knots in seconds, ascending. */
    readonly knots: Float32Array;
    /**
     * All control points in one row, in the order of the knots: point `i` starts at `i *
     * dimension`.
     */
    readonly controls: Float32Array;
}

/** A curve's data record with the list of its knots and controls. */
interface PackedCurve {
    readonly loaded: GR2LoadedFile;
    readonly list: SectionRef;
    /**
     * Counts stored integers, not bytes; their width depends on the codec.
     */
    readonly count: number;
    /** The place of a member of the record, or its usual place when the type doesn't list it. */
    place(name: string, usualOffset: number): SectionRef;
}

/**
 * Undefined means that a needed part couldn't be read. The curve then gets empty arrays instead of
 * failing.
 */
type Unpacked = { readonly knots: number[]; readonly controls: number[] } | undefined;

/**
 * Restores a 32-bit float of which only the upper 16 bits are stored: 0x3F80 becomes 0x3F800000,
 * which is 1. The shift can give a negative number, but `Uint32Array` keeps its bits.
 */
const fromUpperHalf = (bits: number) => new Float32Array(Uint32Array.of(bits << 16).buffer)[0];

/**
 * Unpacks vectors of three components. If each control point stores only one number, all three are computed from it.
 */
function unpackVectors({ loaded, list, count, place }: PackedCurve, storedPerControl: 1 | 3): Unpacked {
    const knotScale = fromUpperHalf(readScalar(loaded, place('OneOverKnotScaleTrunc', 2), 'uint16') ?? 0);
    const scales = readFloats(loaded, place('ControlScales', 4), 3);
    const offsets = readFloats(loaded, place('ControlOffsets', 16), 3);
    const stored = readNumbers(loaded, list, count, 'uint16');
    // Knots are divided by the scale, so zero would make them infinite or NaN. An empty array
    // means a failed read.
    if (knotScale === 0 || [scales, offsets, stored].some(({ length }) => length === 0)) return undefined;
    // The list holds all knots first, then the control values. With 40 entries and three per
    // control point there are 10 knots and 30 values; with one per point, 20 and 20. A raw knot of
    // 45 with a scale of 30 is 1.5 seconds.
    const knots = stored.slice(0, Math.floor(count / (storedPerControl + 1))).map((knot) => knot * (1 / knotScale));
    // With one stored number, `c % 1` is 0 for all three components, so they differ only by scale
    // and offset.
    const controls = knots.flatMap((_, i) =>
        scales.map(
            (scale, c) => offsets[c] + scale * stored[knots.length + i * storedPerControl + (c % storedPerControl)],
        ),
    );
    return { knots, controls };
}

/**
 * Unpacks quaternions. Three of the four components are stored; their top bits say which one is missing, and its sign.
 */
function unpackQuaternions({ loaded, list, count, place }: PackedCurve, bits: 7 | 15): Unpacked {
    const entries = readScalar(loaded, place('ScaleOffsetTableEntries', 2), 'uint16');
    const knotScale = readScalar(loaded, place('OneOverKnotScale', 4), 'real32');
    const stored = readNumbers(loaded, list, count, bits === 7 ? 'uint8' : 'uint16');
    // Zero is a valid table word, as it selects range 0 for each component, so only `undefined` is
    // refused. A knot scale of zero can't be divided by.
    if (entries === undefined || !knotScale || stored.length === 0) return undefined;
    const largest = (1 << bits) - 1;
    const knots = stored.slice(0, Math.floor(count / 4)).map((knot) => knot * (1 / knotScale));
    const controls = knots.flatMap((_, i) => {
        const values = stored.slice(knots.length + 3 * i, knots.length + 3 * i + 3);
        // The top bits of the second and third value form the index: 1 and 0 give 2. The stored
        // values then belong to components 3, 0 and 1, in this order.
        const omitted = (values[1] >> bits) * 2 + (values[2] >> bits);
        const quaternion = [0, 0, 0, 0];
        let squares = 0;
        for (const [k, value] of values.entries()) {
            const component = (omitted + 1 + k) % 4;
            // Each component has its own 4 bits in the table word, found by the component and not
            // by the storage order. With 0x3210, component 1 uses range 1.
            const [scale, offset] = QUATERNION_RANGES[(entries >> (4 * component)) & 0xf];
            // The top bit is masked off because it isn't part of the number. In range 0, a 7-bit
            // value of 0 gives about -0.707 and 127 gives about 0.707.
            quaternion[component] = offset + (scale / largest) * (value & largest);
            squares += quaternion[component] ** 2;
        }
        // The length of the quaternion is 1, which gives the size of the missing component.
        // Rounding can push the sum above 1, and without `Math.max` the root would be NaN.
        quaternion[omitted] = Math.sqrt(Math.max(0, 1 - squares)) * (values[0] >> bits ? -1 : 1);
        return quaternion;
    });
    return { knots, controls };
}

const CODECS = new Map<string, (curve: PackedCurve) => Unpacked>([
    ['D3K16uC16u', (curve) => unpackVectors(curve, 3)],
    ['D3I1K16uC16u', (curve) => unpackVectors(curve, 1)],
    ['D4nK8uC7u', (curve) => unpackQuaternions(curve, 7)],
    ['D4nK16uC15u', (curve) => unpackQuaternions(curve, 15)],
]);

/** Reads a curve of an older file, which has the degree and two lists of floats in the track itself. */
function readLegacyCurve(loaded: GR2LoadedFile, at: SectionRef): GR2Curve | null {
    // The members follow each other without padding. With 8-byte pointers they are at 0, 4, 8, 16
    // and 20; with 4-byte pointers at 0, 4, 8, 12 and 16.
    const degree = readScalar(loaded, at, 'int32') ?? -1;
    const knotCount = readScalar(loaded, advance(at, 4), 'uint32');
    const knotList = followPointer(loaded, advance(at, 8));
    const controlCount = readScalar(loaded, advance(at, 8 + loaded.pointerSize), 'uint32');
    const controlList = followPointer(loaded, advance(at, 12 + loaded.pointerSize));
    // These checks also tell the two layouts apart, since any null from here makes `readCurve` go
    // on with the typed layout.
    if (degree < 0 || degree > MAX_LEGACY_DEGREE || !knotCount || !controlCount || !knotList || !controlList)
        return null;
    // 30 control values for 10 knots give 3 components; 31 give no whole number and are refused
    // before any list is read.
    const dimension = controlCount / knotCount;
    if (!Number.isInteger(dimension) || dimension > MAX_LEGACY_DIMENSION) return null;
    const knots = Float32Array.from(readFloats(loaded, knotList, knotCount));
    const controls = Float32Array.from(readFloats(loaded, controlList, controlCount));
    if (knots.length === 0 || controls.length === 0) return null;
    return {
        codec: 'LegacyCurve32f',
        format: -1,
        degree,
        dimension,
        knotControlCount: knotCount + controlCount,
        sampleValue: controls.slice(0, knotCount === 1 ? dimension : 0),
        knots,
        controls,
    };
}

/**
 * Adds up the sizes of the members in their listed order, without padding: sizes of 2, 2 and 12
 * bytes give the places 0, 2 and 4. If a name occurs twice, the later place counts.
 */
function placeMembers(loaded: GR2LoadedFile, members: GR2Type, record: SectionRef): Map<string, SectionRef> {
    const places = new Map<string, SectionRef>();
    let at = record;
    for (const member of members) {
        places.set(member.name, at);
        at = advance(at, typeSize(loaded, [member]));
    }
    return places;
}

function readConstant(loaded: GR2LoadedFile, codec: string, record: SectionRef, dimension: number): Float32Array {
    if (codec.endsWith('Constant32f')) return Float32Array.from(readFloats(loaded, advance(record, 4), dimension));
    if (codec !== 'DaIdentity' || dimension <= 0) return new Float32Array(0);
    // The dimension comes from the file, so it is charged to the budget before an array of that
    // length is made.
    spendValues(loaded, dimension);
    const { orientation, scaleShear } = IDENTITY_TRANSFORM;
    // The identity value is recognised by its length alone. Any other dimension gives zeros, and a
    // codec that is neither constant nor identity gets an empty array above.
    const identity = [orientation, scaleShear].find(({ length }) => length === dimension);
    return identity ? Float32Array.from(identity) : new Float32Array(dimension);
}

function readTypedCurve(loaded: GR2LoadedFile, type: SectionRef, record: SectionRef): GR2Curve | null {
    const members = readTypeTree(loaded, type);
    const [format, degree] = readNumbers(loaded, record, 2, 'uint8');
    if (members.length === 0 || degree === undefined) return null;
    // `CurveDataHeader_D3K16uC16u` becomes `D3K16uC16u`, a key of `CODECS`. The digit after the
    // `D` is later taken as the dimension, here 3.
    const codec = members[0].name.replace(CODEC_PREFIX, '');
    const places = placeMembers(loaded, members, record);
    const place = (name: string, usualOffset: number) => places.get(name) ?? advance(record, usualOffset);
    const dimension =
        codec === 'DaIdentity'
            ? (readScalar(loaded, place('Dimension', 2), 'int16') ?? 0)
            : Number(/^D(\d)/.exec(codec)?.[1] ?? 0);
    // This member has no usual place to fall back on. Constant and identity curves don't need it:
    // without it the count is 0 and nothing is unpacked.
    const head = places.get('KnotsControls');
    const count = (head && readScalar(loaded, head, 'uint32')) ?? 0;
    const list = head && followPointer(loaded, advance(head, 4));
    const unpacked = list ? CODECS.get(codec)?.({ loaded, list, count, place }) : undefined;
    return {
        codec,
        format,
        degree,
        dimension,
        knotControlCount: count,
        sampleValue: readConstant(loaded, codec, record, dimension),
        knots: Float32Array.from(unpacked?.knots ?? []),
        controls: Float32Array.from(unpacked?.controls ?? []),
    };
}

/**
 * Reads the curve of a track's member. Null when it can't be read; an unknown encoding gives a curve without values.
 */
export function readCurve(loaded: GR2LoadedFile, at: SectionRef): GR2Curve | null {
    if (!fits(loaded, at, 2 * loaded.pointerSize)) return null;
    const legacy = readLegacyCurve(loaded, at);
    if (legacy) return legacy;
    const type = followPointer(loaded, at);
    const record = followPointer(loaded, advance(at, loaded.pointerSize));
    return type && record && readTypedCurve(loaded, type, record);
}
