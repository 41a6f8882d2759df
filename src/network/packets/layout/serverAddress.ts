import type { PacketReader } from './PacketReader';
import { since } from './since';

export interface ServerAddress {
    /** The first octet in the lowest byte. */
    ip: number;
    port: number;
}

const DOTTED_ADDRESS = /^(\d+)\.(\d+)\.(\d+)\.(\d+):(\d+)(?=:|$)/;

export const readAddress = (r: PacketReader): ServerAddress => ({ ip: r.u32(), port: r.u16() });

/**
 * The address that a server names as text beside the numeric one, which it then replaces. Nothing is replaced when the
 * text is no dotted address with a port: a host name has no number to connect to.
 */
export function parseServerAddress(text: string): Partial<ServerAddress> {
    const [, ...parts] = DOTTED_ADDRESS.exec(text) ?? [];
    const [a, b, c, d, port] = parts.map(Number);
    if (parts.length === 0 || Math.max(a, b, c, d) > 255 || port > 65535) return {};
    return { ip: (a | (b << 8) | (c << 16) | (d << 24)) >>> 0, port };
}

/** Adds the address as text that servers send after a map server's record from 20170315 on. */
export function readServerText<T extends { addr: ServerAddress }>(
    r: PacketReader,
    server: T,
): T & { serverAddress?: string } {
    if (!since(20_170_315)) return server;
    const serverAddress = r.bin(128);
    return { ...server, addr: { ...server.addr, ...parseServerAddress(serverAddress) }, serverAddress };
}
