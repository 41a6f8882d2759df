/*
 * Brings two visitors together, one at a desktop and one on a phone, and lets each see what the
 * other does. The functions are the chapters of a single story, called in a fixed order at the
 * end: talk, party, guild, room and trade. They share the two visitors and what these have gained,
 * so the friendship and the guild from the early chapters are still needed for the last two
 * messages. `untilText` and `choose` carry most steps, the first waiting for text in a client and
 * the second opening the menu on the other player.
 */
import { expect } from 'vitest';
import type { Player } from '../practice-server/world/Player';
import { writeBmp } from '../sample-game/writers/writeBmp';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

/**
 * A text that is valid markup as well. It serves as chat line, party name, guild name and room
 * title. The waits look for it as text, so they fail if a window turns it into an element.
 */
const HOSTILE = '<img src=x onerror=a()>';
const DRAUGHT = 501;
const SHIRT = 2301;
/** A small screen, which takes less time to draw. */
const SMALL_DESKTOP = { width: 900, height: 600, hasTouch: false };
const EMBLEM_SIDE = 24;

function drawEmblem(): Buffer {
    const data = new Uint8Array(EMBLEM_SIDE * EMBLEM_SIDE * 4);
    // Four bytes make a pixel. Since 24 is a multiple of 8, `pixel % 8` is the same in each row,
    // and the result is upright stripes of 4 pixels. Pixel 25, the second of row two, gives 1 and
    // so 170, and pixel 28 gives 4 and so 30.
    for (let pixel = 0; pixel < data.length / 4; pixel++) data.set([200, pixel % 8 < 4 ? 170 : 30, 30, 255], pixel * 4);
    return Buffer.from(writeBmp({ width: EMBLEM_SIDE, height: EMBLEM_SIDE, data }));
}

/**
 * Asks for text that is in the page, even if it is scrolled away or its window is hidden. `first`
 * is needed because the text may occur several times, which Playwright would otherwise refuse.
 */
const untilText = ({ page }: Visitor, selector: string, hasText: string) =>
    page.locator(selector, { hasText }).first().waitFor({ state: 'attached' });

const accept = (visitor: Visitor) => visitor.press(visitor.page.locator('#WinPrompt .btn').first());

/** Chooses an entry of the menu that a right click, or a resting finger, opens on another player. */
async function choose(visitor: Visitor, other: Visitor, entry: string): Promise<void> {
    // Waits until the other player has a point on this visitor's screen, as the two clients do not
    // learn of each other at the same moment.
    const { x, y } = await visitor.until(({ findUnitPoint }, id) => findUnitPoint(id), other.player.id);
    const choice = visitor.page.locator('#ContextMenu .menu').getByText(entry);
    if (visitor.hasTouch) {
        // The finger must rest until the menu is there. Releasing it sooner would make it a tap.
        const finger = await visitor.hold({ x, y });
        await choice.waitFor();
        await finger.release();
    } else {
        await visitor.page.mouse.move(x, y);
        // The right click goes to whatever the client has found under the pointer, so the name
        // must be known before the click.
        await visitor.until(({ EntityManager }) => EntityManager.getOverEntity()?.display.name);
        await visitor.page.mouse.click(x, y, { button: 'right' });
    }
    await visitor.press(choice);
}

async function talk(rowan: Visitor, hazel: Visitor): Promise<void> {
    // The accents and the umlaut also check that letters outside ASCII survive the way through the
    // server.
    await hazel.say(`Café für zwei ${HOSTILE}`);
    await untilText(rowan, '#chatbox', `Hazel : Café für zwei ${HOSTILE}`);
    await choose(hazel, rowan, 'Add as a friend');
    await accept(rowan);
    await choose(rowan, hazel, 'Whisper');
    await rowan.page.locator('.input-whisper').fill('A word in your ear');
    await rowan.page.keyboard.press('Enter');
    await untilText(hazel, '.whisper-body', 'A word in your ear');
    await hazel.shoot('company-whisper');
    for (const visitor of [rowan, hazel]) await visitor.press('.whisper-header .close');
    // Shows the shirt that the story put on Hazel before this chapter began.
    await choose(rowan, hazel, 'See what Hazel wears');
    await untilText(rowan, '#vieweqgeneral', 'Linen Shirt');
    await rowan.press('[id^=PlayerViewEquip] .titlebar .close');
}

