/*
 * Drives the status windows in a real browser and checks what they show. Figures enter through the
 * shared `character` and `stats` stores, and the tests read them back from the DOM of the windows
 * or press their buttons by mouse, finger or keyboard. The windows, ConfigStore and PACKETVER are
 * shared by the whole module, so a test sets what it depends on first and puts back hooks and
 * pending requests. A BasicInfo layout must be chosen, through `enter`, before it is queried.
 * Effects of input arrive later than the call, so they are polled.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { centerOf, input, setScreen, takeShot, tap, useSampleGame } from '../../../tools/testing/useSampleGame';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { JOBID } from '../../db/tables/jobs/JOBID';
import { introducePlayer } from '../../engine/map/introducePlayer';
import { Entity } from '../../entities/Entity';
import { character } from '../../player/status/character';
import { stats } from '../../player/status/stats';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { BasicInfo, BasicInfoV1, BasicInfoV4, BasicInfoV5 } from './BasicInfo/BasicInfo';
import { chooseBasicInfo, switchBasicInfo } from './BasicInfo/chooseBasicInfo';
import { createWinStatsWindow } from './WinStats/createWinStatsWindow';
import { WinStats } from './WinStats/WinStats';

useSampleGame({ sprites: true });

const textOf = (window: GUIComponent, selector: string) => window.query(selector).textContent;

/** Registers a test window under the name of a menu entry's window, and counts its calls. */
function addTarget(name: string): { toggles: number } {
    // Remembers the real window, since the target takes over its name in the shared registry. When
    // the test ends, the old window is registered again, or the name is deleted if nothing had it
    // before.
    const before = UIManager.components.get(name);
    // The counter lives on the window object itself, so the test reads the current number from the
    // returned target.
    const target = Object.assign(new GUIComponent(name), { toggles: 0, toggle: () => target.toggles++ });
    UIManager.addComponent(target);
    onTestFinished(() => void (before ? UIManager.addComponent(before) : UIManager.components.delete(name)));
    return target;
}

