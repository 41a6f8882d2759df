/*
 * Delivers whispers between online players and tells the sender how each one fared. A whisper
 * passes two pieces of state that the receiver controls through requests: the set of players who
 * block everyone, and the names that a player has blocked singly. Nothing here clears either of
 * them when a player leaves.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

const NAME_BYTES = 24;
const BLOCK = 0;
const MAX_BLOCKED = 20;
const WHISPER = { SENT: 0, NOBODY_THERE: 1, BLOCKED: 2, ALL_BLOCKED: 3 };
const SETTING = { DONE: 0, FAILED: 1, LIST_FULL: 2 };

/** Whispers, and each player's list of blocked senders. */
export const whispers = subject((world) => {
    const deaf = new Set<Player>();
    const blockLists = new Map<Player, Set<string>>();
    // A player without a list gets a fresh set that is not stored, which is enough for reading.
    // `changeList` must therefore put the set into the map itself.
    const blockedBy = (player: Player) => blockLists.get(player) ?? new Set<string>();

    function deliver(sender: Player, name: string, text: string): number {
        const receiver = world.findPlayer(name);
        if (!receiver?.isOnline) return WHISPER.NOBODY_THERE;
        // Comes before the check by name, so a sender who is blocked in both ways gets
        // ALL_BLOCKED.
        if (deaf.has(receiver)) return WHISPER.ALL_BLOCKED;
        if (blockedBy(receiver).has(sender.name)) return WHISPER.BLOCKED;
        receiver.send(packet(0x09de, -1).u32(sender.id).text(sender.name, NAME_BYTES).u8(0).text(text));
        return WHISPER.SENT;
    }

    function whisper(sender: Player, name: string, text: string): void {
        const result = deliver(sender, name, text);
        sender.send(packet(0x09df, 7).u8(result).u32(sender.characterId));
    }

    function changeList(player: Player, name: string, type: number): number {
        const names = blockedBy(player);
        // Any type but 0 unblocks. A name that is not on the list gives FAILED.
        if (type !== BLOCK) return names.delete(name) ? SETTING.DONE : SETTING.FAILED;
        // The twentieth name still fits, since the size is 19 then. With 20, even a name already
        // listed gets LIST_FULL.
        if (names.size >= MAX_BLOCKED) return SETTING.LIST_FULL;
        blockLists.set(player, names.add(name));
        return SETTING.DONE;
    }

    function blockOne(player: Player, name: string, type: number): void {
        const result = changeList(player, name, type);
        player.send(packet(0x00d1, 4).u8(type).u8(result));
    }

    function blockAll(player: Player, type: number): void {
        if (type === BLOCK) deaf.add(player);
        else deaf.delete(player);
        player.send(packet(0x00d2, 4).u8(type).u8(SETTING.DONE));
    }

    function listBlocked(player: Player): void {
        const list = packet(0x00d4, -1);
        for (const name of blockedBy(player)) list.text(name, NAME_BYTES);
        player.send(list);
    }

    return {
        requests: [
            [0x0096, -1, (player, r) => whisper(player, r.text(NAME_BYTES), r.text())],
            [0x00cf, 27, (player, r) => blockOne(player, r.text(NAME_BYTES), r.u8())],
            [0x00d0, 3, (player, r) => blockAll(player, r.u8())],
            [0x00d3, 2, listBlocked],
        ],
    };
});