async function formParty(rowan: Visitor, hazel: Visitor): Promise<void> {
    // The quotes keep the name together, because it contains spaces.
    await rowan.say(`/organize "${HOSTILE}"`);
    // The menu offers an invitation to the party only to someone who has one, so Rowan's client
    // must know of it first.
    await rowan.until(({ Session }) => Session.isPartyLeader);
    await choose(rowan, hazel, 'to the party');
    await untilText(hazel, '#WinPrompt', HOSTILE);
    await accept(hazel);
    await hazel.read(({ PartyFriends }) => PartyFriends.show());
    await untilText(hazel, '#PartyFriends .partyname', HOSTILE);
    // Changes the hit points on the server alone. The 17 can reach Hazel's window only as news
    // about a member of her party.
    rowan.player.set({ hp: 17 });
    await untilText(hazel, '#PartyFriends .party .node', '17');
    await hazel.read(({ PartyFriends }) => PartyFriends.hide());
}

async function foundGuild(rowan: Visitor, hazel: Visitor): Promise<void> {
    await hazel.read(({ Guild }) => Guild.toggle());
    await hazel.press('#GuildCompanion .btn_create');
    // Puts the whole name into the focused field without key presses, so no letter can act as a
    // shortcut.
    await hazel.page.keyboard.insertText(HOSTILE);
    await hazel.shoot('company-founding');
    await hazel.press('#GuildCompanion .btn_ok');
    await untilText(hazel, '#Guild .line.name', HOSTILE);
    await hazel.say('/guildinvite Rowan');
    await accept(rowan);
    // Begins to listen before the press. The event comes only once and would be lost if the wait
    // began after it.
    const choosing = hazel.page.waitForEvent('filechooser');
    await hazel.press('#Guild .emblem_edit');
    await (await choosing).setFiles({ name: 'emblem.bmp', mimeType: 'image/bmp', buffer: drawEmblem() });
    // Looks at Hazel through Rowan's client, so the emblem must have gone up to the server and
    // down again.
    await rowan.until(({ EntityManager }, id) => Boolean(EntityManager.get(id)?.display.emblem), hazel.player.id);
    await hazel.shoot('company-guild');
    await hazel.press('#Guild .titlebar .close');
    await rowan.page.keyboard.press('Alt+g');
    await rowan.press('#Guild .tabs .members');
    // The `$` sends the line to the guild and is not part of what Rowan reads.
    await hazel.say('$Welcome');
    await untilText(rowan, '#chatbox', 'Hazel : Welcome');
    await rowan.shoot('company-members');
    await rowan.press('#Guild .titlebar .close');
}

async function meetInRoom(rowan: Visitor, hazel: Visitor): Promise<void> {
    await hazel.say('/chat');
    await hazel.page.locator('#ChatRoomCreate [name=title]').fill(HOSTILE);
    // Makes the room a closed one, so Rowan is asked for the password below.
    await hazel.press('#ChatRoomCreate [name=public][value="0"]');
    await hazel.page.locator('#ChatRoomCreate [name=password]').fill('acorn');
    await hazel.press('#ChatRoomCreate .ok');
    await rowan.page.locator('.EntityRoom button', { hasText: '<img' }).dblclick();
    await rowan.page.locator('#InputBox input').fill('acorn');
    await rowan.page.keyboard.press('Enter');
    await rowan.page.locator('.sendmsg').fill('Just us');
    await rowan.page.keyboard.press('Enter');
    await untilText(hazel, '#ChatRoom .messages', 'Rowan : Just us');
    await hazel.shoot('company-room');
    for (const visitor of [rowan, hazel]) await visitor.press('#ChatRoom .titlebar .close');
}

