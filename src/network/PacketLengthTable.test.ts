/*
 * Checks the lengths by which incoming bytes are cut into packets, for client dates before, within
 * and after the years that have tables. The tests share the module state of PacketLengthTable. A
 * test that changes the client date therefore awaits the pending load before it asks for a length,
 * because until then the lengths of the earlier date still answer.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { PACKETVER } from '../core/state/PACKETVER';
import type { GameSocket } from './GameSocket';
import { NetworkManager } from './NetworkManager';
import { PacketLengthTable } from './PacketLengthTable';
import { PacketRegistry } from './PacketRegistry';
import { PacketReader } from './packets/layout/PacketReader';
import type { Incoming } from './packets/layout/reply';
import { PACKET } from './packets/PACKET';

const { getPacketLength } = PacketLengthTable;

beforeEach(() => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
});

/**
 * Years are clamped to 2003 through 2025: date 0 gives 2003 and 20300101 gives 2025. The date in
 * quotes covers the parsing of text.
 */
const DATES = [
    { date: 0, year: 2003 },
    { date: 20_021_231, year: 2003 },
    { date: '20151104', year: 2015 },
    { date: 20_180_620, year: 2018 },
    { date: 20_300_101, year: 2025 },
];
for (const { date, year } of DATES) {
    test(`the client date ${date} uses the packet lengths of ${year}`, async () => {
        await PacketLengthTable.init(date);
        const { init } = await import(`../Packets/packets${year}_len_main.ts`);
        const expected: [string, number][] = Object.entries(init(Number(date)));
        expect(expected.map(([id]) => [id, getPacketLength(Number(id))])).toEqual(expected);
        // The two cart packets get -1 and 7 even where the year's table lacks them. An id that
        // nothing fills stays 0 in the table and comes back as false.
        expect([0x097f, 0x0980, 0xffff].map(getPacketLength)).toEqual([-1, 7, false]);
    });
}

/**
 * Reads the structure from a zero-filled packet, starting after the two id bytes. Whatever the
 * reader throws counts as too short.
 */
function fits(structure: Incoming<unknown>, length: number): boolean {
    const reader = new PacketReader(new ArrayBuffer(length));
    reader.offset = 2;
    try {
        reader.read(structure);
        return true;
    } catch {
        return false;
    }
}

test.each([20_031_223, 20_180_620, 20_181_121, 20_191_120, 20_230_101])(
    'no packet of %d is too short for its structure',
    async (date) => {
        PACKETVER.value = date;
        await PacketLengthTable.loading;
        const short = PacketRegistry.flatMap((entry, id) => {
            const length = getPacketLength(id);
            return !entry || !length || length < 0 || fits(entry.Struct, length) ? [] : `${entry.name}: ${length}`;
        });
        expect(short).toEqual([]);
    },
);

test('packets that arrive while the lengths are loading wait for them', async () => {
    const codes: number[] = [];
    const socket: GameSocket = { connected: true, send: () => {}, close: () => {} };
    NetworkManager.setSocketFactory(() => socket);
    NetworkManager.hookPacket(PACKET.SC.NOTIFY_BAN, ({ ErrorCode }) => codes.push(ErrorCode));
    PACKETVER.value = 20_180_620;
    NetworkManager.connect('localhost', 6900, () => {});
    socket.onComplete?.(true);
    // The six bytes hold two packets, 81 00 01 and 81 00 02, and are cut after the first byte of
    // the second.
    socket.onMessage?.(Uint8Array.of(0x81, 0, 1, 0x81));
    socket.onMessage?.(Uint8Array.of(0, 2));
    expect(codes).toEqual([]);
    // Callbacks on a promise run in the order in which they were added, so splitting that was put
    // off until this load happens before the test goes on.
    await PacketLengthTable.loading;
    expect(codes).toEqual([1, 2]);
});

test.each([
    [20_121_231, { pet: 35 }],
    [20_130_101, { pet: 37 }],
    [20_180_314, { pet: 37, friend: 11 }],
    [20_180_315, { pet: 37, friend: 35 }],
    [20_250_101, { pet: 37, friend: 35 }],
])("a pet's properties and a friend's login have their lengths at %i", async (date, lengths) => {
    PACKETVER.value = date;
    await PacketLengthTable.loading;
    // Rows without a friend length leave that value unchecked, since toMatchObject compares just
    // the listed properties.
    expect({ pet: getPacketLength(0x01a2), friend: getPacketLength(0x0206) }).toMatchObject(lengths);
});
