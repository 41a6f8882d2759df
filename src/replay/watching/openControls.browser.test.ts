/*
 * Tests the controls for watching a recording in a real page, with the sample game behind them.
 * Before each test a fresh player, marked as playing without a loaded file, is handed to
 * `openControls` together with the mock `leave`. The tests then send keys, pad buttons and taps,
 * and check the player's state, the notice and the windows. Many effects come after a delay, so
 * these checks poll instead of reading once.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { input, setScreen, takeShot, tap, useSampleGame } from '../../../tools/testing/useSampleGame';
import { GamepadButton } from '../../controls/gamepad/GamepadButton';
import { KeyState } from '../../core/input/KeyState';
import { Session } from '../../core/state/Session';
import { bag } from '../../player/belongings/bag';
import { itemRequests } from '../../player/belongings/itemRequests';
import { Renderer } from '../../renderer/frame/Renderer';
import { UIManager } from '../../ui/window/UIManager';
import { ItemSelection } from '../../windows/crafting/choices/ItemSelection';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { NpcBox } from '../../windows/npcs/NpcBox';
import { showDealBox } from '../../windows/npcs/showDealBox';
import { Escape } from '../../windows/options/Escape/Escape';
import { GraphicsOption } from '../../windows/options/GraphicsOption/GraphicsOption';
import { ReplayPlayer } from '../ReplayPlayer';
import { openControls } from './openControls';

let player: ReplayPlayer;
const leave = vi.fn();

useSampleGame({ sprites: true });
beforeEach(() => {
    Renderer.show();
    player = new ReplayPlayer();
    player.playing = true;
    leave.mockClear();
    // Vitest runs a function returned from `beforeEach` as cleanup after the test, so the controls
    // of one test don't reach into the next.
    return openControls(player, leave);
});

const find = (selector: string) => document.querySelector<HTMLElement>(`#hvl-playback ${selector}`)!;
const state = () => ({ playing: player.playing, speed: player.speed, hasLeft: leave.mock.calls.length > 0 });
/**
 * An event sent to the document also passes `window` in the capture phase, which is where
 * `guardGame` listens.
 */
const pressKey = (keyCode: number) =>
    document.dispatchEvent(new KeyboardEvent('keydown', { keyCode, bubbles: true, cancelable: true }));

/**
 * Fakes the state of a pad, first with the button down and then released, so that the next call
 * counts as a new press.
 */
async function pressPad(button: number): Promise<void> {
    for (const pressed of [true, false]) {
        const buttons = Array.from({ length: 16 }, (_, index) => ({ pressed: pressed && index === button }));
        const readPads = vi.spyOn(navigator, 'getGamepads').mockReturnValue([{ buttons, axes: [] }] as never);
        // `spyOn` returns the existing spy on a second call, so its old calls must be cleared.
        // More than one new call means that the new state has been read before the test goes on.
        readPads.mockClear();
        await expect.poll(() => readPads.mock.calls.length).toBeGreaterThan(1);
    }
}

test.each([
    ['keys', pressKey, { left: KeyState.LEFT, right: KeyState.RIGHT, press: KeyState.SPACE }],
    ['a pad', pressPad, { left: GamepadButton.LEFT, right: GamepadButton.RIGHT, press: GamepadButton.A }],
])('the bar is used by %s', async (_, send, { left, right, press }) => {
    onTestFinished(() => void vi.restoreAllMocks());
    // Nothing has the focus yet, so this press pauses.
    await send(press);
    expect(state()).toEqual({ playing: false, speed: 1, hasLeft: false });
    // The first step focuses pause, the next two lead over "Slower" to "Faster". Two presses then
    // raise the speed from 1 to 2 to 4.
    for (const step of [right, right, right, press, press]) await send(step);
    expect(state()).toEqual({ playing: false, speed: 4, hasLeft: false });
    // One step back is "Slower", which halves 4 to 2. Two steps on is "End", which calls `leave`.
    for (const step of [left, press, right, right, press]) await send(step);
    expect(state()).toEqual({ playing: false, speed: 2, hasLeft: true });
});

test('neither the scene nor a window takes a press, a finger is told so, and a window can be closed', async () => {
    await setScreen(640, 360);
    const use = vi.spyOn(itemRequests, 'use');
    const onMap = vi.fn();
    // Stands in for a listener of the scene. It listens in the bubble phase, so the guard must
    // stop the event before it gets here.
    window.addEventListener('mousedown', onMap);
    onTestFinished(() => window.removeEventListener('mousedown', onMap));
    Inventory.selectUIVersion();
    Inventory.append();
    Inventory.show();
    bag.setItems([{ index: 2, ITID: 501, type: 0, count: 5, IsIdentified: true }] as never);
    const notice = find('p');
    const [item] = Inventory.queryAll('.content .item');
    // Two taps in a row, because a double click must not use the item either.
    await tap(item);
    await tap(item);
    await expect.poll(() => notice.hidden).toBe(false);
    await takeShot('watching-refused');
    expect([use.mock.calls, onMap.mock.calls]).toEqual([[], []]);

    // Hidden by hand, so that the tap on the scene has to show the notice anew.
    notice.hidden = true;
    await input.tap({ x: 40, y: 40 });
    await expect.poll(() => notice.hidden).toBe(false);
    await tap(Inventory.query('.titlebar .close'));
    await expect.poll(() => Inventory.isShown).toBe(false);
});

test('questions to the recorded player close with a press, and the map stays frozen until the end', async () => {
    const onYes = vi.fn();
    // Opens four questions at once. A single tap must close them together, and although it hits a
    // button of the first, no answer may be sent.
    const box = UIManager.showPromptBox('Join?', 'ok', 'cancel', onYes);
    NpcBox.append();
    showDealBox(onYes);
    ItemSelection.ask('Identify', onYes);
    await tap(box.queryAll('.btn')[0]);
    await expect.poll(() => [...UIManager.components.values()].filter(({ isShown }) => isShown)).toEqual([]);
    expect([onYes.mock.calls.length, Session.FreezeUI]).toEqual([0, true]);
});

test('the death of the recorded player opens no menu', () => {
    Escape.append();
    Escape.showDeathMenu(true);
    // Checked without polling: the menu must be hidden again by the time `showDeathMenu` returns.
    expect(Escape.isShown).toBe(false);
});

test('a window at the lower edge stands above the bar', async () => {
    await setScreen(360, 640);
    GraphicsOption.show();
    // At 600 px on a screen 640 px high, the window would reach into the bar. The resize event
    // makes the layout place it again.
    GraphicsOption._host!.style.top = '600px';
    window.dispatchEvent(new Event('resize'));
    const { bottom } = GraphicsOption._host!.getBoundingClientRect();
    expect(bottom).toBeLessThanOrEqual(document.querySelector('#hvl-playback')!.getBoundingClientRect().top);
});
