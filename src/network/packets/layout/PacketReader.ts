import { BinaryReader } from '../../../core/bytes/BinaryReader';
import { decodeField, decodeLine } from './packetTexts';
import { since } from './since';

/** What a list of a packet consists of: a number, a text or a record, of `size` bytes at the client date in force. */
export interface Item<T> {
    readonly size: number;
    read(r: PacketReader): T;
}

/**
 * Reads the fields of one packet after another out of the same bytes. `offset` and `length` are where the cursor and the
 * end of the packet stand in these bytes: a view of its own for every packet would take longer than reading the packet.
 */
export class PacketReader extends BinaryReader {
    private source?: Uint8Array;

    /** Turns to the packet at `start`, whose fields begin at `position` in it. */
    open(bytes: Uint8Array, start: number, length: number, position: number, name = 'Packet'): void {
        this.name = name;
        if (bytes !== this.source) this.reset(bytes);
        this.source = bytes;
        this.start = start;
        this.offset = start + position;
        this.length = start + length;
    }

    /** What a structure or an item reads here; an error when that is more than the packet holds. */
    read<T>(item: { read(r: PacketReader): T }): T {
        const value = item.read(this);
        // A structure may have set the position itself.
        this.take(0);
        return value;
    }

    protected override describe(): string {
        const id = this.view.getUint16(this.start, true).toString(16).padStart(4, '0');
        return `${this.name} (0x${id}, ${this.packetLength} bytes)`;
    }

    /** The length of the packet, its id included. */
    get packetLength(): number {
        return this.length - this.start;
    }

    /** Where in the packet the cursor stands, counted from its id. */
    get position(): number {
        return this.offset - this.start;
    }

    set position(position: number) {
        this.offset = this.start + position;
    }

    get remaining(): number {
        return this.length - this.offset;
    }

    u8(): number {
        return this.view.getUint8(this.take(1));
    }

    i8(): number {
        return this.view.getInt8(this.take(1));
    }

    u16(): number {
        return this.view.getUint16(this.take(2), true);
    }

    i16(): number {
        return this.view.getInt16(this.take(2), true);
    }

    u32(): number {
        return this.view.getUint32(this.take(4), true);
    }

    i32(): number {
        return this.view.getInt32(this.take(4), true);
    }

    u64(): number {
        return this.readUInt64();
    }

    i64(): number {
        return this.readInt64();
    }

    /** An item or card id, which became wider with the client of 20181121. */
    itemId(): number {
        return since(20_181_121) ? this.u32() : this.u16();
    }

    str(length: number): string {
        return this.readString(length);
    }

    override readString(length: number, decode = decodeField): string {
        return super.readString(length, decode);
    }

    /** A byte text: one character per byte, cut at the first zero byte. */
    bin(length: number): string {
        return this.readBinaryString(length);
    }

    /** The rest of the packet as a text. */
    text(): string {
        return this.readString(this.remaining, decodeLine);
    }

    /** The rest of the packet as a byte text. */
    binToEnd(): string {
        return this.readBinaryString(this.remaining);
    }

    /** A copy of raw bytes, by default the rest of the packet: the packet itself dies after its handler. */
    bytes(length = this.remaining): Uint8Array<ArrayBuffer> {
        return new Uint8Array(this.buffer, this.view.byteOffset + this.take(length), length).slice();
    }

    pos3(): number[] {
        return this.readPos();
    }

    move6(): number[] {
        return this.readPos2();
    }

    /** Passes over bytes; the value is there so that a skip can stand inside an expression. */
    skip(length: number): undefined {
        this.offset += length;
        return undefined;
    }

    /** As many items as the packet says; a negative count is none. */
    times<T>(count: number, item: Item<T>): T[] {
        const items: T[] = [];
        for (let i = 0; i < count; i++) items.push(item.read(this));
        return items;
    }

    /** The whole items up to the end of the packet; the bytes of a last, partial one stay unread. */
    list<T>(item: Item<T>): T[] {
        return this.times(Math.floor(this.remaining / item.size), item);
    }

    /** Items as long as a byte remains, for items whose size varies. */
    listWhileBytes<T>(item: Item<T>): T[] {
        const items: T[] = [];
        while (this.offset < this.length) items.push(item.read(this));
        return items;
    }
}
