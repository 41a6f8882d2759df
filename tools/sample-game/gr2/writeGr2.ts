// A GR2 file describes itself: it holds its types beside its objects, and a table of every pointer between them.

import { ByteWriter } from '../writers/ByteWriter';
import { packGr2Lz } from './packGr2Lz';

/** The number of a member's kind, and the bytes and pointers that one takes in an object. */
const KINDS = {
    inline: [1, 0, 0],
    reference: [2, 0, 1],
    array: [3, 4, 1],
    references: [4, 4, 1],
    variant: [5, 0, 2],
    variantArray: [7, 4, 2],
    string: [8, 0, 1],
    transform: [9, 68, 0],
    real32: [10, 4, 0],
    uint8: [12, 1, 0],
    normalUint8: [14, 1, 0],
    int16: [15, 2, 0],
    uint16: [16, 2, 0],
    int32: [19, 4, 0],
} as const;

/**
 * The key joins the pointer size and the byte order, as writeGr2 builds it. Each value is 32 hex
 * digits, or 16 bytes, and zeros fill the rest of the 32 signature bytes.
 */
const SIGNATURES = {
    '4 false': 'B867B0CAF86DB10F84728C7E5E19001E',
    '8 false': 'E59B495E6F631F141E13EBA990BEEDC4',
    '4 true': 'CAB067B80FB16DF87E8C72841E00195E',
    '8 true': 'E3D49531624FDC203AD036CC89FF82B1',
} as const;

/**
 * Each number is a place in the section table. It must stay below SECTION_COUNT, because writeGr2
 * collects chunks by these places and would leave out a chunk with a higher number. Numbers
 * without a name here still get a record, for an empty section.
 */
export const SECTION = { main: 0, vertices: 3, indices: 4, textures: 5, types: 6 } as const;
const SECTION_COUNT = 8;
const VERSION = 7;
const SIGNATURE_BYTES = 32;
/**
 * Must equal what writeGr2 puts after the signature: 5 words, 4 words for the two roots and 9 zero
 * words, or 18 * 4 bytes.
 */
const HEADER_BYTES = 72;
/**
 * Eleven words, written in two calls of 7 and 4. The offsets of all stored data build on this
 * size.
 */
const SECTION_RECORD_BYTES = 44;
const MEMBER_BYTES = 32;

/**
 * One field of a stored type. The order of members is the order of their bytes in an object, and
 * the name is also the key under which the value is looked up, so a misspelt key leaves zeros
 * without an error.
 */
export interface Member {
    readonly name: string;
    readonly kind: keyof typeof KINDS;
    readonly type?: Gr2Type;
    /**
     * How many numbers stand side by side, 1 if absent. It multiplies the bytes of a kind but not
     * its pointers.
     */
    readonly width?: number;
    /** The section that stores the elements of an array. */
    readonly section?: number;
}
export type Gr2Type = readonly Member[];

/** An object's values by member name. Missing values are stored as zeros. */
export interface Gr2Object {
    readonly [name: string]: Value;
}
/**
 * A value that brings its own type, for members whose type is not fixed by the type around them.
 */
export interface Variant {
    readonly type: Gr2Type;
    readonly value: Gr2Object | readonly Gr2Object[];
}
export interface Transform {
    readonly flags: number;
    /** Position, orientation and scale-shear in a row. */
    readonly numbers: readonly number[];
}
/**
 * These arrays are copied byte for byte as they lie in memory, without turning them to the file's
 * byte order.
 */
type Bulk = Uint8Array | Uint16Array | Uint32Array | Float32Array;
type Value = undefined | number | string | readonly number[] | Bulk | Transform | Variant | Variant['value'];

export interface Gr2Format {
    readonly pointerBytes?: 4 | 8;
    readonly isByteReversed?: boolean;
    readonly isPacked?: boolean;
}

