/*
 * Feeds one generated stream of 100,000 packets to two readers and compares their median times.
 * One is a plain loop over a DataView, the other the client's network manager, driven through a
 * fake socket whose handlers are called directly. The packet structures supply the ids and lengths
 * for the stream, the loop and the client alike. Both readers end in the same counting handler,
 * which shows at the end whether each packet arrived.
 */
import type { GameSocket } from '../src/network/GameSocket';
import { NetworkManager } from '../src/network/NetworkManager';
import { PacketLengthTable } from '../src/network/PacketLengthTable';
import { record } from '../src/network/packets/layout/record';
import { reply } from '../src/network/packets/layout/reply';

// Splits and reads a recorded stream of mixed packets, against a loop that reads the same fields by hand.

const PACKET_COUNT = 100_000;
const ROUNDS = 15;
const CHUNK_BYTES = 16_384;

/**
 * Seven bytes: 1 + 4 + 2. The step in readHotkeys must match.
 */
const HOTKEY = record((r) => ({ isSkill: r.i8(), ID: r.u32(), count: r.i16() }));

/**
 * Sizes include the two bytes of the id: 12 is 2 + 4 + 6. A size of -1 marks a packet that carries
 * its own length in the two bytes after the id. A structure added here also needs a share below
 * and a case in readByHand.
 */
const structures = [
    reply(0x0087, 12, (r) => ({ moveStartTime: r.u32(), MoveData: r.move6() })),
    reply(0x0086, 16, (r) => ({ GID: r.u32(), MoveData: r.move6(), moveStartTime: r.u32() })),
    reply(0x0080, 7, (r) => ({ GID: r.u32(), type: r.u8() })),
    reply(0x00b0, 8, (r) => ({ varID: r.u16(), count: r.i32() })),
    reply(0x02e1, 33, (r) => ({
        GID: r.u32(),
        targetGID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        damage: r.i32(),
        count: r.i16(),
        action: r.u8(),
        leftDamage: r.i32(),
    })),
    reply(0x0095, 30, (r) => ({ AID: r.u32(), CName: r.str(24) })),
    reply(0x008d, -1, (r) => ({ GID: r.u32(), msg: r.text() })),
    reply(0x0b20, 271, (r) => ({ rotate: r.u8(), tab: r.u16(), ShortCutKey: r.times(38, HOTKEY) })),
];
/** How often each of the packets above comes in the stream, in percent. */
const SHARES = [10, 30, 10, 20, 20, 5, 4, 1];

/**
 * Has a slot for every 16-bit id; 0 means that the id is not registered.
 */
const lengths = new Int32Array(0x10000);
for (const structure of structures) {
    lengths[structure.id] = structure.size as number;
    NetworkManager.registerPacket(structure.id, structure);
}
// Turns 0 into false but passes -1 on, since -1 is truthy.
PacketLengthTable.getPacketLength = (id) => lengths[id] || false;

function recordStream(): Uint8Array<ArrayBuffer> {
    const text = new TextEncoder().encode('Hello, Wyrmfall!');
    // The shares add up to 100, so this list has 100 places, each holding the index of a
    // structure.
    const kinds = SHARES.flatMap((share, kind) => Array<number>(share).fill(kind));
    const packets = Array.from({ length: PACKET_COUNT }, (_, i) => {
        // 37 shares no factor with 100, so every 100 packets visit each place once, in mixed
        // order. Packets 0, 1 and 2 take the places 0, 37 and 74, which hold the structures 0, 1
        // and 4.
        const { id, size } = structures[kinds[(i * 37) % 100]];
        // Each byte is filled with its own offset, wrapping to 0 at 256. The text has 16 bytes, so
        // a packet of variable length has 24.
        const bytes = Uint8Array.from({ length: size === -1 ? 8 + text.length : (size as number) }, (_, at) => at);
        const view = new DataView(bytes.buffer);
        view.setUint16(0, id, true);
        if (size === -1) view.setUint16(2, bytes.length, true);
        if (id === 0x008d) bytes.set(text, 8);
        // Clears the 24 bytes of the name first, so that the 16 bytes of text are followed by
        // zeros, where reading stops.
        if (id === 0x0095) bytes.fill(0, 6).set(text, 6);
        return bytes;
    });
    const stream = new Uint8Array(packets.reduce((sum, { length }) => sum + length, 0));
    let end = 0;
    for (const packet of packets) {
        stream.set(packet, end);
        end += packet.length;
    }
    return stream;
}

const decoder = new TextDecoder();

/**
 * Stops at the first zero byte, or takes the whole range if there is none.
 */
function readText(bytes: Uint8Array, start: number, end: number): string {
    const text = bytes.subarray(start, end);
    const zero = text.indexOf(0);
    return decoder.decode(zero < 0 ? text : text.subarray(0, zero));
}

/**
 * Unpacks 48 bits, high byte first: four numbers of 10 bits, then two of 4 bits. The third shift
 * leaves two bits of the first word, which become the top of the fourth number. The bytes 6 to 11
 * give 24, 112, 514, 266, 0 and 11.
 */
