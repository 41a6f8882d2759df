/*
 * Exercises the service panels in a browser, from the player's press to the chat command that
 * reaches the server. The panels are installed once for all tests, while the windows are appended
 * before each test and the touch interface is removed after it. `hear` plays the server's chat
 * lines, `press` and `enter` play the player, and `commands` lists what was sent. Much of the
 * interface follows on a later frame, so such expectations poll instead of reading once.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../tools/testing/useSampleGame';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { clock } from '../../core/clock';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { NpcHandlers } from '../../engine/handlers/npcs/NpcHandlers';
import { PACKET } from '../../network/packets/PACKET';
import { ServiceLines } from '../../player/chat/ServiceLines';
import { MiniMap } from '../../windows/navigation/MiniMap/MiniMap';
import { NpcBox } from '../../windows/npcs/NpcBox';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import { installTouchEmotionList } from '../chat/installTouchEmotionList';
import { Hud } from '../hud/Hud';
import { HudServices } from '../hud/HudServices';
import { installOnlineTouchControls } from '../hud/installOnlineTouchControls';
import { installMobileHudShell } from '../shell/installMobileHudShell';
import { installOnlineServices } from './installOnlineServices';
import { installDailyRewardsDialog } from './rewards/installDailyRewardsDialog';

const { CZ, ZC } = PACKET;
const stay = useHandlers([NpcHandlers]);

const find = (selector: string) => MobileUI.query(selector);
const texts = (selector: string) => MobileUI.queryAll(selector).map(({ textContent }) => textContent);
/**
 * Searches the whole document, because the voice page and its close button stay when `MobileUI` is
 * removed.
 */
const listVoiceParts = () =>
    [...document.querySelectorAll('iframe, .mobile-voice-close')].map(({ localName }) => localName);
/**
 * Cuts the speaker's name from the chat message, so that the tests compare bare commands.
 */
const commands = () => stay.sent(CZ.REQUEST_CHAT).map(({ msg }) => msg.replace('Rowan : ', ''));
const openEntry = (name: string) => HudServices.menuEntries.find(({ label }) => label === name)?.action();
/**
 * Returns for each line whether it was taken. Lines of data give true, and messages meant for the
 * player give false.
 */
const hear = (...lines: string[]) => lines.map((line) => ServiceLines.offer(line));

function press(text: string): void {
    // Part of the label is enough, and the last match wins when several buttons contain the text.
    const button = MobileUI.queryAll('.touch-dialog button').findLast(({ textContent }) => textContent?.includes(text));
    // A missing button stops the test here with its name, instead of failing later at an unrelated
    // expectation.
    if (!button) throw new Error(`No button says ${text}`);
    button.click();
}

function enter(selector: string, value: string): HTMLElement {
    const field = Object.assign(find(selector), { value });
    // Setting `value` from a script fires no event, so the panel has to be told by hand. The event
    // doesn't bubble and reaches listeners on the field itself.
    field.dispatchEvent(new Event('input'));
    return field;
}

/** Checks upright and sideways that the panel's header and footer are on the screen. */
async function lookAt(name: string): Promise<void> {
    for (const [width, height] of [
        [390, 844],
        [844, 390],
    ]) {
        await setScreen(width, height);
        await takeShot(`${name}-${width}`);
        for (const part of MobileUI.queryAll('.touch-dialog-panel > :is(header, footer:not([hidden]))')) {
            const { x, y } = centerOf(part);
            // `elementFromPoint` gives null outside the screen and the upper element where
            // something covers the part. Both make this false.
            expect(part.contains(Hud.root.elementFromPoint(x, y))).toBe(true);
        }
    }
}

beforeAll(() => {
    document.body.classList.add('online-game');
    installMobileHudShell(() => '', { openEmotes: installTouchEmotionList });
    installOnlineServices({ onAutomationStopped: () => {} });
    installOnlineTouchControls();
    installDailyRewardsDialog();
});

beforeEach(async () => {
    await setScreen(844, 390);
    BasicInfo.selectUIVersionWithJob('Base_Class');
    for (const shown of [MiniMap, BasicInfo, MobileUI]) shown.append();
});

