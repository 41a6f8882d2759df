import { after } from '../core/after';
import type { GameSocket } from '../network/GameSocket';

const CONNECTION_DELAY_MS = 10;

/** Stands in the place of a map server's connection: the replay player pushes bytes in, and nothing gets out. */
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

    /** There is nobody to hear what the game says. */
    send(): void {}

    close(): void {
        this.cancelDelay();
        this.connected = false;
        this.onClose?.();
    }

    /** The game has handled the packets when this returns; what a handler throws comes out here. */
    push(bytes: Uint8Array | ArrayBuffer): void {
        if (!this.connected) return;
        if (bytes instanceof Uint8Array) this.onMessage?.(bytes.slice().buffer);
        else if (bytes instanceof ArrayBuffer) this.onMessage?.(bytes);
    }
}