function readMove(view: DataView, at: number): number[] {
    const high = view.getUint32(at);
    const low = view.getUint16(at + 4);
    const toY = ((high & 3) << 8) | (low >> 8);
    return [high >>> 22, (high >>> 12) & 0x3ff, (high >>> 2) & 0x3ff, toY, (low >> 4) & 15, low & 15];
}

function readHotkeys(view: DataView, at: number): object[] {
    const keys: object[] = [];
    for (let key = at; keys.length < 38; key += 7) {
        keys.push({
            isSkill: view.getInt8(key),
            ID: view.getUint32(key + 1, true),
            count: view.getInt16(key + 5, true),
        });
    }
    return keys;
}

/**
 * The position is that of the packet's id, so fields start two bytes later. Any id without a case
 * is read as the packet with the hotkeys.
 */
function readByHand(view: DataView, bytes: Uint8Array, id: number, at: number, end: number): object {
    switch (id) {
        case 0x0087:
            return { moveStartTime: view.getUint32(at + 2, true), MoveData: readMove(view, at + 6) };
        case 0x0086:
            return {
                GID: view.getUint32(at + 2, true),
                MoveData: readMove(view, at + 6),
                moveStartTime: view.getUint32(at + 12, true),
            };
        case 0x0080:
            return { GID: view.getUint32(at + 2, true), type: view.getUint8(at + 6) };
        case 0x00b0:
            return { varID: view.getUint16(at + 2, true), count: view.getInt32(at + 4, true) };
        case 0x02e1:
            return {
                GID: view.getUint32(at + 2, true),
                targetGID: view.getUint32(at + 6, true),
                startTime: view.getUint32(at + 10, true),
                attackMT: view.getInt32(at + 14, true),
                attackedMT: view.getInt32(at + 18, true),
                damage: view.getInt32(at + 22, true),
                count: view.getInt16(at + 26, true),
                action: view.getUint8(at + 28),
                leftDamage: view.getInt32(at + 29, true),
            };
        case 0x0095:
            return { AID: view.getUint32(at + 2, true), CName: readText(bytes, at + 6, end) };
        case 0x008d:
            return { GID: view.getUint32(at + 4, true), msg: readText(bytes, at + 8, end) };
        default:
            return {
                rotate: view.getUint8(at + 2),
                tab: view.getUint16(at + 3, true),
                ShortCutKey: readHotkeys(view, at + 5),
            };
    }
}

let handled = 0;
const handle = () => {
    handled++;
};

function runByHand(bytes: Uint8Array<ArrayBuffer>): void {
    // Covers the buffer from its start, so the array passed in must not begin at an offset.
    const view = new DataView(bytes.buffer);
    for (let at = 0; at < bytes.length; ) {
        const id = view.getUint16(at, true);
        const known = lengths[id];
        const length = known < 0 ? view.getUint16(at + 2, true) : known;
        if (readByHand(view, bytes, id, at, at + length)) handle();
        // An unregistered id would have the length 0 and keep the loop in place forever, so the
        // stream may hold only the ids above.
        at += length;
    }
}

const socket: GameSocket = { connected: true, send: () => {}, close: () => {} };
NetworkManager.setSocketFactory(() => socket);
/**
 * Kept before the log is silenced, because the results are printed through it.
 */
const print = console.log;
// The log of received packets, which would be written line by line after the measurement, is turned off.
console.log = () => {};
NetworkManager.connect('localhost', 6900, () => {});
socket.onComplete?.(true);
for (const structure of structures) NetworkManager.hookPacket<unknown>(structure, handle);

/**
 * Passes the stream to the client in pieces. They are not copied, since that is the socket's work and not measured
 * here.
 */
function runClient(bytes: Uint8Array): void {
    // A piece may end in the middle of a packet, which the client then has to complete from the
    // next one. The stream has 2,007,000 bytes and so comes in 123 pieces.
    for (let at = 0; at < bytes.length; at += CHUNK_BYTES) socket.onMessage?.(bytes.subarray(at, at + CHUNK_BYTES));
}

function measure(run: () => void): number {
    const start = performance.now();
    run();
    return performance.now() - start;
}

const stream = recordStream();
/**
 * Both readers take turns within each round, so a slow spell of the machine tends to touch both.
 */
const ratios = Array.from({ length: ROUNDS }, () => {
    const byHand = measure(() => runByHand(stream));
    return { byHand, client: measure(() => runClient(stream)) };
});
/**
 * Sorting changes the array in place, which is harmless for the fresh ones passed in below. Of 15
 * values it takes index 7.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];
const byHand = median(ratios.map((round) => round.byHand));
const client = median(ratios.map((round) => round.client));
// Two readers, 15 rounds and 100,000 packets make 3,000,000 calls. A packet lost or handled twice
// would make the times incomparable.
if (handled !== 2 * ROUNDS * PACKET_COUNT) throw new Error(`${handled} packets were handled`);
print(`packet stream: ${(client / byHand).toFixed(2)} times the loop by hand (at most 3)`);
print(`${byHand.toFixed(1)} ms by hand, ${client.toFixed(1)} ms client`);
