/*
 * Sends two knives through the three windows of the smithy, with the outcome of each attempt laid
 * down beforehand. The first knife is refined until it shatters, and the second is graded and then
 * enchanted, so the grade and the rune end up on the same item. The windows are opened from the
 * server, while everything inside them is pressed by touch. At the end, the client's bag must
 * agree with the server's inventory.
 */
import { expect } from 'vitest';
import { RUNES, smithy } from '../practice-server/subjects/items/smithy';
import { story } from './helper/story';

const BREAD_KNIFE = 1201;
const CARVING_KNIFE = 1204;

story('by touch, one knife is refined and lost, and another graded and enchanted', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phoneSideways' });
    const { page, player } = rowan;
    const { luck, open, supply } = stage.world.use(smithy);
    const pressAll = async (window: string, ...selectors: string[]) => {
        for (const selector of selectors) await rowan.press(`#${window} ${selector}`);
    };
    const putIn = async (index?: number) => {
        await rowan.press(`[data-hvl-inventory] .item[data-index="${index}"]`);
        await rowan.press(page.getByRole('button', { name: 'Use / Equip' }));
    };
    supply(player);
    const [doomed, kept] = [BREAD_KNIFE, CARVING_KNIFE].map((id) => player.give(id));
    // One outcome for each attempt, in the order of the story: two refinings succeed and lead to
    // +2, the third shatters the knife, then the grading and the enchanting succeed. Another
    // attempt in between would shift all that follow.
    luck.push(true, true, false, true, true);

    open.refining(player);
    await rowan.press('[data-hvl-inventory] [data-tab="equip"]');
    await putIn(doomed?.index);
    await pressAll('Refine', '.mat_0 .icon', '.blessing .icon', '.refine_enabled', '.success_refine_cont_enabled');
    await page.locator('#Refine .item_to_refine_name', { hasText: '+2' }).waitFor();
    await rowan.shoot('smithy-refined');
    await pressAll('Refine', '.back_button', '.blessing .icon', '.refine_enabled');
    await page.locator('#Refine .item_to_refine_name', { hasText: 'shattered' }).waitFor();
    await pressAll('Refine', '.back_button', '.cancel');

    open.grading(player);
    await page.locator('#EnchantGrade').waitFor();
    await rowan.shoot('smithy-grade-opened');
    for (const tab of ['etc', 'equip']) await rowan.press(`[data-hvl-inventory] [data-tab="${tab}"]`);
    await putIn(kept?.index);
    await pressAll('EnchantGrade', '.material_slot1 .name', '.add_material_btn');
    await rowan.shoot('smithy-grade');
    await pressAll('EnchantGrade', '.start_grade');
    await pressAll('WinPrompt', '.btn >> nth=0');
    await expect.poll(() => kept?.grade).toBe(1);
    await pressAll('EnchantGrade', '.big_close_btn');

    open.enchanting(player);
    await pressAll('Enchant', '.entry:has-text("Carving")', '[data-action="perfect"]', '.entry:has-text("Wit")');
    await rowan.shoot('smithy-enchant');
    const dimming = page.locator('#EnchantEffectOverlay');
    // The wait runs alongside the press, because the overlay goes away by itself and could be
    // missed if the wait began afterwards.
    await Promise.all([dimming.waitFor(), pressAll('Enchant', '.action_button')]);
    await rowan.shoot('smithy-dimmed');
    await dimming.waitFor({ state: 'hidden' });

    expect(kept?.cards).toEqual([0, 0, 0, RUNES.wit]);
    // Fields that an entry lacks get the value the server has for them: a count of 1, grade 0 and
    // no fourth card.
    const carried = await rowan.read(({ bag }) =>
        bag.carried.entries.map((e) => [e.index, e.ITID, e.count || 1, e.enchantgrade ?? 0, e.slot?.card4 ?? 0]),
    );
    // Worn items are left out, because the client's list holds only what is carried.
    const served = player.inventory.items.filter(({ worn }) => !worn);
    // Sorting without a comparer orders the rows as text, so 10 comes before 2. That does no harm,
    // since both sides are sorted the same way.
    expect(carried.sort()).toEqual(served.map((i) => [i.index, i.id, i.count, i.grade, i.cards[3] ?? 0]).sort());
});
