import { expect } from 'vitest';
import { classicMail } from '../practice-server/subjects/commerce/classicMail';
import { wodexMail } from '../practice-server/subjects/commerce/wodexMail';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const APPLE = 512;
const MARKUP = '<b>Apples</b>';

async function expectBelongings(visitor: Visitor, zeny: number, apples: number): Promise<void> {
    const { player } = visitor;
    await expect.poll(() => [player.zeny, player.inventory.countOf(APPLE)]).toEqual([zeny, apples]);
    await visitor.until(
        ({ Session, Inventory }, [id, ...wanted]) =>
            Session.zeny === wanted[0] && Inventory.getItemById(id)?.count === wanted[1],
        [APPLE, zeny, apples],
    );
}

story('Hazel mails zeny and apples in both systems by mouse, and Rowan takes them by finger', async (stage) => {
    const { world } = stage;
    const [rowan, hazel] = await Promise.all([stage.play('Rowan', { screen: 'phone' }), stage.play('Hazel')]);
    const fill = (selector: string, text: string) => hazel.page.locator(selector).fill(text);
    const openFromMenu = async (action: string) => {
        await hazel.press('#btn_open');
        await hazel.press(`.wo-menu-card[data-action="${action}"]`);
    };
    const apples = hazel.player.give(APPLE, 9);
    const attachApples = async (window: string, count: number) => {
        await openFromMenu('item');
        await hazel.drag(`#InventoryV3 .item[data-index="${apples?.index}"]`, `${window} .attachments`);
        await fill('#inputbox input', String(count));
        await hazel.press('#inputbox ui-button');
        await hazel.page.locator(`${window} .attachments .item`).waitFor();
        await hazel.press('#InventoryV3 .close');
    };
    hazel.player.set({ zeny: 5000 });

    await openFromMenu('mail');
    await hazel.press('#Wodex .write');
    await fill('#WriteWodex .name', 'rowan');
    await hazel.press('#WriteWodex .confirm');
    await fill('#WriteWodex .subject', MARKUP);
    await hazel.page.locator('#WriteWodex .letter').pressSequentially('a\nb');
    await fill('#WriteWodex .zeny', '1000');
    await attachApples('#WriteWodex', 3);
    await hazel.shoot('mail-wodex-write');
    await hazel.press('#WriteWodex .send');
    await expectBelongings(hazel, 1480, 6);
    await hazel.press('#Wodex .close');

    await rowan.page.locator('#WodexIcon ui-button').waitFor();
    await rowan.shoot('mail-icon');
    await rowan.press('#WodexIcon ui-button');
    await rowan.press(rowan.page.locator('#Wodex .subject', { hasText: MARKUP }));
    expect(await rowan.page.locator('#ReadWodex .letter', { hasText: 'b' }).textContent()).toBe('a\nb');
    await rowan.shoot('mail-wodex-read');
    await rowan.press('#ReadWodex .take-items');
    await rowan.press('#ReadWodex .take-zeny');
    await expectBelongings(rowan, 1500, 3);
    await rowan.press('#ReadWodex .delete');
    await rowan.press(rowan.page.locator('#WinPrompt .btn').first());
    await rowan.press('#Wodex:has(.deleted) .close');
    expect(world.use(wodexMail).lettersOf(rowan.player)).toEqual([]);

    // The first try names nobody, and gives everything back.
    const classic = world.use(classicMail);
    classic.open(hazel.player);
    await hazel.press('#Mail .to-compose');
    await fill('#Mail .header', MARKUP);
    for (const receiver of ['Nobody', 'Rowan']) {
        await expectBelongings(hazel, 1480, 6);
        await fill('#Mail .to', receiver);
        await hazel.press('#Mail .enter-zeny');
        await fill('#Mail .zeny', '480');
        await hazel.press('#Mail .confirm-zeny');
        await attachApples('#Mail', 2);
        await hazel.press('#Mail .send');
    }
    await expectBelongings(hazel, 1000, 4);
    await hazel.shoot('mail-classic-write');

    classic.open(rowan.player);
    await rowan.press(rowan.page.locator('#Mail .subject', { hasText: MARKUP }));
    await rowan.page.locator('#ReadMail .item').waitFor();
    await rowan.shoot('mail-classic-read');
    await rowan.press('#ReadMail .carried');
    await rowan.page.locator('#ReadMail .item').waitFor({ state: 'detached' });
    await expectBelongings(rowan, 1980, 5);
    await rowan.press('#ReadMail .delete');
    await expect.poll(() => classic.lettersOf(rowan.player)).toEqual([]);
});
