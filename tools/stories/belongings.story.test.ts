/*
 * Plays one long visit twice, once by mouse and once by finger, in which a player uses, stores,
 * wears and compares items and finds them again. The small functions press and drag in the
 * client's windows, while the expectations look at both the page and the practice server's
 * `player`, so a change has to arrive on both sides. The steps build on each other and cannot be
 * reordered freely. The counts and window places that the earlier ones leave are what
 * `expectAllBack` looks for after the warp and, with a finger, after the reload.
 */
import { expect } from 'vitest';
import { storage } from '../practice-server/subjects/items/storage';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const INVENTORY = 'div.ui-window#InventoryV3';
const EQUIPMENT = 'div.ui-window#EquipmentV4';
const STORAGE = 'div.ui-window#Storage';
const CART = 'div.ui-window#CartItems';
const DETAILS = '#ItemInfo .title';

/**
 * Takes an undefined index so that callers can pass `item?.index` unchecked. The selector then
 * asks for `data-index="undefined"`, and the step waits in vain instead of touching another item.
 */
const cell = (window: string, index: number | undefined) => `${window} .item[data-index="${index}"]`;
/**
 * Makes the text under which the client finds a window's saved state. `place(230, 60, { tab: 0 })`
 * gives `{"_version":1,"x":230,"y":60,"tab":0}`.
 */
const place = (x: number, y: number, more = {}) => JSON.stringify({ _version: 1, x, y, ...more });

/** Returns place and size of a window in whole pixels, as they are stored. */
async function locate({ page }: Visitor, window: string): Promise<number[]> {
    // The order is x, y, width, height, so the first number is the left edge. A window that is not
    // visible has no box and gives an empty list.
    return Object.values((await page.locator(window).boundingBox()) ?? {}).map(Math.round);
}

/**
 * Answers the question for an amount that follows when a stack is dropped. `fill` also focuses the
 * field, so Enter reaches it.
 */
async function answerAmount({ page }: Visitor, amount: number): Promise<void> {
    await page.locator('#InputBox input').fill(String(amount));
    await page.keyboard.press('Enter');
}

async function openFromMenu(visitor: Visitor, entry: string): Promise<void> {
    await visitor.press('#btn_open');
    await visitor.press(`.wo-menu-card[data-action="${entry}"]`);
}

/**
 * The button names no item, so the press on the item has to come first.
 */
async function use(visitor: Visitor, index: number | undefined): Promise<void> {
    await visitor.press(cell(INVENTORY, index));
    await visitor.press(visitor.page.getByRole('button', { name: 'Use / Equip' }));
}

/** A right click. A phone makes the same event of a long press, but this browser does not. */
async function inspect({ page, hasTouch }: Visitor, target: string): Promise<void> {
    const item = page.locator(target);
    await (hasTouch ? item.dispatchEvent('contextmenu') : item.click({ button: 'right' }));
    // Callers read the details at once with `allInnerTexts`, which does not wait by itself.
    await page.locator(DETAILS).waitFor();
}

