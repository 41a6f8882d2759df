import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import { clickBesideOthers } from './clickBesideOthers';
import { onTap } from './recognizePress';

const THUMB = { x: 20, y: 20, id: 1 };
const FINGER = { x: 120, y: 20, id: 2 };
const CLICK = ['mousedown', 'mouseup', 'click'];

const input = new RealInput(cdp());
const events: string[] = [];
let button: HTMLButtonElement;
/** The time of all events. On a slow machine, two taps could otherwise be too far apart for a double tap. */
let now = 0;

async function tap(): Promise<void> {
    await input.touch('touchStart', FINGER);
    await input.touch('touchEnd', FINGER);
    vi.runAllTimers();
}

function addToPage<K extends keyof HTMLElementTagNameMap>(name: K): HTMLElementTagNameMap[K] {
    const element = document.createElement(name);
    element.style.cssText = 'position: fixed; left: 100px; top: 0; width: 100px; height: 40px; touch-action: none';
    document.body.append(element);
    return element;
}

beforeAll(clickBesideOthers);
beforeEach(() => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    now += 1000;
    vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => now);
    document.body.style.touchAction = 'none';
    events.length = 0;
    // Like every window, this one keeps touches from the page.
    button = addToPage('button');
    listen(button, 'touchstart', (event) => event.stopPropagation());
    for (const type of [...CLICK, 'dblclick', 'contextmenu']) listen(button, type, () => events.push(type));
});
afterEach(async () => {
    await input.liftFingers();
    document.body.replaceChildren();
    vi.useRealTimers();
    vi.restoreAllMocks();
});

test.each([
    { name: 'a tap clicks', play: tap, expected: CLICK },
    {
        name: 'a double tap clicks twice and makes a double click',
        play: async () => {
            await tap();
            await tap();
        },
        expected: [...CLICK, ...CLICK, 'dblclick'],
    },
    {
        name: 'a finger that rests opens a menu, and clicks no more',
        play: async () => {
            await input.touch('touchStart', FINGER);
            now += 500;
            await input.touch('touchEnd', FINGER);
            vi.runAllTimers();
        },
        expected: ['contextmenu'],
    },
    {
        name: 'a finger that moves does nothing',
        play: async () => {
            await input.touch('touchStart', FINGER);
            await input.touch('touchMove', { ...FINGER, x: 140 });
            await input.touch('touchEnd', { ...FINGER, x: 140 });
            vi.runAllTimers();
        },
        expected: [],
    },
    {
        name: 'a disabled button stays dead',
        play: async () => {
            button.disabled = true;
            await tap();
        },
        expected: [],
    },
    ...['pointerdown', 'touchstart', 'touchend'].map((type) => ({
        name: `an element that cancels ${type} handles the finger itself`,
        play: async () => {
            listen(button, type, (event) => event.preventDefault(), { passive: false });
            await tap();
        },
        expected: [],
    })),
])('beside a thumb that stays down, $name', async ({ play, expected }) => {
    await input.touch('touchStart', THUMB);
    await play();
    expect(events).toEqual(expected);
});

test('a single finger clicks once, by the browser alone', async () => {
    await input.tap(FINGER);
    await expect.poll(() => events).toContain('click');
    vi.runAllTimers();
    expect(events).toEqual(CLICK);
});

test('a control over the map acts once, even while something scrolls and no touch can be cancelled', async () => {
    let count = 0;
    onTap(button, () => count++);
    vi.spyOn(Event.prototype, 'cancelable', 'get').mockReturnValue(false);
    await input.touch('touchStart', THUMB);
    await tap();
    expect([count, events]).toEqual([1, []]);
});

test('a tap on a window leaves the map to the finger that holds it', async () => {
    const heard: unknown[] = [];
    Session.Entity = new Entity();
    const stops = ['mousedown', 'mouseup'].map((type) => listen(button, type, () => heard.push(MouseState.intersect)));
    stops.push(listen(window, 'mouseup', () => heard.push('a release')));
    await input.touch('touchStart', THUMB);
    MouseState.intersect = true;
    await tap();
    expect([...heard, MouseState.intersect]).toEqual([false, false, true]);
    for (const stop of stops) stop();
    MouseState.intersect = false;
    Session.Entity = undefined;
});

test('a tap gives a field the keyboard, opens a list, and takes the keyboard away beside them', async () => {
    const field = addToPage('input');
    await input.touch('touchStart', THUMB);
    await tap();
    expect(document.activeElement).toBe(field);
    addToPage('div');
    await tap();
    expect(document.activeElement).toBe(document.body);
    const list = addToPage('select');
    list.append(new Option('Meadow'));
    await tap();
    expect(list.matches(':open')).toBe(true);
});
