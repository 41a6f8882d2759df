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

/** A request that can be sent: anything that builds a whole packet. */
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

/** A connection that opens later than this is closed at once, and nobody hears of it. */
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
    // A map server that has handed the player over may hang up before the next one answers.
    if (socket.isZone && [...opening].some(({ isZone }) => isZone)) {
        active = undefined;
        end(socket);
        return;
    }
    console.warn('[Network] Disconnect from server');
    // What follows leads out of the game, so nothing that is still opening may lead back in.
    NetworkManager.close();
    const text = `Disconnected from Server.${reason ? `\n(${reason})` : ''}`;
    if (NetworkManager.onDisconnect) NetworkManager.onDisconnect(text);
    else errorBox.show(text);
}

/** The client's connection to the game's servers. One connection is active; requests go through it. */
export const NetworkManager = {
    /** Called when the active connection is lost, in place of the error box, whose text it is given. */
    onDisconnect: undefined as ((text: string) => void) | undefined,

    /** Tells that the connection goes on after a loss: no request of before is answered any more. */
    onResumed: resumed.on,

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

    /** Starts the ping of the active connection and closes the older ones. */
    setPing(callback: () => void): void {
        if (!active) return;
        clearInterval(active.ping);
        active.ping = setInterval(callback, PING_INTERVAL_MS);
        for (const socket of sockets.filter((other) => other !== active)) end(socket);
    },

    /** Opens a connection, and returns the way to call it off while it is opening. */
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

    /** Makes `callback` the handler of a structure's packets, in place of an earlier one. */
    hookPacket<T>(structure: Incoming<T>, callback: (packet: T) => void): void {
        if (!structure) {
            throw new Error(`NetworkManager::HookPacket() - Invalid packet structure "${JSON.stringify(structure)}"`);
        }
        const entry = structure.id === undefined ? undefined : PacketRegistry[structure.id];
        if (!entry) throw new Error(`NetworkManager::HookPacket() - Packet not yet register "${structure.name}"`);
        entry.callback = callback as (packet: unknown) => void;
    },

    /** Ends the active connection and the older ones, and calls off what is still opening. */
    close(): void {
        // First, so that a socket that reports its end at once doesn't count as lost.
        active = undefined;
        PACKETCRYPT.reset();
        for (const socket of [...opening]) callOff(socket);
        for (const socket of [...sockets]) end(socket);
    },

    /** Reads raw bytes ahead of the next packet. `callback` runs again from its start when they haven't all come yet. */
    read(callback: (reader: BinaryReader) => void): void {
        if (active) streams.get(active)?.readRaw(callback);
    },

    /** Forgets the beginning of a packet whose rest will never come, and tells how many bytes that were. */
    dropUnfinishedPacket(): number {
        const stream = active && streams.get(active);
        const dropped = stream?.pendingBytes ?? 0;
        stream?.clear();
        return dropped;
    },

    /** Installs what makes the sockets of later connections, none the default; returns the way to put back the last. */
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

    /** Makes `structure` read the packets of an id. */
    registerPacket(id: number, structure: Incoming<unknown> | undefined): void {
        if (!structure) {
            console.error(`registerPacket: Struct is undefined for id: 0x${id.toString(16)}`);
            return;
        }
        structure.id = id;
        PacketRegistry[id] = { name: structure.name, Struct: structure };
    },

    utils: {
        /** A 32-bit address as dotted text, its lowest byte first. */
        longToIP: (ip: number): string => [ip, ip >>> 8, ip >>> 16, ip >>> 24].map((octet) => octet & 0xff).join('.'),
    },
};

installPacketVersions();
for (const [id, structure] of listIncoming()) NetworkManager.registerPacket(id, structure);
PACKETVER.register({ initLengths: (date) => void PacketLengthTable.init(date), parseCharInfo });
