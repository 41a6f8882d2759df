import { ByteWriter } from '../sample-game/ByteWriter';

export type Cell = readonly [x: number, y: number];

const MIDDLE_OF_CELL = 8;

const toBytes = (value: number, count: number): Buffer => {
    const bytes = Buffer.alloc(count);
    bytes.writeUIntBE(value, 0, count);
    return bytes;
};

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

    /** x and y in 10 bits each, the direction in 4. */
    position([x, y]: Cell, direction = 0): this {
        return this.bytes(toBytes(x * 2 ** 14 + y * 2 ** 4 + direction, 3));
    }

    /** Two cells in 20 bits each, then the place inside the cell in 4 bits for x and 4 for y. */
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
