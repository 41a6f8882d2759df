import { BinaryReader } from '../../../core/bytes/BinaryReader';
import { decodeField, decodeLine } from './packetTexts';
import { since } from './since';

/** An element of a list in a packet: a number, a text or a record. Its `size` in bytes depends on the client date. */
export interface Item<T> {
    readonly size: number;
    read(r: PacketReader): T;
}

/**
 * Reads the fields of packets, one packet after another in the same bytes. `offset` and `length` are the cursor and the
 * end of the packet in these bytes. Creating a new view for every packet would take longer than reading it.
 */
export class PacketReader extends BinaryReader {
    private source?: Uint8Array;

    /** Starts reading the packet at `start`. Its fields begin `position` bytes later. */
    open(bytes: Uint8Array, start: number, length: number, position: number, name = 'Packet'): void {
        this.name = name;
        if (bytes !== this.source) this.reset(bytes);
        this.source = bytes;
        this.start = start;
        this.offset = start + position;
        this.length = start + length;
    }

    /** Reads a structure or an element. Throws when the packet is too short for it. */
    read<T>(item: { read(r: PacketReader): T }): T {
        const value = item.read(this);
        // The structure may have moved the cursor itself, so this checks that it still lies inside the packet.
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

    /** The cursor's position in the packet, counted from its id. */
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

    /** Reads the id of an item or card, which is wider since the client of 20181121. */
    itemId(): number {
        return since(20_181_121) ? this.u32() : this.u16();
    }

    str(length: number): string {
        return this.readString(length);
    }

    override readString(length: number, decode = decodeField): string {
        return super.readString(length, decode);
    }

    /** Reads a text with one character for each byte, up to the first zero byte. */
    bin(length: number): string {
        return this.readBinaryString(length);
    }

    /** Reads the rest of the packet as a text. */
    text(): string {
        return this.readString(this.remaining, decodeLine);
    }

    /** Reads the rest of the packet as a text with one character for each byte. */
    binToEnd(): string {
        return this.readBinaryString(this.remaining);
    }

    /**
     * Copies raw bytes, by default the rest of the packet. A handler can't keep the packet's own bytes, which are
     * overwritten.
     */
    bytes(length = this.remaining): Uint8Array<ArrayBuffer> {
        return new Uint8Array(this.buffer, this.view.byteOffset + this.take(length), length).slice();
    }

    pos3(): number[] {
        return this.readPos();
    }

    move6(): number[] {
        return this.readPos2();
    }

    /** Skips bytes. It returns undefined, so that it can be used inside an expression. */
    skip(length: number): undefined {
        this.offset += length;
        return undefined;
    }

    /** Reads a number of elements; none if the number is negative. */
    times<T>(count: number, item: Item<T>): T[] {
        const items: T[] = [];
        for (let i = 0; i < count; i++) items.push(item.read(this));
        return items;
    }

    /** Reads elements up to the end of the packet. An incomplete last one is left unread. */
    list<T>(item: Item<T>): T[] {
        return this.times(Math.floor(this.remaining / item.size), item);
    }

    /** Reads elements of varying size, as long as there are bytes left. */
    listWhileBytes<T>(item: Item<T>): T[] {
        const items: T[] = [];
        while (this.offset < this.length) items.push(item.read(this));
        return items;
    }
}
