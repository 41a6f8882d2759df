import { decompressGr2Lz, MAX_EXPANDED_BYTES } from '../codes/decompressGr2Lz';
import {
    decodePointer,
    encodePointer,
    hex,
    keyOf,
    readPointer,
    readU32InRange,
    type SectionRef,
    writePointer,
} from './pointers';
import type { GR2File, GR2Section } from './readGR2Header';

const STORED = 0;
const GR2LZ = 1;

type ReadWord = (offset: number) => number;

const readPointerFixup = (u32: ReadWord, at: number, source_section: number) => ({
    source_section,
    source_offset: u32(at),
    target: { section: u32(at + 4), offset: u32(at + 8) },
});

const readMixedFixup = (u32: ReadWord, at: number, source_section: number) => ({
    source_section,
    count: u32(at),
    offset: u32(at + 4),
    type_ref: { section: u32(at + 8), offset: u32(at + 12) },
});

export type PointerFixup = Readonly<ReturnType<typeof readPointerFixup>>;
export type MixedFixup = Readonly<ReturnType<typeof readMixedFixup>>;

interface TableKind<Entry> {
    readonly name: string;
    readonly entryBytes: number;
    readonly prefix: 'pointer_fixup' | 'mixed_marshalling';
    read(u32: ReadWord, at: number, section: number): Entry;
}

const POINTER_TABLE: TableKind<PointerFixup> = {
    name: 'pointer fixup',
    entryBytes: 12,
    prefix: 'pointer_fixup',
    read: readPointerFixup,
};

const MIXED_TABLE: TableKind<MixedFixup> = {
    name: 'mixed-marshalling',
    entryBytes: 16,
    prefix: 'mixed_marshalling',
    read: readMixedFixup,
};

export interface GR2LoadedFile {
    readonly file: GR2File;
    /** The sections as stored, for reading values, texts and bulk data. */
    readonly sectionsOriginal: readonly Uint8Array[];
    /** Copies of the sections with all pointers filled in, for following pointers and reading types. */
    readonly sectionsFixed: readonly Uint8Array[];
    readonly pointerFixups: readonly PointerFixup[];
    readonly mixedFixups: readonly MixedFixup[];
    /** The size of a pointer in bytes. */
    readonly pointerSize: number;
    /**
     * The targets of pointers that can't hold them, because they lie beyond 1 MiB in their section, by the pointer's
     * place.
     */
    readonly farTargets: ReadonlyMap<number, SectionRef>;
}

function decompressSection(section: GR2Section, stored: Uint8Array): Uint8Array {
    const { index, compression, expanded_size } = section;
    if (expanded_size === 0) return new Uint8Array(0);
    if (compression === GR2LZ) return decompressGr2Lz(section, stored);
    if (compression !== STORED) throw new Error(`unsupported compression ${compression}`);
    if (stored.length < expanded_size) {
        throw new RangeError(`section ${index} short: ${stored.length} < ${expanded_size}`);
    }
    return stored.subarray(0, expanded_size);
}

/**
 * Refuses files that would fill the memory: many sections may use the same stored bytes. A single section that is too
 * large has its own error.
 */
function checkTotalSize(sections: readonly GR2Section[]): void {
    const sizes = sections.map((section) => section.expanded_size).filter((size) => size <= MAX_EXPANDED_BYTES);
    const total = sizes.reduce((sum, size) => sum + size, 0);
    if (total > MAX_EXPANDED_BYTES) {
        throw new RangeError(`gr2 sections expand to ${total} B, which exceeds cap (${MAX_EXPANDED_BYTES} B)`);
    }
}

function readTables<Entry>({ header, sections, data }: GR2File, kind: TableKind<Entry>): Entry[] {
    const u32 = (offset: number) => readU32InRange(data, offset, header.byte_reversed);
    const entries: Entry[] = [];
    for (const section of sections) {
        const offset = section[`${kind.prefix}_offset`];
        const count = section[`${kind.prefix}_count`];
        if (offset === 0 || count === 0) continue;
        if (offset + kind.entryBytes * count > data.length) {
            const table = `section ${section.index} ${kind.name} table at ${hex(offset)} (${count} entries)`;
            throw new RangeError(`${table} escapes file (size ${hex(data.length)})`);
        }
        // Thousands of sections that share one long table would fill the memory.
        if ((entries.length + count) * kind.entryBytes > data.length) {
            throw new RangeError(`${kind.name} tables are together larger than the file (size ${hex(data.length)})`);
        }
        for (let i = 0; i < count; i++) entries.push(kind.read(u32, offset + kind.entryBytes * i, section.index));
    }
    return entries;
}

export function loadGR2Sections(file: GR2File): GR2LoadedFile {
    const { header, sections } = file;
    checkTotalSize(sections);
    const sectionsOriginal = sections.map((section) => decompressSection(section, file.sectionBytes(section)));
    const sectionsFixed = sectionsOriginal.map((bytes) => bytes.slice());

    const pointerSize = header.pointer_size / 8;
    if (pointerSize !== 4 && pointerSize !== 8) throw new Error(`unsupported pointer size ${header.pointer_size}`);
    const pointerFixups = readTables(file, POINTER_TABLE);
    const mixedFixups = readTables(file, MIXED_TABLE);
    if (header.byte_reversed && mixedFixups.length > 0) {
        throw new Error('cross-endian asset (byte_reversed + mixed-marshalling table) is not supported');
    }

    const farTargets = new Map<number, SectionRef>();
    for (const { source_section, source_offset, target } of pointerFixups) {
        const bytes = sectionsFixed[source_section];
        if (source_offset + pointerSize > bytes.length) continue;
        const pointer = encodePointer(target.section, target.offset);
        writePointer(bytes, source_offset, pointer, pointerSize, header.byte_reversed);
        const slot = keyOf({ section: source_section, offset: source_offset });
        const decoded = decodePointer(pointer, sections.length);
        if (decoded?.section === target.section && decoded.offset === target.offset) farTargets.delete(slot);
        else farTargets.set(slot, target);
    }
    return { file, sectionsOriginal, sectionsFixed, pointerFixups, mixedFixups, pointerSize, farTargets };
}

/** Whether the section exists and has at least `size` bytes from this place on. */
export const fits = (loaded: GR2LoadedFile, { section, offset }: SectionRef, size: number) =>
    section < loaded.sectionsOriginal.length && offset + size <= loaded.sectionsOriginal[section].length;

/** The place that a pointer leads to. Null for a null pointer, a missing section, or a pointer that is cut short. */
export function followPointer(loaded: GR2LoadedFile, slot: SectionRef, width = loaded.pointerSize): SectionRef | null {
    if (!fits(loaded, slot, width)) return null;
    const { sectionsFixed, farTargets, file } = loaded;
    const far = farTargets.get(keyOf(slot));
    if (far) return far.section < sectionsFixed.length ? far : null;
    const pointer = readPointer(sectionsFixed[slot.section], slot.offset, width, file.header.byte_reversed);
    return decodePointer(pointer, sectionsFixed.length);
}
