/*
 * Sends a login and receives its answer with dumping switched on, then searches all printed lines
 * for the password and the authentication code. Both are looked for as text and as dumped bytes,
 * because the log prints a packet as an object and as hex.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { GameSocket } from './GameSocket';

afterEach(() => {
    globalThis.WOConfig = undefined;
    vi.restoreAllMocks();
});

/** The time for loading the modules again, which is slow on a busy machine. */
const START_UP_MS = 60_000;

/**
 * Matches the spacing and capitals of the dump. Letters have codes of two hex digits, so no
 * padding is needed.
 */
const hex = (text: string) => [...text].map((letter) => letter.charCodeAt(0).toString(16).toUpperCase()).join(' ');

test('logged packets show no secrets, neither as text nor as bytes', { timeout: START_UP_MS }, async () => {
    globalThis.WOConfig = { packetDump: true };
    // The log reads packetDump once, when its module loads, so the modules must be imported afresh
    // after the setting is made.
    vi.resetModules();
    const { NetworkManager } = await import('./NetworkManager');
    const { PACKET } = await import('./packets/PACKET');
    const { PacketLengthTable } = await import('./PacketLengthTable');
    vi.spyOn(PacketLengthTable, 'getPacketLength').mockReturnValue(-1);
    const lines: string[] = [];
    const log = vi.spyOn(console, 'log').mockImplementation((...parts) => {
        lines.push(parts.map((part) => (typeof part === 'string' ? part : JSON.stringify(part))).join(' '));
    });
    const socket: GameSocket = { connected: true, send: () => {}, close: () => {} };
    NetworkManager.setSocketFactory(() => socket);
    NetworkManager.connect('localhost', 6900, () => {});
    socket.onComplete?.(true);

    const login = new PACKET.CA.LOGIN();
    Object.assign(login, { ID: 'player', Passwd: 'opensesame' });
    NetworkManager.sendPacket(login);
    // The answer to an accepted login, with the authentication code 0x44434241 ("ABCD").
    const accepted = new Uint8Array(47);
    // Id 0x0069, then length 47 (2F 00), then the code with its lowest byte first.
    accepted.set([0x69, 0, 47, 0, 0x41, 0x42, 0x43, 0x44]);
    socket.onMessage?.(accepted);
    // Received packets are printed later, in idle time, hence the polling.
    await expect.poll(() => lines.join('\n')).toContain('AC.ACCEPT_LOGIN');
    log.mockRestore();

    const printed = lines.join('\n');
    expect(printed).toContain(hex('player'));
    expect(printed).not.toContain('opensesame');
    expect(printed).not.toContain(hex('opensesame'));
    expect(printed).toContain('69 00 2F 00 00 00 00 00');
    expect(printed).not.toContain(String(0x44434241));
});
