/*
 * Fills one skill slot and one item slot by touch, uses and moves them, and checks that they
 * survive a change of map and a reload. In between, part of a stack is dropped and a knife is put
 * on, with the screen turned while the inventory is open. The position measured after the move is
 * the measure for the last check, so the screen must be sideways again by then.
 */
import { expect } from 'vitest';
import { learning } from '../practice-server/subjects/learning';
import { loot } from '../practice-server/subjects/loot';
import { PASSAGES } from '../practice-server/subjects/passages';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const UPRIGHT = { width: 390, height: 844 };
const SKILL = '.touch-skills[data-slot="0"]';
const ITEM = '.touch-items[data-slot="0"]';

const choose = (visitor: Visitor, name: string) =>
    visitor.press(visitor.page.getByRole('button', { name, exact: true }));

/**
 * The finger is lifted only once the page shows that it counts as holding. Lifted earlier, it
 * would be a plain press, which uses the slot instead of opening its options.
 */
async function openOptions(visitor: Visitor, slot: string): Promise<void> {
    const finger = await visitor.hold(slot);
    await visitor.page.locator('.touch-holding').waitFor();
    await finger.release();
}

story('slots are filled, used and moved by touch, and come back', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;
    // A copy, so that it keeps the first cell even if the player's own array changes. It is
    // compared after the drop to show that no touch on the buttons made the player walk.
    const start = [...player.cell];
    stage.world.use(learning).teach(player, 'NV_FIRSTAID', 1);
    player.give(501, 5);
    player.give(1201, 1);
    player.give(909, 7);
    const potions = player.inventory.countOf(501);

    await rowan.press(SKILL);
    // This skill cannot be put into the slot: the picker answers with a hint and stays open for
    // the next choice.
    await rowan.press('tr.skill[data-index="1"]');
    await page.getByText('Choose a learned active skill').waitFor();
    await rowan.shoot('slots-skill-picker');
    await rowan.press('tr.skill[data-index="142"]');
    await rowan.press(ITEM);
    await rowan.shoot('slots-item-picker');
    await rowan.press('.touch-item-choice[data-item-id="501"]');
    // The same slot was empty at the first press and opened the picker. Now that it is filled, a
    // press uses the item, and one potion fewer is left.
    await rowan.press(ITEM);
    await expect.poll(() => player.inventory.countOf(501)).toBe(potions - 1);
    await rowan.shoot('slots-sideways');

    await openOptions(rowan, SKILL);
    await rowan.shoot('slots-options');
    await choose(rowan, 'Move button');
    await rowan.drag(SKILL, { x: 520, y: 170 });
    await rowan.shoot('slots-moving');
    await choose(rowan, 'Done');
    const place = await page.locator(SKILL).boundingBox();
    // The box is measured from its left edge, which is why it lies 22 to the left of the 520 to
    // which the button was dragged.
    expect(place?.x).toBeCloseTo(498, 0);

    await rowan.press('#touch-inventory-button');
    await rowan.shoot('slots-drop-list');
    // The row is found by its amount, the 7 given above. Dropping 3 leaves 4.
    await rowan.press('.touch-item-choice:has-text("×7")');
    await page.getByLabel('Drop quantity').fill('3');
    await rowan.shoot('slots-drop-quantity');
    await choose(rowan, 'Review drop');
    await choose(rowan, 'Drop 3');
    await expect.poll(() => stage.world.use(loot).lying.size).toBe(1);
    expect(player.inventory.countOf(909)).toBe(4);
    expect([...player.cell]).toEqual(start);

    await page.keyboard.press('Alt+E');
    await rowan.press('[data-hvl-inventory] [data-tab="equip"]');
    await rowan.press(page.locator('[data-hvl-inventory] .content .item').last());
    await rowan.shoot('slots-inventory');
    await page.setViewportSize(UPRIGHT);
    await rowan.shoot('slots-inventory-upright');
    await choose(rowan, 'Use / Equip');
    await rowan.until(({ Equipment }) => Equipment.getEquippedItemByLocation(2)?.ITID === 1201);
    await choose(rowan, 'Close inventory');
    await rowan.shoot('slots-upright');
    expect(await page.locator('.touch-floating').count()).toBe(0);

    // The place was measured on a sideways screen, so it can only be compared on one of the same
    // size.
    await page.setViewportSize(SIDEWAYS);
    player.walkTo(PASSAGES.toOrchard.cell);
    await rowan.untilOnMap(MAPS.orchard);
    await page.reload();
    await rowan.play();
    await page.locator(`${SKILL}[data-id="142"]:not(.unavailable)`).waitFor();
    await page.locator(`${ITEM}[data-id="501"]:not(.unavailable)`).waitFor();
    // The box must be exactly as before the reload, so the moved position has been kept along with
    // the content of the slot.
    expect(await page.locator(SKILL).boundingBox()).toEqual(place);
});
