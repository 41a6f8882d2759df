/*
 * Drives the separate touch test page with two fingers at once and reads the result from the
 * snapshot that the page offers. After both fingers are lifted, it provokes two failures, a lost
 * graphics context and a missing sprite, and waits for the message of each.
 */
import { expect } from 'vitest';
import type { TouchTestSnapshot } from '../../src/touch-test/startTouchTest';
import { story } from './helper/story';

story('on the touch test page one finger moves the hero while another casts', async (stage) => {
    const visitor = await stage.visit({ screen: { width: 844, height: 390, hasTouch: true } });
    const { page } = visitor;
    // Passed as a string, because mobileTest exists only in the page and is unknown to the type
    // checker here.
    const look = () => page.evaluate<TouchTestSnapshot>('mobileTest.snapshot()');
    const centerOf = async (selector: string) => {
        const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
        return { x: x + width / 2, y: y + height / 2 };
    };
    await page.goto(new URL('touch-test/', page.url()).href);
    await page.getByText('Graphics ready · touch test').waitFor();
    await visitor.shoot('touch-test-guide');
    await page.tap('#start');

    const stick = await centerOf('#joystick');
    // A finger 50 pixels left of the middle pushes the stick all the way, which the snapshot
    // reports as x: -1.
    const thumb = { id: 1, x: stick.x - 50, y: stick.y };
    // A tap by Playwright lifts its finger at once, so fingers that stay down are sent through
    // Chromium's own protocol.
    const screen = await page.context().newCDPSession(page);
    await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [thumb] });
    // The list names every finger on the screen, so the thumb is in it again although it has not
    // moved.
    const touchPoints = [thumb, { id: 2, ...(await centerOf('#fire')) }];
    await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
    await expect.poll(async () => (await look()).movementDistance).toBeGreaterThan(1);
    await visitor.shoot('touch-test');
    expect(await look()).toMatchObject({
        peakTouches: 2,
        energy: 85,
        target: { hp: 75 },
        joystick: { x: -1 },
        drawCalls: 4,
    });
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await expect.poll(look).toMatchObject({ pointerCount: 0, joystick: { x: 0, y: 0 } });

    await page.evaluate(
        `document.getElementById('world').getContext('webgl').getExtension('WEBGL_lose_context').loseContext()`,
    );
    await page.getByText('The graphics context was interrupted.').waitFor();
    stage.tolerate(/drops\.spr/);
    // The route must be in place before the reload, which requests the sprite anew.
    await page.route('**/drops.spr', (route) => route.fulfill({ status: 404 }));
    await page.tap('#reload');
    await page.getByText('Sprite could not load: assets/drops.spr').waitFor();
});
