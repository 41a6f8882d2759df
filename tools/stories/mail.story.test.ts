/*
 * Sends two letters with zeny and apples from Hazel to Rowan, one through each mail system, and
 * compares what both own after each step. Zeny and apples are state that runs through the whole
 * story, so the expected totals in each helper build on the helper before it. The Wodex letter has
 * to be sent before Rowan can take it. After that Rowan empties it while Hazel writes the classic
 * letter, and the classic letter is taken last.
 */
import { expect } from 'vitest';
import { classicMail } from '../practice-server/subjects/commerce/classicMail';
import { wodexMail } from '../practice-server/subjects/commerce/wodexMail';
import type { Stage } from './helper/Stage';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const APPLE = 512;
/**
 * The subject holds markup on purpose. The letters are later found by this literal text, which
 * would not match if a page turned the tags into a bold word.
 */
const MARKUP = '<b>Apples</b>';

/**
 * Waits until the server's player holds the amounts, then until the visitor's own page shows the
 * same. The page's count comes from an item entry, so a missing entry gives undefined and would
 * not match an expected 0.
 */
async function expectBelongings(visitor: Visitor, zeny: number, apples: number): Promise<void> {
    const { player } = visitor;
    await expect.poll(() => [player.zeny, player.inventory.countOf(APPLE)]).toEqual([zeny, apples]);
    await visitor.until(
        ({ Session, bag }, [id, ...wanted]) =>
            Session.zeny === wanted[0] && bag.carried.findById(id)?.count === wanted[1],
        [APPLE, zeny, apples],
    );
}

const fill = ({ page }: Visitor, selector: string, text: string) => page.locator(selector).fill(text);

async function openFromMenu(visitor: Visitor, action: string): Promise<void> {
    await visitor.press('#btn_open');
    await visitor.press(`.wo-menu-card[data-action="${action}"]`);
}

/**
 * Needs the inventory closed at the start, because the same toggle opens it here and closes it at
 * the end. The drag takes the first matching item, and the amount box then asks how many of the
 * stack to attach.
 */
async function attachApples(hazel: Visitor, window: string, count: number): Promise<void> {
    const toggleInventory = () => hazel.read(({ Inventory }) => Inventory.toggle());
    await toggleInventory();
    await hazel.drag('#InventoryV3 .item[data-index]', `${window} .attachments`);
    await fill(hazel, '#inputbox input', String(count));
    await hazel.page.keyboard.press('Enter');
    // The item must have arrived in the letter before the inventory closes and the caller presses
    // send.
    await hazel.page.locator(`${window} .attachments .item`).waitFor();
    await toggleInventory();
}

async function writeWodex(hazel: Visitor): Promise<void> {
    await openFromMenu(hazel, 'mail');
    await hazel.press('#Wodex .write');
    await fill(hazel, '#WriteWodex .name', 'rowan');
    await hazel.press('#WriteWodex .confirm');
    await fill(hazel, '#WriteWodex .subject', MARKUP);
    // Typed key by key, so the line break goes through the field as a real Enter press.
    await hazel.page.locator('#WriteWodex .letter').pressSequentially('a\nb');
    await fill(hazel, '#WriteWodex .zeny', '1000');
    await attachApples(hazel, '#WriteWodex', 3);
    await hazel.shoot('mail-wodex-write');
    await hazel.press('#WriteWodex .send');
    // Hazel starts with 5000 zeny and 9 apples. The letter takes 1000 zeny and 3 apples, and
    // sending costs 2520 zeny more, which leaves 1480 and 6.
    await expectBelongings(hazel, 1480, 6);
    await hazel.press('#Wodex .close');
}

async function takeWodex({ world }: Stage, rowan: Visitor): Promise<void> {
    await rowan.press('#WodexIcon ui-button');
    await rowan.press(rowan.page.locator('#Wodex .subject', { hasText: MARKUP }));
    expect(await rowan.page.locator('#ReadWodex .letter', { hasText: 'b' }).textContent()).toBe('a\nb');
    await rowan.shoot('mail-wodex-read');
    await rowan.press('#ReadWodex .take-items');
    await rowan.press('#ReadWodex .take-zeny');
    await expectBelongings(rowan, 1500, 3);
    await rowan.press('#ReadWodex .delete');
    await rowan.press(rowan.page.locator('#WinPrompt .btn').first());
    // The selector matches once the list marks a letter as deleted, so the direct check of the
    // server below doesn't run too early.
    await rowan.press('#Wodex:has(.deleted) .close');
    expect(world.use(wodexMail).lettersOf(rowan.player)).toEqual([]);
}

async function writeClassic({ world }: Stage, hazel: Visitor): Promise<void> {
    // The first try has no receiver, so everything is given back.
    world.use(classicMail).open(hazel.player);
    await hazel.press('#Mail .to-compose');
    await fill(hazel, '#Mail .header', MARKUP);
    for (const receiver of ['Nobody', 'Rowan']) {
        // In the second round this proves the refund: the refused letter to Nobody held 480 zeny
        // and 2 apples, yet Hazel must be back at 1480 and 6.
        await expectBelongings(hazel, 1480, 6);
        await fill(hazel, '#Mail .to', receiver);
        await hazel.press('#Mail .enter-zeny');
        await fill(hazel, '#Mail .zeny', '480');
        await hazel.press('#Mail .confirm-zeny');
        await attachApples(hazel, '#Mail', 2);
        await hazel.press('#Mail .send');
    }
    // Only the letter to Rowan has been paid for: 1480 - 480 = 1000 zeny and 6 - 2 = 4 apples.
    await expectBelongings(hazel, 1000, 4);
}

async function takeClassic({ world }: Stage, rowan: Visitor): Promise<void> {
    const classic = world.use(classicMail);
    classic.open(rowan.player);
    await rowan.press(rowan.page.locator('#Mail .subject', { hasText: MARKUP }));
    await rowan.page.locator('#ReadMail .item').waitFor();
    await rowan.shoot('mail-classic-read');
    await rowan.press('#ReadMail .carried');
    await rowan.page.locator('#ReadMail .item').waitFor({ state: 'detached' });
    // Adds the classic letter to what the Wodex letter left: 1500 + 480 = 1980 zeny and 3 + 2 = 5
    // apples.
    await expectBelongings(rowan, 1980, 5);
    await rowan.press('#ReadMail .delete');
    await expect.poll(() => classic.lettersOf(rowan.player)).toEqual([]);
}

story('Hazel mails zeny and apples in both systems by mouse, and Rowan takes them by finger', async (stage) => {
    const [rowan, hazel] = await Promise.all([stage.play('Rowan', { screen: 'phone' }), stage.play('Hazel')]);
    hazel.player.give(APPLE, 9);
    hazel.player.set({ zeny: 5000 });
    await writeWodex(hazel);
    // Both players write at the same time, because a page that only waits takes as much time to draw.
    await Promise.all([takeWodex(stage, rowan), writeClassic(stage, hazel)]);
    // Has to wait for both tasks above, since it needs Hazel's letter and counts on the 1500 zeny
    // and 3 apples that Rowan took from the first one.
    await takeClassic(stage, rowan);
});
