import { after } from '../core/after';
import type { GameSocket } from '../network/GameSocket';

const CONNECTION_DELAY_MS = 10;

/** Replaces the connection to a map server: the replay player pushes recorded bytes in, and nothing is sent. */
export class ReplaySocket implements GameSocket {
    readonly host: string;
    readonly port: number;
    connected = false;
    onMessage: GameSocket['onMessage'];
    onClose: GameSocket['onClose'];
    onComplete: GameSocket['onComplete'];
    private readonly cancelDelay: () => void;

    constructor(host: string, port: number) {
        this.host = host;
        this.port = port;
        this.cancelDelay = after(CONNECTION_DELAY_MS, () => {
            this.connected = true;
            this.onComplete?.(true);
        });
    }

    /** Drops what the game sends, because there is no server. */
    send(): void {}

    close(): void {
        this.cancelDelay();
        this.connected = false;
        this.onClose?.();
    }

    /** Hands bytes to the game, which handles them before this returns. Errors of its handlers are thrown here. */
    push(bytes: Uint8Array | ArrayBuffer): void {
        if (!this.connected) return;
        if (bytes instanceof Uint8Array) this.onMessage?.(bytes.slice().buffer);
        else if (bytes instanceof ArrayBuffer) this.onMessage?.(bytes);
    }
}
