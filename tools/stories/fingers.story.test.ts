import { expect } from 'vitest';
import { EFST_IDs } from '../../src/db/tables/skills/EFST_IDs';
import { packet } from '../practice-server/PacketWriter';
import { TestClient } from '../practice-server/TestClient';
import { MAPS, START_CELL } from '../practice-server/world/maps';
import type { Stage } from './helper/Stage';
import { story } from './helper/story';
import { isTypedFieldSeen } from './helper/surveyPage';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const [KNIFE, WHETSTONE] = [1201, 23_101];
const NAME = 0x0a30;
const ICON = '#StatusIcons .state';

/** Whether the map shows the name of this unit. */
const isNamed = (visitor: Visitor, id: number) =>
    visitor.read(({ EntityManager }, unit) => EntityManager.get(unit)?.display.display, id);

/**
 * Holds a finger on a name and on a status icon, which shows a text each time. Then taps a unit, whose name stays
 * readable for a while.
 */
async function holdThings(stage: Stage, visitor: Visitor): Promise<void> {
    const { page, player } = visitor;
    await TestClient.play(stage.server, 'Hazel');
    const hazel = stage.world.player('Hazel');
    hazel.walkTo([47, 41]);
    await expect.poll(() => visitor.cellOf(hazel.id)).toEqual([47, 41]);
    // On a slow line the name arrives after the finger was lifted. It is still shown long enough to be read.
    stage.server.mishaps.delay(NAME, 1000);
    await visitor.pressUnit(hazel);
    for (const isShown of [true, false]) {
        await expect.poll(() => isNamed(visitor, hazel.id), { message: 'after a tap' }).toBe(isShown);
    }
    for (const time of ['second', 'third']) {
        const finger = await visitor.hold(await visitor.until(({ findUnitPoint }, id) => findUnitPoint(id), hazel.id));
        await expect.poll(() => isNamed(visitor, hazel.id), { message: time }).toBe(true);
        await finger.release();
        await expect.poll(() => isNamed(visitor, hazel.id), { message: time }).toBe(false);
    }

    const kaupe = packet(0x0983, 29).u16(EFST_IDs.KAUPE).u32(player.id).u8(1);
    player.send(kaupe.u32(60_000).u32(60_000).zeros(12));
    const finger = await visitor.hold(ICON);
    await page.locator(`${ICON} .description`).waitFor();
    await visitor.shoot('fingers-status');
    await finger.release();
    await page.locator(`${ICON} .description`).waitFor({ state: 'hidden' });
}

/** A tap opens an explanation, and the next tap closes it. */
async function askWhatChanges(visitor: Visitor): Promise<void> {
    const { page, player } = visitor;
    player.give(KNIFE, 1);
    const whetstone = player.give(WHETSTONE, 1)!;
    await visitor.until(({ bag, Inventory }, index) => {
        const entry = bag.carried.get(index);
        if (entry) Inventory.useItem(entry);
        return entry;
    }, whetstone.index);
    await visitor.press('#ItemReform .available_material_list .item');
    const isFrozen = () => visitor.read(({ Session }) => Session.FreezeUI);
    for (const next of ['#ItemReform .information_details', '#ItemReform .close']) {
        await visitor.press('#ItemReform .information_details');
        await page.getByText('Gains one refine level.').waitFor();
        await visitor.shoot('fingers-reform');
        await visitor.press(next);
        await page.getByText('Gains one refine level.').waitFor({ state: 'detached' });
        expect(await isFrozen()).toBe(false);
    }
}

story('a lifted finger leaves nothing behind, and "Back" leaves no game', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;
    await holdThings(stage, rowan);
    await askWhatChanges(rowan);

    // After a change of map no cell is marked, although the last tap was on a cell of the old map.
    await rowan.walkTo([45, 46]);
    player.warp({ map: MAPS.orchard, cell: START_CELL });
    await rowan.untilOnMap(MAPS.orchard);
    const pointed = await rowan.read(({ MouseState, EntityManager }) => [
        MouseState.world.x,
        EntityManager.getOverEntity(),
    ]);
    expect(pointed).toEqual([-1, null]);

    // While the keyboard takes up most of the screen, the field is seen, and the page cannot be scrolled.
    await rowan.read(({ UIManager }) => UIManager.getComponent('CaptchaAnswer').show());
    await page.locator('#CaptchaAnswer input').focus();
    await page.setViewportSize({ width: SIDEWAYS.width, height: 190 });
    await expect.poll(() => isTypedFieldSeen(page)).toBe(true);
    const scrolled = await page.evaluate(() => {
        const areas = [document.documentElement, document.body];
        for (const area of areas) area.scrollTop = 100;
        return areas.map(({ scrollTop }) => scrollTop);
    });
    expect(scrolled).toEqual([0, 0]);
    await page.setViewportSize(SIDEWAYS);
    await rowan.read(({ UIManager }) => UIManager.getComponent('CaptchaAnswer').remove());

    await rowan.say('/mobileguide');
    await page.locator('.guideRow').first().waitFor();
    expect(await page.locator('.guideRow b').allInnerTexts()).toEqual([
        'Joystick',
        'Attack the selected target',
        'Pick up the nearest item',
        'Sit down / stand up',
    ]);
    await rowan.shoot('fingers-guide');
    await rowan.press('#guideCloseButton');

    // Enter must still open the chat, although an invitation has just appeared.
    player.send(packet(0x02c6, 30).u32(1).text('Thistles', 24));
    await page.locator('#WinPrompt').waitFor();
    await page.keyboard.press('Enter');
    await page.keyboard.insertText('Hello');
    await page.keyboard.press('Enter');
    await expect.poll(() => stage.server.received(0x00f3).map((request) => request.text())).toContain('Rowan : Hello');
    await rowan.shoot('fingers-invitation');
    await rowan.press(page.locator('#WinPrompt .btn').last());
    await expect
        .poll(() => stage.server.received(0x02c7).map((request) => [request.u32(), request.u8()]))
        .toEqual([[1, 0]]);

    // "Back" closes the chat, which keeps what was typed.
    const line = page.locator('#ChatBox .input-chatbox');
    for (const typed of ['', 'Half a line']) {
        await rowan.read(({ openMobileChat }) => openMobileChat(true));
        expect(await line.innerText()).toBe(typed);
        await line.fill('Half a line');
        await page.evaluate(() => history.back());
        await line.waitFor({ state: 'hidden' });
    }

    // With nothing left to close, it opens and closes the game's own menu.
    for (const state of ['visible', 'hidden', 'visible'] as const) {
        await page.evaluate(() => history.back());
        await page.locator('#Escape .charselect').waitFor({ state });
    }
    await rowan.shoot('fingers-menu');
    await rowan.press('#Escape .charselect');
    // Before the map, it shows the way to the start page.
    await page.locator('.wo-character-row').first().waitFor();
    await page.evaluate(() => history.back());
    await page.locator('#game-menu .home').tap();
    await page.locator('#launcher').waitFor();
    // The start page lets "Back" go on to where the player came from.
    await expect.poll(() => page.evaluate(() => history.state)).toBeNull();
});
