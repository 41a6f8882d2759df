import { PacketLengthTable } from '../../network/PacketLengthTable';
import type { ReplayBuffers } from '../ReplayParser';
import { REPLAY_EVENT_ID } from './handleReplayEvent';

/**
 * Share of the recorded bytes that may be unknown to the client date. Every recording has a few packets that no date
 * knows.
 */
const MAX_UNFIT_SHARE = 0.1;

const readId = (bytes: Uint8Array, at = 0) => bytes[at] | (bytes[at + 1] << 8);

/** Whether the bytes split into whole packets by the lengths of the current client date. */
function areWholePackets(bytes: Uint8Array): boolean {
    let at = 0;
    while (at < bytes.length) {
        const known = PacketLengthTable.getPacketLength(readId(bytes, at));
        const length = known === -1 ? readId(bytes, at + 2) : known;
        if (!length) return false;
        at += length;
    }
    return at === bytes.length;
}

/**
 * Whether the recorded packets are those of the current client date. A damaged packet doesn't matter if another one
 * with the same id fits.
 */
export function fitsClientDate({ initialBuffer, packetStreamBuffer }: ReplayBuffers): boolean {
    const kinds = new Map<number, { bytes: number; isKnown: boolean }>();
    const add = (packets: Uint8Array) => {
        const id = readId(packets);
        if (!id || id === REPLAY_EVENT_ID) return;
        const kind = kinds.get(id) ?? { bytes: 0, isKnown: false };
        kind.bytes += packets.length;
        kind.isKnown ||= areWholePackets(packets);
        kinds.set(id, kind);
    };
    for (const { chunks } of initialBuffer) chunks.forEach(add);
    for (const { data } of packetStreamBuffer) add(data);
    const count = (isCounted: (isKnown: boolean) => boolean) =>
        [...kinds.values()].reduce((sum, { bytes, isKnown }) => sum + (isCounted(isKnown) ? bytes : 0), 0);
    return count((isKnown) => !isKnown) <= MAX_UNFIT_SHARE * count(() => true);
}
