import { Emitter } from '../../src/core/Emitter';
import type { ByteWriter } from '../sample-game/writers/ByteWriter';
import type { PacketWriter } from './PacketWriter';
import { LOCALHOST, type Role } from './settings';
import type { Player } from './world/Player';

/** A packet, or any bytes. */
export type Sendable = ByteWriter | Uint8Array;

/** A WebSocket or a TCP socket. */
export interface Line {
    /** The port under which a client on this kind of line finds a server. */
    portOf(role: Role): number;
    write(bytes: Uint8Array): void;
    /** Closes the line after everything was written. */
    end(): void;
    destroy(): void;
}

/** One client's connection to one of the servers. */
export class Connection {
    readonly role: Role;
    readonly closed = new Emitter<[]>();
    /** The character that is played over this connection. */
    player?: Player;
    /** Whether the line was cut. This is set at once, while `closed` fires a little later. */
    isCut = false;
    private readonly line: Line;

    constructor(role: Role, line: Line) {
        this.role = role;
        this.line = line;
    }

    send(...packets: readonly Sendable[]): void {
        for (const packet of packets) this.line.write(packet instanceof Uint8Array ? packet : packet.finish());
    }

    /** Adds the address and port of a server to a packet. */
    writeAddress(w: PacketWriter, role: Role): PacketWriter {
        return w.bytes(LOCALHOST).u16(this.line.portOf(role));
    }

    /** Adds the address and port as a text, which later clients prefer. */
    writeAddressText(w: PacketWriter, role: Role): PacketWriter {
        return w.text(`${LOCALHOST.join('.')}:${this.line.portOf(role)}`, 128);
    }

    close(): void {
        this.line.end();
    }

    /** Breaks the line, as a lost network does. */
    cut(): void {
        this.isCut = true;
        this.line.destroy();
    }
}
