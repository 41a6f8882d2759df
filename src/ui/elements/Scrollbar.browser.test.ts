import { afterEach, expect, test } from 'vitest';
import { GUIComponent } from '../window/GUIComponent';
import { WindowLinks } from '../window/WindowLinks';

afterEach(() => {
    WindowLinks.phoneLayer = undefined;
});

test('the scrollable elements of a shown window are found, even if they appear later', async () => {
    const found = new Set<string>();
    const applyTouchScroll = ({ className }: HTMLElement) => found.add(className);
    WindowLinks.phoneLayer = { restyleWindowRoot: () => {}, applyTouchScroll };
    const panel = new GUIComponent('Scrolls', '.list, .late { overflow-y: auto; }');
    panel.render = () => '<div class="list"></div><div class="plain"></div>';
    panel.append();
    await expect.poll(() => [...found]).toEqual(['list']);

    const late = document.createElement('div');
    late.className = 'late';
    panel._container?.append(late);
    await expect.poll(() => [...found]).toEqual(['list', 'late']);
    panel.remove();
});

test('the scrollable elements of a hidden window are found when it is shown', async () => {
    const found = new Set<string>();
    WindowLinks.phoneLayer = { restyleWindowRoot: () => {}, applyTouchScroll: ({ id }) => found.add(id) };
    const panel = new GUIComponent('Waits', '#list { overflow-y: auto; }');
    panel.render = () => '<div id="list"></div>';
    panel.append();
    panel._host!.style.display = 'none';
    // The window looks for scrollable elements a last time 500 ms after it was added. That timer was started before
    // this one, so it also ends before it.
    await new Promise((resolve) => setTimeout(() => setTimeout(resolve, 500)));
    panel._host!.style.display = 'block';
    await expect.poll(() => [...found]).toEqual(['list']);
    panel.remove();
});
