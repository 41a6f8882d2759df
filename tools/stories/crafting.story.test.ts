/*
 * Takes one inventory through comparing, reforming, making, exchanging and forging, on a phone.
 * Each tool is used through the client, its window is filled by presses and drags, and then the
 * inventories of both sides are compared entry by entry. The materials are given once at the start
 * and shared by the steps, so changing what one step takes changes the counts of the later ones.
 */
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { story } from './helper/story';

const INVENTORY = 'div.ui-window#InventoryV3';
const cell = (window: string, index: number | undefined) => `${window} .item[data-index="${index}"]`;

story('items are compared, reformed, made and handed over on a phone', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phone' });
    const { player, page } = rowan;
    // Returns the index in the inventory, by which the windows mark their cells. An item that
    // could not be given yields 0.
    const give = (id: number, count = 1) => player.give(id, count)?.index ?? 0;
    const [worn, knife, card, hammer, whetstone, press, kit] = [1204, 1201, 4001, 613, 23_101, 23_102, 23_103].map(
        (id) => give(id),
    );
    const [apples, down, stone, crumbs] = [512, 909, 994, 1000].map((id) => give(id, 6));
    // Looks the entry up in the page when the item is used, since indexes can be vacated
    // meanwhile. If the entry is gone, nothing happens, and the next wait shows it.
    const use = (item: number) =>
        rowan.read(({ Inventory, bag }, index) => {
            const entry = bag.carried.get(index);
            if (entry) Inventory.useItem(entry);
        }, item);
    /** Waits until the server has used up the tool or card, and checks that both sides have the same inventory. */
    const expectUsedUp = async (id: number) => {
        await expect.poll(() => player.inventory.countOf(id)).toBe(0);
        await expectSameInventory();
    };
    const expectSameInventory = () => {
        // Worn items are left out because the client's bag does not list them as carried.
        const carried = player.inventory.items.filter((item) => !item.worn);
        // Six apples at index 3 would read `3 512 6 0 0`: index, id, count, refinement and first
        // card. The client's entries are written the same way, with 1 for a count that is not
        // given.
        const onServer = carried.map(
            (item) => `${item.index} ${item.id} ${item.count} ${item.refine} ${item.cards[0] ?? 0}`,
        );
        const onClient = () =>
            rowan.read(({ bag }) =>
                bag.carried.entries
                    .map(
                        (entry) =>
                            `${entry.index} ${entry.ITID} ${entry.count ?? 1} ${entry.RefiningLevel ?? 0} ${entry.slot?.card1 ?? 0}`,
                    )
                    .sort(),
            );
        // The server's list is taken once when the check begins, while the client's is read again
        // until it matches. So the server must be done before, which `expectUsedUp` sees to. Both
        // lists are sorted as text, so the order of the entries does not matter.
        return expect.poll(onClient).toEqual(onServer.sort());
    };
    await expectSameInventory();

    // The carver is worn first so that the knife has something to be compared with later.
    await use(worn);
    await rowan.until(({ bag }, index) => !bag.carried.get(index), worn);
    await use(card);
    await rowan.press('#ItemSelection .ok');
    await expectUsedUp(4001);

    await use(whetstone);
    await rowan.press(cell('#ItemReform', knife));
    // Sends the event that a long press makes on a phone.
    await page.locator('#ItemReform .base_item .item').dispatchEvent('contextmenu');
    await expect.poll(() => page.locator('#ItemCompare .title').innerText()).toMatch(/^Carving Knife/);
    await rowan.shoot('crafting-compare');
    await rowan.press('#ItemInfo .close');
    await rowan.press('#ItemReform .reform_enabled');
    await expectUsedUp(23_101);
    await rowan.press('#ItemInfo .close');

    await use(press);
    await rowan.press(cell('.available_mat_list', apples));
    await rowan.press('#LaphineSys .submit_button_enabled');
    await rowan.drag(cell('.available_mat_list', down), '#LaphineSys .left');
    await rowan.press('#LaphineSys .make_enabled');
    await expectUsedUp(23_102);

    await use(kit);
    await rowan.press('#LaphineUpg .available_mat_list .item');
    await rowan.press('#LaphineUpg .submit_button_enabled');
    await rowan.press('#LaphineUpg .make_enabled');
    await expectUsedUp(23_103);

    player.send(packet(0x07e3, 6).u32(0));
    await rowan.drag(cell('#ItemListWindowSelection', apples), '#ConvertItems .content');
    await page.locator('#InputBox input').fill('2');
    await page.keyboard.press('Enter');
    await rowan.press('#ConvertItems .exchange');
    await rowan.press('#MakeModelMessage .ok');
    // Six apples were given and two are exchanged here. One is left, so the steps before have
    // taken three.
    await expect.poll(() => player.inventory.countOf(512)).toBe(1);
    await expectSameInventory();

    await rowan.read(({ Inventory }) => Inventory.toggle());
    // The materials to be dragged lie on this tab, and their cells must be in view before the
    // drag.
    await rowan.press(`${INVENTORY} .tabs button[data-tab="etc"]`);
    await use(hammer);
    await rowan.press('#MakeItemSelection .ok');
    await rowan.shoot('crafting-forge');
    for (const material of [stone, crumbs]) await rowan.drag(cell(INVENTORY, material), '.materials');
    await rowan.press('#MakeItemSelection .ok');
    await expect.poll(() => player.inventory.find(1116)?.cards[1]).toBe(1283);
    await expectSameInventory();
});
