/*
 * Checks that a player in the phone app keeps what was begun while the connection changes
 * underneath. `beginThings` sets up three things that are easily lost: the voice panel, automatic
 * targeting and a half-written line. `expectThingsGoOn` looks for them after a warp and after a
 * lost connection. A planned restart follows, and at last a deliberate return to the character
 * selection, which has to end what the interruptions must not.
 */
import { deflateSync } from 'node:zlib';
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { recovery } from '../practice-server/subjects/presence/recovery';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const ANSWERED_RIGHTLY = 2;
const DRAFT = 'Wait for me';

/** Starts voice chat, turns on automatic targeting and types half a line. */
async function beginThings(rowan: Visitor): Promise<void> {
    const voicePage = rowan.page.frameLocator('.mobile-voice-panel');
    await rowan.press('#hvl-voice');
    await rowan.press(voicePage.locator('#connect'));
    await voicePage.getByText('approved').waitFor();
    await rowan.press(voicePage.locator('#close'));
    await rowan.read(({ MobileUI, openMobileChat }) => {
        MobileUI.onShortCut({ cmd: 'AT' });
        openMobileChat(true);
    });
    // Goes to the chat field that was opened just before. The line is never sent, so it has to
    // stay in the field.
    await rowan.page.keyboard.insertText(DRAFT);
}

async function expectThingsGoOn(rowan: Visitor): Promise<void> {
    // The voice panel must have kept its state. If its frame had moved within the page, it would have loaded again.
    const voiceState = rowan.page.frameLocator('.mobile-voice-panel').locator('#state');
    expect(await voiceState.textContent()).toMatch(/approved/);
    expect(await rowan.read(({ Session }) => Session.AutoTargeting)).toBe(true);
    // One look checks two things: the field still has the focus, and it still holds the draft.
    const focused = await rowan.read(({ KeyState }) => KeyState.getDeepActiveElement()?.textContent);
    expect(focused).toBe(DRAFT);
}

story('the phone app outlasts a lost connection and a planned restart', async (stage) => {
    const config = { voiceOrigin: stage.serverOrigin };
    const rowan = await stage.play('Rowan', { screen: 'phoneSideways', isPhoneApp: true, config });
    const { canResume, goDown, restart } = stage.world.use(recovery);
    const notice = rowan.page.locator('#hvl-recovery');
    // Without this wait, the connection could be cut before the server is able to take the player
    // back.
    await expect.poll(() => canResume(rowan.player)).toBe(true);
    await beginThings(rowan);
    rowan.player.warp({ map: MAPS.meadow, cell: [44, 44] });
    // The old map is still shown just after the warp. Waiting for the new one to be on its way
    // keeps `untilOnMap` from being content with the old one.
    await rowan.until(({ MapScene }) => MapScene.isAwaited);
    await rowan.untilOnMap();
    await expectThingsGoOn(rowan);

    // An open captcha must still be there after the connection was lost.
    const picture = deflateSync(Buffer.from('BM'));
    // The first packet announces the length of the compressed bytes, not of the plain ones, and
    // both carry the same id 1.
    rowan.player.send(packet(0x0a58, 8).u16(picture.length).u32(1), packet(0x0a59, -1).u32(1).bytes(picture));
    await rowan.page.locator('#CaptchaAnswer').waitFor();

    // The server goes down before the connection is closed, so the client cannot return at once
    // and the notice stays long enough to be seen. The returned function brings the server up
    // again.
    const comeUp = goDown();
    rowan.player.connection?.close();
    await notice.getByText('reconnecting').waitFor();
    comeUp();
    await notice.waitFor({ state: 'detached' });
    await rowan.untilOnMap();
    await expectThingsGoOn(rowan);
    await rowan.page.locator('#CaptchaAnswer').waitFor();
    rowan.player.send(packet(0x0a5d, 6).i32(ANSWERED_RIGHTLY));
    await rowan.press('#WinMSG .btn');
    await rowan.page.locator('#CaptchaAnswer').waitFor({ state: 'detached' });
    // Walking needs an answer from the server, so it shows that the new connection works in both
    // directions.
    await rowan.walkTo([46, 45]);

    const comeBack = restart();
    await notice.getByText('after server restart').waitFor();
    await rowan.shoot('restart');
    comeBack();
    await notice.waitFor({ state: 'detached' });
    await rowan.untilOnMap();
    await rowan.walkTo([44, 46]);

    // Here the player leaves by choice, so the voice panel must go and automatic targeting must be
    // off.
    await rowan.read(({ Escape }) => Escape.onCharSelectionRequest());
    await rowan.page.locator('.mobile-voice-panel').waitFor({ state: 'detached' });
    expect(await rowan.read(({ Session }) => Session.AutoTargeting)).toBe(false);
});
