import type { Cell } from './PacketWriter';

/** Reads the fields of a request one after another. */
export class RequestReader {
    private readonly bytes: Buffer;
    private offset = 2;

    constructor(request: Buffer) {
        this.bytes = request;
    }

    u8(): number {
        return this.bytes.readUInt8(this.pass(1));
    }

    u32(): number {
        return this.bytes.readUInt32LE(this.pass(4));
    }

    text(length: number): string {
        const start = this.pass(length);
        return this.bytes.toString('latin1', start, start + length).split('\0', 1)[0];
    }

    position(): Cell {
        const packed = this.bytes.readUIntBE(this.pass(3), 3);
        return [packed >> 14, (packed >> 4) & 0x3ff];
    }

    skip(count: number): this {
        this.pass(count);
        return this;
    }

    private pass(count: number): number {
        this.offset += count;
        return this.offset - count;
    }
}
