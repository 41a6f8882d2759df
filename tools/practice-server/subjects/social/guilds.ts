/*
 * Owns the set of guilds and the two lookups that the other guild subjects build on. Founding adds
 * a guild with its first member, and disbanding removes it and cleans up the relations that others
 * had with it. `showMembership` renews one player's appearance, and `showAll` does so for a whole
 * guild and then sends the guild's descriptions. A player who becomes ready gets the guild's
 * state, while entering and leaving are told to the other members.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { Guild } from '../../world/Guild';
import type { Player } from '../../world/Player';
import { describeName } from '../presence/names';

const CREATION = { DONE: 0, IN_A_GUILD: 1, NAME_TAKEN: 2 };
const DISBANDING = { DONE: 0, WRONG_NAME: 1, HAS_MEMBERS: 2 };

/** Tells a player, and those around, of the player's guild and position. */
export function showMembership(player: Player, guild?: Guild): void {
    // Without a guild the ids become 0 and the texts empty, which is how a former member's look
    // and label are cleared.
    Object.assign(player.look, { guildId: guild?.id ?? 0, emblemVersion: guild?.emblemVersion ?? 0 });
    Object.assign(player.label, { guild: guild?.name ?? '', position: guild?.positionOf(player).title ?? '' });
    if (guild) player.send(guild.describeMembership(player));
    // Look and label are already set at this point, so a player who is not on a map still has the
    // right values later.
    if (!player.isOnMap) return;
    player.sendToOthers(player.describe());
    player.sendAround(describeName(player));
}

export function showAll(guild: Guild): void {
    for (const member of guild.members.keys()) showMembership(member, guild);
    guild.send(guild.describe(), guild.describeTitles(), guild.describeMembers());
}

/** Founding and disbanding guilds, their chat, and which members are online. Here, founding a guild costs nothing. */
export const guilds = subject((world) => {
    const all = new Set<Guild>();
    const guildOf = (player: Player) => [...all].find(({ members }) => members.has(player));
    const ledBy = (player: Player) => [...all].find(({ master }) => master === player);

    function found(player: Player, name: string): void {
        let result = guildOf(player) ? CREATION.IN_A_GUILD : CREATION.DONE;
        // DONE is 0, so `||=` sets a reason only if there is none yet. A player in a guild who
        // picks a taken name gets IN_A_GUILD.
        if ([...all].some((guild) => guild.name === name)) result ||= CREATION.NAME_TAKEN;
        if (result === CREATION.DONE) {
            const guild = new Guild(world.takeId(), name);
            all.add(guild);
            guild.admit(player);
            showAll(guild);
        }
        player.send(packet(0x0167, 3).u8(result));
    }

    function disband(player: Player, name: string): void {
        const guild = ledBy(player);
        if (!guild) return;
        let result = name === guild.name ? DISBANDING.DONE : DISBANDING.WRONG_NAME;
        // The master must be the last member. A wrong name is reported ahead of remaining members.
        if (guild.members.size > 1) result ||= DISBANDING.HAS_MEMBERS;
        player.send(packet(0x015e, 6).u32(result));
        if (result !== DISBANDING.DONE) return;
        all.delete(guild);
        // `delete` returns true only where a relation existed, so guilds without one get no new
        // list.
        for (const other of all) if (other.relations.delete(guild)) other.send(other.describeRelations());
        // One call is enough, as a guild with more members does not get this far.
        showMembership(player);
    }

    function speak(player: Player, line: string): void {
        // The client sends its name as part of the line, as in 'Rowan : hello', so the name is
        // compared with that of the sender.
        if (!line.startsWith(`${player.name} : `)) throw new Error(`${player.name} speaks under another name`);
        guildOf(player)?.send(packet(0x017f, -1).text(line));
    }

    function showPresence(player: Player, isOnline: boolean): void {
        const { id, characterId, sex, look } = player;
        const notice = packet(0x01f2, 20).u32(id, characterId, Number(isOnline)).u16(sex, look.hair, look.hairColour);
        // The player is left out, and a player without a guild gives an empty list.
        for (const member of guildOf(player)?.members.keys() ?? []) if (member !== player) member.send(notice);
    }

    world.entered.on((player) => showPresence(player, true));
    world.left.on((player) => showPresence(player, false));
    world.ready.on((player) => {
        const guild = guildOf(player);
        if (!guild) return;
        player.send(
            guild.describeMembership(player),
            guild.describe(),
            guild.describeTitles(),
            guild.describeMembers(),
        );
        if (guild.notice.subject) player.send(guild.describeNotice());
    });

    return {
        requests: [
            [0x0165, 30, (player, r) => found(player, r.skip(4).text(24))],
            [0x015d, 42, (player, r) => disband(player, r.text(40))],
            [0x017e, -1, (player, r) => speak(player, r.text())],
        ],
        all,
        guildOf,
        ledBy,
    };
});
