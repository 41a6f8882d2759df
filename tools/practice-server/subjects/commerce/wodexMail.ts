/*
 * Keeps letters in memory and answers the requests to list, read, write, empty and delete them. A
 * letter being written is a draft of inventory indexes and counts, while the items themselves stay
 * with the sender. `post` checks that draft against the inventory and the sender's zeny, charges
 * the cost, takes the items and passes the result to `deliver`. Requests about a received letter
 * go through `withLetter`, which ties them to the addressee. `deliver` is also exposed and by
 * itself charges nobody.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { writeCards, writeOptions } from '../../world/itemFields';
import { createItem, type Item } from '../../world/items';
import { isEmptied, type Letter, takeItems, takeZeny } from '../../world/Letter';
import type { Player } from '../../world/Player';

const NAME_BYTES = 24;
/** Things that one letter carries. */
export const MAX_ENTRIES = 5;
const POSTAGE_PER_ENTRY = 2500;
/**
 * Fifteen days, or 1,296,000 seconds, sent alike for each listed letter; nothing here counts it
 * down.
 */
const SECONDS_LEFT = 15 * 86_400;
/** The ordinary kind of mail, which is the only one here. */
const KIND = 0;
const RESULT = { DONE: 0, FAILED: 1, NO_ROOM: 2 };

/**
 * Counts UTF-8 bytes and not characters, plus one: "é" gives 3.
 */
const bytesOf = (text: string) => Buffer.byteLength(text) + 1;

function writeListed(w: PacketWriter, { id, from, title, zeny, items, isRead }: Letter): void {
    // Two flags in one number: 2 for zeny and 4 for items, so a letter with both gives 6 and an
    // empty one 0.
    const carried = (zeny > 0 ? 2 : 0) | (items.length > 0 ? 4 : 0);
    w.u8(KIND).u64(id).u8(Number(isRead), carried).text(from.name, NAME_BYTES);
    w.u32(SECONDS_LEFT).i16(bytesOf(title)).text(title);
}

function writeAttached(w: PacketWriter, item: Item): void {
    writeCards(w.u16(item.count).u32(item.id).u8(Number(item.isIdentified), Number(item.isDamaged)), item);
    writeOptions(w.u32(item.location).u8(item.type).u16(item.look, 0), item).u8(item.refine, item.grade);
}

function describeOpened({ id, text, zeny, items }: Letter): PacketWriter {
    // The length of the text and the number of items go ahead of the contents, since both vary.
    const w = packet(0x0b63, -1).u8(KIND).u64(id).i16(bytesOf(text)).u64(zeny).u8(items.length);
    return w.text(text).list(items, writeAttached);
}

function describeAdded(result: number, item: Item, weight: number): PacketWriter {
    const w = packet(0x0b3f, 64).u8(result).i16(item.index, item.count).u32(item.id);
    writeOptions(writeCards(w.u8(item.type, Number(item.isIdentified), Number(item.isDamaged)), item), item);
    return w.i16(weight).u8(0).u32(item.location).u8(item.refine, item.grade);
}

function handOverZeny(letter: Letter): void {
    // Settled before `takeZeny` runs, so that it rests on the amount the letter held until now.
    const result = letter.zeny > 0 ? RESULT.DONE : RESULT.FAILED;
    takeZeny(letter);
    letter.to.send(packet(0x09f2, 12).u64(letter.id).u8(KIND, result));
}

function handOverItems(letter: Letter): void {
    let result = RESULT.FAILED;
    // A letter without items stays at FAILED; NO_ROOM is kept for items that couldn't be taken.
    if (letter.items.length > 0) result = takeItems(letter) ? RESULT.DONE : RESULT.NO_ROOM;
    letter.to.send(packet(0x09f4, 12).u64(letter.id).u8(KIND, result));
}

function confirmName(player: Player, found: Player | undefined): void {
    // An unknown name is answered too, with zeros and an empty name. The id sent here is of the
    // kind that `post` later compares with the recipient's.
    const w = packet(0x0a51, 34).u32(found?.characterId ?? 0);
    player.send(w.u16(found?.job ?? 0, found?.level ?? 0).text(found?.name ?? '', NAME_BYTES));
}

function weigh(player: Player, draft: ReadonlyMap<number, number> = new Map()): number {
    const weights = [...draft].map(([at, count]) => (player.inventory.at(at)?.weight ?? 0) * count);
    // Sent in tenths, rounded up: 3 pieces of weight 25 and one of 10 make 85, which gives 9. An
    // index that no longer holds an item adds nothing.
    return Math.ceil(weights.reduce((sum, weight) => sum + weight, 0) / 10);
}

