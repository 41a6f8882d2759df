import { BinaryReader } from '../core/bytes/BinaryReader';
import { PacketLengthTable } from './PacketLengthTable';

const ID_BYTES = 2;
const HEAD_BYTES = 4;
const NOTHING = new Uint8Array();

/**
 * Called with each packet: its id, the bytes that contain it, its start and length there, and the offset of its fields.
 */
type PacketReceiver = (id: number, bytes: Uint8Array, start: number, length: number, fieldsAt: number) => void;

/** Splits the bytes of one connection into packets, whatever the size of the pieces in which they arrive. */
export class PacketStream {
    private readonly receive: PacketReceiver;
    private bytes: Uint8Array = NOTHING;
    private head = 0;
    /**
     * Keeps bytes until the rest of their packet arrives. This memory is reused, since new memory for each piece takes
     * longer than reading its packets.
     */
    private store: Uint8Array = NOTHING;
    private rawRead?: (reader: BinaryReader) => void;

    constructor(receive: PacketReceiver) {
        this.receive = receive;
    }

    /** Passes the next bytes to `read` before they are split into packets, and skips what it has read. */
    readRaw(read: (reader: BinaryReader) => void): void {
        this.rawRead = read;
    }

    feed(chunk: ArrayBuffer | Uint8Array): void {
        const added = chunk instanceof Uint8Array ? chunk : new Uint8Array(chunk);
        this.bytes = this.head === this.bytes.length ? added : this.join(added);
        this.head = 0;
        this.split();
    }

    /** The number of bytes that wait for the rest of their packet. */
    get pendingBytes(): number {
        return this.bytes.length - this.head;
    }

    clear(): void {
        this.bytes = NOTHING;
        this.head = 0;
    }

    /**
     * Splits the bytes into packets. An error in a handler is thrown to the socket, which reports it. The packets after
     * it are then split in a task of their own.
     */
    private split(): void {
        const { loading } = PacketLengthTable;
        let hasFailed = true;
        try {
            if (loading) void loading.then(() => this.split());
            else if (this.serveRawRead()) while (this.next());
            hasFailed = false;
        } finally {
            if (hasFailed) queueMicrotask(() => this.split());
            // The bytes belong to the socket, which may overwrite them.
            if (this.head === this.bytes.length) this.clear();
            else this.bytes = this.join(NOTHING);
            this.head = 0;
        }
    }

    /** Moves the waiting bytes to the start of the store and adds the new ones. */
    private join(added: Uint8Array): Uint8Array {
        const pending = this.bytes.subarray(this.head);
        const length = pending.length + added.length;
        if (length > this.store.length) this.store = new Uint8Array(2 * length);
        this.store.set(pending);
        this.store.set(added, pending.length);
        return this.store.subarray(0, length);
    }

    /** Runs the raw read, if there is one. Returns false while it needs more bytes. */
    private serveRawRead(): boolean {
        const read = this.rawRead;
        if (!read) return true;
        this.rawRead = undefined;
        const reader = new BinaryReader(NOTHING);
        reader.reset(this.bytes, this.head);
        try {
            read(reader);
        } catch (error) {
            if (!(error instanceof RangeError)) throw error;
            this.rawRead ??= read;
            return false;
        }
        this.head += reader.offset;
        return true;
    }

    private next(): boolean {
        const { bytes, head } = this;
        const pending = bytes.length - head;
        if (pending < ID_BYTES) return false;
        const id = bytes[head] | (bytes[head + 1] << 8);
        const known = PacketLengthTable.getPacketLength(id);
        const isVariable = known === -1;
        if (isVariable && pending < HEAD_BYTES) return false;
        const length = isVariable ? bytes[head + 2] | (bytes[head + 3] << 8) : known || pending;
        if (pending < length) return false;
        this.head += length || ID_BYTES;
        this.receive(id, bytes, head, length, isVariable ? HEAD_BYTES : ID_BYTES);
        return true;
    }
}
