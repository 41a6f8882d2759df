import type { BinaryReader } from '../core/bytes/BinaryReader';
import { Emitter } from '../core/Emitter';
import { ConfigStore } from '../core/state/ConfigStore';
import { PACKETVER } from '../core/state/PACKETVER';
import { DesktopShellSocket } from './DesktopShellSocket';
import { errorBox } from './errorBox';
import type { GameSocket, SocketFactory } from './GameSocket';
import { PACKETCRYPT } from './PACKETCRYPT';
import { PacketLengthTable } from './PacketLengthTable';
import { PacketLog, type Sendable } from './PacketLog';
import { listIncoming, PacketRegistry } from './PacketRegistry';
import { PacketStream } from './PacketStream';
import { installPacketVersions } from './PacketVersionTable';
import { parseCharInfo } from './packets/connection/characterRecords';
import { PacketReader } from './packets/layout/PacketReader';
import type { Incoming } from './packets/layout/reply';
import { WebSocketConnection } from './WebSocketConnection';

const PING_INTERVAL_MS = 10_000;

/** A request that can be sent, because it can build its whole packet. */
interface Request extends Sendable {
    build(): { readonly buffer: ArrayBuffer; readonly view: DataView };
}

const reader = new PacketReader(new ArrayBuffer(0));
const streams = new WeakMap<GameSocket, PacketStream>();
const opening = new Set<GameSocket>();
const resumed = new Emitter();
/** The connected sockets, oldest first. */
const sockets: GameSocket[] = [];
let active: GameSocket | undefined;
let factory: SocketFactory | undefined;

function receive(id: number, bytes: Uint8Array, start: number, length: number, fieldsAt: number): void {
    const entry = PacketRegistry[id];
    if (!entry) {
        PacketLog.received(id, bytes, start, length);
        return;
    }
    reader.open(bytes, start, length, fieldsAt, entry.name);
    const packet = reader.read(entry.Struct);
    PacketLog.received(id, bytes, start, length, entry, packet);
    entry.callback?.(packet);
}

function forget(socket: GameSocket): void {
    const index = sockets.indexOf(socket);
    if (index >= 0) sockets.splice(index, 1);
}

function useSocket(socket: GameSocket): void {
    clearInterval(active?.ping);
    const stream = new PacketStream(receive);
    streams.set(socket, stream);
    socket.onMessage = (data) => stream.feed(data);
    sockets.push(socket);
    active = socket;
    if (socket.isZone) PACKETCRYPT.init();
}

/** Gives up a connection that is being opened. If it opens later, it is closed at once, without a callback. */
function callOff(socket: GameSocket): void {
    if (opening.delete(socket)) socket.close();
}

function end(socket: GameSocket): void {
    clearInterval(socket.ping);
    forget(socket);
    socket.onMessage = null;
    streams.get(socket)?.clear();
    socket.close();
}

function onSocketClosed(socket: GameSocket, reason?: string): void {
    if (socket !== active) {
        forget(socket);
        return;
    }
    // When the player is sent to another map server, the old one may close its connection before the new one answers.
    // That is no failure.
    if (socket.isZone && [...opening].some(({ isZone }) => isZone)) {
        active = undefined;
        end(socket);
        return;
    }
    console.warn('[Network] Disconnect from server');
    // The player now leaves the game, so connections that are still opening must not bring them back.
    NetworkManager.close();
    const text = `Disconnected from Server.${reason ? `\n(${reason})` : ''}`;
    if (NetworkManager.onDisconnect) NetworkManager.onDisconnect(text);
    else errorBox.show(text);
}