/** The newer mail system. What is attached stays in the inventory until the letter is posted. */
export const wodexMail = subject((world) => {
    const letters = new Map<number, Letter>();
    /** Attachments of the mail that a player is writing: the number of pieces by inventory index. */
    const drafts = new Map<Player, Map<number, number>>();

    // A map keeps the order of insertion, so reversing it puts the newest letter first.
    const lettersOf = (player: Player) => [...letters.values()].filter(({ to }) => to === player).reverse();
    const sendList = (player: Player) => player.send(packet(0x0ac2, -1).u8(1).list(lettersOf(player), writeListed));
    const sendIcon = (player: Player) =>
        player.send(packet(0x09e7, 3).u8(Number(lettersOf(player).some(({ isRead }) => !isRead))));

    function withLetter(player: Player, id: number, use: (letter: Letter) => void): void {
        // The id comes from the client, so the addressee is compared before the letter is used. An
        // unknown id or somebody else's letter is passed over without an answer.
        const letter = letters.get(id);
        if (letter?.to === player) use(letter);
    }

    function read(letter: Letter): void {
        letter.isRead = true;
        letter.to.send(describeOpened(letter));
        sendIcon(letter.to);
    }

    function remove(letter: Letter): void {
        // Deleting a letter would lose its contents, so it has to be emptied first.
        if (!isEmptied(letter)) {
            letter.to.tell('That letter still holds something.');
            return;
        }
        letters.delete(letter.id);
        letter.to.send(packet(0x09f6, 11).u8(KIND).u64(letter.id));
        sendIcon(letter.to);
    }

    function begin(player: Player, name: string): void {
        // Replaces a draft that was left over. Nothing has to be given back, as its items never
        // left the inventory.
        drafts.set(player, new Map());
        player.send(packet(0x0a12, 27).text(name, NAME_BYTES).u8(1));
    }

    function attach(player: Player, index: number, count: number): void {
        const draft = drafts.get(player);
        const held = player.inventory.at(index);
        // Counts for the same index add up. From a stack of 10, attaching 3 and then 4 gives 7,
        // and another 4 is refused because 11 exceeds the stack.
        const total = (draft?.get(index) ?? 0) + count;
        // An index already in the draft may grow even when all five entries are used.
        const hasRoom = draft && (draft.has(index) || draft.size < MAX_ENTRIES);
        if (!hasRoom || !held || held.worn || count < 1 || total > held.count) {
            player.send(describeAdded(RESULT.FAILED, createItem(0), 0));
            return;
        }
        draft.set(index, total);
        // The answer names the pieces added just now, but the weight of the whole draft.
        player.send(describeAdded(RESULT.DONE, { ...held, count }, weigh(player, draft)));
    }

    function detach(player: Player, index: number, count: number): void {
        const draft = drafts.get(player);
        const left = (draft?.get(index) ?? 0) - count;
        // Of 7 attached pieces, removing 3 leaves 4, removing 7 deletes the entry and removing 8
        // is refused. The empty entry must go, because entries count towards the limit and the
        // postage. Without a draft the count starts at 0, so nothing can be removed.
        const isRemoved = count > 0 && left >= 0;
        if (isRemoved && left > 0) draft?.set(index, left);
        else if (isRemoved) draft?.delete(index);
        player.send(packet(0x0a07, 9).u8(Number(isRemoved)).i16(index, count, weigh(player, draft)));
    }

    function deliver(content: Omit<Letter, 'id' | 'isRead'>): void {
        const id = world.takeId();
        letters.set(id, { ...content, id, isRead: false });
        sendIcon(content.to);
    }

    function post(from: Player, r: RequestReader): void {
        const to = world.findPlayer(r.text(NAME_BYTES));
        // The amount comes as two 32-bit halves, the lower one first. It is multiplied because bit
        // shifts would cut it to 32 bits. The reads here and below must keep their order, as each
        // one moves the reader on.
        const zeny = r.skip(NAME_BYTES).u32() + r.u32() * 2 ** 32;
        const [titleBytes, textBytes, characterId] = [r.u16(), r.u16(), r.u32()];
        const [title, text] = [r.text(titleBytes), r.text(textBytes)];
        const entries = [...(drafts.get(from) ?? [])];
        // The fee is a fiftieth, rounded down, on top of the amount sent: 10,000 zeny with two
        // entries cost 10,000 + 200 + 5,000 = 15,200.
        const cost = zeny + Math.floor(zeny / 50) + POSTAGE_PER_ENTRY * entries.length;
        // Attached items stay usable while the letter is written, so they may be gone by now.
        const isHeld = entries.every(([index, count]) => (from.inventory.at(index)?.count ?? 0) >= count);
        // `delete` is true only if there was a draft, so a letter can't be posted without `begin`.
        // It runs once the recipient matches, which means that the draft is used up even if the
        // items or the zeny then fall short.
        const isPosted = to?.characterId === characterId && drafts.delete(from) && isHeld && cost <= from.zeny;
        from.send(packet(0x09ed, 3).u8(isPosted ? RESULT.DONE : RESULT.FAILED));
        if (!isPosted) return;
        from.set({ zeny: from.zeny - cost });
        const items = entries.flatMap(([index, count]) => from.take(index, count) ?? []);
        deliver({ from, to, title, text, zeny, items });
    }

    // A player starts without an old draft, and is sent the icon only if there are letters.
    world.ready.on((player) => {
        drafts.delete(player);
        if (lettersOf(player).length > 0) sendIcon(player);
    });

    // Requests about a letter read four bytes of its id, some of them after skipping a leading
    // byte.
    return {
        requests: [
            [0x09e8, 11, sendList],
            [0x09ef, 11, sendList],
            [0x09e9, 2, () => {}],
            [0x09ea, 11, (player, r) => withLetter(player, r.skip(1).u32(), read)],
            [0x09f1, 11, (player, r) => withLetter(player, r.u32(), handOverZeny)],
            [0x09f3, 11, (player, r) => withLetter(player, r.u32(), handOverItems)],
            [0x09f5, 11, (player, r) => withLetter(player, r.skip(1).u32(), remove)],
            [0x0a08, 26, (player, r) => begin(player, r.text())],
            [0x0b97, 27, (player, r) => confirmName(player, world.findPlayer(r.text(NAME_BYTES)))],
            [0x0a04, 6, (player, r) => attach(player, r.i16(), r.i16())],
            [0x0a06, 6, (player, r) => detach(player, r.i16(), r.i16())],
            [0x0a03, 2, (player) => drafts.delete(player)],
            [0x0a6e, -1, post],
        ],
        lettersOf,
        deliver,
    };
});
