/*
 * Recognises a GR2 file by its signature and reads its header and section records into plain
 * objects. The signature comes first, because it settles the pointer size and the byte order of
 * all later words. Then comes the version, which decides whether the last header fields are read,
 * and then as many section records as the header states. The range of a section's data is checked
 * only when sectionBytes is called, so a file with a wrong range still gets through readGR2Header.
 */
import { hex, readU32InRange, type SectionRef } from './pointers';

/**
 * The header fields start here. The offset of the section array also counts from here, not from
 * the start of the file.
 */
const HEADER_OFFSET = 32;
const SIGNATURE_BYTES = 16;
const SECTION_RECORD_BYTES = 44;
/** Headers have four more fields since this version. */
const STRING_DB_VERSION = 7;

const SIGNATURES = [
    { bytes: 'b867b0caf86db10f84728c7e5e19001e', pointerSize: 32, byteReversed: false },
    { bytes: '29de6cc0baa4532b25f5b7a5f666e2ee', pointerSize: 32, byteReversed: false },
    { bytes: 'e59b495e6f631f141e13eba990beedc4', pointerSize: 64, byteReversed: false },
    { bytes: 'cab067b80fb16df87e8c72841e00195e', pointerSize: 32, byteReversed: true },
    { bytes: 'b595110e4bb5a56a502828eb04b37825', pointerSize: 32, byteReversed: true },
    { bytes: 'e3d49531624fdc203ad036cc89ff82b1', pointerSize: 64, byteReversed: true },
];

/**
 * A name here doesn't mean that the section can be read: loadGR2Sections refuses kind 2 unless the
 * section's expanded size is 0.
 */
const COMPRESSION_NAMES = ['none', 'gr2lz', 'gr2lz-b'];
/**
 * The role follows from the section's position alone; from index 8 on, the name is section_8 and
 * so on.
 */
const SECTION_ROLES = [
    'main',
    'rigid_vertex',
    'rigid_index',
    'deformable_vertex',
    'deformable_index',
    'texture',
    'discardable',
    'unloaded',
];

export type GR2Bytes = ArrayBuffer | ArrayBufferView;

interface GR2Magic {
    readonly ok: boolean;
    readonly byteReversed: boolean;
    /** The size of a pointer in bits. */
    readonly pointerSize: number;
}

type ReadWord = (offset: number) => number;

const readRef = (u32: ReadWord, at: number): SectionRef => ({ section: u32(at), offset: u32(at + 4) });

const readHeader = (u32: ReadWord, magic: GR2Magic, version: number) => ({
    version,
    total_size: u32(36),
    crc: u32(40),
    section_array_offset: u32(44),
    section_count: u32(48),
    root_type: readRef(u32, 52),
    root_object: readRef(u32, 60),
    type_tag: u32(68),
    extra_tags: [72, 76, 80, 84].map(u32),
    string_db_crc: version >= STRING_DB_VERSION ? u32(88) : 0,
    reserved: version >= STRING_DB_VERSION ? [92, 96, 100].map(u32) : [],
    pointer_size: magic.pointerSize,
    byte_reversed: magic.byteReversed,
});

const readSection = (u32: ReadWord, at: number, index: number) => ({
    compression: u32(at),
    data_offset: u32(at + 4),
    data_size: u32(at + 8),
    expanded_size: u32(at + 12),
    internal_alignment: u32(at + 16),
    first_16bit: u32(at + 20),
    first_8bit: u32(at + 24),
    pointer_fixup_offset: u32(at + 28),
    pointer_fixup_count: u32(at + 32),
    mixed_marshalling_offset: u32(at + 36),
    mixed_marshalling_count: u32(at + 40),
    index,
    compression_name: COMPRESSION_NAMES[u32(at)] ?? `unknown_${u32(at)}`,
    semantic_name: SECTION_ROLES[index] ?? `section_${index}`,
});

export type GR2Header = Readonly<ReturnType<typeof readHeader>>;
export type GR2Section = Readonly<ReturnType<typeof readSection>>;

export interface GR2File {
    readonly header: GR2Header;
    readonly sections: readonly GR2Section[];
    readonly data: Uint8Array;
    /** The bytes of a section as stored, without copying. */
    sectionBytes(section: GR2Section): Uint8Array;
}

export function checkGR2Magic(bytes: Uint8Array): GR2Magic {
    const start = Array.from(bytes.subarray(0, SIGNATURE_BYTES), (byte) => byte.toString(16).padStart(2, '0')).join('');
    const known = bytes.length >= HEADER_OFFSET && SIGNATURES.find((signature) => signature.bytes === start);
    if (!known) return { ok: false, byteReversed: false, pointerSize: 0 };
    return { ok: true, byteReversed: known.byteReversed, pointerSize: known.pointerSize };
}

function toBytes(input: GR2Bytes): Uint8Array {
    // Keeps to the view's own range, as its buffer may hold other data around it.
    if (ArrayBuffer.isView(input)) return new Uint8Array(input.buffer, input.byteOffset, input.byteLength);
    if (input instanceof ArrayBuffer) return new Uint8Array(input);
    throw new TypeError('parseGR2File: expected an ArrayBuffer or a view of one, such as a Uint8Array');
}

export function readGR2Header(input: GR2Bytes): GR2File {
    const data = toBytes(input);
    const magic = checkGR2Magic(data);
    if (!magic.ok) throw new Error('not a GR2 file');

    // Checks the end before calling readU32InRange, whose own error would speak of a type tree.
    const u32 = (offset: number) => {
        if (offset + 4 > data.length) {
            throw new RangeError(`gr2 read out of range at ${hex(offset)} (cap ${hex(data.length)})`);
        }
        return readU32InRange(data, offset, magic.byteReversed);
    };
    const header = readHeader(u32, magic, u32(HEADER_OFFSET));
    const sections: GR2Section[] = [];
    // The count isn't checked beforehand: one that is far too large, such as 0xffffffff, ends the
    // loop with an error at the first word past the end of the data.
    for (let i = 0; i < header.section_count; i++) {
        sections.push(readSection(u32, HEADER_OFFSET + header.section_array_offset + SECTION_RECORD_BYTES * i, i));
    }
    const sectionBytes = ({ index, data_offset, data_size }: GR2Section) => {
        if (data_offset + data_size > data.length) throw new RangeError(`section ${index} points outside file`);
        // Shares memory with the input, so writing to the result would change the file's bytes;
        // loadGR2Sections fills in pointers in copies.
        return data.subarray(data_offset, data_offset + data_size);
    };
    return { header, sections, data, sectionBytes };
}
