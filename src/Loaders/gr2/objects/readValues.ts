import { fits, type GR2LoadedFile } from '../container/loadGR2Sections';
import { advance, readU32InRange, type SectionRef, viewOf } from '../container/pointers';
import { spendValues } from './readBudget';

export const TRANSFORM_BYTES = 68;
const MAX_STRING_BYTES = 1024;
const DELETE = 127;
/** The character codes of tab, line feed and carriage return. */
const SPACING = [9, 10, 13];

export interface GR2Transform {
    /** The parts of the transform that are in use, as bits: 1 position, 2 orientation, 4 scale-shear. */
    readonly flags: number;
    readonly position: readonly number[];
    /** A quaternion: x, y, z, w. */
    readonly orientation: readonly number[];
    /** A 3 × 3 matrix. */
    readonly scaleShear: readonly number[];
}

export const IDENTITY_TRANSFORM: GR2Transform = {
    flags: 0,
    position: [0, 0, 0],
    orientation: [0, 0, 0, 1],
    scaleShear: [1, 0, 0, 0, 1, 0, 0, 0, 1],
};

export const SCALARS = {
    real32: { bytes: 4, getter: 'getFloat32' },
    int8: { bytes: 1, getter: 'getInt8' },
    uint8: { bytes: 1, getter: 'getUint8' },
    int16: { bytes: 2, getter: 'getInt16' },
    uint16: { bytes: 2, getter: 'getUint16' },
    int32: { bytes: 4, getter: 'getInt32' },
    uint32: { bytes: 4, getter: 'getUint32' },
} as const;

type ScalarKind = keyof typeof SCALARS;

export const isScalarKind = (kind: string): kind is ScalarKind => Object.hasOwn(SCALARS, kind);

/** Reads one number in the file's byte order. Undefined when it lies outside its section. */
export function readScalar(loaded: GR2LoadedFile, at: SectionRef, kind: ScalarKind): number | undefined {
    const { bytes, getter } = SCALARS[kind];
    if (!fits(loaded, at, bytes)) return undefined;
    return viewOf(loaded.sectionsOriginal[at.section])[getter](at.offset, !loaded.file.header.byte_reversed);
}

/** Reads a list of numbers, which are little-endian in every file. Empty unless the whole list lies in its section. */
export function readNumbers(loaded: GR2LoadedFile, at: SectionRef, count: number, kind: ScalarKind): number[] {
    const { bytes, getter } = SCALARS[kind];
    if (!fits(loaded, at, count * bytes)) return [];
    spendValues(loaded, count);
    const view = viewOf(loaded.sectionsOriginal[at.section]);
    return Array.from({ length: count }, (_, i) => view[getter](at.offset + i * bytes, true));
}

export const readFloats = (loaded: GR2LoadedFile, at: SectionRef, count: number) =>
    readNumbers(loaded, at, count, 'real32');

export function readTransform(loaded: GR2LoadedFile, at: SectionRef): GR2Transform {
    if (!fits(loaded, at, TRANSFORM_BYTES)) return IDENTITY_TRANSFORM;
    return {
        flags: readU32InRange(loaded.sectionsOriginal[at.section], at.offset, false),
        position: readFloats(loaded, advance(at, 4), 3),
        orientation: readFloats(loaded, advance(at, 16), 4),
        scaleShear: readFloats(loaded, advance(at, 32), 9),
    };
}

const isReadable = (text: Uint8Array) =>
    text.length > 0 && text.every((byte) => (byte >= 32 && byte !== DELETE) || SPACING.includes(byte));

const utf8 = new TextDecoder();

/**
 * Reads a text that has its length in front, or else one that ends with a zero byte. Empty when neither is readable.
 */
export function readString(loaded: GR2LoadedFile, at: SectionRef | null, maxLength = MAX_STRING_BYTES): string {
    if (!at || !fits(loaded, at, 1)) return '';
    const bytes = loaded.sectionsOriginal[at.section];
    const length = readScalar(loaded, at, 'uint32') ?? 0;
    const isCounted = length <= maxLength && fits(loaded, at, 4 + length);
    let text = bytes.subarray(at.offset + 4, at.offset + 4 + (isCounted ? length : 0));
    if (!isReadable(text)) {
        text = bytes.subarray(at.offset, at.offset + maxLength);
        if (text.includes(0)) text = text.subarray(0, text.indexOf(0));
    }
    spendValues(loaded, text.length);
    return isReadable(text) ? utf8.decode(text) : '';
}