afterEach(() => {
    MobileUI.remove();
    // Undoes what single tests change, since the session, the configuration and the mocked clocks
    // outlive a test.
    Session.FreezeUI = false;
    ConfigStore.set('voiceOrigin', undefined);
    vi.restoreAllMocks();
});

test('an automatic fight starts with a monster in the radius, and its shortcut follows the server', async () => {
    stay.addUnit(1, { clevel: 3 }).display.name = 'Thistleback';
    stay.addUnit(2, { PosDir: [30, 20, 0] }).display.name = 'Thistleback';
    openEntry('Semi-Auto');
    await lookAt('auto-battle');
    // Both monsters share a name, so they form one row with a count.
    expect(texts('.hvl-monster-row')).toEqual(['All MonstersSelected', 'Lv.3Thistleback×2']);
    // The radius filters the list as it is typed: 1 leaves no monster, and 5 leaves one of the
    // two.
    enter('.hvl-combat-radius input', '1');
    expect(find('.hvl-monster-list').textContent).toBe('All MonstersSelectedNo nearby monsters.');
    enter('.hvl-combat-radius input', '5');
    find('[data-mode="auto"]').click();
    // While the interface is frozen, the press sends nothing and leaves the dialog open. The same
    // press works after the release.
    Session.FreezeUI = true;
    press('Thistleback×1');
    expect([commands(), Hud.dialogs.isOpen]).toEqual([[], true]);
    Session.FreezeUI = false;
    press('Thistleback×1');
    // The command ends with the typed radius and the chosen mode.
    expect(commands()).toEqual(['@hvlcombat start 1002 5 auto']);
    // The shortcut already offers to cancel before the server has answered.
    expect(texts('.touch-toast, #hvl-semi-auto')).toEqual(['Auto requested: Thistleback.', 'Cancel']);

    const refusal = 'AUTO BATTLE requires AUTOBattle or ZOZOZIVA.';
    // The refusal takes the shortcut back. The line isn't swallowed, so it is false here and is
    // also shown as a toast.
    expect([hear(refusal), texts('.touch-toast, #hvl-semi-auto')]).toEqual([[false], [refusal, 'Semi-Auto']]);
    expect([hear('Semi-Auto target: all'), texts('#hvl-semi-auto')]).toEqual([[false], ['Cancel']]);
    MobileUI.remove();
    // Leaving the game resets the shortcut too, although no line from the server says so.
    Session.Playing = false;
    await expect.poll(() => texts('#hvl-semi-auto')).toEqual(['Semi-Auto']);
});

test('only one skill at a time can be turned on or off', async () => {
    // The clock stands still, so that the wait between two switches is under the test's control.
    const time = vi.spyOn(clock, 'frameTime').mockReturnValue(0);
    openEntry('Semi-Auto');
    press('Change Skills');
    // Each entry has an id, a level and whether the skill is on. Skill 28 is on at level 3, id 0
    // gets no cell, and the unknown 60000 is shown by its number. The leading 2 comes back in the
    // commands.
    const list = 'HVLAutoSkills|2|28:3:1,0:5:1,60000:2:0';
    // The list is heard twice, yet each skill must appear once.
    expect(hear(list, list, 'HVLAutoSkills|end')).toEqual([true, true, true]);
    await lookAt('auto-skills');
    expect(texts('.hvl-skill-grid > *')).toEqual(['3/5Mend', '2/2Skill 60000', 'None available for your job yet.']);
    press('Mend');
    // Ignored, because the switch of the first skill is still open. The same press counts once the
    // clock shows 2500.
    press('Skill 60000');
    time.mockReturnValue(2500);
    press('Skill 60000');
    // A skill that is on is sent as off and the other way round. Three commands for four presses
    // show that one was dropped.
    expect(commands()).toEqual(['@hvlcombat skills', '@hvlcombat skill 2 28 off', '@hvlcombat skill 2 60000 on']);
});

