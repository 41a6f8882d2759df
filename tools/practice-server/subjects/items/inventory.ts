/*
 * Answers the use of an inventory item and the marking of favourites, and lets a command create
 * items. `use` takes one unit from the inventory, answers, restores points from `CURES` and then
 * emits on `used`, which the subject returns so that other code can react to the item id.
 */
import { Emitter } from '../../../../src/core/Emitter';
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { describeBag, LIST_OWNER } from '../../world/itemLists';
import { ITEM_TYPE } from '../../world/items';
import type { Player } from '../../world/Player';

/** The points that an item restores, by item id. */
const CURES: Readonly<Record<number, { hp?: number; sp?: number }>> = {
    501: { hp: 45 },
    504: { hp: 30 },
    505: { sp: 40 },
    512: { hp: 16 },
};

type UseEmitter = Emitter<[player: Player, itemId: number]>;

function use(player: Player, index: number, used: UseEmitter): void {
    const item = player.inventory.at(index);
    // A dead player can't use anything. The refusal goes to that player alone, while a success is
    // sent around.
    const isUsable = item && (item.type === ITEM_TYPE.HEALING || item.type === ITEM_TYPE.USABLE) && !player.isDead;
    if (isUsable) player.inventory.remove(index, 1);
    const answer = packet(0x01c8, 15)
        .u16(index)
        .u32(item?.id ?? 0)
        .u32(player.id)
        .u16(item?.count ?? 0);
    if (!isUsable) {
        player.send(answer.u8(0));
        return;
    }
    // An item without an entry is still used up and still emitted, but restores nothing.
    const { hp = 0, sp = 0 } = CURES[item.id] ?? {};
    player.sendAround(answer.u8(1));
    // Caps both points: with 80 of 100 hp, item 501 gives 100, not 125.
    player.set({ hp: Math.min(player.hp + hp, player.maxHp), sp: Math.min(player.sp + sp, player.maxSp) });
    player.sendFigures('weight');
    used.emit(player, item.id);
}

/** Marks or unmarks a favourite. In the packet, 0 means that it is one. */
function setTab(player: Player, index: number, flag: number): void {
    const item = player.inventory.at(index);
    if (!item) return;
    item.isFavourite = flag === 0;
    player.send(packet(0x0908, 5).u16(index).u8(flag));
}

/** A player's inventory: its list, the use of items, and favourites. "@item 501 5" gives five of item 501. */
export const inventory = subject((world) => {
    const used: UseEmitter = new Emitter();
    world.ready.on((player) => player.send(...describeBag(player.inventory, LIST_OWNER.INVENTORY)));

    function conjure(player: Player, words: string): void {
        // A missing count means 1. Words that aren't numbers become NaN and fail the integer test,
        // so the player gets the hint.
        const [id, count = 1] = words.trim().split(/\s+/).map(Number);
        if ([id, count].every((value) => Number.isInteger(value) && value > 0) && count <= 1000) player.give(id, count);
        else player.tell('Say @item, the id of an item, and how many (up to 1000).');
    }

    return {
        used,
        requests: [
            [0x0439, 8, (player, r) => use(player, r.u16(), used)],
            [0x0907, 5, (player, r) => setTab(player, r.u16(), r.u8())],
        ],
        commands: { '@item': conjure },
    };
});
