import { type PacketWriter, packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { createItem, type Item } from '../../world/items';
import { isEmptied, type Letter, takeItems, takeZeny } from '../../world/Letter';
import { Player } from '../../world/Player';

const NAME_BYTES = 24;
const TITLE_BYTES = 40;
const ZENY_INDEX = 0;
const RESET = { ITEM: 1, ZENY: 2 };

const now = () => Math.floor(Date.now() / 1000);

/** A letter from a player, to whom it can be sent back. */
interface ReturnableLetter extends Letter {
    readonly from: Player;
}

function writeListed(w: PacketWriter, { id, title, isRead, from }: Letter): void {
    w.u32(id).text(title, TITLE_BYTES).u8(Number(isRead)).text(from.name, NAME_BYTES).u32(now());
}

function describeOpened({ id, title, from, zeny, items: [item = createItem(0, 0)], text }: Letter): PacketWriter {
    const w = packet(0x0242, -1).u32(id).text(title, TITLE_BYTES).text(from.name, NAME_BYTES);
    w.u32(now(), zeny, item.count).u16(item.id, item.type);
    w.u8(Number(item.isIdentified), Number(item.isDamaged), item.refine);
    w.list([0, 1, 2, 3], (_, slot) => w.u16(item.cards[slot] ?? 0));
    return w.u8(Buffer.byteLength(text)).text(text);
}

function read(letter: Letter | undefined): void {
    if (!letter) return;
    letter.isRead = true;
    letter.to.send(describeOpened(letter));
}

/** The classic mail system, which takes no postage. */
export const classicMail = subject((world) => {
    const letters = new Map<number, ReturnableLetter>();
    /**
     * Items attached to a letter that is being written. As in the client, they leave the inventory until the letter is
     * sent or given up.
     */
    const attachedItems = new Map<Player, Item>();
    const attachedZeny = new Map<Player, number>();

    const lettersOf = (player: Player) => [...letters.values()].filter(({ to }) => to === player).reverse();
    const find = (player: Player, id: number) => lettersOf(player).find((letter) => letter.id === id);

    function open(player: Player): void {
        reset(player);
        player.send(packet(0x0260, 6).u32(0));
    }

    function sendList(player: Player): void {
        const listed = lettersOf(player);
        player.send(packet(0x0240, -1).u32(listed.length).list(listed, writeListed));
    }

    function deliver(content: Omit<ReturnableLetter, 'id' | 'isRead'>): void {
        const id = world.takeId();
        letters.set(id, { ...content, id, isRead: false });
        content.to.send(
            packet(0x024a, 70).u32(id).text(content.title, TITLE_BYTES).text(content.from.name, NAME_BYTES),
        );
    }

    function reset(player: Player, only?: number): void {
        if (only !== RESET.ITEM) attachedZeny.delete(player);
        const item = attachedItems.get(player);
        if (only === RESET.ZENY || !item) return;
        attachedItems.delete(player);
        player.give(item.id, item.count, item);
    }

    function attach(player: Player, index: number, count: number): boolean {
        if (index === ZENY_INDEX) {
            if (count < 1 || count > player.zeny) return false;
            attachedZeny.set(player, count);
            return true;
        }
        if (attachedItems.has(player) || player.inventory.at(index)?.worn) return false;
        const item = player.inventory.remove(index, count);
        if (item) attachedItems.set(player, item);
        return item !== undefined;
    }

    function onAttach(player: Player, index: number, count: number): void {
        const isAttached = attach(player, index, count);
        player.send(packet(0x0255, 5).i16(index).u8(Number(!isAttached)));
    }

    function post(from: Player, r: RequestReader): void {
        const to = world.findPlayer(r.text(NAME_BYTES));
        const [title, text] = [r.text(TITLE_BYTES), r.text(r.u8())];
        const zeny = attachedZeny.get(from) ?? 0;
        const isPosted = to !== undefined && zeny <= from.zeny;
        if (isPosted) {
            const item = attachedItems.get(from);
            attachedItems.delete(from);
            from.set({ zeny: from.zeny - zeny });
            from.sendFigures('weight');
            deliver({ from, to, title, text, zeny, items: item ? [item] : [] });
        }
        reset(from);
        from.send(packet(0x0249, 3).u8(Number(!isPosted)));
    }

    function handOver(player: Player, id: number): void {
        const letter = find(player, id);
        const isTaken = letter !== undefined && takeItems(letter);
        if (isTaken) takeZeny(letter);
        player.send(packet(0x0245, 3).u8(Number(!isTaken)));
    }

    function remove(player: Player, id: number): void {
        const letter = find(player, id);
        const isDeleted = letter !== undefined && isEmptied(letter) && letters.delete(id);
        player.send(packet(0x0257, 8).u32(id).u16(Number(!isDeleted)));
    }

    function sendBack(player: Player, id: number): void {
        const letter = find(player, id);
        if (letter && letters.delete(id)) deliver({ ...letter, from: player, to: letter.from });
        player.send(packet(0x0274, 8).u32(id).u16(Number(!letter)));
    }

    world.removed.on((unit) => {
        if (unit instanceof Player) reset(unit);
    });

    return {
        requests: [
            [0x023f, 2, sendList],
            [0x0241, 6, (player, r) => read(find(player, r.u32()))],
            [0x0243, 6, (player, r) => remove(player, r.u32())],
            [0x0244, 6, (player, r) => handOver(player, r.u32())],
            [0x0246, 4, (player, r) => reset(player, r.i16())],
            [0x0247, 8, (player, r) => onAttach(player, r.i16(), r.i32())],
            [0x0248, -1, post],
            [0x0273, 30, (player, r) => sendBack(player, r.u32())],
        ],
        commands: { '@mail': open },
        open,
        lettersOf,
    };
});
