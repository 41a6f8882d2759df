import type { Gr2Object, Gr2Type, Variant } from './writeGr2';

/** The ranges that a component of a packed quaternion can have, as scale and offset; 8 to 15 run the other way. */
const RISING_RANGES = [
    [Math.SQRT2, -Math.SQRT1_2],
    [Math.SQRT2 / 2, -Math.SQRT2 / 4],
    [Math.SQRT2 / 4, (-3 * Math.SQRT2) / 8],
    [Math.SQRT2 / 4, -Math.SQRT2 / 8],
    [Math.SQRT2 / 4, Math.SQRT2 / 8],
    [Math.SQRT2 / 8, -Math.SQRT2 / 8],
    [Math.SQRT2 / 8, -Math.SQRT2 / 16],
    [Math.SQRT2 / 8, 0],
];
const RANGES = [...RISING_RANGES, ...RISING_RANGES.map(([scale, offset]) => [-scale, -offset])];
const MAX_U16 = 0xffff;

export interface Keys {
    readonly degree: number;
    /** Times of the keys in seconds. */
    readonly knots: readonly number[];
    readonly controls: readonly (readonly number[])[];
}

const HEADER: Gr2Type = [
    { name: 'Format', kind: 'uint8' },
    { name: 'Degree', kind: 'uint8' },
];
const BYTES: Gr2Type = [{ name: 'UInt8', kind: 'uint8' }];
const WORDS: Gr2Type = [{ name: 'UInt16', kind: 'uint16' }];
const FLOATS: Gr2Type = [{ name: 'Real32', kind: 'real32' }];

/** A track holds its curves in one of these two forms. */
export const CURVE: Gr2Type = [{ name: 'CurveData', kind: 'variant' }];
export const LEGACY_CURVE: Gr2Type = [
    { name: 'Degree', kind: 'int32' },
    { name: 'Knots', kind: 'array', type: FLOATS },
    { name: 'Controls', kind: 'array', type: FLOATS },
];

/** Types by codec, so that a file contains each only once. */
const types = new Map<string, Gr2Type>();

function curve(codec: string, degree: number, members: Gr2Type, values: Gr2Object): Gr2Object {
    const name = `CurveDataHeader_${codec}`;
    const type = types.get(codec) ?? [{ name, kind: 'inline', type: HEADER }, ...members];
    types.set(codec, type);
    return { CurveData: { type, value: { [name]: { Degree: degree }, ...values } } satisfies Variant };
}

export const packLegacy = ({ degree, knots, controls }: Keys): Gr2Object => ({
    Degree: degree,
    Knots: Float32Array.from(knots),
    Controls: Float32Array.from(controls.flat()),
});

export const packIdentity = (dimension: number): Gr2Object =>
    curve('DaIdentity', 0, [{ name: 'Dimension', kind: 'int16' }], { Dimension: dimension });

export function packConstant(value: readonly number[]): Gr2Object {
    const members: Gr2Type = [
        { name: 'Padding', kind: 'int16' },
        { name: 'Controls', kind: 'real32', width: value.length },
    ];
    return curve(`D${value.length}Constant32f`, 0, members, { Controls: value });
}

function packScaled(codec: string, keys: Keys, scales: number[], offsets: readonly number[], stored: number[]) {
    // Only the upper half of the float is stored. This rounds it down, so that the last knot still fits.
    const bits = new Uint32Array(Float32Array.of(MAX_U16 / Math.max(...keys.knots)).buffer)[0] >>> 16;
    const [knotScale] = new Float32Array(Uint32Array.of(bits << 16).buffer);
    const members: Gr2Type = [
        { name: 'OneOverKnotScaleTrunc', kind: 'uint16' },
        { name: 'ControlScales', kind: 'real32', width: 3 },
        { name: 'ControlOffsets', kind: 'real32', width: 3 },
        { name: 'KnotsControls', kind: 'array', type: WORDS },
    ];
    return curve(codec, keys.degree, members, {
        OneOverKnotScaleTrunc: bits,
        ControlScales: scales,
        ControlOffsets: offsets,
        KnotsControls: Uint16Array.from([...keys.knots.map((knot) => knot * knotScale), ...stored], Math.round),
    });
}

