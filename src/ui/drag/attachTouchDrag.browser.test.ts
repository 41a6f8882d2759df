import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { Disposables } from '../../core/Disposables';
import { attachTouchDrag } from './attachTouchDrag';
import { type DragPayload, takeDrop } from './DragPayload';

const HOLD_MS = 300;
const input = new RealInput(cdp());
const owned = new Disposables();
const payload: DragPayload = { type: 'item', from: 'Inventory', data: { index: 3, ITID: 501, count: 7 } };
const drops: unknown[] = [];
let list: HTMLElement;
let detach: () => void;

const getGhost = () => document.querySelector<HTMLElement>('body > .slot');

/** Adds a window like those of the game, with its content in a shadow root. */
function addWindow(left: number, markup: string): ShadowRoot {
    const host = document.createElement('div');
    host.style.cssText = `position: fixed; left: ${left}px; top: 0; width: 100px; height: 100px`;
    const root = host.attachShadow({ mode: 'open' });
    root.innerHTML = markup;
    document.body.append(host);
    owned.add(() => host.remove());
    return root;
}

beforeEach(() => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    drops.length = 0;
    const style = '<style>.list { height: 100px; } .list .slot { width: 30px; height: 30px; }</style>';
    const source = addWindow(0, `${style}<div class="list"><div class="slot"></div></div>`);
    list = source.querySelector<HTMLElement>('.list')!;
    detach = attachTouchDrag(list, {
        itemSelector: '.slot',
        getPayload: () => payload,
    });
    owned.add(detach);
    const target = addWindow(200, '<div class="bar" style="height: 100px"><b style="display: block">A</b></div>');
    target.querySelector('.bar')?.addEventListener('drop', (event) => {
        drops.push((event.target as Element).tagName, takeDrop(event as DragEvent));
    });
});
afterEach(async () => {
    await input.liftFingers();
    owned.dispose();
    vi.useRealTimers();
});

test('a held slot follows the finger, and the element under the finger gets its data', async () => {
    await input.touch('touchStart', { x: 10, y: 10 });
    vi.advanceTimersByTime(HOLD_MS);
    expect(window._OBJ_DRAG_).toBe(payload);
    await input.touch('touchMove', { x: 210, y: 5 });
    expect(getGhost()?.getBoundingClientRect()).toMatchObject({ x: 198, y: -7, width: 30, height: 30 });
    await input.touch('touchEnd');
    expect(drops).toEqual(['B', payload]);
    expect(getGhost()).toBeNull();
    expect(window).not.toHaveProperty('_OBJ_DRAG_');
});

test('a thumb that rests elsewhere hinders no drag, but a second finger on the same list starts none', async () => {
    await input.touch('touchStart', { x: 60, y: 300, id: 1 });
    await input.touch('touchStart', { x: 10, y: 10, id: 2 });
    vi.advanceTimersByTime(HOLD_MS);
    await input.touch('touchMove', { x: 210, y: 5, id: 2 });
    await input.touch('touchEnd', { x: 210, y: 5, id: 2 });
    expect(drops).toEqual(['B', payload]);
    for (const id of [3, 4]) await input.touch('touchStart', { x: 10 + id, y: 10, id });
    vi.advanceTimersByTime(HOLD_MS);
    expect(getGhost()).toBeNull();
});

test('a drag continues when its list is drawn again', async () => {
    await input.touch('touchStart', { x: 10, y: 10 });
    vi.advanceTimersByTime(HOLD_MS);
    list.replaceChildren();
    await input.touch('touchMove', { x: 210, y: 5 });
    await input.touch('touchEnd');
    expect([drops, getGhost()]).toEqual([['B', payload], null]);
});

test.each([
    { name: 'a tap', play: () => input.touch('touchEnd') },
    { name: 'a scroll', play: () => input.touch('touchMove', { x: 10, y: 40 }) },
    { name: 'a second finger', play: () => input.touch('touchStart', { x: 10, y: 10 }, { x: 250, y: 50 }) },
    { name: 'the end of the list', play: async () => detach() },
])('$name before the hold is over starts no drag', async ({ play }) => {
    await input.touch('touchStart', { x: 10, y: 10 });
    await play();
    vi.advanceTimersByTime(HOLD_MS);
    expect(getGhost()).toBeNull();
});

test.each([
    { name: 'a second finger', play: () => input.touch('touchStart', { x: 10, y: 10 }, { x: 250, y: 50 }) },
    { name: 'the end of the list', play: async () => detach() },
])('$name ends a drag without a drop', async ({ play }) => {
    await input.touch('touchStart', { x: 10, y: 10 });
    vi.advanceTimersByTime(HOLD_MS);
    await input.touch('touchMove', { x: 210, y: 5 });
    await play();
    expect(getGhost()).toBeNull();
    expect(window).not.toHaveProperty('_OBJ_DRAG_');
    await input.touch('touchEnd');
    expect(drops).toEqual([]);
});
