import type { PacketReader } from './PacketReader';
import { since } from './since';

export interface ServerAddress {
    /** The address as a number, whose lowest byte is the first part. */
    ip: number;
    port: number;
}

const DOTTED_ADDRESS = /^(\d+)\.(\d+)\.(\d+)\.(\d+):(\d+)(?=:|$)/;

export const readAddress = (r: PacketReader): ServerAddress => ({ ip: r.u32(), port: r.u16() });

/**
 * Reads a server's address from a text, to replace the numeric one beside it. If the text isn't a dotted address with a
 * port, nothing is replaced, because a host name can't be turned into a number here.
 */
export function parseServerAddress(text: string): Partial<ServerAddress> {
    const [, ...parts] = DOTTED_ADDRESS.exec(text) ?? [];
    const [a, b, c, d, port] = parts.map(Number);
    if (parts.length === 0 || Math.max(a, b, c, d) > 255 || port > 65535) return {};
    return { ip: (a | (b << 8) | (c << 16) | (d << 24)) >>> 0, port };
}

/** Adds the address as text, which servers send after a map server's record since 20170315. */
export function readServerText<T extends { addr: ServerAddress }>(
    r: PacketReader,
    server: T,
): T & { serverAddress?: string } {
    if (!since(20_170_315)) return server;
    const serverAddress = r.bin(128);
    return { ...server, addr: { ...server.addr, ...parseServerAddress(serverAddress) }, serverAddress };
}
