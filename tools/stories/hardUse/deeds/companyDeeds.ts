/*
 * Each entry describes one deed of trading or of a guild: how to reach its button, which packets
 * belong to it, and how to close what stays open. The guest plays the other side by raw packets,
 * without a page, and often has to wait for a packet before it can answer. The guild entries stand
 * in the order that they need, since founding creates the guild that the others change and the
 * last one disbands it.
 */
import { expect } from 'vitest';
import { packet } from '../../../practice-server/PacketWriter';
import { guilds } from '../../../practice-server/subjects/social/guilds';
import type { Deeds } from './Deed';
import type { Hand } from './Hand';

const APPLE = 512;
const ACCEPTED = 3;
const GUILD = 'Millers';

/** The player offers two apples and, in the field, zeny. */
async function trade({ visitor, player, guest }: Hand): Promise<void> {
    // The server gives the apples anew each time, so the trade doesn't depend on what earlier
    // deeds have left.
    const apples = player.give(APPLE, 2);
    await visitor.read(({ Trade }, [id, name]) => Trade.reqExchange(id, name), [guest.player.id, 'Hazel'] as const);
    // The guest can accept only once the request has reached it, so the order of these two lines
    // matters.
    await guest.client.next(0x01f4);
    guest.client.send(packet(0x00e6, 3).u8(ACCEPTED));
    await visitor.page.locator('#Trade .ok.enabled').waitFor();
    // The button can be there while the window is still inert and takes no input, so both are
    // awaited.
    await visitor.until(({ Trade }) => Trade._host?.inert === false);
    await visitor.read(({ Trade, bag }, index) => {
        Trade.receiveInventoryItemStack(bag.carried.get(index) ?? undefined);
    }, apples?.index ?? 0);
    // The apples must show up on the player's own side before the offer is confirmed, or the offer
    // could go without them.
    await visitor.page.locator('#Trade .box.send .item').waitFor();
}

/** Opens the guild window on a page, even if the client doesn't know of a guild. */
async function openGuild(hand: Hand, tab: string): Promise<void> {
    await hand.visitor.read(({ Guild }) => Guild.show());
    await hand.press(`#Guild .tabs .${tab}`);
}

/** The guild is founded and disbanded in every round. */
export const companyDeeds: Deeds = {
    'offer in a trade': {
        ids: [0x00eb, 0x00ec],
        async prepare(hand) {
            await trade(hand);
            await hand.fill('#Trade input.zeny', '1,000');
        },
        buttons: ['#Trade .ok.enabled'],
        close: '#Trade .cancel',
        dueComplaint: /The trade is off/,
    },
    exchange: {
        ids: [0x00ef, 0x00f0],
        // Brings the trade to its last step. The guest sends the same two requests as the player's
        // buttons, 0x00eb for the offer and 0x00ef for the exchange. It sends the second once the
        // page shows both offers as made, so that the player's press is the one that completes the
        // trade.
        async prepare(hand) {
            const { client } = hand.guest;
            await trade(hand);
            await hand.fill('#Trade input.zeny', '1,000');
            await hand.press('#Trade .ok.enabled');
            client.send(packet(0x00eb, 2));
            await hand.visitor.page.locator('#Trade .trade.enabled').waitFor();
            client.send(packet(0x00ef, 2));
        },
        buttons: ['#Trade .trade.enabled'],
        close: '#Trade .cancel',
    },
    'founding of a guild': {
        ids: [0x0165, 0x0167],
        async prepare(hand) {
            await hand.visitor.read(({ Guild }) => Guild.promptCreateGuild());
            await hand.press('#GuildCompanion .btn_create');
            await hand.fill('#GuildCompanion .guildname', GUILD);
        },
        buttons: ['#GuildCompanion .btn_ok'],
        close: '#Guild .close',
        // The empty `then` drops the value, because a check returns a promise of nothing.
        check: ({ visitor }) => visitor.until(({ Session }, name) => Session.guildName === name, GUILD).then(() => {}),
    },
    "guild's notice": {
        ids: [0x016e, 0x016f],
        async prepare(hand) {
            await openGuild(hand, 'notice');
            await hand.fill('#Guild .editing .subject', 'Tea');
        },
        buttons: ['#Guild .btn_ok'],
        close: '#Guild .close',
    },
    "share of a guildsman's experience": {
        ids: [0x0161, 0x0160],
        async prepare(hand) {
            await openGuild(hand, 'positions');
            // The client may still show the offices of a guild that has been disbanded without its knowledge.
            const tax = hand.world.use(guilds).guildOf(hand.player)?.positions[2].tax;
            // Waits until the page shows the server's current share. A list that arrived after the
            // typing could otherwise replace the 10.
            await hand.visitor.until(({ guild }, told) => guild.roster.positions[2]?.payRate === told, tax);
            // The third row belongs to `positions[2]`, which the check below reads on the server.
            await hand.fill('#Guild tr.position >> nth=2 >> .tax input', '10');
        },
        buttons: ['#Guild .btn_ok'],
        close: '#Guild .close',
        async check({ world, player }) {
            expect(world.use(guilds).guildOf(player)?.positions[2].tax).toBe(10);
        },
    },
    'expulsion from a guild': {
        ids: [0x015b, 0x0a82],
        // The guest has to be a member before it can be expelled, so every round invites it again.
        async prepare(hand) {
            const { client } = hand.guest;
            await hand.visitor.read(({ SlashCommands }) => SlashCommands.processCommand('guildinvite Hazel'));
            // The answer repeats the number from the invitation, followed by 1. Its length of 10
            // is 2 bytes for the id and 4 for each of the two numbers.
            client.send(packet(0x016b, 10).u32((await client.next(0x016a)).u32(), 1));
            await hand.visitor.until(({ guild }) => guild.findMember('Hazel'));
            await openGuild(hand, 'members');
            // The menu of a member opens by a right click, and its last entry leads to the box
            // that asks for a reason.
            await hand.visitor.page.locator('#Guild .member', { hasText: 'Hazel' }).dispatchEvent('contextmenu');
            await hand.press('#ContextMenu .entry >> nth=-1');
            await hand.fill('#inputbox input', 'Tea');
        },
        buttons: ['#inputbox ui-button'],
        close: '#Guild .close',
    },
    'disbanding of a guild': {
        ids: [0x015d, 0x015e],
        async prepare(hand) {
            await openGuild(hand, 'info');
            // The second button belongs to the message that the first one opens. After that the
            // guild's name has to be typed, as at the founding.
            await hand.press('#Guild .btn_disband', '#WinMSG .btn');
            await hand.fill('#GuildCompanion .guildname', GUILD);
        },
        buttons: ['#GuildCompanion .btn_ok'],
        close: '#GuildCompanion .btn_cancel',
    },
};
