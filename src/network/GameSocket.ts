/** A connection to a game server over any kind of transport. */
export interface GameSocket {
    /** True while the connection is established. */
    connected: boolean;
    /** Whether the connection leads to a map server. */
    isZone?: boolean;
    /** Called once with the result of connecting, after the factory has returned the socket. */
    onComplete?: ((success: boolean) => void) | null;
    onMessage?: ((data: ArrayBuffer | Uint8Array) => void) | null;
    /** Called when the connection ends, with a reason if the client itself had to end it. */
    onClose?: ((reason?: string) => void) | null;
    /** Called when a lost connection has been restored. Requests without an answer by then get none. */
    onResume?: (() => void) | null;
    ping?: ReturnType<typeof setInterval>;
    /** Sends data; does nothing while the socket isn't connected. */
    send(data: ArrayBuffer | Uint8Array): void;
    close(): void;
}

export type SocketFactory = (host: string, port: number) => GameSocket;