describe('BasicInfo', () => {
    // Puts a player into the session and shows the window for it. The layout depends on PACKETVER
    // and the job, so a test that needs a certain one sets PACKETVER before calling this. The
    // figures are sent before `append`, so they must be kept by a window that isn't on the page
    // yet.
    function enter(job: number = JOBID.SWORDMAN): Entity {
        const player = new Entity({ objecttype: Entity.TYPE_PC, GID: 1, job, sex: 1 });
        Session.Entity = player;
        Object.assign(player, { clevel: 12, joblevel: 7, money: 1_234_567 });
        player.display.name = 'Rowan';
        chooseBasicInfo(player);
        introducePlayer(player);
        character.update({ hp: { value: 120, max: 500 } });
        character.update({ sp: { value: 80, max: 100 } });
        // These figures are the base of later checks: 453 of 1000 is 45.3%.
        character.update({ bexp: { value: 453, max: 1000 } });
        character.update({ jexp: { value: 20, max: 100 } });
        character.update({ weight: { value: 1234, max: 8000 } });
        BasicInfo.append();
        return player;
    }

    // Takes the player out of the session, so that a test which never calls `enter` doesn't find
    // the last one.
    afterEach(() => {
        Session.Entity = undefined;
    });

    // The date picks the layout, and in the last two rows, which share a date, the job alone
    // decides between V4 and V5. The last column is the mode that the window starts in.
    test.each([
        [20_080_101, JOBID.SWORDMAN, 'BasicInfoV0', 'large'],
        [20_090_601, JOBID.SWORDMAN, 'BasicInfoV1', 'small'],
        [20_160_101, JOBID.SWORDMAN, 'BasicInfoV3', 'small'],
        [20_250_716, JOBID.SWORDMAN, 'BasicInfoV4', 'small'],
        [20_250_716, JOBID.DRAGON_KNIGHT, 'BasicInfoV5', 'small'],
    ])('at %i job %i has %s, which begins %s and keeps its mode', async (date, job, name, mode) => {
        PACKETVER.value = date;
        await setScreen(360, 320);
        enter(job);
        const root = BasicInfo.query(`#${name}`);
        expect(root.classList.contains(mode)).toBe(true);
        expect(textOf(BasicInfo, '.zeny_value')).toBe('1,234,567');
        await takeShot(`${name}-${mode}`);
        // The title bar is pressed with the mouse. A tap so soon after the last case's tap would be a double tap, which
        // folds the window again.
        const { x, y } = centerOf(BasicInfo.query('.topbar .right'));
        await input.mouse('mousePressed', x, y);
        await input.mouse('mouseReleased', x, y);
        // The press reaches the page as a real input event, so the class may change a moment after
        // the call returns.
        await expect.poll(() => root.classList.contains(mode)).toBe(false);
        await takeShot(`${name}-other`);
        // Taking the window off the page and putting it back must not reset the mode that the user
        // chose.
        BasicInfo.remove();
        BasicInfo.append();
        expect(root.classList.contains(mode)).toBe(false);
        // The host element has to take the height of the folded or unfolded layout again, too.
        expect(BasicInfo._host?.offsetHeight).toBe(root.offsetHeight);
    });

    // The columns after the two numbers are the width of the fill, the text and the tooltip. 453
    // of 1000 fills 45% but reads 45.3%; 450 drops the zero in the text and keeps it in the
    // tooltip. 29 of 100 guards against rounding down a float, as 0.29 * 100 is slightly less than
    // 29. 1500 of 1000 stops at 100%, except in the tooltip.
    test.each([
        [453, 1000, '45%', '45.3%', '45.3%'],
        [450, 1000, '45%', '45%', '45.0%'],
        [29, 100, '29%', '29%', '29.0%'],
        [1500, 1000, '100%', '100%', '150.0%'],
    ])('experience %i of %i', (value, max, fill, text, tooltip) => {
        enter();
        character.update({ bexp: { value, max } });
        const bar = BasicInfo.query('.bexp');
        expect([BasicInfo.query('.bexp > div').style.width, bar.title]).toEqual([fill, tooltip]);
        // A maximum of 0 hides the bar and leaves the last text as it was, instead of showing a
        // division by zero.
        character.update({ bexp: { value: 5, max: 0 } });
        expect([bar.hidden, textOf(BasicInfo, '.bexp_value')]).toEqual([true, text]);
    });

    test('gauges and the weight show warnings, and accept a maximum of 0', async () => {
        enter();
        const middle = BasicInfo.query('.hp_bar_middle');
        // Sets the hit points and returns the percentage as text and the width of the gauge's
        // middle piece.
        const paint = (value: number, max: number) => {
            character.update({ hp: { value, max } });
            return [textOf(BasicInfo, '.hp_perc'), middle.style.width];
        };
        // 5 / 0 is Infinity in JavaScript, so this case must be caught before it reaches the text
        // or the width.
        expect(paint(5, 0)).toEqual(['0%', '0px']);
        expect(paint(24, 100)).toEqual(['24%', '30px']);
        // The picture is set some time after the update, so the test waits for it before keeping
        // it for comparison.
        await expect.poll(() => middle.style.backgroundImage).toContain('url');
        const red = middle.style.backgroundImage;
        // The warning picture ends at exactly 25%: 24 of 100 has it, 25 of 100 has another one.
        paint(25, 100);
        await expect.poll(() => middle.style.backgroundImage).not.toBe(red);
        // The text may go beyond 100%, but the gauge stops at its full width of 127 pixels.
        expect(paint(150, 100)).toEqual(['150%', '127px']);

        // The weight turns red at half of the maximum: 3999 of 8000 keeps the default colour, 4000
        // doesn't.
        const colors = [3999, 4000].map((weight) => {
            character.update({ weight: { value: weight, max: 8000 } });
            return BasicInfo.query('.weight').style.color;
        });
        expect(colors).toEqual(['', 'red']);
    });

    test('a change to a fourth class swaps the layout and loses no figure', () => {
        const player = enter();
        const kinds = ['name', 'blvl', 'jlvl', 'zeny', 'hp', 'hp_max', 'sp', 'bexp', 'weight'];
        // Reads through BasicInfo, which stands for the layout in use, so the second call reads
        // the new window and not the one that was replaced.
        const read = () => kinds.map((kind) => textOf(BasicInfo, `.${kind}_value`));
        const before = read();
        // The job has to change before the switch, because the switch gets its new layout from the
        // player.
        player.job = JOBID.DRAGON_KNIGHT;
        switchBasicInfo(player);
        expect([BasicInfoV4.isShown, BasicInfoV5.isShown]).toEqual([false, true]);
        expect(read()).toEqual(before);
    });

    test('a finger opens a window from the menu and closes the menu, unless the phone layer shows a menu of its own', async () => {
        // Set before `enter`, so that the bank entry is visible and can be tapped.
        ConfigStore.set('enableBank', true);
        enter();
        const bank = addTarget('Bank');
        await tap(BasicInfo.query('#bank'));
        await expect.poll(() => bank.toggles).toBe(1);
        await tap(BasicInfo.query('#btn_close'));
        await expect.poll(() => BasicInfo.query('.buttons').hidden).toBe(true);
        const menuToggle = vi.fn();
        // With this hook set, the open button calls it and the window's own menu stays hidden.
        BasicInfoV4.menuToggle = menuToggle;
        await tap(BasicInfo.query('#btn_open'));
        await vi.waitUntil(() => menuToggle.mock.calls.length, { timeout: 30_000 });
        expect(BasicInfo.query('.buttons').hidden).toBe(true);
        // Undoes the changes to the shared window: the hook goes, and the menu that was closed
        // above is toggled back for later tests.
        BasicInfoV4.menuToggle = undefined;
        BasicInfo.toggleButtons();
    });

    test('menu entries are shown and act only if the server has their feature', () => {
        const attendance = addTarget('CheckAttendance');
        // Enters anew for each setting and removes the window again, so the second pass starts
        // like the first. The entry's state can still be read after removal.
        const areShown = [false, true].map((enableBank) => {
            ConfigStore.set('enableBank', enableBank);
            enter();
            BasicInfo.remove();
            return !BasicInfo.query('#bank').hidden;
        });
        expect(areShown).toEqual([false, true]);
        // The same call is made with the setting off and then on, and just the second may toggle
        // the target.
        BasicInfoV4.openMenuTarget('attendance');
        ConfigStore.set('enableCheckAttendance', true);
        BasicInfoV4.openMenuTarget('attendance');
        PACKETVER.value = 20_180_306;
        // The setting is still on, yet V1 must not open the entry at this PACKETVER, or the count
        // would be 2. `constructor` is a name that plain objects inherit, so a careless lookup by
        // key would find something.
        for (const key of ['attendance', 'battle', 'constructor']) BasicInfoV1.openMenuTarget(key);
        expect(attendance.toggles).toBe(1);
    });
});

