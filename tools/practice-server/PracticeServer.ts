import { once } from 'node:events';
import { createServer as createWebServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { type AddressInfo, createServer as createTcpServer, type Server, type Socket } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';
import { Connection, type Line } from './Connection';
import { accountRequests } from './entrance/accountRequests';
import { characterRequests } from './entrance/characterRequests';
import { feeds, LUMP_MS } from './feeds';
import { type Direction, Mishaps } from './Mishaps';
import { RequestReader } from './RequestReader';
import type { Answers, RequestRow } from './Subject';
import { serveWebPath } from './serveWebPath';
import { DEFAULT_SETTINGS, LOCALHOST, PORTS, type PracticeSettings, type Role } from './settings';
import { subjectsAt } from './subjectsAt';
import type { Player } from './world/Player';
import { World } from './world/World';

const HOST = LOCALHOST.join('.');
const ROLES = Object.keys(PORTS) as Role[];
const REQUESTS_KEPT = 2000;

const hex = (id: number) => `0x${id.toString(16).padStart(4, '0')}`;

interface Received {
    readonly id: number;
    readonly size: number;
    readonly bytes: Buffer;
    readonly player?: Player;
}

/** The account server, the character server and two map servers, each by WebSocket and by TCP. */
export class PracticeServer {
    readonly world: World;
    readonly mishaps: Mishaps;
    readonly tcpPorts: Record<Role, number> = { ...PORTS };
    private readonly web = createWebServer((request, response) =>
        this.serveWeb(request, response, () => response.writeHead(404).end()),
    );
    private readonly listeners: Server[] = [this.web];
    private readonly connections = new Set<Connection>();
    private readonly log: Received[] = [];
    private readonly standIns: RequestRow<Player>[] = [];

    constructor(settings: Partial<PracticeSettings> = {}) {
        this.world = new World({ ...DEFAULT_SETTINGS, ...settings });
        this.mishaps = new Mishaps(this.world);
        for (const subject of subjectsAt(this.world.settings.clientDate)) this.world.use(subject);
        const sockets = new WebSocketServer({ noServer: true });
        this.web.on('upgrade', (request, socket, head) => {
            // The path ends with the host and port that the client wants.
            const role = ROLES.find((known) => request.url?.endsWith(`:${PORTS[known]}`));
            if (role) sockets.handleUpgrade(request, socket, head, (opened) => this.takeWebSocket(role, opened));
            else socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
        });
    }

    /**
     * Starts all servers and returns the address for the client's `socketProxy`. With a port for that, the TCP servers
     * use their usual ports. Without one, all use any free ports.
     */
    async listen(port = 0): Promise<string> {
        const open = async (listener: Server, wanted: number) => {
            await once(listener.listen(wanted, HOST), 'listening');
            return (listener.address() as AddressInfo).port;
        };
        for (const role of ROLES) {
            const listener = createTcpServer({ noDelay: true }, (socket) => this.takeTcpSocket(role, socket));
            this.listeners.push(listener);
            this.tcpPorts[role] = await open(listener, port && PORTS[role]);
        }
        return `ws://${HOST}:${await open(this.web, port)}`;
    }

    async close(): Promise<void> {
        this.world.stop();
        for (const connection of this.connections) connection.cut();
        this.web.closeAllConnections();
        await Promise.all(this.listeners.map((listener) => new Promise((closed) => listener.close(closed))));
    }

    /** Answers the subjects' web addresses, and leaves all others to `next`. */
    serveWeb(request: IncomingMessage, response: ServerResponse, next: () => void): void {
        const [path] = (request.url ?? '').split('?');
        const [, answer] =
            this.world.answers
                .flatMap(({ paths }) => Object.entries(paths ?? {}))
                .find(([known]) => (known.endsWith('/') ? path.startsWith(known) : path === known)) ?? [];
        if (!answer) {
            next();
            return;
        }
        serveWebPath(answer, request, response).catch((error) => {
            this.world.reportFault(path, error);
            response.writeHead(500).end();
        });
    }

    /** Sets the answer to a request. It replaces the answers of all subjects. */
    answer(...row: RequestRow<Player>): void {
        this.standIns.unshift(row);
    }

    /** The requests of an id that have come, from anybody or from one player. */
    received(id: number, from?: Player): RequestReader[] {
        return this.log
            .filter((request) => request.id === id && (!from || request.player === from))
            .map(({ bytes, size }) => new RequestReader(bytes, size));
    }

    private takeWebSocket(role: Role, socket: WebSocket): void {
        const { connection, receive } = this.connect(role, {
            portOf: (wanted) => PORTS[wanted],
            write: (bytes) => socket.send(bytes),
            end: () => socket.close(),
            destroy: () => socket.terminate(),
        });
        socket.on('message', (message: Buffer) => {
            // The client sends only whole requests in a message, so no bytes may be left over.
            if (receive(message) === 0) return;
            this.world.settings.report(`${role}: a message of ${message.length} bytes ends inside a request`);
            connection.cut();
        });
        socket.on('error', () => connection.cut());
        socket.on('close', () => connection.closed.emit());
    }

    private takeTcpSocket(role: Role, socket: Socket): void {
        const { connection, receive } = this.connect(role, {
            portOf: (wanted) => this.tcpPorts[wanted],
            write: (bytes) => socket.writable && socket.write(bytes),
            end: () => socket.end(),
            destroy: () => socket.destroy(),
        });
        socket.on('data', receive);
        socket.on('error', () => connection.cut()); // the client is gone
        socket.on('close', () => connection.closed.emit());
    }

    /** `receive` answers the requests that some bytes complete, and tells how many bytes wait for their rest. */
    private connect(role: Role, line: Line) {
        const { world } = this;
        const carry = (direction: Direction, bytes: Uint8Array, deliver: (carried: Uint8Array) => void) => {
            if (connection.isCut) return;
            const breaksAt = this.mishaps.findBreak(direction, bytes.length);
            if (breaksAt !== 0) deliver(bytes.subarray(0, breaksAt));
            if (breaksAt !== undefined) connection.cut();
        };
        const feed = feeds[world.settings.feed]((bytes) => carry('answers', bytes, line.write));
        const connection: Connection = new Connection(role, {
            ...line,
            write: (bytes) => this.mishaps.pass(bytes, () => feed(bytes)),
            end: () => world.after(LUMP_MS, line.end),
        });
        this.connections.add(connection);
        connection.closed.on(() => this.connections.delete(connection));
        const entrance = { account: accountRequests, character: characterRequests, map: null, otherMap: null }[role];
        const ownRows = entrance?.(world, connection);
        let rest = Buffer.alloc(0);
        const answer = (bytes: Uint8Array) => {
            rest = Buffer.concat([rest, bytes]);
            while (rest.length >= 2) {
                const id = rest.readUInt16LE();
                const rows = ownRows?.filter(([known]) => known === id) ?? this.findMapRows(id, connection);
                const taken = this.take(rest, rows, connection);
                if (taken === 0) break;
                rest = rest.subarray(taken);
            }
        };
        const receive = (bytes: Buffer): number => {
            carry('requests', bytes, answer);
            return connection.isCut ? 0 : rest.length;
        };
        return { connection, receive };
    }

    private findMapRows(id: number, { player }: Connection): RequestRow<Connection>[] {
        const collect = <Asker>(table: (answers: Answers) => readonly RequestRow<Asker>[] | undefined) =>
            this.world.answers.flatMap((answers) => table(answers) ?? []).filter(([known]) => known === id);
        const standIn = this.standIns.find(([known]) => known === id);
        const requests = standIn ? [standIn] : collect(({ requests }) => requests);
        return [
            ...(player ? [] : collect(({ entries }) => entries)),
            // Requests that arrive after the character has left are ignored.
            ...requests.map(
                ([, size, answer]): RequestRow<Connection> => [id, size, (_, r) => player && answer(player, r)],
            ),
        ];
    }

    /** Answers the request at the start of the bytes and tells its length, 0 while a part of it is missing. */
    private take(bytes: Buffer, rows: readonly RequestRow<Connection>[], connection: Connection): number {
        const id = bytes.readUInt16LE();
        const { role, player } = connection;
        // The length of an unknown request is unknown, so all bytes that came with it are skipped. The client can play
        // on.
        const size = rows[0]?.[1] ?? bytes.length;
        if (size === -1 && bytes.length < 4) return 0;
        const length = size === -1 ? Math.max(4, bytes.readUInt16LE(2)) : size;
        if (bytes.length < length) return 0;
        const request = bytes.subarray(0, length);
        if (this.log.push({ id, size, bytes: request, player }) > REQUESTS_KEPT) this.log.shift();
        if (rows.length === 0) this.world.settings.report(`${role}: ${hex(id)} with ${length} bytes is unknown`);
        try {
            for (const [, , answer] of rows) answer(connection, new RequestReader(request, size));
        } catch (error) {
            this.world.reportFault(`${role}: ${hex(id)}`, error);
        }
        return length;
    }
}
