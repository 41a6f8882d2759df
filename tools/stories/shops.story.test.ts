import { expect } from 'vitest';
import { bank } from '../practice-server/subjects/commerce/bank';
import { cashShop } from '../practice-server/subjects/commerce/cashShop';
import { dealers } from '../practice-server/subjects/commerce/dealers';
import { playerShops } from '../practice-server/subjects/commerce/playerShops';
import { storage } from '../practice-server/subjects/items/storage';
import { createItem } from '../practice-server/world/items';
import type { Stage } from './helper/Stage';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const [DRAUGHT, BLUE_DRAUGHT, APPLE, KNIFE] = [501, 505, 512, 1201];
const TRADE_QUIT = 0x09d4;

/** Drags the first row that matches into the basket or the shop, and answers the prompts that follow. */
async function move(visitor: Visitor, window: string, row: string, ...answers: number[]): Promise<void> {
    await visitor.drag(visitor.page.locator(`${window} .InputWindow ${row}`).first(), `${window} .OutputWindow .list`);
    for (const answer of answers) {
        await visitor.page.locator('#inputbox input').fill(String(answer));
        await visitor.press('#inputbox ui-button');
    }
}

/** Waits until the server and the client both have this amount of zeny. */
async function expectZeny(visitor: Visitor, zeny: number): Promise<void> {
    await expect.poll(() => visitor.player.zeny).toBe(zeny);
    await visitor.until(({ Session }, expected) => Session.zeny === expected, zeny);
}

async function confirm(visitor: Visitor, button: string): Promise<void> {
    await visitor.press(`#NpcStore ${button}`);
    await visitor.page.locator('#NpcStore').waitFor({ state: 'detached' });
}

async function buySellAndBarter({ world, server }: Stage, rowan: Visitor): Promise<void> {
    const { player } = rowan;
    const chooseDeal = async (choice: number) => {
        const dealer = world.unit('Dealer');
        dealer.talk?.(player, dealer);
        await rowan.press(rowan.page.locator('#WinDeal .btn').nth(choice));
    };

    await chooseDeal(0);
    await move(rowan, '#NpcStore', '.item', 3);
    await rowan.shoot('shops-dealer');
    await confirm(rowan, '.buy');
    await expectZeny(rowan, 350);

    const knife = player.give(KNIFE);
    await chooseDeal(1);
    await move(rowan, '#NpcStore', `[data-index="${knife?.index}"]`);
    await confirm(rowan, '.sell');
    await expectZeny(rowan, 375);
    expect(server.received(TRADE_QUIT)).toHaveLength(1);

    player.give(APPLE, 4);
    world.use(dealers).open(player, 'Barter');
    await move(rowan, '#NpcStore', '.item', 2);
    await confirm(rowan, '.buy');
    await rowan.until(({ bag }, id) => bag.carried.findById(id)?.count === 2, BLUE_DRAUGHT);
}

async function bankAndSpendPoints({ world }: Stage, hazel: Visitor): Promise<void> {
    await hazel.page.keyboard.press('Control+b');
    await hazel.press('#Bank .max');
    await hazel.press('#Bank .deposit');
    await expectZeny(hazel, 0);
    await hazel.page.locator('#Bank .amount').fill('250');
    await hazel.press('#Bank .withdraw');
    await expectZeny(hazel, 250);
    expect(world.use(bank).balanceOf(hazel.player)).toBe(250);
    await hazel.press('#Bank .close');

    // The 70 points pay for the draught and the apple. The blue draught costs 80, so it stays in the cart.
    const points = Object.assign(world.use(cashShop).pointsOf(hazel.player), { cash: 70 });
    await hazel.press('#CashShopIcon ui-button');
    for (const id of [DRAUGHT, BLUE_DRAUGHT, APPLE]) await hazel.press(`#CashShop [data-id="${id}"] .add`);
    await hazel.press('#CashShop .buy');
    await hazel.press(hazel.page.locator('#WinPrompt .btn').first());
    await expect
        .poll(() => hazel.page.locator('#CashShop :is(.points, .total)').allTextContents())
        .toEqual(['5', '80 C']);
    await hazel.shoot('shops-cash');
    expect(points.cash).toBe(5);
    await hazel.press('#WinMSG .btn');
    await hazel.press('#CashShop .close');
}

story('Rowan trades by touch, then buys everything from the shop that Hazel has set up by mouse', async (stage) => {
    const { world } = stage;
    // Both players act at the same time, because that is faster than one after the other: each page is drawn all the
    // time, even while its player does nothing.
    const [rowan, hazel] = await Promise.all([stage.play('Rowan', { screen: 'phone' }), stage.play('Hazel')]);
    await Promise.all([buySellAndBarter(stage, rowan), bankAndSpendPoints(stage, hazel)]);

    hazel.player.cart.add(createItem(DRAUGHT, 5));
    world.use(storage).setCart(hazel.player, true);
    world.use(playerShops).setUpVending(hazel.player);
    await move(hazel, '#Vending', '.item', 5, 20);
    await hazel.page.locator('#Vending .shopname').fill('<b>Cheap</b>');
    await hazel.press('#Vending .ok');
    // The double click is sent as an event, because on a busy machine two taps could be too far apart for it.
    await rowan.page.locator('.EntityRoom button', { hasText: '<b>Cheap</b>' }).dispatchEvent('dblclick');
    await move(rowan, '#NpcStore', '.item', 5);
    await confirm(rowan, '.buy');
    await hazel.page.locator('#VendingReport .item', { hasText: 'Rowan100 Zeny' }).waitFor();
    await hazel.shoot('shops-report');
    await hazel.press('#VendingReport .end');
    await expectZeny(rowan, 275);
    await rowan.until(({ bag }, id) => bag.carried.findById(id)?.count === 8, DRAUGHT);
    await expectZeny(hazel, 350);
});
