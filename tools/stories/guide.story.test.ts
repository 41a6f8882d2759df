/*
 * A phone-sized page goes through one talk with the guide: it accepts items from a menu, follows a
 * link in the dialogue to a path on the map, and walks that path to its end in the orchard.
 * Commands to walk go to the server's player, while the path and its target are read from the
 * page, so each check needs both sides to agree. The steps build on each other: the window closed
 * after the first path is toggled open again for the walk.
 */
import { expect } from 'vitest';
import { PASSAGES } from '../practice-server/subjects/presence/passages';
import { APPLE_TREES } from '../practice-server/subjects/townsfolk/guide';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';

story('the guide talks, and shows the way to the orchard', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'tallPhone' });
    const { page, player } = rowan;
    // Takes a fresh snapshot at each call. With an empty path `start` is undefined, so the later
    // poll reads it with `?.`.
    const readWalk = () =>
        rowan.read(({ Navigation: { guide } }) => ({
            end: guide.walkTarget,
            start: guide.path[0],
            steps: guide.path.length,
        }));
    await rowan.shoot('guide-arrival');

    // No control covers the guide at the place where players arrive.
    await rowan.pressUnit(stage.world.unit('Guide'));
    await page.locator('#cutin').waitFor();
    const coloured = page.locator('#NpcBox .line span', { hasText: 'Hearth Meadow' });
    expect(await coloured.getAttribute('style')).toContain('rgb(204, 51, 0)');
    await rowan.press('#NpcBox .next');
    await rowan.press(page.locator('#NpcMenu .row', { hasText: 'orchard' }));
    await rowan.shoot('guide-menu');
    await rowan.press('#NpcMenu .ok');
    await page.locator('#inputbox input').fill('3');
    await rowan.press('#inputbox ui-button');
    // At least three, because the inventory may hold some of this item already.
    await expect.poll(() => player.inventory.countOf(512)).toBeGreaterThanOrEqual(3);
    await rowan.until(({ MiniMap }) => MiniMap.marks.npcs.has(1));

    await rowan.press('#NpcBox .navi-link');
    const [x, y] = PASSAGES.toOrchard.cell;
    await expect.poll(readWalk).toMatchObject({ end: { x, y }, start: { x: 44, y: 44 } });
    await rowan.shoot('guide-path');
    await rowan.press('#Navigation .close');
    await rowan.press('#NpcBox .close');
    await page.locator('#cutin').waitFor({ state: 'detached' });

    await rowan.read(({ Navigation }) => Navigation.toggle());
    player.walkTo([44, 30]);
    // The path began at y 44, and a start below 35 proves that it is shortened as the player walks
    // towards y 30.
    await expect.poll(async () => (await readWalk()).start?.y).toBeLessThan(35);
    player.walkTo(PASSAGES.toOrchard.cell);
    // Stepping on the passage changes the map, so the path has to be found anew before the next
    // walk.
    await rowan.until(
        ({ Navigation: { guide } }, map) => guide.walkTarget?.map === map && guide.path.length > 0,
        MAPS.orchard,
    );
    await page.setViewportSize({ width: 640, height: 360 });
    await rowan.shoot('guide-orchard');
    player.walkTo([...APPLE_TREES.cell]);
    await expect.poll(async () => (await readWalk()).steps).toBe(0);
    expect(await page.locator('.target-coordinates').textContent()).toBe(String(APPLE_TREES.cell));
    await rowan.press('#Navigation .close');

    await rowan.read(({ WorldMap }) => WorldMap.toggle());
    expect(await page.locator('.section.current').getAttribute('data-map')).toBe(MAPS.orchard);
    await rowan.shoot('guide-world');
});
