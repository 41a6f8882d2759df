import { afterEach, expect, test, vi } from 'vitest';
import { setScreen } from '../../../tools/testing/useSampleGame';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { GUIComponent } from './GUIComponent';
import { UIManager } from './UIManager';
import { WindowLinks } from './WindowLinks';

const pressKey = (keyCode: number) => {
    const event = new KeyboardEvent('keydown', { bubbles: true, composed: true, keyCode } as KeyboardEventInit);
    document.body.dispatchEvent(event);
};
const ENTER = 13;
const ESCAPE = 27;
const A = 65;
/** Half a second, and a few frames. */
const SEEN_MS = 600;

const gameKeys = vi.fn();

afterEach(() => {
    vi.useRealTimers();
    for (const box of [...UIManager.components.values()]) box.hide();
    window.removeEventListener('keydown', gameKeys);
    gameKeys.mockClear();
});

test('an error box blocks every key and click, and closing it returns to the first screen', () => {
    window.addEventListener('keydown', gameKeys);
    const reload = vi.fn();
    WindowLinks.gameEngine = { reload };
    const box = UIManager.showErrorBox('<b>Disconnected</b>');
    expect(box.query('.text').textContent).toBe('<b>Disconnected</b>');
    expect(Session.FreezeUI).toBe(true);
    expect(document.elementFromPoint(1, 1)?.className).toBe('win_popup_overlay');

    pressKey(A);
    expect([gameKeys.mock.calls.length, reload.mock.calls.length]).toEqual([0, 0]);
    pressKey(ESCAPE);
    expect([gameKeys.mock.calls.length, reload.mock.calls.length]).toEqual([0, 1]);
    expect(document.querySelector('#WinError, .win_popup_overlay')).toBeNull();
    pressKey(A);
    expect(gameKeys).toHaveBeenCalledTimes(1);
});

test('Enter and Escape go to the box on top, and other keys to the game unless the box keeps them', () => {
    window.addEventListener('keydown', gameKeys);
    const done = vi.fn();
    const first = UIManager.showMessageBox('One', 'ok', done);
    const second = UIManager.showMessageBox('Two', 'ok', done, true);
    expect(document.querySelectorAll('#WinMSG')).toHaveLength(2);
    pressKey(A);
    pressKey(ENTER);
    expect([second.isShown, first.isShown, done.mock.calls.length]).toEqual([false, true, 1]);
    pressKey(A);
    expect([gameKeys.mock.calls.length, first.isShown]).toEqual([1, true]);
    const button = first.query('button');
    pressKey(ESCAPE);
    button.click();
    expect([gameKeys.mock.calls.length, done.mock.calls.length]).toEqual([1, 2]);
});

test('a question closes without an answer when its span ends, and the map can be used again', () => {
    const answer = vi.fn();
    const ask = (span?: typeof spans.map) =>
        UIManager.showPromptBox(span ? 'Join us?' : 'Trade?', 'ok', 'cancel', answer, answer, span);
    Session.Playing = true;
    const [trade, party] = [ask(), ask(spans.stay)];
    const buttons = party.queryAll('.btn');
    UIManager.removeComponents();
    spans.map.end();
    expect([trade.isShown, party.isShown, Session.FreezeUI]).toEqual([false, true, true]);
    spans.stay.end();
    for (const button of buttons) button.click();
    expect([party.isShown, Session.FreezeUI, answer.mock.calls.length]).toEqual([false, false, 0]);
});

test('the same question asked again replaces its first box', () => {
    const answer = vi.fn();
    const boxes = [1, 2, 3].map((press) => UIManager.showPromptBox('Feed it?', 'ok', 'cancel', () => answer(press)));
    for (const box of boxes) box.query('.btn').click();
    expect(answer.mock.calls).toEqual([[3]]);
});

