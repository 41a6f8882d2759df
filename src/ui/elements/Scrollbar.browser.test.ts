import { afterEach, expect, test } from 'vitest';
import { GUIComponent } from '../window/GUIComponent';
import { WindowLinks } from '../window/WindowLinks';

afterEach(() => {
    WindowLinks.phoneLayer = undefined;
});

test('scroll areas of a shown window are found, also those that come or show later', async () => {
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
    found.clear();
    panel._container?.append(late);
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(found.size).toBe(0);
});