/** Bytes that are pointed at. They get their offset when all are known. */
interface Chunk {
    readonly section: number;
    /** Size of the chunk's numbers. A section stores 32-bit data first, then 16-bit and 8-bit data. */
    readonly grain: number;
    readonly view: DataView;
    /**
     * Each entry gives a place within this chunk and the chunk it leads to. The bytes at that
     * place stay zero, and the link becomes a fixup record in writeGr2.
     */
    readonly pointers: [at: number, target: Chunk][];
    /**
     * Place in the unpacked section. It is 0 until layOutSection sets it, so nothing may read it
     * earlier.
     */
    offset: number;
}

/**
 * Turns types and objects into chunks that refer to each other directly. Offsets can't be known
 * while chunks are still being added, so they are settled afterwards by layOutSection.
 */
class ObjectWriter {
    readonly chunks: Chunk[] = [];
    /** Objects that were already stored, so that each is written only once. */
    private readonly stored = new Map<unknown, Chunk>();
    private readonly pointerBytes: number;
    private readonly isLittleEndian: boolean;

    constructor(pointerBytes: number, isLittleEndian: boolean) {
        this.pointerBytes = pointerBytes;
        this.isLittleEndian = isLittleEndian;
    }

    /**
     * Stores one record per member and a last one left all zero, which ends the list. Types are
     * recognised by identity, so a type constant used in several places is stored once, while an
     * equal copy would be stored again.
     */
    addType(type: Gr2Type): Chunk {
        return this.add(type, SECTION.types, (type.length + 1) * MEMBER_BYTES, 4, ({ view, pointers }) => {
            for (const [i, member] of type.entries()) {
                const at = i * MEMBER_BYTES;
                view.setUint32(at, KINDS[member.kind][0], this.isLittleEndian);
                view.setUint32(at + 12, member.width ?? 0, this.isLittleEndian);
                // The name must come first: its 64-bit pointer overlaps the first four bytes of the type's.
                pointers.push([at + 4, this.addText(member.name, SECTION.types)]);
                if (member.type) pointers.push([at + 8, this.addType(member.type)]);
            }
        });
    }

    /**
     * Stores one object, or the elements of an array side by side. The value alone is the key: if
     * it comes back with another type or section, the first chunk is still the one returned.
     */
    addObjects(type: Gr2Type, value: Variant['value'], section: number = SECTION.main): Chunk {
        const objects: readonly Gr2Object[] = Array.isArray(value) ? value : [value];
        const size = this.measure(type);
        return this.add(value, section, size * objects.length, 4, (chunk) => {
            for (const [i, object] of objects.entries()) this.putObject(chunk, i * size, type, object);
        });
    }

    private add(key: unknown, section: number, size: number, grain: number, fill: (chunk: Chunk) => void): Chunk {
        const known = this.stored.get(key);
        if (known) return known;
        const chunk: Chunk = { section, grain, view: new DataView(new ArrayBuffer(size)), pointers: [], offset: 0 };
        // The chunk is registered before it is filled, so an object or type that leads back to
        // itself finds this chunk instead of recursing without end.
        this.stored.set(key, chunk);
        this.chunks.push(chunk);
        fill(chunk);
        return chunk;
    }

    private addBulk(key: unknown, bulk: Bulk, section: number = SECTION.main): Chunk {
        // The array may be a window on a larger buffer, so its own offset and length have to be
        // used.
        const bytes = new Uint8Array(bulk.buffer, bulk.byteOffset, bulk.byteLength);
        return this.add(key, section, bytes.length, bulk.BYTES_PER_ELEMENT, ({ view }) =>
            new Uint8Array(view.buffer).set(bytes),
        );
    }

    /**
     * Equal texts share one zero-terminated chunk, which stays in the section of its first use. A
     * later pointer from another section still works, because fixups name the target's section.
     */
    private addText(text: string, section?: number): Chunk {
        return this.addBulk(text, new TextEncoder().encode(`${text}\0`), section);
    }