/** Packs a curve of points that may lie anywhere in space. */
export function packPoints(keys: Keys): Gr2Object {
    const axes = [0, 1, 2].map((axis) => keys.controls.map((control) => control[axis]));
    const offsets = axes.map((values) => Math.min(...values));
    const scales = axes.map((values, axis) => (Math.max(...values) - offsets[axis]) / MAX_U16);
    const stored = keys.controls.flatMap((control) =>
        control.map((value, axis) => (scales[axis] ? (value - offsets[axis]) / scales[axis] : 0)),
    );
    return packScaled('D3K16uC16u', keys, scales, offsets, stored);
}

/** Packs a curve of points on one straight line. Each is stored as its share of the way between the two outermost. */
export function packPointsInLine(keys: Keys): Gr2Object {
    const distance = (a: readonly number[], b: readonly number[]) => Math.hypot(...a.map((value, i) => value - b[i]));
    const farthest = (from: readonly number[]) =>
        keys.controls.reduce((far, point) => (distance(point, from) > distance(far, from) ? point : far));
    const start = farthest(keys.controls[0]);
    const end = farthest(start);
    const scales = end.map((value, axis) => (value - start[axis]) / MAX_U16);
    const stored = keys.controls.map((point) => (distance(point, start) / (distance(end, start) || 1)) * MAX_U16);
    return packScaled('D3I1K16uC16u', keys, scales, start, stored);
}

/** The last of the narrowest ranges that hold all values. */
function chooseRange(values: readonly number[]): number {
    const holds = ([scale, offset]: number[]) =>
        values.every((value) => Math.abs((value - offset) / scale - 0.5) <= 0.5);
    const isBetter = (entry: number, best: number) => Math.abs(RANGES[entry][0]) <= Math.abs(RANGES[best][0]);
    return RANGES.reduce((best, range, entry) => (holds(range) && isBetter(entry, best) ? entry : best), 0);
}

/** Packs a curve of unit quaternions. Each is stored without its largest component, in numbers of 8 or 16 bits. */
export function packTurns({ degree, knots, controls }: Keys, bits: 8 | 16): Gr2Object {
    const topBit = 2 ** (bits - 1);
    const omitted = controls.map((turn) => turn.map(Math.abs).indexOf(Math.max(...turn.map(Math.abs))));
    const entries = [0, 1, 2, 3].map((axis) =>
        chooseRange(controls.filter((_, i) => omitted[i] !== axis).map((turn) => turn[axis])),
    );
    const stored = controls.flatMap((turn, i) =>
        [Number(turn[omitted[i]] < 0), omitted[i] >> 1, omitted[i] & 1].map((flag, place) => {
            const axis = (omitted[i] + 1 + place) % 4;
            const [scale, offset] = RANGES[entries[axis]];
            return flag * topBit + Math.round(((turn[axis] - offset) / scale) * (topBit - 1));
        }),
    );
    const knotScale = (2 * topBit - 1) / Math.max(...knots);
    const numbers = [...knots.map((knot) => Math.round(knot * knotScale)), ...stored];
    const members: Gr2Type = [
        { name: 'ScaleOffsetTableEntries', kind: 'uint16' },
        { name: 'OneOverKnotScale', kind: 'real32' },
        { name: 'KnotsControls', kind: 'array', type: bits === 8 ? BYTES : WORDS },
    ];
    return curve(`D4nK${bits}uC${bits - 1}u`, degree, members, {
        ScaleOffsetTableEntries: entries.reduce((packed, entry, axis) => packed | (entry << (4 * axis)), 0),
        OneOverKnotScale: knotScale,
        KnotsControls: bits === 8 ? Uint8Array.from(numbers) : Uint16Array.from(numbers),
    });
}
