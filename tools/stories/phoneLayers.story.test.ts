/*
 * Checks which window lies on top of the others on a phone, and whether its controls stay within
 * reach. The first story stacks dialogs by hand and then opens the entries of the window list one
 * by one, alone and above the inventory, in three screen sizes and with room taken by a keyboard.
 * The second story covers what appears without the player's doing: a whisper, a warp and a ban.
 * Both compare the id of the topmost host element before and after an event, and the survey also
 * uses that id to find and remove the window.
 */
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { story } from './helper/story';
import { findUnreachable, isTypedFieldSeen } from './helper/surveyPage';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const UPRIGHT = { width: 390, height: 844 };
const SCREENS = [SIDEWAYS, UPRIGHT, { width: 640, height: 360 }];
/**
 * The share of the height that is left when the keyboard is open: 390 px become 195.
 */
const KEYBOARD_SHARE = 0.5;
const DROP = '.touch-dialog-panel';

/** Returns the host element that lies on top of everything that can be opened. */
const findTopmost = (visitor: Visitor) =>
    visitor.page.evaluate(() => {
        // A z-index of "auto" is not a number, so it counts as 0.
        const heightOf = (element: HTMLElement) => Number(getComputedStyle(element).zIndex) || 0;
        // Considers direct children of the body that have an open shadow root and take up a place
        // in the layout, so hidden windows are left out.
        const shown = [...document.body.children].filter(
            (element): element is HTMLElement =>
                element instanceof HTMLElement && element.shadowRoot !== null && element.getClientRects().length > 0,
        );
        // The highest z-index comes first. With no such element shown the result is undefined.
        return shown.sort((one, other) => heightOf(other) - heightOf(one))[0]?.id;
    });

/**
 * Checks a window in every screen size: all controls can be reached, and the active field stays visible above the
 * keyboard.
 */
async function surveyWindow(visitor: Visitor, label: string, opened: string): Promise<string[]> {
    const { page } = visitor;
    // The locator is evaluated anew at each use, so a field that shows up in just one screen size
    // is still found there.
    const field = page.locator(`#${opened} :is(input[type="text"], input:not([type]), textarea):visible`).first();
    const faults: string[] = [];
    for (const screen of SCREENS) {
        const { width, height } = screen;
        const name = `${label}-${width}x${height}`;
        await page.setViewportSize(screen);
        await visitor.shoot(`layers-${name}`);
        // Faults are gathered instead of thrown, so that one run reports every unreachable control
        // with its window and screen size.
        for (const control of await findUnreachable(page, `#${opened}`)) faults.push(`${name}: ${control}`);
        // A window without a text field needs no check with the keyboard.
        if ((await field.count()) === 0) continue;
        await field.focus();
        // The keyboard is imitated by a lower page. The focus comes first, as on a phone, where
        // the field is already active when the keyboard takes its room.
        await page.setViewportSize({ width, height: Math.round(height * KEYBOARD_SHARE) });
        await expect.poll(() => isTypedFieldSeen(page), { message: `${name}'s field` }).toBe(true);
        for (const control of await findUnreachable(page, `#${opened}`))
            faults.push(`${name} with keyboard: ${control}`);
        // Ends the typing before the next screen size is set, so that its first check runs without
        // an active field.
        await field.blur();
    }
    await page.setViewportSize(SIDEWAYS);
    return faults;
}

/** Checks each window alone, and above an open inventory. */
async function surveyWindows(visitor: Visitor): Promise<void> {
    const keys = await visitor.read(({ WINDOW_ENTRIES }) =>
        WINDOW_ENTRIES.map(({ key }) => key).filter((key) => !['item', 'option', 'attendance'].includes(key)),
    );
    const faults: string[] = [];
    for (const key of keys) {
        for (const isAlone of [true, false]) {
            // Set anew in each round: hidden for the window alone, shown for the window above the
            // inventory.
            await visitor.read(({ Inventory }, isHidden) => Inventory[isHidden ? 'hide' : 'show'](), isAlone);
            // Read before the window opens, because the change of the topmost id is the sign that
            // the new one has arrived on top.
            const below = await findTopmost(visitor);
            await visitor.read(({ openWindowEntry }, entry) => openWindowEntry(entry as never), key);
            await expect.poll(() => findTopmost(visitor), { message: key }).not.toBe(below);
            const opened = await findTopmost(visitor);
            faults.push(...(await surveyWindow(visitor, isAlone ? `${key}-alone` : key, opened)));
            // The id of the host element is also the name of the component. The window must go, or
            // it would still lie on top when the next one is measured.
            await visitor.read(({ UIManager }, name) => UIManager.getComponent(name).remove(), opened);
        }
    }
    expect(faults).toEqual([]);
}