    private addReferences(type: Gr2Type, objects: readonly Gr2Object[]): Chunk {
        // The fresh symbol gives each pointer list its own chunk. With the array as key, the list
        // could be confused with objects that addObjects stored for the same array. The objects
        // pointed at are still shared.
        return this.add(Symbol(), SECTION.main, objects.length * this.pointerBytes, 4, ({ pointers }) => {
            for (const [i, object] of objects.entries())
                pointers.push([i * this.pointerBytes, this.addObjects(type, object)]);
        });
    }

    /**
     * Adds up the members without gaps. An array takes 4 + 4 = 8 bytes with 4-byte pointers and 4
     * + 8 = 12 with 8-byte ones, so the sizes of objects depend on the format.
     */
    private measure(type: Gr2Type): number {
        return type.reduce((sum, { kind, type: inner = [], width = 1 }) => {
            const [, bytes, pointers] = KINDS[kind];
            return sum + (kind === 'inline' ? this.measure(inner) : bytes * width + pointers * this.pointerBytes);
        }, 0);
    }

    private putObject(chunk: Chunk, start: number, type: Gr2Type, object: Gr2Object): void {
        let at = start;
        for (const member of type) {
            if (object[member.name] !== undefined) this.putMember(chunk, at, member, object[member.name]);
            // The position moves on even when a value is missing, so later members keep their
            // places.
            at += this.measure([member]);
        }
    }

    private putMember(chunk: Chunk, at: number, { kind, type = [], section }: Member, value: Value): void {
        const point = (offset: number, target: Chunk) => chunk.pointers.push([at + offset, target]);
        // A list is its length followed by a pointer. An empty list gets no pointer, so both parts
        // stay zero.
        const list = (offset: number, { length }: ArrayLike<unknown>, target: Chunk) => {
            chunk.view.setUint32(at + offset, length, this.isLittleEndian);
            if (length > 0) point(offset + 4, target);
        };
        const objects = value as readonly Gr2Object[];
        if (kind === 'inline') this.putObject(chunk, at, type, value as Gr2Object);
        else if (kind === 'string') point(0, this.addText(value as string));
        else if (kind === 'reference') point(0, this.addObjects(type, value as Gr2Object));
        else if (kind === 'references') list(0, objects, this.addReferences(type, objects));
        else if (ArrayBuffer.isView(value)) list(0, value, this.addBulk(value, value, section));
        else if (kind === 'array') list(0, objects, this.addObjects(type, objects, section));
        else if (kind === 'variant' || kind === 'variantArray') {
            const variant = value as Variant;
            const target = this.addObjects(variant.type, variant.value, section);
            // The pointer to the type comes first. The object's pointer, or the count and pointer
            // of a list, follows after pointerBytes.
            point(0, this.addType(variant.type));
            if (kind === 'variant') point(this.pointerBytes, target);
            else list(this.pointerBytes, variant.value as readonly Gr2Object[], target);
        } else if (kind === 'transform') {
            // The flags are little-endian in each format, like the row after them. With 16 numbers
            // the whole takes 4 + 64 = 68 bytes, the size given in KINDS.
            chunk.view.setUint32(at, (value as Transform).flags, true);
            this.putNumbers(chunk.view, at + 4, 'real32', (value as Transform).numbers);
        } else this.putNumbers(chunk.view, at, kind, value as number | readonly number[]);
    }

    /** Writes a single number in the file's byte order. A row of numbers is always little-endian. */
    private putNumbers(view: DataView, at: number, kind: Member['kind'], value: number | readonly number[]): void {
        const size = KINDS[kind][1];
        const isLittleEndian = this.isLittleEndian || typeof value !== 'number';
        // Wrapping and flattening lets a single number and a row go through the same loop.
        for (const [i, number] of [value].flat().entries()) {
            if (kind === 'real32') view.setFloat32(at + i * size, number, isLittleEndian);
            else if (size === 4) view.setInt32(at + i * size, number, isLittleEndian);
            else if (size === 2) view.setUint16(at + i * size, number, isLittleEndian);
            else view.setUint8(at + i, number);
        }
    }
}

