import { PACKETVER } from '../../../core/state/PACKETVER';
import { type Item, PacketReader } from './PacketReader';

const LONGEST_RECORD = 4096;

/**
 * Makes an element for lists from a reader. To find its size, the reader is run over zeros, once for each client date.
 */
export function record<T>(read: (r: PacketReader) => T): Item<T> {
    let measuredAt = -1;
    let size = 0;
    return {
        read,
        get size() {
            if (measuredAt !== PACKETVER.value) {
                const zeros = new PacketReader(new ArrayBuffer(LONGEST_RECORD));
                read(zeros);
                size = zeros.offset;
                measuredAt = PACKETVER.value;
            }
            return size;
        },
    };
}
