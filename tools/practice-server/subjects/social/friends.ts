/*
 * Keeps one set of friends per player and changes both sides together. A request waits in `asked`
 * until the other player answers, which either adds the pair to both sets or tells the asker of
 * the refusal. Arrival takes two events: `entered` marks the player, and the next `ready` sends
 * the list and tells the friends. Leaving tells the friends but keeps the sets.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

const NAME_BYTES = 24;
const RESULT = { ADDED: 0, REFUSED: 1 };

const writeFriend = (w: PacketWriter, { id, characterId, name }: Player) =>
    w.u32(id, characterId).text(name, NAME_BYTES);

/**
 * The flag byte is inverted: 0 is sent for a friend who is online, 1 for one who is not.
 */
const describeState = ({ id, characterId, name }: Player, isOnline: boolean) =>
    packet(0x0206, 35).u32(id, characterId).u8(Number(!isOnline)).text(name, NAME_BYTES);

/** Friendships, which are always mutual, and the notices that a friend has come or gone. */
export const friends = subject((world) => {
    const lists = new Map<Player, Set<Player>>();
    /** Open friend requests: for each player who has asked, the one who was asked. */
    const asked = new Map<Player, Player>();
    /** Players who came from the character select and whose friends have not been told yet. */
    const arriving = new Set<Player>();

    // Stores the new empty set at once, so that a caller can add to the result and find it again
    // later.
    function friendsOf(player: Player): Set<Player> {
        const list = lists.get(player) ?? new Set();
        lists.set(player, list);
        return list;
    }

    function ask(player: Player, name: string): void {
        const other = world.findPlayer(name);
        if (!other?.isOnline || other === player) {
            player.tell(`${name} cannot be asked just now.`);
            return;
        }
        // An asker has one open request. Asking a second player replaces the first, whose answer
        // is then ignored.
        asked.set(player, other);
        other.send(writeFriend(packet(0x0207, 34), player));
    }

    function befriend(player: Player, other: Player): void {
        friendsOf(player).add(other);
        player.send(writeFriend(packet(0x0209, 36).i16(RESULT.ADDED), other));
    }

    function answer(player: Player, askerId: number, accepts: number): void {
        const asker = world.findPlayer(askerId);
        // Accepts an answer only from the player whom the asker asked last. As the entry is
        // deleted next, a repeated answer has no effect.
        if (!asker || asked.get(asker) !== player) return;
        asked.delete(asker);
        if (accepts) {
            // Both calls are needed, because notices and removal start from one player's own set.
            befriend(asker, player);
            befriend(player, asker);
        } else {
            asker.send(writeFriend(packet(0x0209, 36).i16(RESULT.REFUSED), player));
        }
    }

    function forget(player: Player, other: Player): void {
        friendsOf(player).delete(other);
        player.send(packet(0x020a, 10).u32(other.id, other.characterId));
    }

    function part(player: Player, characterId: number): void {
        const other = [...friendsOf(player)].find((friend) => friend.characterId === characterId);
        if (!other) return;
        forget(player, other);
        forget(other, player);
    }

    world.entered.on((player) => arriving.add(player));
    world.ready.on((player) => {
        // `delete` returns false when the player was not marked, so a further `ready` without a
        // new `entered` sends nothing.
        if (!arriving.delete(player)) return;
        // The list entries carry no online state, so the notices for friends who are online follow
        // it.
        player.send(packet(0x0201, -1).list(friendsOf(player), writeFriend));
        for (const friend of friendsOf(player)) {
            friend.send(describeState(player, true));
            if (friend.isOnline) player.send(describeState(friend, true));
        }
    });
    world.left.on((player) => {
        for (const friend of friendsOf(player)) friend.send(describeState(player, false));
    });

    return {
        requests: [
            [0x0202, 26, (player, r) => ask(player, r.text(NAME_BYTES))],
            [0x0208, 14, (player, r) => answer(player, r.u32(), r.skip(4).i32())],
            [0x0203, 10, (player, r) => part(player, r.skip(4).u32())],
        ],
        friendsOf,
    };
});