/**
 * Places the chunks by grain, 4 then 2 then 1, and sets their offsets. The size reached after each
 * of the first two groups is where the next begins: 12 bytes of 32-bit data, 6 of 16-bit data and
 * a 5-byte text give 12 and 18. The third result, the total, is dropped.
 */
function layOutSection(chunks: readonly Chunk[]) {
    const w = new ByteWriter();
    let size = 0;
    const [first16Bit, first8Bit] = [4, 2, 1].map((grain) => {
        for (const chunk of chunks.filter((candidate) => candidate.grain === grain)) {
            // Fills up to a multiple of the grain. For 6 bytes of grain 4, -6 & 3 is 2, which
            // makes 8; grain 1 never needs any.
            const padding = -chunk.view.byteLength & (grain - 1);
            chunk.offset = size;
            w.bytes(new Uint8Array(chunk.view.buffer)).zeros(padding);
            size += chunk.view.byteLength + padding;
        }
        return size;
    });
    return { chunks, bytes: w.finish(), first16Bit, first8Bit };
}

export function writeGr2(rootType: Gr2Type, root: Gr2Object, format: Gr2Format = {}): Uint8Array<ArrayBuffer> {
    const { pointerBytes = 4, isByteReversed = false, isPacked = true } = format;
    const objects = new ObjectWriter(pointerBytes, !isByteReversed);
    const roots = [objects.addType(rootType), objects.addObjects(rootType, root)];
    // All sections are laid out before the first fixup is made, because a pointer may lead into a
    // later section whose offsets must already be set.
    const sections = Array.from({ length: SECTION_COUNT }, (_, index) =>
        layOutSection(objects.chunks.filter((chunk) => chunk.section === index)),
    );
    const words = (...values: number[]) => {
        const view = new DataView(new ArrayBuffer(values.length * 4));
        for (const [i, value] of values.entries()) view.setUint32(i * 4, value, !isByteReversed);
        return new Uint8Array(view.buffer);
    };
    const [table, body] = [new ByteWriter(), new ByteWriter()];
    // The place in the file where the next piece goes. It starts behind the section table at 32 +
    // 72 + 8 * 44 = 456 and ends as the size of the file.
    let end = SIGNATURE_BYTES + HEADER_BYTES + SECTION_COUNT * SECTION_RECORD_BYTES;
    for (const { chunks, bytes, first16Bit, first8Bit } of sections) {
        const compression = isPacked && bytes.length > 0 ? 1 : 0;
        const stored = compression ? packGr2Lz(bytes, first16Bit, first8Bit) : bytes;
        // A fixup is three words: where the pointer stands in its unpacked section, then the
        // section and offset it leads to.
        const fixups = chunks.flatMap(({ offset, pointers }) =>
            pointers.map(([at, target]) => words(offset + at, target.section, target.offset)),
        );
        table.bytes(words(compression, end, stored.length, bytes.length, 4, first16Bit, first8Bit));
        // The fixups follow directly behind the stored bytes. Both table rows must be written
        // before the loop below moves the end on.
        table.bytes(words(end + stored.length, fixups.length, 0, 0));
        for (const piece of [stored, ...fixups]) {
            body.bytes(piece);
            end += piece.length;
        }
    }
    const signature = SIGNATURES[`${pointerBytes} ${isByteReversed}`].match(/../g) ?? [];
    // The header can be written only now, since the file size and the finished table are known
    // after the loop.
    return new ByteWriter()
        .bytes(signature.map((digits) => Number.parseInt(digits, 16)))
        .zeros(SIGNATURE_BYTES - signature.length)
        .bytes(words(VERSION, end, 0, HEADER_BYTES, SECTION_COUNT))
        .bytes(words(...roots.flatMap(({ section, offset }) => [section, offset])))
        .zeros(9 * 4) // tags, the checksum of the texts, and a reserve
        .bytes(table.finish())
        .bytes(body.finish())
        .finish();
}
