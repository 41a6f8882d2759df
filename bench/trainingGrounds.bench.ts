import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { build, preview } from 'vite';
import { chromiumOptions } from '../tools/chromiumOptions';

// The built app on a phone's page: how long the way into the Training Grounds takes, and what a frame costs the page's
// thread while the player walks. The yardstick is the sorting of a list on the same page.

const ROUNDS = 3;
const WALK_MS = 4000;
const SETTINGS = 'globalThis.WOConfig = { perfProbe: true };';
const PHONE = { viewport: { width: 412, height: 915 }, hasTouch: true, isMobile: true };

/** A yardstick: the fastest of several sorts of the same numbers. */
const YARDSTICK = `(() => {
    const times = Array.from({ length: 9 }, () => {
        const numbers = Float64Array.from({ length: 100000 }, (_, i) => (i * 7919) % 100003);
        const start = performance.now();
        numbers.sort((a, b) => a - b);
        return performance.now() - start;
    });
    return Math.min(...times);
})()`;

/** Chooses the Training Grounds on the start page, and waits for the frame after their map has loaded. */
const ENTER = `new Promise((resolve) => {
    const start = performance.now();
    const wait = () => {
        if (globalThis.mobileWorld) requestAnimationFrame(() => resolve(performance.now() - start));
        else requestAnimationFrame(wait);
    };
    document.getElementById('training').click();
    wait();
})`;

const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1];

async function holdStick(page: Page): Promise<void> {
    const pad = (await page.locator('#move-pad').boundingBox())!;
    const x = pad.x + pad.width / 2;
    const y = pad.y + pad.height / 2;
    const touch = await page.context().newCDPSession(page);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y: y + 60 }] });
    await page.waitForTimeout(WALK_MS);
}

async function measure(browser: Browser, address: string): Promise<{ enterMs: number; workMs: number; unit: number }> {
    const context = await browser.newContext(PHONE);
    const page = await context.newPage();
    await page.route('**/config.js', (route) => route.fulfill({ contentType: 'text/javascript', body: SETTINGS }));
    await page.goto(address);
    const unit = await page.evaluate<number>(YARDSTICK);
    const enterMs = await page.evaluate<number>(ENTER);
    await page.locator('canvas.wo-scene').click({ trial: true }); // only when the loading screen has gone
    await holdStick(page);
    const figures = await page.locator('#woPerfOverlay').innerText();
    await context.close();
    return { enterMs, workMs: Number(/work ([\d.]+) ms/.exec(figures)?.[1]), unit };
}

const outDir = mkdtempSync(join(tmpdir(), 'hearthvale-'));
await build({ build: { outDir, emptyOutDir: true }, logLevel: 'error' });
const server = await preview({ build: { outDir }, preview: { port: 0 }, logLevel: 'error' });
const browser = await chromium.launch(chromiumOptions);
try {
    const rounds = [];
    for (let i = 0; i < ROUNDS; i++) rounds.push(await measure(browser, server.resolvedUrls!.local[0]));
    const unit = median(rounds.map((round) => round.unit));
    const report = (name: string, ms: number) =>
        console.log(`${name}: ${ms.toFixed(1)} ms, ${(ms / unit).toFixed(2)} times sorting a list`);
    report('Training Grounds, from the tap to the first frame', median(rounds.map((round) => round.enterMs)));
    report('Training Grounds, work of a frame while walking', median(rounds.map((round) => round.workMs)));
} finally {
    await browser.close();
    await server.close();
    rmSync(outDir, { recursive: true });
}
