/*
 * Drives the item shop, the pass, the VIP purchase and the Stamina button in a browser, with the
 * test playing the server. `tell` and `answerShop` deliver replies, `said` and `nonceOf` read what
 * the client has sent, and `expectReachable` checks the layout. Shop and VIP replies carry the
 * nonce of the latest matching request, so `nonceOf` has to be called after the action that sends
 * it. The services are installed once for all tests, while the touch interface is added and
 * removed around each one.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../tools/testing/useSampleGame';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { MapMainHandlers } from '../../engine/handlers/player/MapMainHandlers';
import { CashShopHandlers } from '../../engine/handlers/shops/CashShopHandlers';
import { GuildEngine } from '../../engine/handlers/social/GuildEngine';
import { PartyEngine } from '../../engine/handlers/social/PartyEngine';
import { EntityHandlers } from '../../engine/handlers/units/EntityHandlers';
import { Entity } from '../../entities/Entity';
import { PACKET } from '../../network/packets/PACKET';
import { chatRoom } from '../../player/company/chatRoom';
import { CashShop } from '../../windows/shops/CashShop/CashShop';
import { Hud } from '../hud/Hud';
import { installOnlineTouchControls } from '../hud/installOnlineTouchControls';
import { installOnlineServices } from './installOnlineServices';
import { openItemShop } from './shop/openItemShop';
import { TokenServices } from './TokenServices';

const { CZ, ZC } = PACKET;
const SCREENS = [
    [844, 390],
    [390, 844],
];
/**
 * Has to appear letter by letter. If it were inserted as markup, the tag would be missing from
 * `textContent`.
 */
const HOSTILE = '<img src=x> with a name that is far too long for its column';

const stay = useHandlers([MapMainHandlers, EntityHandlers, CashShopHandlers, PartyEngine, GuildEngine]);

const find = (selector: string) => MobileUI.query<HTMLInputElement>(selector);
/**
 * Takes the first button whose whole text matches, so "Buy" means the first card still for sale.
 * The cast hides a missing button, which then fails where it is used.
 */
const button = (text: string) =>
    MobileUI.queryAll('.touch-dialog button').find(({ textContent }) => textContent === text) as HTMLButtonElement;
/**
 * Joins the fields as the server does: `tell('HVLStaminaMode', 0)` delivers "HVLStaminaMode|0".
 */
const tell = (...fields: unknown[]) => stay.receive(ZC.NOTIFY_PLAYERCHAT, { msg: fields.join('|') });
const said = () => stay.sent(CZ.REQUEST_CHAT).map(({ msg }) => msg.replace('Rowan : ', ''));
/**
 * The nonce is the last word of the latest matching command. Undefined if none was sent.
 */
const nonceOf = (word: string) =>
    said()
        .findLast((text) => text.startsWith(`@hvlmobileshop ${word}`))
        ?.split(' ')
        .at(-1);

/**
 * Gives a wallet of 5,000 and 20 carried tokens, every item at 100, and item 512 with 0 of 5 left.
 */
function answerShop(): void {
    const items = [501, 505, 512, 611, 1116, 4001, 62021, 99_999].map((itemId) => ({ itemId, price: 100 }));
    stay.receive(ZC.SE_CASHSHOP_OPEN3, { cashPoints: 20 });
    stay.receive(ZC.ACK_SCHEDULER_CASHITEM, { items });
    tell('HVLShop|status', nonceOf('status'), 1, 5000, 20);
    tell('HVLShopStock', nonceOf('status'), 512, 0, 5);
}

/** Checks that controls lie fully on the screen and that nothing covers them. */
async function expectReachable(shot: string, ...controls: HTMLElement[]): Promise<void> {
    await takeShot(`${shot}-${innerWidth}`);
    const isCovered = (control: HTMLElement) => {
        const { left, width, top, bottom } = control.getBoundingClientRect();
        // Probes two points at the control's centre line, 2 pixels inside its top and bottom
        // edges. Outside the screen `elementFromPoint` gives null, which no control contains, so a
        // control that is cut off counts as covered too.
        return [top + 2, bottom - 2].some((y) => !control.contains(Hud.root.elementFromPoint(left + width / 2, y)));
    };
    // Compares texts, so that a failure names the buttons that can't be reached.
    expect(controls.filter(isCovered).map(({ textContent }) => textContent)).toEqual([]);
}

beforeAll(() => {
    installOnlineServices({ onAutomationStopped: () => {} });
    installOnlineTouchControls();
});

beforeEach(async () => {
    await setScreen(844, 390);
    Session.AuthCode++;
    MobileUI.append();
});

