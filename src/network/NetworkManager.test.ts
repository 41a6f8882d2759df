import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { ConfigStore } from '../core/state/ConfigStore';
import { errorBox } from './errorBox';
import type { GameSocket } from './GameSocket';
import { NetworkManager } from './NetworkManager';
import { PacketLengthTable } from './PacketLengthTable';
import { reply } from './packets/layout/reply';
import { PACKET } from './packets/PACKET';

const { AC, CA, HC, SC } = PACKET;

const LENGTHS: Record<number, number> = { 129: 3, 497: -1, 112: 3, 4095: 6 };
const BAN = (code: number) => [0x81, 0, code];
const NOTICE = (text: string) => [0xf1, 1, 4 + text.length, 0, ...new TextEncoder().encode(text)];

class FakeSocket implements GameSocket {
    connected = false;
    isZone = false;
    onComplete?: (success: boolean) => void;
    onMessage?: (data: ArrayBuffer | Uint8Array) => void;
    onClose?: () => void;
    readonly sent: number[][] = [];

    complete(success = true): void {
        this.connected = success;
        this.onComplete?.(success);
    }

    receive(...bytes: number[]): void {
        this.onMessage?.(Uint8Array.from(bytes));
    }

    send(data: ArrayBuffer | Uint8Array): void {
        this.sent.push([...new Uint8Array(data as ArrayBuffer)]);
    }

    close(): void {
        this.connected = false;
        this.onClose?.();
    }
}

let sockets: FakeSocket[];
let received: unknown[];

function connect(isZone = false): FakeSocket {
    NetworkManager.connect('10.0.0.5', 6900, () => {}, isZone);
    const socket = sockets[sockets.length - 1];
    socket.complete();
    return socket;
}

