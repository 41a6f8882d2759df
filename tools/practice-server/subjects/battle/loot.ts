import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Item } from '../../world/items';
import { distance, type Place } from '../../world/maps';
import type { Player } from '../../world/Player';

const PICK_UP = 1;
const REACH = 3;
const OUT_OF_REACH = 1;
/** The middle of a cell, in twelfths of its width. */
const MIDDLE = 6;

interface GroundItem extends Place {
    readonly id: number;
    readonly item: Item;
}

function describeLying({ id, item, cell: [x, y] }: GroundItem) {
    const w = packet(0x009d, 19).u32(id).u32(item.id).u8(Number(item.isIdentified));
    return w.u16(x).u16(y).u16(item.count).u8(MIDDLE).u8(MIDDLE);
}

function describeFalling({ id, item, cell: [x, y] }: GroundItem) {
    const w = packet(0x0add, 24).u32(id).u32(item.id).u16(item.type).u8(Number(item.isIdentified));
    return w.u16(x).u16(y).u8(MIDDLE).u8(MIDDLE).u16(item.count).u8(0).u16(0); // no column of light
}

/** Items on the ground. */
export const loot = subject((world) => {
    const lying = new Map<number, GroundItem>();

    function drop(item: Item, { map, cell }: Place): GroundItem {
        const dropped = { id: world.takeId(), item, map, cell };
        lying.set(dropped.id, dropped);
        world.sendToMap(map, describeFalling(dropped));
        return dropped;
    }

    function pickUp(player: Player, id: number): void {
        const found = lying.get(id);
        if (found?.map !== player.map || player.isDead || distance(player.cell, found.cell) > REACH) {
            player.send(packet(0x0b41, 70).zeros(31).u8(OUT_OF_REACH).zeros(36));
            return;
        }
        if (!player.give(found.item.id, found.item.count, found.item)) return;
        lying.delete(id);
        player.halt();
        player.sendAround(player.describeAction(PICK_UP, id), packet(0x00a1, 6).u32(id));
    }

    function throwAway(player: Player, index: number, count: number): void {
        const item = player.inventory.at(index)?.worn ? undefined : player.inventory.remove(index, count);
        player.send(
            packet(0x00af, 6)
                .u16(index)
                .u16(item?.count ?? 0),
        );
        if (!item) return;
        player.sendFigures('weight');
        drop(item, player);
    }

    world.ready.on((player) => {
        player.send(...[...lying.values()].filter(({ map }) => map === player.map).map(describeLying));
    });

    return {
        lying,
        drop,
        requests: [
            [0x0362, 6, (player, r) => pickUp(player, r.u32())],
            [0x0363, 6, (player, r) => throwAway(player, r.u16(), r.i16())],
        ],
    };
});
