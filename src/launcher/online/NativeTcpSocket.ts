import type { GameSocket, SocketFactory } from '../../network/GameSocket';
import type { TcpEvent, WoTcpPlugin } from '../../platform/PhonePlugins';

/** What all connections over the same plugin share. */
interface Bridge {
    readonly plugin: WoTcpPlugin;
    readonly sockets: Map<string, NativeTcpSocket>;
    /** Starts to listen to the plugin's events. Resolves once they arrive. */
    listen(): Promise<unknown>;
}

function toBase64(data: ArrayBuffer | Uint8Array): string {
    const bytes = data instanceof Uint8Array ? data : new Uint8Array(data);
    return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
}

function fromBase64(base64: string): ArrayBuffer {
    const text = atob(base64);
    const bytes = new Uint8Array(text.length);
    for (let i = 0; i < text.length; i++) bytes[i] = text.charCodeAt(i);
    return bytes.buffer;
}

/** A game connection over the TCP sockets of the phone's native side. */
class NativeTcpSocket implements GameSocket {
    readonly id = crypto.randomUUID();
    connected = false;
    onComplete: GameSocket['onComplete'] = null;
    onMessage: GameSocket['onMessage'] = null;
    onClose: GameSocket['onClose'] = null;

    private readonly bridge: Bridge;
    private closed = false;
    private completed = false;
    /** Events that came before the answer to `connect`. */
    private readonly earlyEvents: TcpEvent[] = [];
    /**
     * The last write. Each write waits for the one before it, because the plugin can mix up the order of parallel
     * calls.
     */
    private writes: Promise<unknown> = Promise.resolve();

    constructor(bridge: Bridge, host: string, port: number) {
        this.bridge = bridge;
        bridge.sockets.set(this.id, this);
        this.open(host, port).catch((error) => {
            console.warn('[Network] The native connection failed', error);
            this.close();
        });
    }

    receive(event: TcpEvent): void {
        if (this.closed) return;
        if (!this.completed) this.earlyEvents.push(event);
        else if (event.type === 'data') this.onMessage?.(fromBase64(event.data ?? ''));
        else this.close();
    }

    send(bytes: ArrayBuffer | Uint8Array): void {
        if (!this.connected) return;
        const data = toBase64(bytes);
        this.writes = this.writes
            .then(() => this.closed || this.bridge.plugin.write({ id: this.id, data }))
            .catch(() => this.close());
    }

    close(): void {
        if (this.closed) return;
        const wasOpen = this.completed;
        this.closed = this.completed = true;
        this.connected = false;
        this.bridge.sockets.delete(this.id);
        this.closeNativeSide();
        if (wasOpen) this.onClose?.();
        else this.onComplete?.(false);
    }

    private async open(host: string, port: number): Promise<void> {
        await this.bridge.listen();
        if (this.closed) return;
        await this.bridge.plugin.connect({ id: this.id, host, port: Number(port) });
        if (this.closed) {
            this.closeNativeSide();
            return;
        }
        this.connected = this.completed = true;
        this.onComplete?.(true);
        for (const event of this.earlyEvents.splice(0)) this.receive(event);
    }

    private closeNativeSide(): void {
        // The error is ignored: closing fails if the native side has already closed the connection.
        this.bridge.plugin.close({ id: this.id }).catch(() => {});
    }
}

export function createNativeTcpFactory(plugin: WoTcpPlugin): SocketFactory {
    const sockets = new Map<string, NativeTcpSocket>();
    let listening: Promise<unknown> | undefined;
    const listen = () => {
        listening ??= plugin
            .addListener('tcp', (event) => sockets.get(event.id)?.receive(event))
            .catch((error) => {
                listening = undefined; // After a failure, the next connection tries to listen again.
                throw error;
            });
        return listening;
    };
    return (host, port) => new NativeTcpSocket({ plugin, sockets, listen }, host, port);
}