afterEach(() => {
    MobileUI.remove();
    // The shop test sets an origin. If it stayed, shops opened by later tests would try to load a
    // catalogue as well.
    ConfigStore.set('webOrigin', undefined);
    vi.restoreAllMocks();
});

test.each(SCREENS)(
    'the item shop at %i by %i keeps typed text when replies come, and works inside a chat room',
    async (width, height) => {
        const products = [{ item_id: 501, name: HOSTILE, max_per_account: 9 }];
        // The origin and the faked answer must be ready before the shop opens, because the
        // catalogue is requested only at that moment.
        vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json({ products }));
        ConfigStore.set('webOrigin', location.origin);
        await setScreen(width, height);
        openItemShop();
        answerShop();
        // Polled, since the catalogue arrives asynchronously, unlike the packets above.
        await expect.poll(() => find('.hvl-shop-card strong').textContent).toBe(HOSTILE);
        // Item 512 is sold out. Item 99999 isn't in the catalogue, so its name comes from the
        // game's fallback.
        expect([button('Sold out').disabled, find('[data-item-id="99999"] strong').textContent]).toEqual([
            true,
            'Item 99999',
        ]);
        await expectReachable('shop-list', button('Close'), button('↻'), button('Buy'));

        button('Buy').click();
        // A value set by script fires no event, so `input` is dispatched below to make the review
        // recalculate.
        const field = Object.assign(find('.hvl-shop-quantity input'), { value: '3' });
        field.focus();
        field.dispatchEvent(new Event('input'));
        // The same answer again must neither replace the typed 3 nor take the focus. Confirming
        // stays disabled, as 300 tokens are needed and 20 are carried.
        answerShop();
        expect([field.value, Hud.root.activeElement, button('Confirm purchase').disabled]).toEqual(['3', field, true]);
        const transfer = button('Transfer 280 wallet tokens');
        await expectReachable('shop-review', button('Close'), transfer, button('Confirm purchase'));
        transfer.click();
        chatRoom.enter({});
        // The reply arrives while the player is in a chat room and must still count. Moving 280
        // tokens leaves 4,720 in the wallet and 300 carried, exactly the price of three pieces.
        tell('HVLShop|withdraw', nonceOf('withdraw 280'), 1, 4720, 300);
        chatRoom.leave();
        // `detail: 2` marks the second click of a double click, which must not buy anything.
        button('Confirm purchase').dispatchEvent(new MouseEvent('click', { detail: 2 }));
        expect(stay.sent(CZ.SE_PC_BUY_CASHITEM_LIST)).toEqual([]);
        // The second tap must send no further order: the expected array has a single entry, and
        // `toMatchObject` also compares array lengths.
        for (let tap = 0; tap < 2; tap++) button('Confirm purchase').click();
        expect(stay.sent(CZ.SE_PC_BUY_CASHITEM_LIST)).toMatchObject([{ item_list: [{ itemId: 501, amount: 3 }] }]);

        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT);
        expect(field.checkVisibility()).toBe(false);
        button('Buy').click();
        // A status that follows the purchase must leave the newly chosen item open. Only a new
        // receipt may clear the choice.
        tell('HVLShop|status', nonceOf('status'), 1, 4720, 0);
        expect(field.checkVisibility()).toBe(true);
        Hud.closeDialog();
        // Closing sends one close packet, and none of the service lines has reached the chat or a
        // dialog.
        expect([stay.sent(CZ.CASH_SHOP_CLOSE).length, stay.texts, stay.player.dialog.text]).toEqual([1, [], '']);
    },
);

