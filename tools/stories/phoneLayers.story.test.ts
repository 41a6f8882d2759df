import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { story } from './helper/story';
import { findUnreachable, isTypedFieldSeen } from './helper/surveyPage';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const UPRIGHT = { width: 390, height: 844 };
const SCREENS = [SIDEWAYS, UPRIGHT, { width: 640, height: 360 }];
/** What a keyboard leaves of it. */
const TYPING = { width: 844, height: 190 };
const DROP = '.touch-dialog-panel';

/** The host that lies on top of all that can be opened. */
const findTopmost = (visitor: Visitor) =>
    visitor.page.evaluate(() => {
        const heightOf = (element: HTMLElement) => Number(getComputedStyle(element).zIndex) || 0;
        const shown = [...document.body.children].filter(
            (element): element is HTMLElement =>
                element instanceof HTMLElement && element.shadowRoot !== null && element.getClientRects().length > 0,
        );
        return shown.sort((one, other) => heightOf(other) - heightOf(one))[0]?.id;
    });

/** What is opened over an open inventory lies above it, with every control within reach, also once the phone is turned. */
async function surveyWindows(visitor: Visitor): Promise<void> {
    const { page } = visitor;
    const keys = await visitor.read(({ WINDOW_ENTRIES }) =>
        WINDOW_ENTRIES.map(({ key }) => key).filter((key) => !['item', 'option', 'attendance'].includes(key)),
    );
    const faults: string[] = [];
    for (const key of keys) {
        await visitor.read(({ Inventory }) => Inventory.frame.show());
        const below = await findTopmost(visitor);
        await visitor.read(({ openWindowEntry }, entry) => openWindowEntry(entry as never), key);
        await expect.poll(() => findTopmost(visitor), { message: key }).not.toBe(below);
        const opened = await findTopmost(visitor);
        for (const screen of SCREENS) {
            await page.setViewportSize(screen);
            const size = `${screen.width}x${screen.height}`;
            await visitor.shoot(`layers-${key}-${size}`);
            for (const control of await findUnreachable(page, `#${opened}`))
                faults.push(`${opened} ${size}: ${control}`);
        }
        await page.setViewportSize(SIDEWAYS);
        const field = page.locator(`#${opened} :is(input[type="text"], input:not([type]), textarea):visible`);
        if ((await field.count()) > 0) {
            await field.first().focus();
            await page.setViewportSize(TYPING);
            await expect.poll(() => isTypedFieldSeen(page), { message: `${key}'s field` }).toBe(true);
            await page.setViewportSize(SIDEWAYS);
        }
        await visitor.read(({ UIManager }, name) => UIManager.getComponent(name).remove(), opened);
    }
    expect(faults).toEqual([]);
}

story('what opens last lies on top, and stays within reach when the phone is turned', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;
    player.give(909, 7);

    // A dialog of the phone over a window, and a question over the dialog.
    await rowan.read(({ Inventory }) => Inventory.frame.show());
    await rowan.press('#touch-inventory-button');
    expect(await findUnreachable(page, DROP)).toEqual([]);
    player.send(packet(0x02c6, 30).u32(1).text('Thistles', 24));
    await page.locator('#WinPrompt').waitFor();
    await rowan.shoot('layers-question');
    for (const screen of SCREENS) {
        await page.setViewportSize(screen);
        expect(await findUnreachable(page, '#WinPrompt')).toEqual([]);
    }
    await page.setViewportSize(SIDEWAYS);
    await rowan.press(page.locator('#WinPrompt .btn').last());
    await page.getByRole('button', { name: 'Close', exact: true }).click();

    // Above the open chat as well.
    await rowan.read(({ openMobileChat }) => openMobileChat(true));
    await rowan.read(({ askAmount }) => askAmount(7, () => {}));
    expect(await findUnreachable(page, '#InputBox')).toEqual([]);
    await rowan.shoot('layers-amount');
    await rowan.press({ x: 420, y: 8 });
    await page.locator('#InputBox').waitFor({ state: 'detached' });
    await rowan.read(({ closeMobileChat }) => closeMobileChat());

    await surveyWindows(rowan);
});
