/** One connection to a game server, of whatever kind. */
export interface GameSocket {
    /** True from the moment the connection is established until it ends. */
    connected: boolean;
    /** Whether it leads to a map server. */
    isZone?: boolean;
    /** Called once, after the factory has returned: connected, or failed before that. */
    onComplete?: ((success: boolean) => void) | null;
    onMessage?: ((data: ArrayBuffer | Uint8Array) => void) | null;
    /** With a reason where the client itself had to end the connection. */
    onClose?: ((reason?: string) => void) | null;
    /** Called when it goes on after a loss that it has made good. What was under way then is gone. */
    onResume?: (() => void) | null;
    ping?: ReturnType<typeof setInterval>;
    /** Sends nothing while the socket isn't connected. */
    send(data: ArrayBuffer | Uint8Array): void;
    close(): void;
}

export type SocketFactory = (host: string, port: number) => GameSocket;
