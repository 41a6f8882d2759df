import type { GameSocket } from './GameSocket';

/** A game connection over a WebSocket: straight to the server, or through a proxy that relays to host and port. */
export class WebSocketConnection implements GameSocket {
    connected = false;
    onComplete: GameSocket['onComplete'] = null;
    onMessage: GameSocket['onMessage'] = null;
    onClose: GameSocket['onClose'] = null;
    private readonly socket: WebSocket;

    constructor(host: string, port: number, proxy?: string | null) {
        const address = `${host}:${port}`;
        this.socket = new WebSocket(proxy ? `${proxy.replace(/\/?$/, '/')}${address}` : `ws://${address}/`);
        this.socket.binaryType = 'arraybuffer';
        this.socket.onopen = () => {
            this.connected = true;
            this.onComplete?.(true);
        };
        this.socket.onerror = () => {
            if (!this.connected) this.onComplete?.(false);
        };
        this.socket.onmessage = ({ data }) => this.onMessage?.(data);
        this.socket.onclose = () => {
            this.connected = false;
            this.onClose?.();
        };
    }

    send(data: ArrayBuffer | Uint8Array<ArrayBuffer>): void {
        if (this.connected) this.socket.send(data);
    }

    close(): void {
        this.connected = false;
        // A socket that is still connecting is closed too. Otherwise it would open later, unused.
        this.socket.close();
    }
}
