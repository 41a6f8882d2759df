import { recoveryPacketLengths } from './recoveryPacketLengths';
import { RECOVERY_CREDENTIAL } from './recoveryPackets';

const MAX_BUFFER_BYTES = 1_048_576;
const ID_BYTES = 2;
const HEAD_BYTES = 4;
const NOTHING = new Uint8Array();

const describeId = (id: number) => `0x${id.toString(16).padStart(4, '0')}`;

/** Takes the credential frames out of a map connection's stream, before the game or its packet log can see them. */
export class RecoveryFrames {
    private readonly onCredential: (frame: Uint8Array) => void;
    private readonly onOther: (id: number, bytes: Uint8Array, start: number) => void;
    /** Start of a frame that has not fully arrived. */
    private pending = NOTHING;
    /**
     * This memory is used for one chunk after the other. New memory for each would take ten times as long as the search
     * for frames.
     */
    private store = NOTHING;

    /**
     * A frame with secrets is overwritten after `onCredential` has returned. Frames of the game are passed to `onOther`
     * and stay as they are.
     */
    constructor(
        onCredential: (frame: Uint8Array) => void,
        onOther: (id: number, bytes: Uint8Array, start: number) => void = () => {},
    ) {
        this.onCredential = onCredential;
        this.onOther = onOther;
    }

    /**
     * Returns the game's frames that this chunk completes, without those with secrets. They are valid until the next
     * chunk. Throws when no frame border can be found any more.
     */
    feed(chunk: ArrayBuffer | Uint8Array): Uint8Array {
        const bytes = this.join(chunk instanceof Uint8Array ? chunk : new Uint8Array(chunk));
        const lengths = recoveryPacketLengths();
        // Frames with secrets are removed from the bytes. The frames after them move forward to `kept`, where the
        // earlier frames end.
        let kept = 0;
        let runStart = 0;
        let at = 0;
        while (bytes.length - at >= ID_BYTES) {
            const id = bytes[at] | (bytes[at + 1] << 8);
            let length = lengths[id];
            if (length === 0) throw new Error(`Unsupported network frame ${describeId(id)}`);
            if (length < 0) {
                if (bytes.length - at < HEAD_BYTES) break;
                length = bytes[at + 2] | (bytes[at + 3] << 8);
                if (length < ID_BYTES) throw new Error(`Invalid network frame ${describeId(id)}`);
            }
            if (bytes.length - at < length) break;
            if (id === RECOVERY_CREDENTIAL) {
                this.handOver(bytes.subarray(at, at + length));
                bytes.copyWithin(kept, runStart, at);
                kept += at - runStart;
                runStart = at + length;
            } else {
                this.onOther(id, bytes, at);
            }
            at += length;
        }
        if (runStart > 0) bytes.copyWithin(kept, runStart, at);
        if (at < bytes.length) {
            this.pending = bytes.slice(at);
            bytes.fill(0, at);
        }
        return bytes.subarray(0, kept + at - runStart);
    }

    reset(): void {
        this.dropPending();
        this.store = NOTHING;
    }

    private dropPending(): void {
        this.pending.fill(0); // the bytes may hold the first half of a secret
        this.pending = NOTHING;
    }

    private join(chunk: Uint8Array): Uint8Array {
        const { pending } = this;
        const length = pending.length + chunk.length;
        if (length > MAX_BUFFER_BYTES) throw new Error('Network frame buffer exceeded');
        if (length > this.store.length) this.store = new Uint8Array(2 * length);
        this.store.set(pending);
        this.store.set(chunk, pending.length);
        this.dropPending();
        return this.store.subarray(0, length);
    }

    private handOver(frame: Uint8Array): void {
        try {
            this.onCredential(frame);
        } finally {
            frame.fill(0);
        }
    }
}