/** Hazel offers two draughts, and Rowan 120 zeny. */
async function offer(rowan: Visitor, hazel: Visitor): Promise<void> {
    await choose(rowan, hazel, 'Trade with');
    await accept(hazel);
    // The partner has accepted just now, so the window takes no press and no text at first.
    for (const visitor of [rowan, hazel]) await visitor.until(({ Trade }) => Trade._host?.inert === false);
    await rowan.page.locator('#Trade input.zeny').fill('120');
    // Rowan settles his side here, while Hazel's is left open. The story then decides whether she
    // cancels or agrees.
    await rowan.press('#Trade .ok.enabled');
    await hazel.read(({ Inventory }) => Inventory.toggle());
    await hazel.drag('[id^=InventoryV] .content .item', '#Trade .box.send');
    await hazel.page.locator('#InputBox input').fill('2');
    await hazel.page.keyboard.press('Enter');
    // The same draughts lie in opposite boxes: Rowan receives them and Hazel sends them.
    for (const [visitor, side] of [
        [rowan, 'recv'],
        [hazel, 'send'],
    ] as const) {
        await visitor.page.locator('#Trade .box .item').waitFor();
        expect(await visitor.page.locator(`#Trade .box.${side} .item`).count(), `${side} of the trade`).toBe(1);
    }
    // Hides the inventory again because `offer` runs twice and opens it with a toggle, which would
    // otherwise close it the second time.
    await hazel.read(({ Inventory }) => Inventory.hide());
}

const belongingsOf = ({ zeny, inventory }: Player) => [zeny, inventory.countOf(DRAUGHT)];

/**
 * Polls the client until it shows the expected zeny and draughts, then reads the server's numbers
 * once. A client that has no draughts counts as 0.
 */
async function expectBelongings(visitor: Visitor, expected: readonly number[]): Promise<void> {
    const read = () =>
        visitor.read(({ Session, bag }, id) => [Session.zeny, bag.carried.findById(id)?.count ?? 0], DRAUGHT);
    await expect.poll(read).toEqual(expected);
    expect(belongingsOf(visitor.player)).toEqual(expected);
}

story('two players talk, become friends, form a party and a guild, meet in a room and trade', async (stage) => {
    // A new guild has no emblem yet, so the request for it fails.
    stage.tolerate(/404.*emblem\/download/);
    // Set before Hazel enters, so she appears near Rowan and each can press the other.
    stage.world.player('Hazel').cell = [47, 44];
    const [rowan, hazel] = await Promise.all([
        stage.play('Rowan', { screen: SMALL_DESKTOP }),
        stage.play('Hazel', { screen: 'phone' }),
    ]);
    hazel.player.give(DRAUGHT, 5);
    hazel.player.give(SHIRT, 1);
    // Puts the shirt on directly at the server, in the place that the item itself names.
    for (const item of hazel.player.inventory.items) if (item.id === SHIRT) item.worn = item.location;

    await talk(rowan, hazel);
    await formParty(rowan, hazel);
    await foundGuild(rowan, hazel);
    await meetInRoom(rowan, hazel);

    await offer(rowan, hazel);
    await hazel.shoot('company-trade');
    await hazel.press('#Trade .cancel');
    // A cancelled trade changes nothing: Hazel still has 500 zeny and 5 draughts.
    await expectBelongings(hazel, [500, 5]);
    await offer(rowan, hazel);
    await hazel.press('#Trade .ok.enabled');
    // The last step is open only after both have settled their sides, so Hazel's `ok` has to come
    // before it.
    for (const visitor of [hazel, rowan]) await visitor.press('#Trade .trade.enabled');
    // Hazel gains 120 zeny and gives 2 draughts, so 500 and 5 become 620 and 3. For Rowan, 500 and
    // 0 become 380 and 2.
    await expectBelongings(hazel, [620, 3]);
    await expectBelongings(rowan, [380, 2]);

    await rowan.read(({ Inventory }) => Inventory.toggle());
    // A click with Shift puts a link to the item into the chat line, and the words said next are
    // added to it.
    await rowan.page.locator('[id^=InventoryV] .content .item').click({ modifiers: ['Shift'] });
    await rowan.say(' is mine now');
    await hazel.page.locator('#chatbox .item-link').first().waitFor({ state: 'attached' });

    // Closing the page ends the connection. Rowan hears of it twice, as a friend and as a member
    // of the guild.
    await hazel.page.close();
    await untilText(rowan, '#chatbox', 'Hazel has gone offline.');
    await untilText(rowan, '#chatbox', 'Hazel of your guild has gone.');
});
