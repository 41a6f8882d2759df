import { PACKETVER } from '../../../core/state/PACKETVER';
import { type Item, PacketReader } from './PacketReader';

const LONGEST_RECORD = 4096;

/** What a list is made of. The size of a record follows from its reader, run once over zeros per client date. */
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
