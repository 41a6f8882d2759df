import { BinaryWriter } from '../../src/core/bytes/BinaryWriter';
import { errorText } from '../../src/core/errorText';
import { PACKETVER } from '../../src/core/state/PACKETVER';
import type { Field } from '../../src/network/packets/layout/fields';
import { PacketReader } from '../../src/network/packets/layout/PacketReader';
import { type Incoming, sizeAt } from '../../src/network/packets/layout/reply';

type Sent = readonly [field: Field<unknown>, value: unknown];

/** Bytes before and after the packet that is read, as if other packets were there. */
const NEIGHBOUR_BYTES = 7;

/** For tests: reads a packet that holds these values with the given structure. */
export function readPacket<T>(structure: Incoming<T>, ...sent: readonly Sent[]): T {
    const head = structure.size === -1 ? 4 : 2;
    const w = new BinaryWriter(sent.reduce((length, [field, value]) => length + field.length(value), head));
    w.skip(head);
    for (const [field, value] of sent) field.write(w, value);
    const bytes = new Uint8Array(w.buffer.byteLength + 2 * NEIGHBOUR_BYTES).fill(0xff);
    bytes.set(new Uint8Array(w.buffer), NEIGHBOUR_BYTES);
    const reader = new PacketReader(bytes);
    reader.open(bytes, NEIGHBOUR_BYTES, w.buffer.byteLength, head);
    return reader.read(structure);
}

/** For tests: returns the bytes that a request sends. */
export const sentBytes = (request: { build(): BinaryWriter }): number[] => [...new Uint8Array(request.build().buffer)];

/** For tests: finds structures whose fields don't add up to the length of their packet at the current client date. */
export function findSizeFaults(structures: Readonly<Record<string, Incoming<unknown>>>): string[] {
    return Object.entries(structures).flatMap(([name, structure]) => {
        const size = sizeAt(structure.size ?? -1, PACKETVER.value);
        if (size <= 0) return [];
        const bytes = new Uint8Array(size);
        const reader = new PacketReader(bytes);
        reader.open(bytes, 0, size, 2, name);
        try {
            reader.read(structure);
        } catch (error) {
            return errorText(error);
        }
        return reader.remaining === 0 ? [] : `${name}: ${reader.remaining} of ${size} bytes unread`;
    });
}

/** For tests: returns a request's name and fields. */
export const describeRequest = (request: object): [name: string, fields: Record<string, unknown>] => [
    request.constructor.name.replace(/^\w+\./, ''),
    { ...request },
];
