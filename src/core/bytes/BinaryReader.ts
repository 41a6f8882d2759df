import { Struct, type StructRecord } from './Struct';
import { TextEncoding } from './TextEncoding';

export const SEEK_CUR = 1;
const SEEK_SET = 2;
export const SEEK_END = 3;

const HIGH_HALF = 2 ** 32;
/**
 * Text fields up to this length are read in a loop, which is faster for short ASCII texts than the platform's decoder.
 */
const SHORT_FIELD = 32;

/** A cell position with the direction that a unit faces. */
type CellPosition = [x: number, y: number, direction: number];
/** A walk: the first cell, the last cell, and the place inside the cell. */
type CellMove = [fromX: number, fromY: number, toX: number, toY: number, subX: number, subY: number];

/** Turns the bytes of a text field into a text. */
type TextDecoding = (text: Uint8Array, length: number) => string;

/** Decodes UTF-8. Bytes that are no valid UTF-8 are read in the user's code page. */
const decodeUtf8: TextDecoding = (text) => TextEncoding.decode(text, 'utf-8');

function toBytes(source: string | ArrayBuffer | Uint8Array): ArrayBuffer {
    if (typeof source === 'string') return Uint8Array.from(source, (character) => character.charCodeAt(0)).buffer;
    if (source instanceof ArrayBuffer) return source;
    if (source instanceof Uint8Array) return source.buffer as ArrayBuffer;
    throw new Error('BinaryReader() - Undefined buffer type');
}

function isAscii(bytes: Uint8Array): boolean {
    for (let i = 0; i < bytes.length; i++) if (bytes[i] > 0x7f) return false;
    return true;
}

/** Makes a text with one character for each byte. */
function toByteText(bytes: Uint8Array): string {
    let text = '';
    for (let i = 0; i < bytes.length; i++) text += String.fromCharCode(bytes[i]);
    return text;
}

function joinHalves(low: number, high: number): number {
    const value = high * HIGH_HALF + low;
    if (!Number.isSafeInteger(value)) {
        console.warn(`${value} exceeds MAX_SAFE_INTEGER. Precision may be lost`);
    }
    return value;
}

/**
 * Reads little-endian values one after another. A read past the end throws a `RangeError` that says what was
 * being read, where, and how much was missing.
 *
 * The constructor takes the whole buffer behind a `Uint8Array`, whereas `reset` takes only the array itself.
 */
export class BinaryReader {
    buffer: ArrayBuffer;
    view: DataView;
    offset = 0;
    length: number;
    /** The name of the format that is being read, for error messages. */
    name = 'BinaryReader';
    /** The first byte of this format's data; error messages count offsets from here. */
    protected start = 0;

    constructor(source: string | ArrayBuffer | Uint8Array) {
        this.buffer = toBytes(source);
        this.view = new DataView(this.buffer);
        this.length = this.buffer.byteLength;
    }

    /** Points this reader at other bytes, so that one reader serves many packets. */
    reset(source: DataView | Uint8Array | ArrayBuffer, start = 0, end = source.byteLength): void {
        if (source instanceof DataView) this.view = source;
        else if (source instanceof ArrayBuffer) this.view = new DataView(source, start, end - start);
        else this.view = new DataView(source.buffer, source.byteOffset + start, end - start);
        this.buffer = this.view.buffer as ArrayBuffer;
        this.length = this.view.byteLength;
        this.offset = 0;
    }

    tell(): number {
        return this.offset;
    }

    seek(position: number, origin: number = SEEK_SET): void {
        let target = position;
        if (origin === SEEK_CUR) target += this.offset;
        else if (origin === SEEK_END) target += this.length;
        // Browsers keep the result of a division as a floating-point number, even if it is whole, and reads at such an
        // offset take three times as long. So a whole offset is stored as an integer.
        const whole = target | 0;
        this.offset = whole === target ? whole : target;
    }

    /** Moves past the next bytes and returns the offset at which they start. Every read uses this. */
    take(count: number): number {
        const at = this.offset;
        if (!(count >= 0 && at >= 0 && at + count <= this.length)) throw this.endsEarly(count);
        this.offset = at + count;
        return at;
    }

    private endsEarly(count: number): RangeError {
        const left = Math.max(this.length - this.offset, 0);
        const at = this.offset - this.start;
        return new RangeError(`${this.describe()} - ${count} bytes expected at offset ${at}, found ${left}`);
    }