test("the target's card follows the monster, and experience gains are added up", async () => {
    const monster = stay.addUnit(1, { clevel: 3 });
    stay.player.targetGID = 1;
    await expect.poll(() => find('.hvl-target-hp').title).toBe('HP not yet reported');
    Object.assign(monster.life, { hp: 9, hp_max: 36 });
    await expect.poll(() => find('.hvl-target-card').ariaLabel).toBe('Monster, level 3, HP 9 / 36');
    for (const [varID, amount] of [
        [1, 1200],
        [2, -5],
        [1, 34],
    ]) {
        window.dispatchEvent(new CustomEvent('hvl-exp-gain', { detail: { varID, amount } }));
    }
    // The two gains with id 1 add up, 1200 + 34 = 1234, and the -5 under the other id stays out of
    // this text.
    await expect.poll(() => find('.hvl-exp-pop').textContent).toBe('Base EXP +1,234');
    await lookAt('target');
    monster.remove_tick = 1;
    await expect.poll(() => find('.hvl-target-card').hidden).toBe(true);
});

test('a swipe turns one page of the calendar, and a new status changes neither the page nor a typed code', async () => {
    const position = () => find('.hvl-reward-position').textContent;
    openEntry('Rewards');
    // Without a status from the server there is nothing to claim, so the button starts disabled.
    expect(find('#hvl-daily-claim-all').matches(':disabled')).toBe(true);
    hear('HVLRewards|20260102|20260101|2|1|1200');
    await lookAt('rewards');
    expect(MobileUI.queryAll('.hvl-reward-available')).toHaveLength(2);
    const { x, y } = centerOf(find('.hvl-reward-grid'));
    await input.touch('touchStart', { x: x + 150, y });
    // The finger travels 560 pixels to the left in all, but one swipe must not turn more than one
    // page.
    for (const way of [100, -100, -410]) await input.touch('touchMove', { x: x + way, y });
    await input.touch('touchEnd');
    await expect.poll(() => [find('.hvl-reward-grid').matches('.is-dragging'), position()]).toEqual([false, '2 / 6']);

    press('Redeem');
    // Three characters are too few. The panel answers by itself, and the list of commands below
    // shows that nothing was sent.
    enter('.hvl-rewards-content input', 'abc');
    press('Redeem code');
    expect(find('#hvl-redeem-result').textContent).toMatch(/^Use 4–32/);
    // The spaces and small letters are deliberate: the command must carry the code trimmed and in
    // capitals.
    const field = enter('.hvl-rewards-content input', ' spring_1 ');
    field.focus();
    expect(hear('HVLRewards|20260102|20260102|3|0|0', '[Redeem] <b>No</b>')).toEqual([true, false]);
    // The field keeps the focus, and the tags of the answer appear as plain text instead of
    // becoming elements.
    expect([Hud.root.activeElement, find('#hvl-redeem-result').textContent]).toEqual([field, '<b>No</b>']);
    press('Redeem code');
    await lookAt('redeem');
    expect(commands()).toEqual(['@hvlrewards', '@redeem SPRING_1']);
    press('Daily Sign-In');
    const strip = find('.hvl-reward-grid');
    // The scroll position divided by the width gives the page counted from 0, so 1 is the second
    // page, where the swipe ended.
    expect([Math.round(strip.scrollLeft / strip.clientWidth), texts('.hvl-reward-available')]).toEqual([1, []]);
});

test('the daily rewards are claimed once, also when an older status comes after the press', async () => {
    openEntry('Rewards');
    for (const _press of [1, 2]) {
        // The second round repeats the status from before the claim. It must not open the button
        // for another claim.
        hear('HVLRewards|20260102|20260101|2|1|1200');
        find('#hvl-daily-claim-all').click();
    }
    expect(commands()).toEqual(['@hvlrewards', '@dailyclaim']);
    // One more command follows by itself after a while.
    await expect.poll(() => commands().length).toBe(3);
    // For a VIP the button works even after today's claim, since the VIP reward may still be open.
    hear('HVLRewards|20260102|20260102|3|1|1200');
    expect(find('#hvl-daily-claim-all').matches(':enabled')).toBe(true);
});

test('"Cards" opens Power Up at the row about cards', async () => {
    openEntry('Cards');
    await Promise.resolve();
    const top = (selector: string) => find(selector).getBoundingClientRect().top;
    // The fourth row must lie at the top edge of the panel's body. Less than one pixel is allowed
    // for fractions in the layout.
    expect(Math.abs(top('.hvl-power-row:nth-child(4)') - top('.hvl-panel-body'))).toBeLessThan(1);
    await lookAt('power-up');
});