beforeEach(() => {
    sockets = [];
    received = [];
    for (const method of ['log', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
    vi.spyOn(PacketLengthTable, 'getPacketLength').mockImplementation((id) => LENGTHS[id] ?? false);
    vi.spyOn(errorBox, 'show').mockImplementation(() => {});
    NetworkManager.setSocketFactory(() => {
        sockets.push(new FakeSocket());
        return sockets[sockets.length - 1];
    });
    NetworkManager.hookPacket(SC.NOTIFY_BAN, ({ ErrorCode }) => received.push(ErrorCode));
    NetworkManager.hookPacket(AC.NOTIFY_ERROR, ({ msg }) => received.push(msg));
});

afterEach(() => {
    NetworkManager.close();
    NetworkManager.onDisconnect = undefined;
    ConfigStore.set('packetKeys', undefined);
    vi.restoreAllMocks();
    vi.useRealTimers();
});

test('packets are the same however their bytes are split on the way', () => {
    const bytes = [...BAN(1), ...NOTICE('closing soon'), 0xff, 0x0f, 1, 2, 3, 4, ...BAN(2), ...NOTICE(''), ...BAN(3)];
    const expected = [1, 'closing soon', 2, '', 3];
    for (const size of [1, 2, 5, bytes.length]) {
        received = [];
        const socket = connect();
        for (let i = 0; i < bytes.length; i += size) socket.receive(...bytes.slice(i, i + size));
        expect(received).toEqual(expected);
    }
});

test('each connection splits its own bytes', () => {
    const old = connect();
    old.receive(...BAN(1).slice(0, 2));
    const current = connect();
    current.receive(...BAN(2));
    old.receive(3);
    expect(received).toEqual([2, 3]);
});

test('a packet with an unknown length takes all bytes that have arrived', () => {
    connect().receive(0x88, 0x08, ...BAN(1));
    expect(received).toEqual([]);
});

test('a packet that is too short is reported by name, and does not damage the next one', async () => {
    const structure = reply(0x0fff, 6, (r) => ({ kind: r.u8(), amount: r.u32() }));
    NetworkManager.registerPacket(0x0fff, { ...structure, name: 'ZC.GIFT' });
    expect(() => connect().receive(...BAN(1), 0xff, 0x0f, 1, 2, 3, 4, ...BAN(2))).toThrow(
        'ZC.GIFT (0x0fff, 6 bytes) - 4 bytes expected at offset 3, found 3',
    );
    await expect.poll(() => received).toEqual([1, 2]);
});

test('a packet is handled before the next one is read, and an error in a handler loses none of the next packets', async () => {
    const socket = connect();
    NetworkManager.hookPacket(HC.REFUSE_DELETECHAR, () => {
        throw new Error('broken handler');
    });
    expect(() => socket.receive(...BAN(1), 0x70, 0, 0, ...BAN(2))).toThrow('broken handler');
    expect(received).toEqual([1]);
    await Promise.resolve();
    expect(received).toEqual([1, 2]);
    socket.receive(...BAN(3));
    expect(received).toEqual([1, 2, 3]);
});

test('closing the connection in a handler drops the next packets', () => {
    const socket = connect();
    NetworkManager.hookPacket(HC.REFUSE_DELETECHAR, () => NetworkManager.close());
    socket.receive(0x70, 0, 0, ...BAN(1));
    NetworkManager.sendPacket(new CA.REQ_HASH());
    expect(received).toEqual([]);
    expect(socket.sent).toEqual([]);
    expect(errorBox.show).not.toHaveBeenCalled();
});

test('a raw read waits for all its bytes and happens once', () => {
    const socket = connect();
    NetworkManager.read((reader) => received.push(reader.readUInt()));
    socket.receive(0x11, 0x22);
    socket.receive(0x33, 0, ...BAN(1));
    socket.receive(...BAN(2));
    expect(received).toEqual([0x332211, 1, 2]);
});

test('only the loss of the active connection is reported', () => {
    const old = connect();
    const active = connect();
    old.close();
    expect(errorBox.show).not.toHaveBeenCalled();
    active.close();
    expect(errorBox.show).toHaveBeenCalledWith('Disconnected from Server.');
    const onDisconnect = vi.fn();
    NetworkManager.onDisconnect = onDisconnect;
    connect().close();
    expect(onDisconnect).toHaveBeenCalledOnce();
    expect(errorBox.show).toHaveBeenCalledOnce();
});

describe('a connection that is still opening', () => {
    test.each([
        ['called off', (callOff: () => void) => callOff()],
        ['closed with the others', () => NetworkManager.close()],
        ['left with a lost one', () => sockets[0].close()],
    ])('does nothing more after it was %s', (_name, leave) => {
        connect();
        const callback = vi.fn();
        const callOff = NetworkManager.connect('10.0.0.6', 6900, callback);
        leave(callOff);
        const next = connect();
        sockets[1].complete();
        sockets[1].receive(...BAN(1));
        NetworkManager.sendPacket(new CA.REQ_HASH());
        expect([callback.mock.calls, received, sockets[1].connected]).toEqual([[], [], false]);
        expect([next.connected, next.sent]).toEqual([true, [[0xdb, 0x01]]]);
    });

    test("survives the end of the last map server's connection, and replaces it", () => {
        const callback = vi.fn();
        for (const host of ['10.0.0.6', '10.0.0.7']) {
            NetworkManager.connect(host, 5121, callback, true);
            sockets[0].complete();
        }
        sockets[0].close();
        sockets[1].complete();
        NetworkManager.sendPacket(new CA.REQ_HASH());
        expect([callback.mock.calls.length, sockets[1].sent.length]).toEqual([2, 1]);
        expect(errorBox.show).not.toHaveBeenCalled();
        sockets[1].close();
        expect(errorBox.show).toHaveBeenCalledOnce();
    });

    test('can be given up only until it is open', () => {
        const callOff = NetworkManager.connect('10.0.0.6', 6900, () => {});
        sockets[0].complete();
        callOff();
        expect(sockets[0].connected).toBe(true);
    });
});

test('closing ends the older connections too', () => {
    const all = [connect(), connect()];
    NetworkManager.close();
    expect(all.map(({ connected }) => connected)).toEqual([false, false]);
});

test('a failed connection leaves the active one in use', () => {
    const active = connect();
    const callback = vi.fn();
    NetworkManager.connect('10.0.0.6', 6900, callback);
    sockets[1].complete(false);
    NetworkManager.sendPacket(new CA.REQ_HASH());
    expect(callback).toHaveBeenCalledWith(false);
    expect(active.sent).toEqual([[0xdb, 0x01]]);
});

test('the ping closes the older connections, and ends when its own connection is closed', () => {
    vi.useFakeTimers();
    const [first, second, active] = [connect(), connect(), connect()];
    const ping = vi.fn();
    NetworkManager.setPing(ping);
    expect([first, second, active].map(({ connected }) => connected)).toEqual([false, false, true]);
    vi.advanceTimersByTime(20_000);
    expect(ping).toHaveBeenCalledTimes(2);
    NetworkManager.close();
    vi.advanceTimersByTime(20_000);
    expect(ping).toHaveBeenCalledTimes(2);
});

test('packet ids are masked only on connections to map servers, and each request uses the next mask', () => {
    ConfigStore.set('packetKeys', [0x10000, 1, 0x20000]);
    const send = (socket: FakeSocket) => {
        NetworkManager.sendPacket(new CA.REQ_HASH());
        NetworkManager.sendPacket(new CA.REQ_HASH());
        return socket.sent.map(([low, high]) => low | (high << 8));
    };
    expect(send(connect(true))).toEqual([0x01db ^ 3, 0x01db ^ 5]);
    expect(send(connect())).toEqual([0x01db, 0x01db]);
});

test.each([true, 20_180_314])('packetKeys as %s mask nothing while no keys are known, and the log says so', (value) => {
    ConfigStore.set('packetKeys', value);
    const socket = connect(true);
    NetworkManager.sendPacket(new CA.REQ_HASH());
    expect(socket.sent[0].slice(0, 2)).toEqual([0xdb, 0x01]);
    expect(console.error).toHaveBeenCalledWith(expect.stringContaining('packetKeys'));
});

test('setting a handler for a packet that never arrives throws an error', () => {
    expect(() => NetworkManager.hookPacket(CA.LOGIN, () => {})).toThrow('Packet not yet register "CA.LOGIN"');
    expect(() => NetworkManager.hookPacket(reply(0x7fff, 2), () => {})).toThrow('Packet not yet register');
    expect(() => NetworkManager.hookPacket(undefined as never, () => {})).toThrow('Invalid packet structure');
});

test('an address packed into a number', () => {
    expect(NetworkManager.utils.longToIP(10 + 200 * 2 ** 24)).toBe('10.0.0.200');
});