    protected describe(): string {
        return this.name;
    }

    readChar(): number {
        return this.view.getInt8(this.take(1));
    }

    readUChar(): number {
        return this.view.getUint8(this.take(1));
    }

    readShort(): number {
        return this.view.getInt16(this.take(2), true);
    }

    readUShort(): number {
        return this.view.getUint16(this.take(2), true);
    }

    readInt(): number {
        return this.view.getInt32(this.take(4), true);
    }

    readUInt(): number {
        return this.view.getUint32(this.take(4), true);
    }

    readFloat(): number {
        return this.view.getFloat32(this.take(4), true);
    }

    readDouble(): number {
        return this.view.getFloat64(this.take(8), true);
    }

    /** Reads a 64-bit integer. It is exact up to 2^53 - 1; a larger one is rounded and logged. */
    readInt64(): number {
        const at = this.take(8);
        return joinHalves(this.view.getUint32(at, true), this.view.getInt32(at + 4, true));
    }

    /** Reads an unsigned 64-bit integer. It is exact up to 2^53 - 1; a larger one is rounded and logged. */
    readUInt64(): number {
        const at = this.take(8);
        return joinHalves(this.view.getUint32(at, true), this.view.getUint32(at + 4, true));
    }

    /** Reads a text field of a fixed length, up to its first zero byte. `decode` is used for texts beyond ASCII. */
    readString(length: number, decode: TextDecoding = decodeUtf8): string {
        const field = this.readField(length);
        return field.length <= SHORT_FIELD && isAscii(field) ? toByteText(field) : decode(field, length);
    }

    /** Reads a field of a fixed length, up to its first zero byte, with one character for each byte. */
    readBinaryString(length: number): string {
        return toByteText(this.readField(length));
    }

    readPos(): CellPosition {
        const at = this.take(3);
        const high = this.view.getUint16(at);
        const low = this.view.getUint8(at + 2);
        return [high >> 6, ((high & 0x3f) << 4) | (low >> 4), low & 0x0f];
    }

    readPos2(): CellMove {
        const at = this.take(6);
        const high = this.view.getUint32(at);
        const low = this.view.getUint16(at + 4);
        return [
            high >>> 22,
            (high >>> 12) & 0x3ff,
            (high >>> 2) & 0x3ff,
            ((high & 0x03) << 8) | (low >> 8),
            (low >> 4) & 0x0f,
            low & 0x0f,
        ];
    }

    readStruct<D extends string>(struct: Struct<D>): StructRecord<D> {
        if (!(struct instanceof Struct)) throw new Error('BinaryReader::getStruct() - Invalid data as argument');
        const record: Record<string, number | number[]> = {};
        for (const [name, { func, count }] of Object.entries(struct._list)) {
            record[name] = count === 1 ? this[func]() : Array.from({ length: count }, () => this[func]());
        }
        return record as StructRecord<D>;
    }

    /** The bytes of a field before its first zero byte; the cursor moves past the whole field. */
    private readField(length: number): Uint8Array {
        const field = new Uint8Array(this.buffer, this.view.byteOffset + this.take(length), length);
        const end = field.indexOf(0);
        return end < 0 ? field : field.subarray(0, end);
    }

    // Other names for the methods above.

    readByte(): number {
        return this.readChar();
    }
    getInt8(): number {
        return this.readChar();
    }
    readUByte(): number {
        return this.readUChar();
    }
    getUint8(): number {
        return this.readUChar();
    }
    getInt16(): number {
        return this.readShort();
    }
    getUint16(): number {
        return this.readUShort();
    }
    readLong(): number {
        return this.readInt();
    }
    getInt32(): number {
        return this.readInt();
    }
    readULong(): number {
        return this.readUInt();
    }
    getUint32(): number {
        return this.readUInt();
    }
    getFloat32(): number {
        return this.readFloat();
    }
    getFloat64(): number {
        return this.readDouble();
    }
    getInt64(): number {
        return this.readInt64();
    }
    getUInt64(): number {
        return this.readUInt64();
    }
    getString(length: number): string {
        return this.readString(length);
    }
    getBinaryString(length: number): string {
        return this.readBinaryString(length);
    }
    getPos(): CellPosition {
        return this.readPos();
    }
    getPos2(): CellMove {
        return this.readPos2();
    }
    getStruct<D extends string>(struct: Struct<D>): StructRecord<D> {
        return this.readStruct(struct);
    }
}