/** The client's connections to the game's servers. One of them is active and carries the requests. */
export const NetworkManager = {
    /**
     * Called with a text for the player when the active connection is lost. Without it, the text appears in an error
     * box.
     */
    onDisconnect: undefined as ((text: string) => void) | undefined,

    /** Tells when a lost connection has been restored. Requests from before get no answer any more. */
    onResumed: resumed.on,

    /** Whether the active connection was lost and is being restored. Requests don't arrive then. */
    get isRestoring(): boolean {
        return active !== undefined && !active.connected;
    },

    sendPacket(packet: Request): void {
        const { buffer, view } = packet.build();
        PacketLog.sent(packet, buffer);
        if (active?.isZone) PACKETCRYPT.process(view);
        active?.send(buffer);
    },

    /** Sends bytes as they are, neither logged nor scrambled. */
    send(bytes: ArrayBuffer | Uint8Array): void {
        active?.send(bytes);
    },

    /** Starts the regular ping of the active connection and closes the older ones. */
    setPing(callback: () => void): void {
        if (!active) return;
        clearInterval(active.ping);
        active.ping = setInterval(callback, PING_INTERVAL_MS);
        for (const socket of sockets.filter((other) => other !== active)) end(socket);
    },

    /** Opens a connection. Returns a function that gives it up while it is still opening. */
    connect(host: string, port: number, callback: (success: boolean) => void, isZone = false): () => void {
        const socket = (factory ?? NetworkManager.defaultSocketFactory)(host, port);
        opening.add(socket);
        socket.isZone = Boolean(isZone);
        socket.onClose = (reason) => onSocketClosed(socket, reason);
        socket.onResume = () => resumed.emit();
        socket.onComplete = (success) => {
            if (!opening.delete(socket)) {
                if (success) socket.close();
                return;
            }
            if (success) useSocket(socket);
            console.log(
                `%c[Network] ${success ? 'Success' : 'Fail'} to connect to ${host}:${port}`,
                'font-weight:bold',
            );
            callback(success);
        };
        return () => callOff(socket);
    },

    /** Sets the handler for packets of a structure; it replaces an earlier one. */
    hookPacket<T>(structure: Incoming<T>, callback: (packet: T) => void): void {
        if (!structure) {
            throw new Error(`NetworkManager::HookPacket() - Invalid packet structure "${JSON.stringify(structure)}"`);
        }
        const entry = structure.id === undefined ? undefined : PacketRegistry[structure.id];
        if (!entry) throw new Error(`NetworkManager::HookPacket() - Packet not yet register "${structure.name}"`);
        entry.callback = callback as (packet: unknown) => void;
    },

    /** Closes the active connection and the older ones, and gives up those that are still opening. */
    close(): void {
        // A socket may report its end at once. Without an active connection, that doesn't count as a loss.
        active = undefined;
        PACKETCRYPT.reset();
        for (const socket of [...opening]) callOff(socket);
        for (const socket of [...sockets]) end(socket);
    },

    /**
     * Reads raw bytes before the next packet. While bytes are missing, `callback` fails and is called again from its
     * start.
     */
    read(callback: (reader: BinaryReader) => void): void {
        if (active) streams.get(active)?.readRaw(callback);
    },

    /** Drops the beginning of a packet whose rest will never arrive. Returns the number of dropped bytes. */
    dropUnfinishedPacket(): number {
        const stream = active && streams.get(active);
        const dropped = stream?.pendingBytes ?? 0;
        stream?.clear();
        return dropped;
    },

    /**
     * Sets the function that creates sockets for later connections; without one, the default is used. Returns a
     * function that restores the last one.
     */
    setSocketFactory(create?: SocketFactory | null): () => void {
        const previous = factory;
        factory = create ?? undefined;
        return () => {
            factory = previous;
        };
    },

    defaultSocketFactory(host: string, port: number): GameSocket {
        const proxy = ConfigStore.get<string | undefined>('socketProxy', undefined);
        if (DesktopShellSocket.isSupported()) return new DesktopShellSocket(host, port);
        return new WebSocketConnection(host, port, proxy);
    },

    /** Sets the structure that reads packets with this id. */
    registerPacket(id: number, structure: Incoming<unknown> | undefined): void {
        if (!structure) {
            console.error(`registerPacket: Struct is undefined for id: 0x${id.toString(16)}`);
            return;
        }
        structure.id = id;
        PacketRegistry[id] = { name: structure.name, Struct: structure };
    },

    utils: {
        /** Writes a 32-bit address as text with dots, its lowest byte first. */
        longToIP: (ip: number): string => [ip, ip >>> 8, ip >>> 16, ip >>> 24].map((octet) => octet & 0xff).join('.'),
    },
};

installPacketVersions();
for (const [id, structure] of listIncoming()) NetworkManager.registerPacket(id, structure);
PACKETVER.register({ initLengths: (date) => void PacketLengthTable.init(date), parseCharInfo });
