/*
 * Follows a player's tokens from the wallet through two purchases, and checks each step against
 * the ledger of the practice server. Stamina is switched off and on first, independent of the
 * rest. The shop purchase needs a transfer before it, and so does VIP, whose transfer is answered
 * only after a change of map. The claim at the end comes after VIP, because both tracks are
 * claimed together.
 */
import { expect } from 'vitest';
import { toldLine } from '../practice-server/Mishaps';
import { cashShop } from '../practice-server/subjects/commerce/cashShop';
import { wodexMail } from '../practice-server/subjects/commerce/wodexMail';
import { hudCommands } from '../practice-server/subjects/services/hudCommands';
import { memberships } from '../practice-server/subjects/services/memberships';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const UPRIGHT = { width: 390, height: 844 };

const choose = (visitor: Visitor, name: string) =>
    visitor.press(visitor.page.getByRole('button', { name, exact: true }));

async function openFromMenu(visitor: Visitor, name: string): Promise<void> {
    await visitor.press('#hvl-menu-toggle');
    await choose(visitor, name);
}

story('stamina is switched, an item and VIP are bought with tokens, and both tracks are claimed', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;
    // The ledger is taken once and read again later, so it has to stay the same array to which the
    // server adds its entries.
    const { ledger } = stage.world.use(cashShop).pointsOf(player);
    const see = (text: string) => page.getByText(text).waitFor();

    await page.locator('#hvl-stamina', { hasText: '6,000' }).waitFor();
    await rowan.press('#hvl-stamina');
    await page.locator('#hvl-stamina', { hasText: 'OFF' }).waitFor();
    expect(stage.world.use(hudCommands).stateOf(player)).toMatchObject({ buildWord: 'practice1', isStaminaOn: false });
    await rowan.press('#hvl-stamina');
    await page.locator('#hvl-stamina', { hasText: '6,000' }).waitFor();

    await openFromMenu(rowan, 'Item Shop');
    await page.getByText('Thistleback Card (limited)').waitFor({ state: 'attached' });
    await rowan.shoot('tokens-shop');
    await rowan.press('.hvl-shop-card[data-item-id="501"] button');
    // At 50 tokens each, 30 cost 1,500. The transfer of 500 brings the carried tokens up to just
    // that amount.
    await page.getByLabel('Quantity').fill('30');
    await choose(rowan, 'Transfer 500 wallet tokens');
    await see('Carried 1,500'); // the notice of the transfer may have disappeared already
    await choose(rowan, 'Confirm purchase');
    await see('Purchase complete.');
    await rowan.press('.hvl-item-shop .touch-close');

    // The map changes before the transfer is answered.
    const release = stage.server.mishaps.hold(toldLine('HVLShop|withdraw'));
    await openFromMenu(rowan, 'VIP & Monthly Battle Pass');
    await rowan.press('#hvl-buy-vip:enabled');
    await rowan.press('#hvl-vip-confirm');
    // Two entries come from the shop, and the third is the transfer for VIP. The server has booked
    // it by now, but its answer is still held back, so the warp falls between the two.
    await expect.poll(() => ledger.length).toBe(3);
    player.warp({ map: MAPS.orchard, cell: [24, 30] });
    await rowan.untilOnMap(MAPS.orchard);
    release();
    await expect.poll(() => stage.world.use(memberships).passOf(player).isVip).toBe(true);
    // Comparing the whole list also shows that the change of map made no transfer or purchase
    // happen twice.
    expect(ledger).toEqual(['transfer of 500', '30 of 501 for 1500', 'transfer of 1500', '1 of 62021 for 1500']);

    await page.setViewportSize(UPRIGHT);
    await openFromMenu(rowan, 'VIP & Monthly Battle Pass');
    await rowan.press('#hvl-bp-claim-all:enabled');
    await see('6 reward(s) sent to your mailbox.');
    const { lettersOf } = stage.world.use(wodexMail);
    // The items of all letters are counted together, so it does not matter over how many letters
    // the six rewards are spread.
    expect(lettersOf(player).flatMap(({ items }) => items)).toHaveLength(6);
    await expect.poll(() => page.locator('.hvl-bp-card.claimed').count()).toBe(6);
    await rowan.shoot('tokens-pass');
    // Lines meant for the client's own windows must not show up as text in the page.
    expect(await page.getByText(/HVL|Card stamina:|@hvl/).count()).toBe(0);
});