describe('WinStats', () => {
    // Agility arrives before `prepare` and must still show 5. Strength changes from 5 to 6 after
    // it, so `append` must not bring the older 5 back.
    test('values from before the window was built are shown, and do not overwrite later ones', () => {
        const early = createWinStatsWindow({ name: 'WinStatsEarly', background: 'statuswnd/w_statwin_bg.bmp' });
        stats.update({ str: 5, agi: 5 });
        early.prepare();
        stats.update({ str: 6 });
        early.append();
        expect([textOf(early, '.stats .str'), textOf(early, '.stats .agi')]).toEqual(['6', '5']);
    });

    // A negative bonus has a space after its sign, a positive one has none, and a bonus of 0
    // leaves the field empty. The second attack value shows its 0, though. For `aspd` the number
    // shown is derived: 250 appears as 175.
    test.each([
        ['str2', -3, '.bonus .str', '- 3'],
        ['str2', 4, '.bonus .str', '+4'],
        ['str2', 0, '.bonus .str', ''],
        ['atak2', 0, '.atak2', '+ 0'],
        ['matak2', 120, '.matak2', '~ 120'],
        ['aspd', 250, '.aspd', '175'],
    ] as const)('the status window shows %s with the value %s', (key, value, selector, text) => {
        WinStats.selectUIVersion();
        stats.update({ [key]: value });
        expect(textOf(WinStats, selector)).toBe(text);
    });

    test('the name of a guild is text', () => {
        WinStats.selectUIVersion();
        // If the name were inserted as markup, the tags would become an element and the text would
        // be just Vale.
        character.update({ guild: '<b>Vale</b>' });
        expect(textOf(WinStats, '.guildname')).toBe('<b>Vale</b>');
    });

    test('a stat that the points pay for can be raised, once for each answer', async () => {
        WinStats.selectUIVersion();
        const asked: number[][] = [];
        WinStats.onRequestUpdate = (...request) => asked.push(request);
        WinStats.show();
        // The fields ending in 3 are the prices of the next point. With 5 points, 6 is too much
        // for agi, exactly 5 is enough for vit, and a price of 0 means that int can't be raised.
        stats.update({ statuspoint: 5, str3: 2, agi3: 6, vit3: 5, int3: 0, dex3: 1, luk3: 3 });
        const offered = WinStats.queryAll('.up > :enabled');
        expect(offered.map(({ className }) => className)).toEqual(['str', 'vit', 'dex', 'luk']);
        await takeShot('WinStatsV2', WinStats);
        await tap(WinStats.query('.up .vit'));
        await expect.poll(() => asked).toEqual([[15, 1]]);
        // Neither call may send anything: agi costs too much, and str has to wait because the
        // request for vit is unanswered.
        for (const stat of ['agi', 'str'] as const) WinStats.raiseStat(stat);
        WinStats.settleRequest();
        // After the answer, agi is still too expensive, dex is sent as 17, and luk is held back by
        // the request for dex.
        for (const stat of ['agi', 'dex', 'luk'] as const) WinStats.raiseStat(stat);
        expect(asked).toEqual([
            [15, 1],
            [17, 1],
        ]);
        // Answers the request for dex, so that no later test starts with one pending.
        WinStats.settleRequest();
    });

    test('an embedded window follows its anchor, and Escape returns it to its own place', async () => {
        WinStats.selectUIVersion();
        const anchor = document.body.appendChild(document.createElement('div'));
        onTestFinished(() => anchor.remove());
        // The window belongs below the anchor's lower left corner: 400 from the left and 100 + 150
        // = 250 from the top.
        anchor.style.cssText = 'position: absolute; left: 400px; top: 100px; width: 280px; height: 150px';
        const place = () => [WinStats._host?.offsetLeft, WinStats._host?.offsetTop];
        WinStats.embed(anchor);
        WinStats.append();
        expect(place()).toEqual([400, 250]);
        // No event announces this change, so the window must notice the move by itself, some time
        // later.
        anchor.style.left = '300px';
        await expect.poll(place).toEqual([300, 250]);
        await userEvent.keyboard('{Escape}');
        expect([WinStats.isEmbedded(), WinStats.isShown]).toEqual([false, false]);
        // Once released, the window opens at its own position instead of below the anchor, which
        // is still on the page.
        WinStats.toggle();
        expect(place()).toEqual([0, 233]);
    });
});
