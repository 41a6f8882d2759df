/*
 * Plays the client's side of login, character select and map entry against a practice server, over
 * raw TCP. The helpers build on each other: play calls logIn and then enter, and each step carries
 * the auth code or port from one answer into the next connection. Arriving bytes gather in one
 * buffer, which next cuts into packets before it hands out the one asked for. The cutting relies
 * on the packet length table, so open loads that before it connects.
 */
import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { expect, vi } from 'vitest';
import { PacketLengthTable } from '../../src/network/PacketLengthTable';
import '../../src/network/NetworkManager';
import { type PacketWriter, packet } from './PacketWriter';
import type { PracticeServer } from './PracticeServer';
import { RequestReader } from './RequestReader';
import { CLIENT_DATES } from './settings';

const RECOVERY_CREDENTIAL = 0x0cf2;
const PATIENCE = { timeout: 30_000, interval: 10 };

/**
 * A client of raw bytes over TCP. It splits the answers by the real client's packet lengths, and fails if they don't
 * fit.
 */
export class TestClient {
    isClosed = false;
    private readonly socket: Socket;
    private readonly packets: { id: number; reader: RequestReader }[] = [];
    private pending: Buffer = Buffer.alloc(0);

    private constructor(port: number, leadingBytes: number) {
        let toSkip = leadingBytes;
        this.socket = connect({ port, host: '127.0.0.1', noDelay: true });
        this.socket.on('data', (chunk: Buffer) => {
            // The first leadingBytes bytes belong to no packet and are dropped, even if they come
            // in pieces. With 4 to skip, a chunk of 3 bytes adds nothing and leaves 1, which the
            // next chunk loses from its front.
            this.pending = Buffer.concat([this.pending, chunk.subarray(toSkip)]);
            toSkip = Math.max(0, toSkip - chunk.length);
        });
        this.socket.on('error', () => this.socket.destroy()); // the server has cut the line
        this.socket.on('close', () => {
            this.isClosed = true;
        });
    }

    static async open(port: number, leadingBytes = 0): Promise<TestClient> {
        await PacketLengthTable.init(CLIENT_DATES[0]);
        const client = new TestClient(port, leadingBytes);
        await once(client.socket, 'connect');
        return client;
    }

    /** Logs an account in and stands at its character select. */
    static async logIn(server: PracticeServer, user: string): Promise<TestClient> {
        const account = server.world.accounts.find(({ settings }) => settings.user === user)!;
        const first = await TestClient.open(server.tcpPorts.account);
        first.send(packet(0x0064, 55).u32(55).text(user, 24).text(account.settings.password, 24).u8(1));
        const accepted = await first.next(0x0ac4);
        const authCode = accepted.u32();
        // The port lies 60 bytes after the auth code: 4 account id, 4 level, 30 last login, 1 sex,
        // 17 web token and 4 address. The 4 leading bytes are the account id that the character
        // server sends ahead of its packets.
        const client = await TestClient.open(accepted.skip(60).u16(), 4);
        client.send(packet(0x0065, 17).u32(account.id).u32(authCode).zeros(7));
        await client.next(0x09a0);
        return client.send(packet(0x09a1, 2));
    }

    /** Brings a character onto its map. */
    static async play(server: PracticeServer, name: string): Promise<TestClient> {
        const { account, slot } = server.world.player(name);
        const select = await TestClient.logIn(server, account.settings.user);
        const announced = await select.send(packet(0x0066, 3).u8(slot)).next(0x0ac5);
        // The 24 bytes passed over are the character id (4), the map name (16) and the address
        // (4).
        return TestClient.enter(server, name, announced.skip(24).u16());
    }

    static async enter(server: PracticeServer, name: string, port: number): Promise<TestClient> {
        const { account, characterId } = server.world.player(name);
        const client = await TestClient.open(port);
        // The account must have logged in before, because the auth code is taken from its login.
        client.send(packet(0x0436, 23).u32(account.id).u32(characterId).u32(account.login!.authCode).zeros(9));
        await client.next(0x02eb);
        await client.send(packet(0x007d, 2)).next(0x00bd);
        return client;
    }

    send(request: PacketWriter): this {
        this.socket.write(request.finish());
        return this;
    }

    /** Returns the first packet with this id that was not returned before. */
    next(id: number): Promise<RequestReader> {
        return vi.waitFor(() => {
            this.cutPending();
            // A failed expect makes waitFor try again every 10 ms, for up to 30 seconds. Packets
            // with other ids stay in the list, so they can be asked for later in another order.
            const at = this.packets.findIndex((known) => known.id === id);
            expect(at, `packet 0x${id.toString(16)}`).not.toBe(-1);
            return this.packets.splice(at, 1)[0].reader;
        }, PATIENCE);
    }

    private cutPending(): void {
        while (this.pending.length >= 2) {
            const id = this.pending.readUInt16LE();
            const size = id === RECOVERY_CREDENTIAL ? -1 : PacketLengthTable.getPacketLength(id);
            if (!size) throw new Error(`The client has no length for 0x${id.toString(16)}`);
            // A size of -1 means that bytes 2 and 3 hold the length of the whole packet, so 4
            // bytes must have come before it can be read.
            if (size === -1 && this.pending.length < 4) return;
            const length = size === -1 ? this.pending.readUInt16LE(2) : size;
            if (this.pending.length < length) return;
            this.packets.push({ id, reader: new RequestReader(this.pending.subarray(0, length), size) });
            this.pending = this.pending.subarray(length);
        }
    }
}
