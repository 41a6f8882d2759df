import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MemoryManager } from '../../core/files/MemoryManager';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { LoadedTables } from '../../db/state/LoadedTables';
import { GUIComponent } from '../window/GUIComponent';
import type { UIButton } from './UIButton';

const address = (name: string) => `data:image/png;base64,${btoa(name)}`;
const addFiles = (...names: string[]) => {
    for (const name of names) MemoryManager.set(INTERFACE_PATH + name, address(name));
};
const shown = ({ style }: HTMLElement) => /base64,([^"]+)/.exec(style.backgroundImage)?.[1];
const picture = (name: string) => btoa(name);

/** A TGA image with one pixel of 24 bits. */
const TGA = new Uint8Array([0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 0, 24, 0, 1, 2, 3]);

let panel: GUIComponent;

function show(markup: string, init?: () => void): HTMLElement {
    panel = new GUIComponent('Pictures');
    panel.render = () => markup;
    panel.init = init;
    panel.append();
    return panel.query('.it');
}

const fire = (element: HTMLElement, type: string) =>
    element.dispatchEvent(new MouseEvent(type, { bubbles: true, composed: true, cancelable: true }));

beforeEach(() => {
    addFiles('rest.bmp', 'over.bmp', 'down.bmp', 'on.bmp');
    MemoryManager.set(`${INTERFACE_PATH}rest.tga`, TGA);
    LoadedTables.MsgStringTable[7001] = 'Lantern';
    LoadedTables.MsgStringTable[7002] = '';
});

afterEach(() => panel.remove());

test('the picture changes with the pointer and the class "active", even after the window was hidden', async () => {
    const element = show(`<i class="it" style="display:block;height:9px" data-background="rest.bmp"
        data-hover="over.bmp" data-down="down.bmp" data-active="on.bmp"></i>`);
    await expect.poll(() => shown(element)).toBe(picture('rest.bmp'));
    const steps = ['pointerover', 'mousedown', 'mouseup', 'pointerout'].map((type) => {
        fire(element, type);
        return shown(element);
    });
    expect(steps).toEqual(['over.bmp', 'down.bmp', 'over.bmp', 'rest.bmp'].map(picture));

    element.classList.add('active');
    await expect.poll(() => shown(element)).toBe(picture('on.bmp'));
    panel.remove();
    element.classList.remove('active');
    panel.append();
    expect(shown(element)).toBe(picture('rest.bmp'));
    element.classList.add('active');
    await expect.poll(() => shown(element)).toBe(picture('on.bmp'));
});

test('a picture that the window itself has set is not replaced', async () => {
    const own = `url("${address('own')}")`;
    const element = show('<i class="it" data-background="rest.bmp" style="display:block;height:9px"></i>');
    element.style.backgroundImage = own;
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(shown(element)).toBe(picture('own'));
});

test('a window that was built but not shown loads no pictures', async () => {
    panel = new GUIComponent('Unseen');
    panel.render = () => '<i class="it" data-background="rest.bmp" style="display:block;height:9px"></i>';
    panel.prepare();
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(shown(panel.query('.it'))).toBeUndefined();
    panel.append();
    await expect.poll(() => shown(panel.query('.it'))).toBe(picture('rest.bmp'));
});

test('TGA files become pictures', async () => {
    const element = show('<i class="it" data-background="rest.tga" style="display:block;height:9px"></i>');
    await expect.poll(() => element.style.backgroundImage).toMatch(/^url\("data:image\/png/);
});

test.each([
    ['<b class="it" data-text="7001">Old</b>', 'Lantern'],
    ['<b class="it" data-text="7002">Old</b>', 'Old'],
    ['<ui-text class="it" msg="7001">Old</ui-text>', 'Lantern'],
    ['<ui-text class="it" msg="7999">Old</ui-text>', 'Old'],
])('%s reads "%s"', (markup, text) => {
    expect(show(markup).textContent).toBe(text);
});

test('a disabled ui-button is pale and does not react to clicks', async () => {
    const clicks = vi.fn();
    const markup = '<ui-button class="it" style="height:9px" bg="rest.bmp" hover="over.bmp" disabled></ui-button>';
    const button = show(markup, () => {
        panel.query('.it').addEventListener('click', clicks);
        panel._container?.addEventListener('click', clicks);
    }) as UIButton;
    await expect.poll(() => shown(button)).toBe(picture('rest.bmp'));
    fire(button, 'pointerover');
    fire(button, 'click');
    expect([shown(button), button.style.opacity, clicks.mock.calls.length]).toEqual([picture('rest.bmp'), '0.5', 0]);

    button.disabled = false;
    fire(button, 'pointerover');
    fire(button, 'click');
    expect([shown(button), button.style.opacity, clicks.mock.calls.length]).toEqual([picture('over.bmp'), '', 2]);
});

test('ui-image sets the background of the element around it', async () => {
    const element = show('<div class="it" style="height:9px"><ui-image src="rest.bmp"></ui-image></div>');
    await expect.poll(() => shown(element)).toBe(picture('rest.bmp'));
});
