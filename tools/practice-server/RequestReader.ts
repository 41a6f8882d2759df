import type { Cell } from './PacketWriter';

/** Reads the fields of a request in their order, from behind its id and, where it states one, its length. */
export class RequestReader {
    private readonly request: Buffer;
    private offset: number;

    constructor(request: Buffer, size: number) {
        this.request = request;
        this.offset = size === -1 ? 4 : 2;
    }

    get remaining(): number {
        return this.request.length - this.offset;
    }

    u8(): number {
        return this.bytes(1).readUInt8();
    }

    u16(): number {
        return this.bytes(2).readUInt16LE();
    }

    i16(): number {
        return this.bytes(2).readInt16LE();
    }

    u32(): number {
        return this.bytes(4).readUInt32LE();
    }

    i32(): number {
        return this.bytes(4).readInt32LE();
    }

    /** Reads a text in UTF-8 up to its first zero byte, from a field of this length or from the rest of the request. */
    text(length = this.remaining): string {
        return this.bytes(length).toString().split('\0', 1)[0];
    }

    position(): Cell {
        const packed = this.bytes(3).readUIntBE(0, 3);
        return [packed >> 14, (packed >> 4) & 0x3ff];
    }

    /** Reads records up to the end of the request. */
    list<T>(read: (r: this) => T): T[] {
        const records: T[] = [];
        while (this.remaining > 0) records.push(read(this));
        return records;
    }

    skip(count: number): this {
        this.bytes(count);
        return this;
    }

    bytes(count = this.remaining): Buffer {
        if (count > this.remaining) {
            throw new RangeError(`${count} bytes are needed at offset ${this.offset}, ${this.remaining} are left`);
        }
        this.offset += count;
        return this.request.subarray(this.offset - count, this.offset);
    }
}
