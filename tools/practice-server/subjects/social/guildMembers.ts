/*
 * Moves players into and out of guilds. An invitation is stored under the guest and waits for the
 * answer, which checks the obstacles again before the guest is admitted. Leaving and expulsion
 * share `dismiss`, which differs in who may do it and which notice is sent. After a change of
 * members, `showAll` from the `guilds` subject renews what the members see.
 */
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { type Guild, MAX_GUILD_MEMBERS, RIGHT } from '../../world/Guild';
import type { Player } from '../../world/Player';
import { guilds, showAll, showMembership } from './guilds';

const ANSWER = { IN_A_GUILD: 0, REFUSED: 1, JOINED: 2, FULL: 3 };

/** Joining a guild, leaving it and being expelled. */
export const guildMembers = subject((world) => {
    const { all, guildOf } = world.use(guilds);
    const invitations = new Map<Player, { guild: Guild; host: Player }>();
    // Tests one bit of the position's rights. A player without a guild counts as having rights 0,
    // so the result is false.
    const may = (player: Player, right: number) => Boolean((guildOf(player)?.positionOf(player).right ?? 0) & right);

    // Returns undefined when nothing stands in the way. ANSWER.IN_A_GUILD is 0, so callers must
    // compare with undefined and not test for truth.
    function findObstacle(guild: Guild, guest: Player): number | undefined {
        if (guildOf(guest)) return ANSWER.IN_A_GUILD;
        return guild.members.size < MAX_GUILD_MEMBERS ? undefined : ANSWER.FULL;
    }

    function invite(host: Player, guest: Player | undefined): void {
        const guild = guildOf(host);
        if (!guild || !may(host, RIGHT.INVITE)) return;
        const obstacle = guest?.isOnline ? findObstacle(guild, guest) : ANSWER.REFUSED;
        if (obstacle !== undefined) host.send(packet(0x0169, 3).u8(obstacle));
        if (obstacle !== undefined || !guest) return;
        // A guest has one open invitation, and a later one replaces it.
        invitations.set(guest, { guild, host });
        guest.send(packet(0x016a, 30).u32(guild.id).text(guild.name, 24));
    }

    function answer(guest: Player, guildId: number, accepts: number): void {
        const { guild, host } = invitations.get(guest) ?? {};
        // Without an invitation `guild` is undefined and matches no id. The guild may also have
        // been disbanded since the invitation was sent.
        if (guild?.id !== guildId || !all.has(guild)) return;
        invitations.delete(guest);
        // `??` matters here: with `||`, the obstacle IN_A_GUILD, being 0, would turn into JOINED.
        const result = accepts ? (findObstacle(guild, guest) ?? ANSWER.JOINED) : ANSWER.REFUSED;
        host?.send(packet(0x0169, 3).u8(result));
        if (result !== ANSWER.JOINED) return;
        guild.admit(guest);
        showAll(guild);
        if (guild.notice.subject) guest.send(guild.describeNotice());
    }

    function dismiss(player: Player, r: RequestReader, isExpulsion: boolean): void {
        const guild = guildOf(player);
        if (!guild) return;
        const [characterId, reason] = [r.skip(8).u32(), r.text(40)];
        const member = guild.findMember(characterId);
        // The master cannot be removed either way. Leaving works only when the id in the request
        // is the sender's own character.
        if (!member || member === guild.master || !(isExpulsion ? may(player, RIGHT.PUNISH) : member === player))
            return;
        if (isExpulsion) guild.expelled.push({ player: member, reason });
        const notice = isExpulsion
            ? packet(0x0a82, 46).text(reason, 40).u32(characterId)
            : packet(0x0a83, 46).u32(characterId).text(reason, 40);
        // Goes out before the removal, while the member still belongs to the guild; the next
        // packet goes out after it.
        guild.send(notice);
        guild.members.delete(member);
        guild.send(packet(0x01eb, 10).u32(member.id).i16(-1, -1));
        // Without a guild argument this resets the former member's look and label.
        showMembership(member);
        showAll(guild);
    }

    world.entered.on((player) => invitations.delete(player));

    return {
        requests: [
            [0x0168, 14, (player, r) => invite(player, world.findPlayer(r.u32()))],
            [0x0916, 26, (player, r) => invite(player, world.findPlayer(r.text(24)))],
            [0x016b, 10, (player, r) => answer(player, r.u32(), r.u32())],
            [0x0159, 54, (player, r) => dismiss(player, r, false)],
            [0x015b, 54, (player, r) => dismiss(player, r, true)],
        ],
    };
});