for (const hasTouch of [false, true]) {
    story(`belongings are used, worn, stored and found again, by ${hasTouch ? 'finger' : 'mouse'}`, async (stage) => {
        // The windows' places are stored before the client starts, so the drags between them begin
        // from a known layout. The cart starts hidden, which is why the story has to show it
        // later.
        const rowan = await stage.play('Rowan', {
            screen: { width: 1280, height: 800, hasTouch },
            storage: {
                Storage: place(230, 60, { height: 8, tab: 0 }),
                CartItems: place(330, 450, { width: 7, height: 4, show: false }),
            },
        });
        const { player, page } = rowan;
        const startCell = player.cell;
        const { open, setCart } = stage.world.use(storage);
        // Ten draughts are followed through the story: one is drunk (9), four go to the storage (5
        // stay), and three of those four go on to the cart (1 stays in the storage).
        const draughts = player.give(501, 10);
        const [hat, knife, carver, sword] = [2208, 1201, 1204, 1116].map((id) => player.give(id));
        const readCount = (window: string, index?: number) => page.locator(`${cell(window, index)} .count`).innerText();

        // Leaves room for healing, without which the later check for more than 10 hp could not
        // pass.
        player.set({ hp: 10 });
        await openFromMenu(rowan, 'item');
        await use(rowan, draughts?.index);
        // Using the draught has also opened its details. Another press closes them.
        await rowan.press(cell(INVENTORY, draughts?.index));
        await page.locator(DETAILS).waitFor({ state: 'detached' });
        await expect.poll(() => readCount(INVENTORY, draughts?.index)).toBe('9');
        expect(player.hp).toBeGreaterThan(10);

        open(player);
        setCart(player, true);
        // The server grants the cart, but its window is of use only once the client has heard of
        // it.
        await rowan.until(({ getPlayer }) => getPlayer()?.hasCart);
        await rowan.read(({ CartItems }) => CartItems.show());
        await rowan.drag(cell(INVENTORY, draughts?.index), `${STORAGE} .content`);
        await answerAmount(rowan, 4);
        await rowan.drag(cell(STORAGE, 1), `${CART} .content`);
        await answerAmount(rowan, 3);
        await expect.poll(() => readCount(CART, 2)).toBe('3');
        await page.locator('#storage-search-input').fill('draught');
        await rowan.press(`${STORAGE} .search-button`);
        // The word boundary accepts a 1 followed by other text, but not 10 or 12.
        await expect.poll(() => readCount('div.ui-window[id^="StorageFilter"]', 1)).toMatch(/^1\b/);
        await rowan.press(`${STORAGE} :is(.close, [data-close])`);
        await rowan.drag(cell(INVENTORY, draughts?.index), `${INVENTORY} .fav`);
        await expect.poll(() => draughts?.isFavourite).toBe(true);
        // Remembers the left edge, because the exact place after the drag depends on where the
        // title was grabbed. It starts near 330 and the drag aims at 560, so a larger number
        // proves the move.
        const [cartLeft] = await locate(rowan, CART);
        await rowan.drag(`${CART} .titlebar .text`, { x: 560, y: 490 });
        await expect.poll(async () => (await locate(rowan, CART))[0]).toBeGreaterThan(cartLeft);

        await openFromMenu(rowan, 'info');
        await rowan.press(page.getByRole('button', { name: 'Increase STR' }));
        await expect.poll(() => player.str).toBe(8);
        await rowan.press('#WinStatsV2 .titlebar .close');

        await rowan.press(`${INVENTORY} .equip`);
        // A worn item leaves the inventory's list, so the vanished cell shows that the server has
        // agreed.
        for (const worn of [hat, knife]) {
            await use(rowan, worn?.index);
            await page.locator(cell(INVENTORY, worn?.index)).waitFor({ state: 'detached' });
        }
        await rowan.until(({ getPlayer }) => getPlayer()?.accessory2 === 9001);
        await inspect(rowan, cell(INVENTORY, carver?.index));
        // The carver that was inspected comes first and the worn knife beside it second, as they
        // follow each other in the page.
        expect(await page.locator(`${DETAILS}, #ItemCompare .title`).allInnerTexts()).toEqual([
            expect.stringContaining('Carving Knife'),
            expect.stringContaining('Bread Knife'),
        ]);
        if (!hasTouch) await rowan.shoot('comparison');
        await rowan.press('#ItemInfo .close');
        await openFromMenu(rowan, 'equip');
        await page.locator(cell(`${EQUIPMENT} .weapon`, knife?.index)).waitFor();
        await rowan.press(`${EQUIPMENT} .switch_equip`);
        if (hasTouch) await rowan.shoot('belongings');
        // The equipment window was opened later, and if it lay over the inventory it would take
        // the start of the drag.
        await rowan.read(({ Inventory }) => Inventory.focus());
        await rowan.drag(cell(INVENTORY, sword?.index), '.swap_shield');
        await page.locator(`.swap_weapon .item[data-index="${sword?.index}"]`).waitFor();
        await rowan.press('#swap-button');
        // Waiting for the knife in the swap window comes first, since the next line reads the
        // server's values just once.
        await page.locator(`.swap_weapon .item[data-index="${knife?.index}"]:not(.grey)`).waitFor();
        expect([sword?.worn, knife?.worn]).toEqual([0x22, 0]);
        await rowan.press(`${EQUIPMENT} .titlebar .close`);

        // A press that went through a window to the ground would have made the player walk.
        expect(player.cell, 'no press has reached the map').toEqual(startCell);

        // Taken after the cart was dragged, so the comparison also shows that the new place was
        // kept and not the one stored at the start.
        const places = [await locate(rowan, INVENTORY), await locate(rowan, CART)];
        const expectAllBack = async () => {
            // The story gave five kinds of items: draughts, hat, knife, carver and sword. The worn
            // ones count too.
            await expect.poll(() => page.locator(`${INVENTORY} .ncnt`).innerText()).toMatch(/^5 /);
            await page.locator(cell(INVENTORY, knife?.index)).waitFor();
            await expect.poll(() => readCount(CART, 2)).toBe('3');
            // Reads the places once without polling, so the waits above must have seen both
            // windows filled before.
            expect([await locate(rowan, INVENTORY), await locate(rowan, CART)]).toEqual(places);
        };
        player.warp({ map: MAPS.orchard, cell: [24, 31] });
        await rowan.untilOnMap(MAPS.orchard);
        await expectAllBack();
        // Entering the map a second time takes long, and shows the same with a mouse. So only the finger's story does
        // it.
        if (!hasTouch) return;
        await page.reload();
        await rowan.play();
        // After a reload, the client may learn of the cart only when its windows are already open. The cart's window
        // then stays closed.
        await rowan.read(({ CartItems }) => CartItems.show());
        await expectAllBack();
    });
}
