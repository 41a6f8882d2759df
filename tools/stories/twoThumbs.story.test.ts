import type { Locator } from 'playwright';
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { cashShop } from '../practice-server/subjects/commerce/cashShop';
import type { Stage } from './helper/Stage';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const UPRIGHT = { width: 390, height: 844 };
const [DRAUGHT, APPLE, KNIFE] = [501, 512, 1201];
const [PUT_ON, ANSWER_INVITATION, SAY] = [0x0998, 0x02c7, 0x00f3];
const [LEFT_THUMB, RIGHT_THUMB] = [1, 2];
/** How far the left thumb pushes the joystick up. In an upright phone's death menu, it then rests on the menu. */
const PUSH_PX = 60;
/** Two taps that follow each other sooner could be a double tap. */
const TAP_PAUSE_MS = 400;
const SWIPE_STEPS = 5;

/** Plays with two thumbs. The browser's protocol has to name the finger that comes down, moves or is lifted. */
async function useThumbs({ page }: Visitor) {
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', id: number, x: number, y: number) =>
        devtools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ id, x, y }] });
    const find = async (target: string | Locator) => {
        const element = typeof target === 'string' ? page.locator(target).first() : target;
        await element.hover({ trial: true }); // only waits until a press would hit the element
        const { x, y, width, height } = (await element.boundingBox())!;
        return { x: x + width / 2, y: y + height / 2 };
    };
    let stick = { x: 0, y: 0 };
    return {
        holdStick: async () => {
            stick = await find('#joystickContainer');
            await touch('touchStart', LEFT_THUMB, stick.x, stick.y);
        },
        pushStick: () => touch('touchMove', LEFT_THUMB, stick.x, stick.y - PUSH_PX),
        releaseStick: () => touch('touchEnd', LEFT_THUMB, stick.x, stick.y),
        tap: async (target: string | Locator, times = 1) => {
            const { x, y } = await find(target);
            // The events are sent together, so that a slow machine doesn't turn a tap into a long press.
            const types = Array.from({ length: times }, () => ['touchStart', 'touchEnd'] as const).flat();
            await Promise.all(types.map((type) => touch(type, RIGHT_THUMB, x, y)));
            await page.waitForTimeout(TAP_PAUSE_MS);
        },
        /** Drags a list upward by half its height, and returns how far it has scrolled. */
        scroll: async (list: string) => {
            const { x, y } = await find(list);
            const { height } = (await page.locator(list).boundingBox())!;
            await touch('touchStart', RIGHT_THUMB, x, y);
            for (let step = 1; step <= SWIPE_STEPS; step++) {
                await touch('touchMove', RIGHT_THUMB, x, y - (height / 2) * (step / SWIPE_STEPS));
            }
            await touch('touchEnd', RIGHT_THUMB, x, y - height / 2);
            return page.locator(list).evaluate(({ scrollTop }) => scrollTop);
        },
    };
}

type Thumbs = Awaited<ReturnType<typeof useThumbs>>;

async function answerOthers({ world, server }: Stage, { page, player }: Visitor, { tap }: Thumbs): Promise<void> {
    const apples = player.inventory.countOf(APPLE);
    const guide = world.unit('Guide');
    guide.talk?.(player, guide);
    await tap('#NpcBox .next');
    await tap(page.locator('#NpcMenu .row').nth(1));
    await tap('#NpcMenu .ok');
    await tap('#InputBox input');
    await page.keyboard.type('2');
    await tap('#InputBox ui-button');
    await tap('#NpcBox .close');
    await page.locator('#NpcBox').waitFor({ state: 'detached' });
    expect(player.inventory.countOf(APPLE)).toBe(apples + 2);

    const answers = server.received(ANSWER_INVITATION).length;
    player.send(packet(0x02c6, 30).u32(1).text('Thistles', 24));
    await tap(page.locator('#WinPrompt .btn').last());
    await expect.poll(() => server.received(ANSWER_INVITATION)).toHaveLength(answers + 1);
}

async function shopAndDress({ world, server }: Stage, visitor: Visitor, { tap, scroll }: Thumbs): Promise<void> {
    const { page, player } = visitor;
    const points = Object.assign(world.use(cashShop).pointsOf(player), { cash: 70 });
    await tap('#CashShopIcon ui-button');
    await tap(`#CashShop [data-id="${DRAUGHT}"] .add`);
    await tap('#CashShop .buy');
    await tap('#WinPrompt .btn');
    await tap('#WinMSG .btn');
    expect(points.cash).toBe(20);
    await tap('#CashShop .close');

    await tap('#hvl-menu-toggle');
    await tap(page.locator('#hvl-main-menu button', { hasText: 'Backpack' }));
    await tap(page.locator('.tabs .equip:visible'));
    expect(await scroll('.scroll-host:visible')).toBeGreaterThan(0);
    const count = server.received(PUT_ON).length;
    await tap(page.locator('.scroll-host .item:visible').nth(9), 2);
    await expect.poll(() => server.received(PUT_ON).length).toBeGreaterThan(count);
    expect(server.received(PUT_ON)).toHaveLength(count + 1);
    await visitor.shoot('thumbs-bag');
    await tap('[aria-label="Close inventory"]:visible');
}

async function useHud({ server }: Stage, { page }: Visitor, { tap, scroll }: Thumbs): Promise<void> {
    await tap(page.locator('.touch-skills:not(.assigned)').first());
    await tap(page.locator('[data-mobile-picker] .skill', { hasText: 'First Aid' }));
    await page.locator('.touch-skills.assigned').first().waitFor();

    await tap('#mobile-chat-toggle');
    await page.keyboard.type('Onward');
    const count = server.received(SAY).length;
    await tap('.hvl-chat-send');
    await tap('.hvl-chat-close');
    expect(server.received(SAY)).toHaveLength(count + 1);

    await tap('.viewon:visible');
    await tap('#WorldMap .close');
    await tap('#btn_open');
    expect(await scroll('.wo-menu-cards')).toBeGreaterThan(0);
    await tap(page.locator('.wo-menu-card', { hasText: 'Bank' }));
    await tap('#Bank .close');
}

story('while the left thumb stays on the joystick, the right one presses everything else', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;
    for (let count = 0; count < 40; count++) player.give(KNIFE);
    const thumbs = await useThumbs(rowan);
    for (const screen of [SIDEWAYS, UPRIGHT]) {
        await page.setViewportSize(screen);
        await thumbs.holdStick();
        await answerOthers(stage, rowan, thumbs);
        await shopAndDress(stage, rowan, thumbs);
        await useHud(stage, rowan, thumbs);
        await thumbs.pushStick();
        player.hurt(9999);
        await thumbs.tap('#Escape .savepoint');
        await expect.poll(() => player.hp).toBeGreaterThan(0);
        await thumbs.releaseStick();
    }
});
