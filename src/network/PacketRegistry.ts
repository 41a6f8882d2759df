import type { Incoming } from './packets/layout/reply';
import { PACKET } from './packets/PACKET';

export interface PacketEntry {
    name: string;
    Struct: Incoming<unknown>;
    callback?: (packet: unknown) => void;
}

/** The structure and the handler of every incoming packet id. */
export const PacketRegistry: (PacketEntry | undefined)[] = [];

/** All structures of packets that the server sends, by ascending id. */
export function listIncoming(): [id: number, structure: Incoming<unknown>][] {
    const { ZC_REPUTE_OPEN, ...groups } = PACKET;
    // A structure can have several names, but counts once.
    const structures = new Set<Incoming<unknown>>([ZC_REPUTE_OPEN, ...Object.values(groups).flatMap(Object.values)]);
    return [...structures]
        .flatMap((structure): [number, Incoming<unknown>][] =>
            structure.id === undefined ? [] : [[structure.id, structure]],
        )
        .sort(([a], [b]) => a - b);
}
