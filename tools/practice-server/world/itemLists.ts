import { type PacketWriter, packet } from '../PacketWriter';
import type { Bag } from './Bag';
import { writeCards, writeOptions } from './itemFields';
import { type Item, isStackable } from './items';

export const LIST_OWNER = { INVENTORY: 0, CART: 1, STORAGE: 2 } as const;

const writeHead = (w: PacketWriter, { index, id, type }: Item) => w.u16(index).u32(id).u8(type);

function writeStack(w: PacketWriter, item: Item): void {
    writeCards(writeHead(w, item).u16(item.count).u32(item.location), item);
    w.u32(0).u8(Number(item.isIdentified) + 2 * Number(item.isFavourite)); // not rented
}

export function writeSingle(w: PacketWriter, item: Item): void {
    writeCards(writeHead(w, item).u32(item.location).u32(item.worn), item);
    writeOptions(w.zeros(6).u16(item.look).u8(item.options.length), item); // neither rented nor bound
    w.u8(item.refine).u8(item.grade);
    w.u8(Number(item.isIdentified) + 2 * Number(item.isDamaged) + 4 * Number(item.isFavourite));
}

/** Describes the content of a bag: a start with a name, the stacks, the equipment and an end. */
export function describeBag({ items }: Bag, owner: number, name = ''): PacketWriter[] {
    const singles = items.filter((item) => !isStackable(item));
    return [
        packet(0x0b08, -1).u8(owner).text(name),
        packet(0x0b09, -1).u8(owner).list(items.filter(isStackable), writeStack),
        packet(0x0b39, -1).u8(owner).list(singles, writeSingle),
        packet(0x0b0b, 4).u8(owner).u8(0),
    ];
}

/** Tells how many pieces were added to an entry of a storage (0x0b44) or a cart (0x0b45). */
export function describeAdded(id: number, item: Item, count: number): PacketWriter {
    const w = packet(id, 58).u16(item.index).u32(count).u32(item.id).u8(item.type);
    writeOptions(writeCards(w.u8(Number(item.isIdentified)).u8(Number(item.isDamaged)), item), item);
    return w.u8(item.refine).u8(item.grade);
}
