import type { Page } from 'playwright';
import { expect } from 'vitest';
import type {} from '../../src/offline/startWorld';
import { sampleArchiveFiles } from '../sample-game/sampleArchiveFiles';
import { writeDpk } from '../sample-game/writers/writeDpk';
import type { Stage } from './helper/Stage';
import { story } from './helper/story';

// The way into the game that needs no account: the start page, real touches, and the sample game that ships.

const PHONE = { width: 412, height: 915, hasTouch: true };

const openStartPage = async (stage: Stage) => (await stage.visit({ screen: PHONE })).page;

const look = (page: Page) => page.evaluate(() => globalThis.mobileWorld!.snapshot());

/** Waits until the player stands, and tells where. */
async function waitForRest(page: Page): Promise<readonly number[]> {
    await page.waitForFunction(() => !globalThis.mobileWorld!.snapshot().walking);
    return (await look(page)).position;
}

/** Holds the stick up or down until the player has walked this many cells. */
async function walkByStick(page: Page, pixelsDown: number, cells: number): Promise<readonly number[]> {
    const [fromX, fromY] = (await look(page)).position;
    await page.tap('#move-pad', { trial: true }); // once nothing covers it
    const pad = (await page.locator('#move-pad').boundingBox())!;
    const x = pad.x + pad.width / 2;
    const y = pad.y + pad.height / 2;
    const touch = await page.context().newCDPSession(page);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y: y + pixelsDown }] });
    await page.waitForFunction(
        ([startX, startY, distance]) => {
            const [nowX, nowY] = globalThis.mobileWorld!.snapshot().position;
            return Math.hypot(nowX - startX, nowY - startY) >= distance;
        },
        [fromX, fromY, cells],
    );
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    const [toX, toY] = await waitForRest(page);
    return [toX - fromX, toY - fromY];
}

story(
    'from the start page a player enters the Training Grounds, walks, turns the view, sits and attacks',
    async (stage) => {
        const page = await openStartPage(stage);
        await page.tap('#training');
        await page.waitForFunction(() => globalThis.mobileBuild!.stage === 'world');
        expect(await look(page)).toMatchObject({ map: 'new_1-1.rsw', walking: false });

        const [, down] = await walkByStick(page, 60, 10);
        expect(down).toBeLessThanOrEqual(-10);

        const [, fromY] = await waitForRest(page);
        let y = fromY;
        while (y > fromY - 10) {
            const before = y;
            await page.locator('canvas.wo-scene').tap({ position: { x: 206, y: 640 } });
            await page.waitForFunction((last) => globalThis.mobileWorld!.snapshot().position[1] < last - 1, before);
            [, y] = await waitForRest(page);
        }

        // After an eighth of a turn, "up" on the screen is diagonal on the map.
        await page.addScriptTag({ url: '/probe.js', type: 'module' });
        await page.tap('#turn');
        await page.waitForFunction(() => Math.abs(storyGame.Camera.angle[1] - 45) < 1);
        const [aside, up] = await walkByStick(page, -60, 3);
        expect([Math.sign(aside), Math.sign(up)]).toEqual([-1, 1]);
        expect(Math.abs(Math.abs(aside) - Math.abs(up))).toBeLessThan(1.5);

        const { action: standing } = await look(page);
        await page.tap('#sit');
        const { action: sitting } = await look(page);
        await page.tap('#sit');
        const attack = page.evaluate(
            () =>
                new Promise((resolve) => {
                    const report = () => resolve(globalThis.mobileWorld!.snapshot().action);
                    document.getElementById('swing')!.addEventListener('click', report, { once: true });
                }),
        );
        await page.tap('#swing');
        expect([standing, sitting, await attack]).toEqual([0, 2, 5]);
        await page.waitForFunction(() => globalThis.mobileWorld!.snapshot().action === 0);
    },
);

story('"Back" leaves the field only by its menu, and then the page', async (stage) => {
    const page = await openStartPage(stage);
    const menu = page.locator('#game-menu');
    for (const _ of ['first', 'second']) {
        await page.tap('#training');
        await page.locator('#field-ui').waitFor();
        await page.locator('#loading').waitFor({ state: 'hidden' });
        for (const state of ['visible', 'hidden', 'visible'] as const) {
            await page.evaluate(() => history.back());
            await menu.waitFor({ state });
        }
        await menu.locator('.home').tap();
        await expect.poll(() => page.evaluate(() => history.state)).toBeNull();
    }
    await page.goBack();
    expect(page.url()).toBe('about:blank');
});

const playOnArchive = async (stage: Stage, isPhoneApp: boolean) => {
    const aliases = ['rsw', 'gnd', 'gat'].map((kind) => `new_1-1.${kind}#new_zone02.${kind}#\r\n`).join('');
    const archive = writeDpk(
        new Map([...sampleArchiveFiles(), ['data\\resnametable.txt', new TextEncoder().encode(aliases)]]),
    );
    const { page } = await stage.visit({ screen: PHONE, isPhoneApp });
    const file = { name: 'own.dpk', mimeType: 'application/octet-stream', buffer: Buffer.from(archive) };
    if (isPhoneApp) await page.route('**/sample.dpk', (route) => route.fulfill({ body: file.buffer }));
    else await page.setInputFiles('#archives', file);
    await page.tap('#training');
    await page.waitForFunction(() => globalThis.mobileWorld);
    expect(await look(page)).toMatchObject({ width: 32, height: 32 });
};

story('the field starts on archives that the player chose', (stage) => playOnArchive(stage, false));
story('the field starts on archives that the phone has saved', (stage) => playOnArchive(stage, true));

story('a map that cannot be loaded is reported on the loading page, with a button that leads back', async (stage) => {
    const page = await openStartPage(stage);
    await page.route('**/asset-index.json', (route) => route.fulfill({ json: {} }));
    await page.tap('#training');
    await page.getByText('Could not load this map').waitFor();
    await page.unroute('**/asset-index.json');
    await page.tap('#loading .home');
    await page.tap('#training');
    await page.waitForFunction(() => globalThis.mobileBuild?.stage === 'world');
});
