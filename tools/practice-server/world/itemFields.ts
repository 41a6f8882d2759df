import type { PacketWriter } from '../PacketWriter';
import type { Item } from './items';

/** The four cards of an item: 16 bytes. */
export function writeCards(w: PacketWriter, { cards }: Item): PacketWriter {
    return w.list([0, 1, 2, 3], (_, i) => w.u32(cards[i] ?? 0));
}

/** The five random options of an item: 25 bytes. */
export function writeOptions(w: PacketWriter, { options }: Item): PacketWriter {
    return w.list([0, 1, 2, 3, 4], (_, i) => {
        const [id, value, parameter] = options[i] ?? [0, 0, 0];
        w.i16(id).i16(value).u8(parameter);
    });
}
