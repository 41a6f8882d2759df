import type { PacketReader } from './PacketReader';

/**
 * The size of a packet with its id in bytes: -1 for variable, 0 for unknown. It is one number, or numbers by the client
 * date since which they are valid, or a function of the date.
 */
export type PacketSize = number | Readonly<Record<number, number>> | ((clientDate: number) => number);

/** The place of a secret field: its offset from the start of the packet, and its length. */
export type SecretBytes = readonly [offset: number, length: number];

/** A structure that reads a packet from the server. */
export interface Incoming<T> {
    /** The structure's group and name in the catalogue. */
    readonly name: string;
    /** The id of the incoming packet; undefined when the client only sends this structure. */
    id?: number;
    readonly size?: PacketSize;
    readonly secrets?: Readonly<Record<string, SecretBytes>>;
    read(r: PacketReader): T;
}

interface Reply<T> extends Incoming<T> {
    id: number;
    readonly size: PacketSize;
}

/** A packet without fields. */
export function reply(id: number, size: PacketSize): Reply<object>;
/** A packet with fields. `read` returns them as one object, in the order in which they are sent. */
export function reply<T>(
    id: number,
    size: PacketSize,
    read: (r: PacketReader) => T,
    secrets?: Readonly<Record<string, SecretBytes>>,
): Reply<T>;
export function reply(
    id: number,
    size: PacketSize,
    read: (r: PacketReader) => unknown = () => ({}),
    secrets?: Readonly<Record<string, SecretBytes>>,
): Reply<unknown> {
    return { name: '', id, size, read, secrets };
}

export function sizeAt(size: PacketSize, clientDate: number): number {
    if (typeof size === 'number') return size;
    if (typeof size === 'function') return size(clientDate);
    const dates = Object.keys(size).map(Number);
    return size[Math.max(...dates.filter((date) => date <= clientDate))];
}
