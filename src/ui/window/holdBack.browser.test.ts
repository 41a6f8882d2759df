import { afterEach, expect, test, vi } from 'vitest';
import { Session } from '../../core/state/Session';
import { Renderer } from '../../renderer/frame/Renderer';
import { deepElementFromPoint } from '../drag/deepElementFromPoint';
import { UIManager } from './UIManager';

const ESCAPE = 27;
/** Half a second, and a few frames. */
const SEEN_MS = 600;

const pressKey = (keyCode: number) => {
    const event = new KeyboardEvent('keydown', { bubbles: true, composed: true, keyCode } as KeyboardEventInit);
    document.body.dispatchEvent(event);
};

/**
 * Presses whatever lies at the middle of an element, as a finger does, and returns it. The browser counts quick clicks in
 * one place.
 */
function pressAt(element: HTMLElement, detail = 3): Element | null {
    const { left, top, width, height } = element.getBoundingClientRect();
    const [clientX, clientY] = [left + width / 2, top + height / 2];
    const target = deepElementFromPoint(clientX, clientY);
    for (const type of ['pointerdown', 'pointerup', 'click']) {
        target?.dispatchEvent(new PointerEvent(type, { clientX, clientY, detail, bubbles: true, composed: true }));
    }
    return target;
}

afterEach(() => {
    vi.useRealTimers();
    for (const box of [...UIManager.components.values()]) box.hide();
});

test.each([
    { name: 'taps', press: (button: HTMLElement) => pressAt(button) },
    { name: 'keys', press: () => pressKey(ESCAPE) },
])('an invitation leaves $name to the map and its windows until none has fallen on it for a while', ({ press }) => {
    vi.useFakeTimers();
    const map = document.body.appendChild(document.createElement('canvas'));
    Object.assign(map.style, { position: 'fixed', inset: '0', width: '100vw', height: '100vh' });
    const [answer, onMap] = [vi.fn(), vi.fn()];
    for (const type of ['click', 'keydown']) window.addEventListener(type, onMap);
    const invitation = UIManager.showInvitation('Join us?', answer, answer);
    const button = invitation.query('.btn');
    const pauses = [400, 400, 400, 400, 400, 400, SEEN_MS];
    for (const pauseMs of pauses) {
        press(button);
        expect(Session.FreezeUI).toBe(false);
        vi.advanceTimersByTime(pauseMs);
    }
    expect([answer, onMap].map(({ mock }) => mock.calls.length)).toEqual([0, pauses.length]);
    expect(Session.FreezeUI).toBe(true);
    press(button);
    expect([answer.mock.calls.length, invitation.isShown, Session.FreezeUI]).toEqual([1, false, false]);
    // Until then, the place of the last press takes no other one.
    vi.advanceTimersByTime(SEEN_MS);
    for (const type of ['click', 'keydown']) window.removeEventListener(type, onMap);
    map.remove();
});

test('whoever taps on the map beside two invitations can answer the upper one after two seconds, and never the other', () => {
    vi.useFakeTimers();
    const { canvas } = Renderer;
    document.body.append(canvas);
    const [lower, upper] = [vi.fn(), vi.fn()];
    const walk = (taps: number) => {
        for (let tap = 0; tap < taps; tap++) {
            for (const type of ['pointerdown', 'pointerup']) canvas.dispatchEvent(new PointerEvent(type));
            vi.advanceTimersByTime(400);
        }
    };
    UIManager.showInvitation('Join us?', lower, lower);
    walk(4);
    const button = UIManager.showInvitation('Trade with me?', upper, upper).query('.btn');
    walk(4);
    pressAt(button);
    walk(6);
    expect([upper, lower].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
    expect(Session.FreezeUI, 'only a pause leaves the map to it').toBe(false);
    pressAt(button);
    expect([upper, lower].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
    vi.advanceTimersByTime(SEEN_MS);
    canvas.remove();
});

test('the second press of a double press on a question does not answer the invitation beneath it', () => {
    vi.useFakeTimers();
    const [accept, agree] = [vi.fn(), vi.fn()];
    const button = UIManager.showInvitation('Join us?', accept, accept).query('.btn');
    vi.advanceTimersByTime(SEEN_MS);
    UIManager.showPromptBox('Are you sure?', 'ok', 'cancel', agree);
    for (const count of [1, 2]) pressAt(button, count);
    expect([agree, accept].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
    vi.advanceTimersByTime(SEEN_MS);
});

test('an invitation waits for taps beside it on the map, and for a finger that rests on it or on the map', () => {
    vi.useFakeTimers();
    const { canvas } = Renderer;
    document.body.append(canvas);
    const invitation = UIManager.showInvitation('Join us?', vi.fn(), vi.fn());
    const { left, top } = invitation._host!.getBoundingClientRect();
    const touch = (target: HTMLElement, type: string, clientX: number, clientY: number) =>
        target.dispatchEvent(new PointerEvent(type, { clientX, clientY, bubbles: true, isPrimary: true }));
    // The page was in the background when this finger was lifted, so it got no event.
    canvas.dispatchEvent(new PointerEvent('pointerdown', { pointerId: 9, isPrimary: true, bubbles: true }));
    for (let tap = 0; tap < 3; tap++) {
        for (const type of ['pointerdown', 'pointerup']) touch(canvas, type, left - 20, top - 20);
        vi.advanceTimersByTime(300);
    }
    touch(document.body, 'pointerdown', left - 20, top + 9);
    touch(document.body, 'pointermove', left + 9, top + 9);
    vi.advanceTimersByTime(3 * SEEN_MS);
    expect(invitation._host?.inert).toBe(true);
    touch(canvas, 'pointermove', left - 20, top - 20);
    vi.advanceTimersByTime(3 * SEEN_MS);
    expect(invitation._host?.inert, 'the character follows the finger').toBe(true);
    touch(canvas, 'pointerup', left - 20, top - 20);
    vi.advanceTimersByTime(SEEN_MS);
    expect(invitation._host?.inert).toBe(false);
    canvas.remove();
});