test("without the Rewards panel, closing the calendar picture ends the NPC's conversation", async () => {
    stay.receive(ZC.SHOW_IMAGE2, { imageName: 'hvl_daily_01' });
    stay.receive(ZC.SAY_DIALOG, { NAID: 7, msg: '[Daily Login Rewards]' });
    stay.receive(ZC.MENU_LIST, { NAID: 7, msg: 'Claim:Later' });
    const button = document.querySelector<HTMLElement>('#mobile-daily-reward-close');
    await expect.poll(() => button?.style.top).toBe('103px');
    button?.click();
    // Closing the picture must answer the open menu of the same NPC, not just hide the picture.
    expect(stay.sent(CZ.CHOOSE_MENU)).toMatchObject([{ NAID: 7, num: 255 }]);
    expect([NpcBox.isShown, document.querySelector('#cutin'), button?.isConnected]).toEqual([false, null, false]);
});

test('a voice page that never speaks can be closed', async () => {
    // Nothing is expected to answer at this address, so the close button has to work without any
    // message from the page.
    ConfigStore.set('voiceOrigin', 'http://127.0.0.1:1');
    HudServices.voice!.openParty();
    await input.tap(centerOf(document.querySelector('.mobile-voice-close')!));
    await expect.poll(listVoiceParts).toEqual([]);
});

test('the voice chat answers only its own page, and only while that is shown', () => {
    const voice = HudServices.voice!;
    voice.openParty();
    expect([texts('.touch-toast'), listVoiceParts()]).toEqual([['Voice is not set up for this server.'], []]);
    // The test's own origin serves as the voice server, so that messages can carry the origin that
    // is expected.
    ConfigStore.set('voiceOrigin', location.origin);
    voice.openParty();
    const frame = document.querySelector('iframe')!;
    const posted = vi.spyOn(frame.contentWindow!, 'postMessage').mockReturnValue();
    const time = vi.spyOn(clock, 'now').mockReturnValue(0);
    // Imitates a message from the voice page. `from` replaces its source or origin.
    const send = (data: object | null, from: MessageEventInit = {}) => {
        const page = { source: frame.contentWindow, origin: location.origin };
        window.dispatchEvent(new MessageEvent('message', { ...page, data, ...from }));
    };
    const ask = { type: 'hvl-voice-authorize', requestId: crypto.randomUUID(), code: '0123456ABF' };
    send(ask, { source: window });
    send(ask, { origin: 'https://elsewhere.test' });
    send({ ...ask, requestId: 'short' });
    send(null);
    // Another window, another origin, a malformed request id and empty data all go without a
    // reply.
    expect(posted.mock.calls).toEqual([]);

    send({ ...ask, code: '0123456abf' });
    // The first request passes, the one after 1999 ms is told to wait, and the one at 2000 ms
    // passes again. The invalid code just before doesn't start this wait.
    for (const ms of [0, 1999, 2000]) {
        time.mockReturnValue(ms);
        send(ask);
    }
    const errors = posted.mock.calls.map(([{ error }]) => error?.split(' ')[0]);
    expect(errors).toEqual(['Invalid', undefined, 'Please', undefined]);
    send({ type: 'hvl-voice-state', canTalk: true });
    send({ type: 'hvl-voice-close' });
    time.mockReturnValue(9000);
    send(ask);
    // Closing only hides the page, so the voice stays on. The request sent while it is hidden adds
    // no third command.
    expect([frame.hidden, listVoiceParts(), find('#hvl-voice').ariaPressed]).toEqual([true, ['iframe'], 'true']);
    expect(commands()).toEqual(Array(2).fill('@voice approve 0123456ABF'));
    voice.leaveParty();
    // The page is told to mute before its frame is gone.
    expect(posted).toHaveBeenLastCalledWith({ type: 'hvl-voice-mute' }, location.origin);
    expect([listVoiceParts(), voice.isOn()]).toEqual([[], false]);
    voice.openParty();
    MobileUI.remove();
    expect(listVoiceParts()).toEqual(['iframe', 'button']);
    // Removing the interface keeps the voice page, and the end of the stay removes it.
    spans.stay.end();
    expect(listVoiceParts()).toEqual([]);
});
