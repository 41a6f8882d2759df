import { NetworkManager } from './NetworkManager';
import type { Incoming } from './packets/layout/reply';

/** The packet that a structure reads. For several structures, the packet of any of them. */
export type PacketOf<Structure> = Structure extends Incoming<infer Packet> ? Packet : never;

/** A row in a table of packet handlers. */
export interface PacketHook {
    readonly structures: readonly Incoming<unknown>[];
    readonly handler: (packet: never) => void;
}

/** Makes a row: one handler for a structure, or for all versions of it. */
export function handle<Structure extends Incoming<unknown>>(
    structure: Structure,
    handler: (packet: PacketOf<Structure>) => void,
): PacketHook;
export function handle<const Versions extends readonly Incoming<unknown>[]>(
    versions: Versions,
    handler: (packet: PacketOf<Versions[number]>) => void,
): PacketHook;
export function handle(
    structures: Incoming<unknown> | readonly Incoming<unknown>[],
    handler: (packet: never) => void,
): PacketHook {
    return { structures: [structures].flat(), handler };
}

export function hookPackets(table: readonly PacketHook[]): void {
    for (const { structures, handler } of table) {
        for (const structure of structures) NetworkManager.hookPacket(structure, handler as (packet: unknown) => void);
    }
}
