/*
 * Plays the offline field in Chromium against a development server, both started once and shared
 * by the tests. Each test opens the start page in a browser context of its own, enters the field
 * by touch and then reads the game's state through `mobileWorld.snapshot()`. That object is set
 * when the map has loaded, so a test must wait for it, or for the stage 'world', before it looks.
 * The page functions run in the browser and get their values as arguments.
 */
import { type Browser, chromium, type Page } from 'playwright';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { chromiumOptions } from '../../tools/chromiumOptions';
import { sampleArchiveFiles } from '../../tools/sample-game/sampleArchiveFiles';
import { writeDpk } from '../../tools/sample-game/writers/writeDpk';

// The app as a player has it: the start page, real touches, and the sample game that ships with it.

/** For slow machines: each step, and all steps of a test. */
const STEP_TIMEOUT_MS = 90_000;
const TIMEOUT_MS = 300_000;
/**
 * The tap on the ground in the first test is given in pixels of this viewport, so the two must
 * change together.
 */
const PHONE = { viewport: { width: 412, height: 915 }, hasTouch: true, isMobile: true };

/** As text, because the test runner rewrites imports. */
const VIEW_IS_TURNED = `import('/src/renderer/camera/Camera.ts').then(({ Camera }) => Math.abs(Camera.angle[1] - 45) < 1)`;

let server: ViteDevServer;
let browser: Browser;

beforeAll(async () => {
    // Files that change meanwhile must not reload the page.
    server = await createServer({ server: { port: 0, hmr: false, watch: null }, logLevel: 'error' });
    // Port 0 lets the system choose a free port, so the address is known once the server listens;
    // openStartPage takes it from `resolvedUrls`.
    await server.listen();
    browser = await chromium.launch(chromiumOptions);
}, TIMEOUT_MS);

afterAll(async () => {
    // Either variable is still unset if beforeAll failed early, hence the optional calls.
    await browser?.close();
    await server?.close();
});

/** The start page on a phone of its own, with the errors that it will log. */
async function openStartPage(): Promise<{ page: Page; errors: string[] }> {
    const context = await browser.newContext(PHONE);
    context.setDefaultTimeout(STEP_TIMEOUT_MS);
    const page = await context.newPage();
    const errors: string[] = [];
    // Both listeners are attached before the page is opened, so that errors during loading count
    // too. Uncaught exceptions and logged errors arrive as separate events.
    page.on('pageerror', (error) => errors.push(String(error)));
    page.on('console', (message) => {
        if (message.type() === 'error') errors.push(message.text());
    });
    await page.goto(server.resolvedUrls!.local[0]);
    return { page, errors };
}

/**
 * Throws in the page if the field has not loaded yet.
 */
const look = (page: Page) => page.evaluate(() => globalThis.mobileWorld!.snapshot());

/** Waits until the player stands, and tells where. */
async function waitForRest(page: Page): Promise<readonly number[]> {
    // This also returns at once if a walk has been asked for but has not begun, so callers first
    // wait for some movement.
    await page.waitForFunction(() => !globalThis.mobileWorld!.snapshot().walking);
    return (await look(page)).position;
}

/** Holds the stick upward or downward until the player has come so many cells far. */
async function walkByStick(page: Page, pixelsDown: number, cells: number): Promise<readonly number[]> {
    const [fromX, fromY] = (await look(page)).position;
    // A trial tap makes Playwright's checks without touching. It is needed because the loading
    // page hides some frames after the stage has become 'world'.
    await page.tap('#move-pad', { trial: true }); // once nothing covers it
    const pad = (await page.locator('#move-pad').boundingBox())!;
    const x = pad.x + pad.width / 2;
    const y = pad.y + pad.height / 2;
    // Playwright's tap lets go at once. Holding the stick takes raw touch events, which go through
    // Chromium's debugging protocol.
    const touch = await page.context().newCDPSession(page);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    // One move is enough: while the finger rests, the field's timer goes on calling walkByStick.
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y: y + pixelsDown }] });
    await page.waitForFunction(
        ([startX, startY, distance]) => {
            const [nowX, nowY] = globalThis.mobileWorld!.snapshot().position;
            return Math.hypot(nowX - startX, nowY - startY) >= distance;
        },
        [fromX, fromY, cells],
    );
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    // The player may still be finishing a step after the release, so the result is measured at
    // rest and can exceed the cells asked for.
    const [toX, toY] = await waitForRest(page);
    return [toX - fromX, toY - fromY];
}

