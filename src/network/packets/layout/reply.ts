import type { PacketReader } from './PacketReader';

/**
 * The bytes of a packet with its id, -1 for variable, 0 for unknown: always the same, by the date they hold from, or
 * worked out.
 */
export type PacketSize = number | Readonly<Record<number, number>> | ((clientDate: number) => number);

/** Where a secret field stands: bytes from the start of the packet, and how many. */
export type SecretBytes = readonly [offset: number, length: number];

/** A structure that reads an incoming packet. */
export interface Incoming<T> {
    /** Group and name, as the catalogue lists it. */
    readonly name: string;
    /** The incoming id, none when the client only sends the structure. */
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
/** A packet whose fields `read` returns as one literal, in their order on the wire. */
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
