import { ByteView } from './ByteView';
import { TextEncoding } from './TextEncoding';

/** The offset of the length field in a packet of variable length. */
const PACKET_LENGTH_OFFSET = 2;

/** A 64-bit integer, whole or in halves of 32 bits. */
type Int64Like = bigint | number | { readonly low?: number; readonly high?: number };

function splitHalves(value: Int64Like | null | undefined): [low: number, high: number] {
    if (typeof value === 'bigint') return [Number(value & 0xffffffffn), Number((value >> 32n) & 0xffffffffn)];
    if (typeof value === 'number') {
        if (!Number.isSafeInteger(value)) {
            console.warn(`${value} exceeds MAX_SAFE_INTEGER. Precision may be lost`);
        }
        return [value, Math.floor(value / 2 ** 32)];
    }
    return [value?.low ?? 0, value?.high ?? 0];
}

/**
 * Writes little-endian values one after another into a buffer of a fixed size; calls chain. A write past the end
 * throws a `RangeError`. `view` also writes at a given offset.
 */
export class BinaryWriter {
    buffer: ArrayBuffer;
    view: ByteView;
    offset = 0;

    constructor(size: number) {
        this.buffer = new ArrayBuffer(size);
        this.view = new ByteView(this.buffer);
    }

    writeChar(value: number): this {
        this.view.setInt8(this.offset, value);
        return this.skip(1);
    }

    writeShort(value: number): this {
        this.view.setInt16(this.offset, value, true);
        return this.skip(2);
    }

    writeInt(value: number): this {
        this.view.setInt32(this.offset, value, true);
        return this.skip(4);
    }

    writeUInt64(value: Int64Like | null | undefined): this {
        const [low, high] = splitHalves(value);
        return this.writeInt(low).writeInt(high);
    }

    writeFloat(value: number): this {
        this.view.setFloat32(this.offset, value, true);
        return this.skip(4);
    }

    writeDouble(value: number): this {
        this.view.setFloat64(this.offset, value, true);
        return this.skip(8);
    }

    /**
     * Writes a text as UTF-8, into exactly `length` bytes when it is given. Without it the whole text is written.
     * Packets are sized by the number of characters, so for characters of several bytes the buffer and the packet's
     * length field grow.
     */
    writeString(text: string, length?: number): this {
        if (length !== undefined) {
            this.view.setString(this.offset, text, length);
            return this.skip(length);
        }
        const encoded = TextEncoding.encode(text, 'utf-8');
        if (encoded.length > text.length) this.grow(encoded.length - text.length);
        return this.writeBuffer(encoded);
    }

    /** Writes one byte a character, into exactly `length` bytes when it is given. */
    writeBinaryString(text: string, length = text.length): this {
        const bytes = new Uint8Array(length);
        for (let i = 0; i < Math.min(length, text.length); i++) bytes[i] = text.charCodeAt(i);
        return this.writeBuffer(bytes);
    }

    writeBuffer(bytes: ArrayLike<number> | ArrayBuffer): this {
        const source = bytes instanceof ArrayBuffer ? new Uint8Array(bytes) : bytes;
        new Uint8Array(this.buffer).set(source, this.offset);
        return this.skip(source.length);
    }

    skip(count: number): this {
        this.offset += count;
        return this;
    }

    /** Writes a cell position with direction 0. */
    writePos(position: ArrayLike<number> & Iterable<number>): this {
        this.view.setPos(this.offset, position, true);
        return this.skip(3);
    }

    private grow(byteCount: number): void {
        const old = new Uint8Array(this.buffer);
        this.buffer = new ArrayBuffer(old.length + byteCount);
        new Uint8Array(this.buffer).set(old);
        this.view = new ByteView(this.buffer);
        this.view.setUint16(PACKET_LENGTH_OFFSET, this.buffer.byteLength, true);
    }

    // Other names for the methods above. Unsigned values have the same bytes as signed ones.

    writeByte(value: number): this {
        return this.writeChar(value);
    }
    setInt8(value: number): this {
        return this.writeChar(value);
    }
    writeUChar(value: number): this {
        return this.writeChar(value);
    }
    writeUByte(value: number): this {
        return this.writeChar(value);
    }
    setUint8(value: number): this {
        return this.writeChar(value);
    }
    setInt16(value: number): this {
        return this.writeShort(value);
    }
    writeUShort(value: number): this {
        return this.writeShort(value);
    }
    setUint16(value: number): this {
        return this.writeShort(value);
    }
    writeLong(value: number): this {
        return this.writeInt(value);
    }
    setInt32(value: number): this {
        return this.writeInt(value);
    }
    writeUInt(value: number): this {
        return this.writeInt(value);
    }
    writeULong(value: number): this {
        return this.writeInt(value);
    }
    setUint32(value: number): this {
        return this.writeInt(value);
    }
    setUint64(value: Int64Like | null | undefined): this {
        return this.writeUInt64(value);
    }
    setFloat32(value: number): this {
        return this.writeFloat(value);
    }
    setFloat64(value: number): this {
        return this.writeDouble(value);
    }
    setString(text: string, length?: number): this {
        return this.writeString(text, length);
    }
    setBinaryString(text: string, length?: number): this {
        return this.writeBinaryString(text, length);
    }
    setBuffer(bytes: ArrayLike<number> | ArrayBuffer): this {
        return this.writeBuffer(bytes);
    }
    setPos(position: ArrayLike<number> & Iterable<number>): this {
        return this.writePos(position);
    }
}
