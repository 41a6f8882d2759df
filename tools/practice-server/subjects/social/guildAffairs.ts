/*
 * Sends the guild's descriptions by tab number and lets its leader change grades, positions,
 * notice and skills. Each change begins with `ledBy`, so it does nothing for a player who leads no
 * guild. It then alters the shared guild object in place and sends new descriptions out. No state
 * is kept here; the guilds belong to the `guilds` subject.
 */
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { guilds, showAll } from './guilds';

const MAX_TAX = 50;
const EVERY_TAB = 0xd7;

/** The tabs of the guild window, and what the master changes there. */
export const guildAffairs = subject((world) => {
    const { guildOf, ledBy } = world.use(guilds);

    function sendTab(player: Player, tab: number): void {
        const guild = guildOf(player);
        if (!guild) return;
        // The place in this array is the tab number, from 0 to 4. Another number finds no entry,
        // and then no packet is sent.
        const tabs = [
            [guild.describe(), guild.describeRelations()],
            [guild.describeTitles(), guild.describeMembers()],
            [guild.describeTitles(), guild.describeRights()],
            [guild.describeSkills()],
            [guild.describeExpelled()],
        ];
        player.send(...(tabs[tab] ?? []));
    }

    function setGrades(player: Player, r: RequestReader): void {
        const guild = ledBy(player);
        if (!guild) return;
        for (const [characterId, position] of r.list(() => [r.skip(4).u32(), r.u32()])) {
            const member = guild.findMember(characterId);
            // The master is checked again for each entry, so that the rest of a list has no effect
            // once the sender has handed the guild over.
            if (!member || member === player || guild.master !== player || !guild.positions[position]) continue;
            // A new master and the old one change places.
            if (position === 0) guild.members.set(player, guild.members.get(member) ?? position);
            // Must come after the exchange above, which still needs the member's old position. If
            // a member at 3 is given 0, the player moves to 3 and the member to 0.
            guild.members.set(member, position);
        }
        showAll(guild);
    }

    function setPositions(player: Player, r: RequestReader): void {
        const guild = ledBy(player);
        if (!guild) return;
        // The fields are read in the order written here, so reordering them would misread the
        // packet.
        const changes = r.list(() => ({ id: r.u32(), right: r.u32(), tax: r.skip(4).u32(), title: r.text(24) }));
        for (const { id, right, tax, title } of changes) {
            // Replaces existing positions but adds none. A tax of 80 is stored as 50.
            if (guild.positions[id]) guild.positions[id] = { right, title, tax: Math.min(tax, MAX_TAX) };
        }
        // Titles also appear in the members' labels, which `showAll` renews. It does not send the
        // rights, so they follow separately.
        showAll(guild);
        guild.send(guild.describeRights());
    }

    function setNotice(player: Player, subject: string, text: string): void {
        const guild = ledBy(player);
        if (!guild) return;
        guild.notice = { subject, text };
        guild.send(guild.describeNotice());
    }

    function raiseSkill(player: Player, id: number): void {
        const guild = ledBy(player);
        // A skill can be raised once, from 0 to 1. An unknown id gives undefined and is turned
        // away by the same test.
        if (!guild?.skillPoints || guild.skills.get(id) !== 0) return;
        guild.skillPoints--;
        guild.skills.set(id, 1);
        guild.send(guild.describeSkills());
    }

    return {
        requests: [
            [0x014d, 2, (player) => player.send(packet(0x014e, 6).u32(EVERY_TAB))],
            [0x014f, 6, (player, r) => sendTab(player, r.u32())],
            [0x0155, -1, setGrades],
            [0x0161, -1, setPositions],
            [0x0157, 6, (player) => player.send(packet(0x0158, 2))],
            [0x016e, 186, (player, r) => setNotice(player, r.skip(4).text(60), r.text(120))],
            [0x0112, 4, (player, r) => raiseSkill(player, r.u16())],
        ],
    };
});