test(
    'from the start page a player enters the Training Grounds, walks, turns the view, sits and attacks',
    async () => {
        const { page, errors } = await openStartPage();
        await page.tap('#training');
        await page.waitForFunction(() => globalThis.mobileBuild!.stage === 'world');
        expect(await look(page)).toMatchObject({ map: 'new_1-1.rsw', walking: false });

        // Pulling the stick down lowers the map's y. The helper waits for 10 cells in any
        // direction; the check demands that they lie along y.
        const [, down] = await walkByStick(page, 60, 10);
        expect(down).toBeLessThanOrEqual(-10);

        const [, fromY] = await waitForRest(page);
        let y = fromY;
        // One tap may cover less than 10 cells, so taps repeat. From y = 50 the loop would end at
        // 40 or lower.
        while (y > fromY - 10) {
            const before = y;
            await page.locator('canvas.wo-scene').tap({ position: { x: 206, y: 640 } });
            // Without this wait, waitForRest could find the player still standing before the walk
            // begins and return the old place.
            await page.waitForFunction((last) => globalThis.mobileWorld!.snapshot().position[1] < last - 1, before);
            [, y] = await waitForRest(page);
        }

        // After an eighth of a turn the way up the screen leads between two sides of the map.
        await page.tap('#turn');
        // Walking before the camera has come within a degree of 45 would bend the path away from
        // the diagonal.
        await page.waitForFunction(VIEW_IS_TURNED);
        // For a full push up at 45 degrees, stickStep computes -1.41 and 1.41, which round to the
        // step [-1, 1]: x falls while y rises.
        const [aside, up] = await walkByStick(page, -60, 3);
        expect([Math.sign(aside), Math.sign(up)]).toEqual([-1, 1]);
        expect(Math.abs(Math.abs(aside) - Math.abs(up))).toBeLessThan(1.5);

        const { action: standing } = await look(page);
        await page.tap('#sit');
        const { action: sitting } = await look(page);
        await page.tap('#sit');
        // Not awaited here, because the promise settles on the click that follows. The listener
        // reads the action during that click, before the swing can end.
        const attack = page.evaluate(
            () =>
                new Promise((resolve) => {
                    const report = () => resolve(globalThis.mobileWorld!.snapshot().action);
                    document.getElementById('swing')!.addEventListener('click', report, { once: true });
                }),
        );
        await page.tap('#swing');
        expect([standing, sitting, await attack]).toEqual([0, 2, 5]);
        // The attack ends by itself and leaves the player standing, which is action 0.
        await page.waitForFunction(() => globalThis.mobileWorld!.snapshot().action === 0);

        expect(errors).toEqual([]);
    },
    TIMEOUT_MS,
);

test(
    'the field starts on archives that the player chose',
    async () => {
        // Each line leads one file of the field's map to another name, for example
        // `new_1-1.gat#new_zone02.gat#`.
        const aliases = ['rsw', 'gnd', 'gat'].map((kind) => `new_1-1.${kind}#new_zone02.${kind}#\r\n`).join('');
        // A Map keeps the last value for a key, so this alias table would replace one of the same
        // name among the sample files.
        const archive = writeDpk(
            new Map([...sampleArchiveFiles(), ['data\\resnametable.txt', new TextEncoder().encode(aliases)]]),
        );
        const { page } = await openStartPage();
        const file = { name: 'own.dpk', mimeType: 'application/octet-stream', buffer: Buffer.from(archive) };
        await page.setInputFiles('#archives', file);
        await page.tap('#training');
        await page.waitForFunction(() => globalThis.mobileWorld);
        // The size of the walk grid tells which map was loaded.
        expect(await look(page)).toMatchObject({ width: 32, height: 32 });
    },
    TIMEOUT_MS,
);

test(
    'a map that cannot be loaded is told on the loading page, with the way back',
    async () => {
        const { page } = await openStartPage();
        // An empty index leaves the page unable to look up shipped files, so the map fails to
        // load.
        await page.route('**/asset-index.json', (route) => route.fulfill({ json: {} }));
        await page.tap('#training');
        await page.getByText('Could not load this map').waitFor();
        // The real index must be back before the second try, or that would fail as well.
        await page.unroute('**/asset-index.json');
        await page.tap('#loading .home');
        await page.tap('#training');
        // The optional access covers the time in which `mobileBuild` is not set.
        await page.waitForFunction(() => globalThis.mobileBuild?.stage === 'world');
    },
    TIMEOUT_MS,
);
