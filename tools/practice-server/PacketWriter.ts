import { ByteWriter } from '../sample-game/writers/ByteWriter';

export type Cell = readonly [x: number, y: number];

const MIDDLE_OF_CELL = 8;

/** Splits a number into bytes, the highest first. */
const toBytes = (value: number, count: number): number[] =>
    Array.from({ length: count }, (_, index) => Math.floor(value / 256 ** (count - 1 - index)) % 256);

/** Writes a packet field by field. Its size counts the id; -1 puts the length after the id. */
export class PacketWriter extends ByteWriter {
    private readonly id: number;
    private readonly size: number;

    constructor(id: number, size: number) {
        super();
        this.id = id;
        this.size = size;
        this.u16(id);
        if (size === -1) this.u16(0);
    }

    override u8(...values: readonly number[]): this {
        for (const value of values) super.u8(value);
        return this;
    }

    override u16(...values: readonly number[]): this {
        for (const value of values) super.u16(value);
        return this;
    }

    override i16(...values: readonly number[]): this {
        for (const value of values) super.i16(value);
        return this;
    }

    override u32(...values: readonly number[]): this {
        for (const value of values) super.u32(value);
        return this;
    }

    u64(value: number): this {
        return this.u32(value % 2 ** 32).u32(Math.floor(value / 2 ** 32));
    }

    /** Writes a text as UTF-8: cut or filled up to `length` bytes, or without a length ended by a zero byte. */
    override text(text: string, length?: number): this {
        const encoder = new TextEncoder();
        const field = new Uint8Array(length ?? encoder.encode(text).length + 1);
        encoder.encodeInto(text, field);
        return this.bytes(field);
    }

    list<T>(entries: Iterable<T>, write: (w: this, entry: T) => void): this {
        for (const entry of entries) write(this, entry);
        return this;
    }

    /** Writes a cell: x and y in 10 bits each, the direction in 4. */
    position([x, y]: Cell, direction = 0): this {
        return this.bytes(toBytes(x * 2 ** 14 + y * 2 ** 4 + direction, 3));
    }

    /** Writes two cells in 20 bits each, then the position inside the cell, 4 bits each for x and y. */
    move([fromX, fromY]: Cell, [toX, toY]: Cell): this {
        const cells = fromX * 2 ** 30 + fromY * 2 ** 20 + toX * 2 ** 10 + toY;
        return this.bytes(toBytes(cells * 2 ** 8 + MIDDLE_OF_CELL * 2 ** 4 + MIDDLE_OF_CELL, 6));
    }

    override finish(): Uint8Array<ArrayBuffer> {
        const bytes = super.finish();
        if (this.size === -1) new DataView(bytes.buffer).setUint16(2, bytes.length, true);
        else if (bytes.length !== this.size) {
            throw new Error(`Packet 0x${this.id.toString(16)} has ${bytes.length} bytes instead of ${this.size}`);
        }
        return bytes;
    }
}

export const packet = (id: number, size: number): PacketWriter => new PacketWriter(id, size);
