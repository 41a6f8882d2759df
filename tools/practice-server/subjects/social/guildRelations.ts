/*
 * Records how guilds stand to each other, with a separate entry on each side. Requests that name a
 * player go through `between`, which finds the two guilds and drops the request if one is missing
 * or both are the same. An alliance needs an offer and a matching answer and is written on both
 * sides, while a feud is written only on the side that declares it. Ending a relation names the
 * guild directly by its id.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { type Guild, RELATION } from '../../world/Guild';
import type { Player } from '../../world/Player';
import { guilds } from './guilds';

const ALLIANCE = { EXISTS: 0, REFUSED: 1, MADE: 2 };
const FEUD = { DECLARED: 0, EXISTS: 2 };

/** Alliances, which two masters agree on, and feuds, which one declares. */
export const guildRelations = subject((world) => {
    const { all, guildOf, ledBy } = world.use(guilds);
    /** The player who made the last offer to each guild master. */
    const offers = new Map<Player, Player>();

    /** Calls `run` with the master's guild and the guild of the chosen player, if these are two different guilds. */
    function between(master: Player, otherId: number, run: (own: Guild, other: Guild) => void): void {
        const picked = world.findPlayer(otherId);
        const [own, other] = [ledBy(master), picked && guildOf(picked)];
        if (own && other && own !== other) run(own, other);
    }

    // Changes only the side of `guild`; leaving `kind` out deletes its entry. A mutual relation
    // therefore takes two calls with the guilds swapped.
    function relate(guild: Guild, other: Guild, kind?: number): void {
        if (kind === undefined) guild.relations.delete(other);
        else guild.relations.set(other, kind);
        guild.send(guild.describeRelations());
    }

    function end(own: Guild | undefined, other: Guild | undefined): void {
        if (!own || !other) return;
        // An alliance is removed from both sides, but a feud only from the side that ends it. The
        // test must run before the own entry is deleted below.
        if (own.relations.get(other) === RELATION.ALLY) relate(other, own);
        relate(own, other);
    }

    const offer = (player: Player, otherId: number) =>
        between(player, otherId, (own, other) => {
            const isAlly = own.relations.get(other) === RELATION.ALLY;
            if (isAlly || !other.master?.isOnline) {
                player.send(packet(0x0173, 3).u8(isAlly ? ALLIANCE.EXISTS : ALLIANCE.REFUSED));
                return;
            }
            // A new offer to the same master replaces the earlier one, which can then no longer be
            // accepted.
            offers.set(other.master, player);
            other.master.send(packet(0x0171, 30).u32(player.id).text(own.name, 24));
        });

    const answer = (player: Player, otherId: number, accepts: number) =>
        between(player, otherId, (own, other) => {
            const asker = offers.get(player);
            // The answer must name the player who made the last offer. Deleting the offer
            // afterwards makes it usable once.
            if (asker?.id !== otherId) return;
            offers.delete(player);
            asker.send(packet(0x0173, 3).u8(accepts ? ALLIANCE.MADE : ALLIANCE.REFUSED));
            if (!accepts) return;
            relate(own, other, RELATION.ALLY);
            relate(other, own, RELATION.ALLY);
        });

    const declareFeud = (player: Player, otherId: number) =>
        between(player, otherId, (own, other) => {
            // The packet is built before the relation changes, so that it reports what stood
            // before: EXISTS if the feud was already there, otherwise DECLARED.
            player.send(
                packet(0x0181, 3).u8(own.relations.get(other) === RELATION.HOSTILE ? FEUD.EXISTS : FEUD.DECLARED),
            );
            // Clears an alliance on both sides first. If A and B are allies and A declares a feud,
            // B loses its entry for A, and A's entry for B becomes HOSTILE.
            end(own, other);
            relate(own, other, RELATION.HOSTILE);
        });

    const findGuild = (id: number) => [...all].find((guild) => guild.id === id);

    return {
        requests: [
            [0x0170, 14, (player, r) => offer(player, r.u32())],
            [0x0172, 10, (player, r) => answer(player, r.u32(), r.u32())],
            [0x0180, 6, (player, r) => declareFeud(player, r.u32())],
            [0x0183, 10, (player, r) => end(ledBy(player), findGuild(r.u32()))],
        ],
    };
});
