import type { GameSocket } from './GameSocket';

/** A TCP socket that the desktop program around the page provides. */
interface ShellSocket {
    on(event: 'connect' | 'error' | 'close', handler: () => void): void;
    on(event: 'data', handler: (data: Uint8Array) => void): void;
    write(data: Uint8Array): void;
    end(): void;
    destroy(): void;
}

/** The functions that the desktop program offers to the page inside it. */
interface DesktopShell {
    readonly isDesktopShell: boolean;
    createSocket(host: string, port: number): ShellSocket;
}

declare global {
    var desktopShell: DesktopShell | undefined;
}

/** A game connection over a TCP socket of the desktop program around the page. */
export class DesktopShellSocket implements GameSocket {
    connected = false;
    onComplete: GameSocket['onComplete'] = null;
    onMessage: GameSocket['onMessage'] = null;
    onClose: GameSocket['onClose'] = null;
    private readonly socket: ShellSocket;

    static isSupported(): boolean {
        return globalThis.desktopShell?.isDesktopShell === true;
    }

    constructor(host: string, port: number) {
        if (!globalThis.desktopShell) throw new Error('DesktopShellSocket() - No desktop shell');
        this.socket = globalThis.desktopShell.createSocket(host, port);
        this.socket.on('connect', () => {
            this.connected = true;
            this.onComplete?.(true);
        });
        this.socket.on('error', () => {
            if (!this.connected) this.onComplete?.(false);
        });
        this.socket.on('data', (data) => this.onMessage?.(data));
        this.socket.on('close', () => {
            this.connected = false;
            this.socket.destroy();
            this.onClose?.();
        });
    }

    send(data: ArrayBuffer | Uint8Array): void {
        if (this.connected) this.socket.write(data instanceof ArrayBuffer ? new Uint8Array(data) : data);
    }

    close(): void {
        this.connected = false;
        // A socket that is still connecting is ended too. Otherwise it would open later, unused.
        this.socket.end();
        this.socket.destroy();
    }
}
