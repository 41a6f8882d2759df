/*
 * Speaks the server's half of the WebSocket protocol on a socket that an HTTP upgrade request has
 * handed over. The constructor answers the handshake; after that, incoming chunks are collected,
 * cut into frames and unmasked, and the data frames are joined into messages for the callback.
 * Outgoing bytes leave as unmasked binary frames. Pings and close frames are answered here and
 * don't reach the callback.
 */
import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';

const KEY_SUFFIX = '258EAFA5-E914-47DA-95CA-C5AB0DC85B11';
const LAST_FRAME = 0x80;
const BINARY = 2;
const CLOSE = 8;
const PING = 9;
const PONG = 10;
/** Sizes that say that the length follows in 2 or in 8 bytes. */
const MEDIUM = 126;
const LONG = 127;
const LONGEST_PAYLOAD = 0xffff;

interface Frame {
    readonly isLast: boolean;
    readonly kind: number;
    readonly payload: Buffer;
    readonly end: number;
}

/** The first frame of the bytes, none while a part of it is missing. Browsers mask every frame. */
function readFrame(bytes: Buffer): Frame | undefined {
    if (bytes.length < 2) return undefined;
    const size = bytes[1] & 0x7f;
    const maskAt = size === LONG ? 10 : size === MEDIUM ? 4 : 2;
    const start = maskAt + 4;
    if (bytes.length < start) return undefined;
    // The long form has 8 length bytes from byte 2 on. readUIntBE takes at most 6 bytes, so the
    // lower 6 are read, from byte 4.
    const length = size === LONG ? bytes.readUIntBE(4, 6) : size === MEDIUM ? bytes.readUInt16BE(2) : size;
    const end = start + length;
    if (bytes.length < end) return undefined;
    // Unmasking writes in place, so it works on a copy and leaves the received bytes as they were.
    const payload = Buffer.from(bytes.subarray(start, end));
    for (let i = 0; i < payload.length; i++) payload[i] ^= bytes[maskAt + (i % 4)];
    return { isLast: bytes[0] >= LAST_FRAME, kind: bytes[0] & 0x0f, payload, end };
}

/** The server's end of a WebSocket. */
export class WebSocketPeer {
    private readonly socket: Duplex;
    private readonly onMessage: (message: Buffer) => void;
    private received: Buffer = Buffer.alloc(0);
    private parts: Buffer[] = [];

    constructor(request: IncomingMessage, socket: Duplex, head: Buffer, onMessage: (message: Buffer) => void) {
        this.socket = socket;
        this.onMessage = onMessage;
        const key = createHash('sha1').update(`${request.headers['sec-websocket-key']}${KEY_SUFFIX}`).digest('base64');
        const answer = ['HTTP/1.1 101 Switching Protocols', 'Upgrade: websocket', 'Connection: Upgrade'];
        socket.write([...answer, `Sec-WebSocket-Accept: ${key}`, '', ''].join('\r\n'));
        // Bytes that were read along with the upgrade request go back into the stream, so that
        // receive gets them first.
        socket.unshift(head);
        socket.on('data', (chunk: Buffer) => this.receive(chunk));
        socket.on('error', () => socket.destroy()); // a page that was closed
    }

    /** Sends the bytes, which more than one message may carry. */
    send(bytes: Uint8Array): void {
        // 70000 bytes leave as two messages, of 65535 and 4465 bytes. No frame needs the 8-byte
        // length, and empty input sends nothing.
        for (let start = 0; start < bytes.length; start += LONGEST_PAYLOAD) {
            this.write(BINARY, bytes.subarray(start, start + LONGEST_PAYLOAD));
        }
    }

    close(): void {
        this.write(CLOSE, new Uint8Array());
        this.socket.end();
    }

    private write(kind: number, payload: Uint8Array): void {
        if (!this.socket.writable) return;
        const { length } = payload;
        // A length of 300 becomes 126, 1, 44, as 1 * 256 + 44 = 300.
        const size = length < MEDIUM ? [length] : [MEDIUM, length >> 8, length & 0xff];
        this.socket.write(Buffer.concat([Buffer.of(LAST_FRAME | kind, ...size), payload]));
    }

    private receive(chunk: Buffer): void {
        this.received = Buffer.concat([this.received, chunk]);
        for (let frame = readFrame(this.received); frame; frame = readFrame(this.received)) {
            this.received = this.received.subarray(frame.end);
            this.take(frame);
        }
    }

    private take({ isLast, kind, payload }: Frame): void {
        if (kind === CLOSE) this.close();
        else if (kind === PING) this.write(PONG, payload);
        else if (kind <= BINARY) {
            // Continuation, text and binary frames are all gathered alike until one is marked as
            // last. A ping between two parts leaves the gathered ones untouched.
            this.parts.push(payload);
            if (isLast) this.onMessage(Buffer.concat(this.parts.splice(0)));
        }
    }
}
