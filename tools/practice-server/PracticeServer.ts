import { once } from 'node:events';
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { AccountSession } from './AccountSession';
import { CharacterSession } from './CharacterSession';
import { type Feed, feeds } from './feeds';
import { MapSession } from './MapSession';
import { type ClientDate, LOCALHOST, PORTS, PracticeGame } from './PracticeGame';
import { RequestReader } from './RequestReader';
import type { Request, ServerSessionClass } from './ServerSession';
import { WebSocketPeer } from './WebSocketPeer';

export interface PracticeOptions {
    readonly clientDate: ClientDate;
    readonly feed: Feed;
    /** Takes a line for every request that a server doesn't know or that has the wrong length. */
    report(line: string): void;
}

const SESSIONS = new Map<number, ServerSessionClass>([
    [PORTS.account, AccountSession],
    [PORTS.character, CharacterSession],
    [PORTS.map, MapSession],
]);

/** Answers a message, which holds one request. An unknown one is passed over, so that a newer client can play on. */
function answer(requests: readonly Request[], message: Buffer, report: (line: string) => void): void {
    const id = message.readUInt16LE(0);
    const found = requests.find(([known]) => known === id);
    if (!found) {
        report(`0x${id.toString(16)} with ${message.length} bytes is unknown`);
        return;
    }
    const [, size, reply] = found;
    const expected = size === -1 ? message.readUInt16LE(2) : size;
    if (message.length !== expected) {
        throw new Error(`0x${id.toString(16)} has ${message.length} bytes instead of ${expected}`);
    }
    reply(new RequestReader(message));
}

/** Plays the account, character and map server on one port. Clients reach them as through a socket proxy. */
export class PracticeServer {
    readonly game: PracticeGame;
    private readonly options: PracticeOptions;
    private readonly http = createServer((_, response) => response.writeHead(426).end());
    private readonly sockets = new Set<Duplex>();

    constructor(options: PracticeOptions) {
        this.options = options;
        this.game = new PracticeGame(options.clientDate);
        this.http.on('upgrade', (request, socket, head) => this.connect(request, socket, head));
    }

    /** Starts on a port, on any free one without it, and gives the address for the client's `socketProxy`. */
    async listen(port = 0): Promise<string> {
        const host = LOCALHOST.join('.');
        this.http.listen(port, host);
        await once(this.http, 'listening');
        return `ws://${host}:${(this.http.address() as AddressInfo).port}`;
    }

    async close(): Promise<void> {
        for (const socket of this.sockets) socket.destroy();
        this.http.close();
        await once(this.http, 'close');
    }

    /** The path ends with the host and port that the client wants. */
    private connect(request: IncomingMessage, socket: Duplex, head: Buffer): void {
        const port = Number(request.url?.split(':').at(-1));
        const Session = SESSIONS.get(port);
        if (!Session) {
            socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
            return;
        }
        const report = (line: string) => this.options.report(`${Session.name}: ${line}`);
        const peer = new WebSocketPeer(request, socket, head, (message) => {
            try {
                answer(session.requests, message, report);
            } catch (error) {
                report((error as Error).message);
                peer.close();
            }
        });
        const feed = feeds[this.options.feed]((bytes) => peer.send(bytes));
        const session = new Session(this.game, (packet) => feed(packet.finish()));
        this.sockets.add(socket);
        socket.on('close', () => {
            this.sockets.delete(socket);
            session.leave?.();
        });
    }
}