story('the window that opens last lies on top, and stays within reach when the phone is turned', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;
    player.give(909, 7);

    // A dialog of the phone over a window, and a question over the dialog.
    await rowan.read(({ Inventory }) => Inventory.show());
    await rowan.press('#touch-inventory-button');
    expect(await findUnreachable(page, DROP)).toEqual([]);
    // The stated length is the sum of the parts: 2 bytes for the packet number, 4 for the id and
    // 24 for the name make 30.
    player.send(packet(0x02c6, 30).u32(1).text('Thistles', 24));
    await page.locator('#WinPrompt').waitFor();
    await rowan.shoot('layers-question');
    for (const screen of SCREENS) {
        await page.setViewportSize(screen);
        // The question takes no presses until it has been in sight for a moment.
        await expect.poll(() => findUnreachable(page, '#WinPrompt')).toEqual([]);
    }
    await page.setViewportSize(SIDEWAYS);
    // Answering the question uncovers the dialog below it, which the next line can then close.
    await rowan.press(page.locator('#WinPrompt .btn').last());
    await page.getByRole('button', { name: 'Close', exact: true }).click();

    // The box for an amount also lies above the open chat.
    await rowan.read(({ openMobileChat }) => openMobileChat(true));
    await rowan.read(({ askAmount }) => askAmount(7, () => {}));
    expect(await findUnreachable(page, '#InputBox')).toEqual([]);
    await rowan.shoot('layers-amount');
    // A press near the top edge of the screen has to make the amount box go away, even with the
    // chat open beneath it.
    await rowan.press({ x: 420, y: 8 });
    await page.locator('#InputBox').waitFor({ state: 'detached' });
    await rowan.read(({ closeMobileChat }) => closeMobileChat());

    await surveyWindows(rowan);
});

story('what opens by itself lies beneath what the player uses, and a warp changes no order', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: { ...SIDEWAYS, hasTouch: true } });
    const { page, player } = rowan;

    await rowan.press('#mobile-messages-toggle');
    player.send(packet(0x09de, -1).u32(2).text('Hazel', 24).u8(0).text('Good evening'));
    // Found by attribute, because the colon in the id would start a pseudo-class in a "#"
    // selector.
    await page.locator('[id="WhisperBox:Hazel"]').waitFor();
    // The player opened the messages first, so the box that the whisper brings must stay below
    // them.
    expect(await findTopmost(rowan)).toBe('MobileUI');
    await rowan.shoot('layers-whisper');
    await page.getByRole('button', { name: 'Close', exact: true }).click();
    await rowan.read(({ UIManager }) => UIManager.getComponent('WhisperBox:Hazel').remove());

    // A warp within the map leaves the order of the windows alone.
    await rowan.read(({ Inventory, Equipment }) => {
        for (const window of [Inventory, Equipment]) window.show();
    });
    const topmost = await findTopmost(rowan);
    player.warp({ map: player.map, cell: [46, 46] });
    // Waits first for the warp to begin. Without this the next line could be satisfied by the map
    // as it was before the warp.
    await rowan.until(({ MapScene }) => MapScene.isAwaited);
    await rowan.untilOnMap();
    expect(await findTopmost(rowan)).toBe(topmost);

    // After a ban, nothing but the error box can be pressed.
    player.send(packet(0x0081, 3).u8(2));
    await page.locator('#WinError .btn').waitFor();
    // A press away from the box must neither close it nor bring anything above it.
    await rowan.press({ x: 30, y: 30 });
    expect(await findTopmost(rowan)).toBe('WinError');
    await rowan.shoot('layers-ban');
    await rowan.press('#WinError .btn');
    await page.locator('input.user').waitFor();
});
