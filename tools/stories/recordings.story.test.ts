/*
 * Takes one visitor who never logs in through a whole playback, then logs the same page in for
 * real. It picks a file cut to 1500 bytes, then the whole recording, and last one without its
 * final 20 bytes. The stored records are read once before the first pick and compared after each
 * of the two playbacks. Sockets are collected from the start and must still be none when playback
 * is over. The login comes last, because it needs the connection that playback must do without.
 */
import { expect } from 'vitest';
import { RECORDED, sampleRecording } from '../sample-game/sampleRecording';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };

async function pick(visitor: Visitor, file: Uint8Array): Promise<void> {
    // The wait starts before the press and is awaited after it. Awaited first, it would block the
    // press that opens the chooser; started later, it could miss the event.
    const chooser = visitor.page.waitForEvent('filechooser');
    await visitor.press('.replay');
    await (await chooser).setFiles({ name: 'meadow.wrf', mimeType: '', buffer: Buffer.from(file) });
}

/**
 * Reads the stored records of the player's windows and settings. The record of found file names is left out, because
 * the game may save it at any time.
 */
const readRecords = ({ page }: Visitor) =>
    page.evaluate(() =>
        Object.entries(localStorage).filter(([key, text]) => key !== 'GameNames' && text.startsWith('{')),
    );

story(
    'a recording is picked, paused, turned, sped up and left, and afterwards the game is as it was before',
    async (stage) => {
        const visitor = await stage.visit({ screen: 'tallPhone' });
        const { page } = visitor;
        const sockets: string[] = [];
        page.on('websocket', (socket) => sockets.push(socket.url()));
        const bar = page.locator('#hvl-playback');
        const press = (name: string) => visitor.press(bar.getByRole('button', { name, exact: true }));
        const readTick = () => visitor.read(({ Renderer }) => Renderer.tick);

        await visitor.pressPlay();
        const records = await readRecords(visitor);
        await pick(visitor, sampleRecording().slice(0, 1500));
        await page.locator('#WinMSG').getByText('Could not load the replay file.').waitFor();
        await visitor.shoot('recording-refused');
        await visitor.press('#WinMSG .btn');

        await pick(visitor, sampleRecording());
        await visitor.until(({ Inventory }) => Inventory.isShown);
        await press('Pause');
        await page.setViewportSize(SIDEWAYS);
        await visitor.until(({ Renderer }) => Renderer.width > Renderer.height);
        // Read only after the turn to sideways, so the same tick further down shows that neither
        // the turned screen nor the press on an item moves a paused recording on.
        const tick = await readTick();
        const item = page.locator('[data-hvl-inventory] .content > .item').first();
        await visitor.press(item);
        await bar.getByText('You can only watch it').waitFor();
        await visitor.shoot('recording-paused');
        expect(await readTick()).toBe(tick);
        // Scrolling has to work although the recording is paused: the finger drags the list up to
        // y 40, and scrollTop must leave 0.
        const finger = await visitor.hold(item);
        await finger.moveTo({ x: 500, y: 40 });
        await finger.release();
        expect(await visitor.read(({ Inventory }) => Inventory.query('.scroll-host').scrollTop)).toBeGreaterThan(0);

        // The first step back closes the inventory, and the second, with no window left to close,
        // brings up the menu.
        await page.evaluate(() => history.back());
        await visitor.until(({ Inventory }) => !Inventory.isShown);
        await page.evaluate(() => history.back());
        const menu = page.locator('#game-menu');
        await menu.waitFor();
        await visitor.press({ x: 20, y: 20 });
        await menu.waitFor({ state: 'hidden' });

        await press('Go on');
        // Runs for 1, 2 and 4, so the button is pressed three times.
        for (let speed = 1; speed < 8; speed *= 2) await press('Faster');
        await visitor.until(({ MapScene }, map) => MapScene.currentMap.startsWith(map), RECORDED.orchard);
        await page.evaluate(() => history.back());
        await menu.waitFor();
        await press('End');
        await page.locator('.login').waitFor();
        await bar.waitFor({ state: 'detached' });
        // The menu was still open when End was pressed, so it has to go together with the
        // recording.
        expect(await menu.isVisible()).toBe(false);
        expect(await readRecords(visitor)).toEqual(records);

        // Plays the recording again, this time to its end, which is missing in the file.
        await pick(visitor, sampleRecording().slice(0, -20));
        // Without this wait, the wait for the bar to be detached could succeed at once, before the
        // bar has appeared at all.
        await bar.waitFor();
        for (let speed = 1; speed < 8; speed *= 2) await press('Faster');
        await bar.waitFor({ state: 'detached' });
        await page.locator('#WinMSG').getByText('the file is cut short').waitFor();
        await visitor.press('#WinMSG .btn');
        expect(await readRecords(visitor)).toEqual(records);
        expect(sockets).toEqual([]);

        const rowan = stage.world.player('Rowan');
        await visitor.logIn(rowan.account.settings.user, rowan.account.settings.password);
        await visitor.enterByLobby(rowan);
        await visitor.walkTo([45, 46]);
        await visitor.shoot('recording-over');
        expect(await visitor.read(({ ChatBox }) => ChatBox.getRoot()?.textContent)).not.toContain('Bram');
    },
);
