import { expect } from 'vitest';
import type { Cell } from '../practice-server/PacketWriter';
import { dialogs } from '../practice-server/subjects/townsfolk/dialogs';
import { MAPS, START_CELL } from '../practice-server/world/maps';
import type { Point } from './helper/probe';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const WALK = 0x035f;
/** Longer than a pause between two requests of a character who walks on. */
const REST_MS = 1000;

/** Puts a thumb on the joystick and pushes it south. Other fingers can tap meanwhile. */
async function holdJoystick({ page }: Visitor) {
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: string, ...touchPoints: (Point & { readonly id: number })[]) =>
        devtools.send('Input.dispatchTouchEvent', { type: type as 'touchStart', touchPoints });
    const findCenter = async (selector: string) => {
        const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
        return { x: x + width / 2, y: y + height / 2 };
    };
    const { x, y } = await findCenter('#joystickBase');
    const thumb = { id: 0, x, y: y + 30 };
    await touch('touchStart', thumb);
    return {
        tap: async (selector: string) => {
            const finger = { id: 1, ...(await findCenter(selector)) };
            await touch('touchStart', thumb, finger);
            await touch('touchEnd', finger);
        },
        lift: () => touch('touchEnd'),
    };
}

story('a thumb that stays on the joystick walks on as soon as it can, and never after it was lifted', async (stage) => {
    const guard = stage.world.spawn({
        name: 'Guard',
        cell: [40, 40],
        talk: stage.world.use(dialogs).script((talk) => talk.close('Halt!')),
    });
    const rowan = await stage.play('Rowan', { screen: 'tallPhone' });
    const { page, player } = rowan;
    const isWalking = async () => {
        const before = stage.server.received(WALK).length;
        await page.waitForTimeout(REST_MS);
        return stage.server.received(WALK).length > before;
    };
    const goTo = async (map: string, cell: Cell) => {
        player.warp({ map, cell });
        await rowan.until(({ MapScene }) => MapScene.isAwaited);
    };

    const thumb = await holdJoystick(rowan);
    expect(await isWalking()).toBe(true);
    guard.talk?.(player, guard);
    await page.locator('#NpcBox .close').waitFor();
    expect(await isWalking()).toBe(false);
    await thumb.tap('#NpcBox .close');
    await expect.poll(isWalking).toBe(true);

    await thumb.tap('#mobile-messages-toggle');
    await page.locator('.touch-close').waitFor();
    expect(await isWalking()).toBe(false);
    await thumb.tap('.touch-close');
    await expect.poll(isWalking).toBe(true);

    await goTo(MAPS.orchard, [30, 30]);
    await rowan.untilOnMap(MAPS.orchard);
    await expect.poll(() => player.cell[1]).toBeLessThan(30);

    await goTo(MAPS.meadow, START_CELL);
    await thumb.lift();
    await rowan.untilOnMap(MAPS.meadow);
    expect(await isWalking()).toBe(false);
    expect(player.cell).toEqual(START_CELL);
});
