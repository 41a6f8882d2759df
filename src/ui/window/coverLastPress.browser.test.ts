import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { listen } from '../../core/listen';
import { ContextMenu } from '../boxes/ContextMenu/ContextMenu';
import { GUIComponent } from './GUIComponent';
import { UIManager } from './UIManager';
import { MouseMode } from './windowTypes';

const input = new RealInput(cdp());
const BUTTON = { x: 280, y: 150 };
let pageGetsPress = false;

const pressBy = {
    mouse: async ({ x, y }: typeof BUTTON) => {
        await input.mouse('mousePressed', x, y);
        await input.mouse('mouseReleased', x, y);
    },
    finger: (place: typeof BUTTON) => input.tap(place),
};

/** Whether a press reaches the page, on which the map listens. */
async function reachesPage(device: keyof typeof pressBy, place = BUTTON): Promise<boolean> {
    pageGetsPress = false;
    await pressBy[device](place);
    return pageGetsPress;
}

function showPanel(name: string, mouseMode: MouseMode): GUIComponent {
    const panel = new GUIComponent(name, ':host { left: 100px; top: 100px; width: 200px; height: 100px; }');
    panel.mouseMode = mouseMode;
    panel.render = () => '<button style="position: absolute; inset: 0">Buy</button>';
    panel.init = () => panel.query('button').addEventListener('click', () => panel.hide());
    UIManager.addComponent(panel).show();
    return panel;
}

async function closeByPress(device: keyof typeof pressBy, panel: GUIComponent): Promise<void> {
    await pressBy[device](BUTTON);
    await expect.poll(() => panel.isShown).toBe(false);
}

beforeEach(() => {
    // However slow the machine is, the next press comes in time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const stop = listen(window, 'pointerdown', () => {
        pageGetsPress = true;
    });
    onTestFinished(() => {
        stop();
        vi.runAllTimers();
        vi.useRealTimers();
        UIManager.removeComponents();
    });
});

test.each(['mouse', 'finger'] as const)(
    'where a %s has closed a window, the next press hits nothing',
    async (device) => {
        await closeByPress(device, showPanel('Shop', MouseMode.STOP));
        expect(await reachesPage(device)).toBe(false);
        expect(await reachesPage(device, { ...BUTTON, x: 305 })).toBe(true); // beside the window
        expect(await reachesPage(device, { ...BUTTON, x: 245 })).toBe(true); // another place of the window
        vi.advanceTimersByTime(400);
        expect(await reachesPage(device)).toBe(true);
    },
);

test('a window beneath the closed one takes the next press', async () => {
    const [bag, shop] = ['Bag', 'Shop'].map((name) => showPanel(name, MouseMode.STOP));
    await closeByPress('mouse', shop);
    await closeByPress('mouse', bag);
});

test('no place is left by what lets presses through, by a press beside a menu, or by a key', async () => {
    await closeByPress('mouse', showPanel('Aiming', MouseMode.CROSS));
    expect(await reachesPage('mouse')).toBe(true);

    ContextMenu.show();
    ContextMenu.addElement('Whisper', () => {});
    ContextMenu.placeAt(0, 0);
    await closeByPress('mouse', ContextMenu);
    expect(await reachesPage('mouse')).toBe(true);

    const shop = showPanel('Shop', MouseMode.STOP);
    await input.mouse('mousePressed', BUTTON.x, BUTTON.y);
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    shop.hide();
    await input.mouse('mouseReleased', BUTTON.x, BUTTON.y);
    expect(await reachesPage('mouse')).toBe(true);
});