test.each(SCREENS)(
    'the pass at %i by %i keeps its scroll position, and can be closed during a payment',
    async (width, height) => {
        const tellState = () => tell('HVLBP|202612|3|340|100|12|0|1|135|42|0|20|0|1|0|0|0');
        const onBack = vi.fn();
        await setScreen(width, height);
        TokenServices.battlePass.open({ onBack });
        // No reply has been given yet, so Retry and Back must be usable while the pass is still
        // loading.
        await expectReachable('pass-loading', button('Retry'), button('Back'));
        button('Back').click();
        expect([onBack.mock.calls.length, Hud.dialogs.isOpen]).toEqual([1, false]);

        TokenServices.battlePass.open();
        tellState();
        // Five pages of ten equal entries. Level 11 is therefore the first entry of the second
        // page, and its VIP reward is ten of item 505.
        for (const page of [1, 2, 3, 4, 5]) tell('HVLBPRewards', page, Array(10).fill('501,2,505,10').join(';'));
        // The pass state alone isn't enough to buy. The button waits for the VIP status in the
        // next step.
        expect(button('Buy VIP Pass').disabled).toBe(true);
        tell('HVLVIP|status', nonceOf('vip'), 0, 0);
        button('EXP sources').click();
        await expectReachable(
            'pass',
            button('×'),
            button('Claim All'),
            button('Buy VIP Pass'),
            find('[data-track="vip"]'),
        );
        find('.hvl-bp-scroll').scrollLeft = 830;
        // An unchanged state is delivered again, which must not reset the horizontal position.
        tellState();
        expect(find('.hvl-bp-scroll').scrollLeft).toBe(830);
        find('[data-level="11"][data-track="vip"]').click();
        expect(find('.hvl-bp-notice').textContent).toBe('Lv. 11 · Dew Draught ×10 · VIP required');

        button('Buy VIP Pass').click();
        tell('HVLVIP|status', nonceOf('vip'), 0, 0);
        answerShop();
        expect(find('.hvl-vip-price').textContent).toContain('transfer 80 wallet tokens');
        await expectReachable('pass-confirm', button('Okay'), button('Cancel'));
        button('Okay').click();
        tell('HVLVIP|status', nonceOf('vip'), 0, 0);
        await expectReachable('pass-paying', button('Close'));
        button('Close').click();
        // Closing only takes the dialog away. The payment that has begun goes on in its service.
        expect([Hud.dialogs.isOpen, TokenServices.vipPurchase.snapshot().phase]).toEqual([false, 'paying']);
    },
);

test('closing the shop before the server has answered opens no other window', () => {
    // The answer comes after the dialog has gone and must not bring up the game's own cash shop
    // window instead.
    openItemShop();
    Hud.closeDialog();
    answerShop();
    expect(CashShop.isShown).toBe(false);
});

test("the server's replies also count in guild and party chat, but not when another member writes them", () => {
    // Resembles a service reply but is a line of chat, so it has to be shown and must not change
    // the Semi-Auto button.
    const imitation = 'Semi-Auto target: x : hello';
    const shown = () => [find('#hvl-stamina').ariaPressed, find('#hvl-semi-auto').textContent];
    stay.receive(ZC.GUILD_CHAT, { msg: 'HVLStaminaMode|0' });
    stay.receive(ZC.GUILD_CHAT, { msg: imitation });
    stay.receive(ZC.NOTIFY_CHAT_PARTY, { AID: 77, msg: 'HVLStaminaMode|1' });
    expect(shown()).toEqual(['false', 'Semi-Auto']);
    // The same text counts once it carries the player's own account id. The two lines that didn't
    // count are the only ones shown as chat.
    stay.receive(ZC.NOTIFY_CHAT_PARTY, { AID: Session.AID, msg: 'HVLStaminaMode|1' });
    expect([shown()[0], stay.texts]).toEqual(['true', [imitation, 'HVLStaminaMode|1']]);
});

test('a second tap on Stamina waits for the answer to the first', () => {
    // Only the first tap sends a command, because the tracker is busy until the mode reply
    // arrives.
    for (let tap = 0; tap < 2; tap++) find('#hvl-stamina').click();
    expect([said().length, find('#hvl-stamina').ariaBusy]).toEqual([1, 'true']);
    tell('HVLStaminaMode', 0);
    expect([find('#hvl-stamina').ariaBusy, find('#hvl-stamina').ariaPressed]).toEqual(['false', 'false']);
    find('#hvl-stamina').click();
    tell('HVLStaminaMode', 1);
    expect(said().length).toBe(2);
});

test("a hold on Stamina only opens the details; another player's line is only chat", async () => {
    stay.addUnit(77, { objecttype: Entity.TYPE_PC, job: 0 });
    // Spoken by the unit 77, so it must appear as chat and leave Stamina on.
    stay.receive(ZC.NOTIFY_CHAT, { GID: 77, msg: 'HVLStaminaMode|0' });
    expect([stay.texts, find('#hvl-stamina').ariaPressed]).toEqual([['HVLStaminaMode|0'], 'true']);

    await input.touch('touchStart', centerOf(find('#hvl-stamina')));
    // Longer than the 550 ms that make a hold.
    await new Promise((resolve) => setTimeout(resolve, 600));
    await input.touch('touchEnd');
    // Polled because the dialog opens, and asks for the status, only some time after the finger is
    // lifted. The status command being the only one sent proves that the hold didn't toggle.
    await expect.poll(said).toEqual(['@cardstamina']);
    tell('Card stamina: 999/6000 kills remaining. Auto-Battle rewards: 90%.');
    expect(find('.hvl-stamina-detail').textContent).toBe('999 / 6,000 kills remaining');
    await expectReachable('stamina', button('Close'));
});