test.each([
    { name: 'the second tap of a double tap', places: [50, 52], answers: 0 },
    { name: 'such a tap on a button that presses another one', places: [50, 52], isPassedOn: true, answers: 0 },
    { name: 'a tap that follows one elsewhere', places: [50, 200, 50], answers: 1 },
    { name: 'a tap after a double tap', places: [350, 352, 350], answers: 1 },
])('$name counts for a question that has opened under the finger: $answers', ({ places, isPassedOn, answers }) => {
    const answer = vi.fn();
    const box = UIManager.showPromptBox('Buy it?', 'ok', 'cancel', answer);
    const own = box.query('.btn');
    const button = isPassedOn ? document.body.appendChild(document.createElement('button')) : own;
    if (isPassedOn) button.addEventListener('click', () => own.click());
    for (const [at, clientX] of places.entries()) {
        const target = at === places.length - 1 ? button : document.body;
        const tap = { bubbles: true, composed: true, pointerType: 'touch', detail: 1, clientX };
        target.dispatchEvent(new PointerEvent('click', tap));
    }
    expect(answer).toHaveBeenCalledTimes(answers);
});

test('a question does not take the Enter key from a field that the player types into', () => {
    const field = document.body.appendChild(document.createElement('input'));
    field.focus();
    const accept = vi.fn();
    const box = UIManager.showPromptBox('Join us?', 'ok', 'cancel', accept);
    expect(document.activeElement).toBe(field);
    field.remove();
    pressKey(ENTER);
    expect([accept.mock.calls.length, box.isShown]).toEqual([1, false]);
});

test('Enter does not accept an invitation, and Escape refuses it', () => {
    vi.useFakeTimers();
    const [ask, accept, refuse] = [vi.fn(), vi.fn(), vi.fn()];
    UIManager.showPromptBox('Buy it?', 'ok', 'cancel', ask);
    const invitation = UIManager.showInvitation('Join us?', accept, refuse);
    vi.advanceTimersByTime(SEEN_MS);
    pressKey(ENTER);
    expect([ask, accept].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
    expect(invitation.isShown).toBe(true);
    pressKey(ESCAPE);
    expect([accept, refuse].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
});

test('boxes stay within a screen that is turned', async () => {
    await setScreen(844, 390);
    const boxes = [
        UIManager.showErrorBox('Lost'),
        UIManager.showMessageBox('One', 'ok'),
        UIManager.showPromptBox('Two', 'ok', 'cancel'),
    ];
    await setScreen(390, 844);
    for (const box of boxes) expect(box._host?.getBoundingClientRect().right).toBeLessThanOrEqual(390);
});

test('each button of a prompt has its own callback', () => {
    const [accept, decline] = [vi.fn(), vi.fn()];
    const box = UIManager.showPromptBox('Trade?', 'ok', 'cancel', accept, decline);
    box.getRoot()?.querySelectorAll('button')[1].click();
    expect([accept.mock.calls.length, decline.mock.calls.length, box.isShown]).toEqual([0, 1, false]);
});

test('a resize keeps windows inside the screen, and at the edges to which they stick', () => {
    const css = ':host { width: 100px; height: 200px; }';
    const [loose, stuck] = ['Loose', 'Stuck'].map((name) => UIManager.addComponent(new GUIComponent(name, css)));
    loose.append();
    stuck.append();
    loose.ui?.css({ left: 0, top: 500 });
    stuck.ui?.css({ left: 0, top: 100 });
    stuck.magnet.BOTTOM = true;
    UIManager.fixResizeOverflow(400, 600);
    expect([loose.ui?.css('top'), stuck.ui?.css('top')]).toEqual(['400px', '400px']);
    UIManager.removeComponents();
    expect(document.querySelector('#Loose, #Stuck')).toBeNull();
});

test('the error for an unknown window contains its name', () => {
    expect(() => UIManager.getComponent('Nowhere')).toThrow('UIManager.getComponent() - Component "Nowhere" not found');
});
