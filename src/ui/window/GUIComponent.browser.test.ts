import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { MouseState } from '../../core/input/MouseState';
import { trackInput } from '../../core/input/trackInput';
import { Session } from '../../core/state/Session';
import { UIPreferences } from '../../preferences/UIPreferences';
import { GUIComponent } from './GUIComponent';
import { UIManager } from './UIManager';
import { MouseMode } from './windowTypes';

const input = new RealInput(cdp());
const nextFrame = () => new Promise(requestAnimationFrame);

async function press(x: number, y: number) {
    await input.mouse('mouseMoved', x, y);
    await input.mouse('mousePressed', x, y);
}

async function click(x: number, y: number) {
    await press(x, y);
    await input.mouse('mouseReleased', x, y);
}

class Panel extends GUIComponent {
    override render() {
        return '<div class="bar">Bar</div><p class="note">Note</p>';
    }
    override init() {
        this.draggable('.bar');
    }
}

function showPanel(name: string, left: number, top: number): Panel {
    const size = ':host { width: 100px; height: 60px; } .bar { height: 20px; } .note { color: rgb(1, 2, 3); }';
    const panel = UIManager.addComponent(new Panel(name, size));
    panel.prepare();
    panel.ui?.css({ left, top });
    panel.append();
    return panel;
}

const zIndexes = (...panels: GUIComponent[]) => panels.map(({ ui }) => Number(ui?.css('zIndex')));

let endTracking: () => void;

beforeEach(() => {
    endTracking = trackInput();
    Object.assign(MouseState.screen, { width: 0, height: 0 });
    MouseState.intersect = true;
});

afterEach(async () => {
    await input.liftFingers();
    endTracking();
    UIManager.removeComponents();
    Session.FreezeUI = false;
    UIPreferences.windowmagnet = true;
});

test('a press brings a window to the front, and does not affect the map under it', async () => {
    const [a, b, c] = [showPanel('A', 20, 20), showPanel('B', 60, 40), showPanel('C', 200, 200)];
    expect(zIndexes(a, b, c)).toEqual([50, 51, 52]);

    await click(25, 70);
    expect(zIndexes(a, b, c)).toEqual([52, 50, 51]);
    expect(MouseState.intersect).toBe(false);

    // The window disappears under the pointer, so it gets no event from it.
    a.remove();
    expect(MouseState.intersect).toBe(true);
});

test('a dragged window is transparent, and snaps to the edges of the screen and of another window', async () => {
    const panel = showPanel('Dragged', 50, 300);
    showPanel('Wall', 300, 300);
    const drop = vi.fn();
    panel.onDragEnd = drop;

    await press(60, 310);
    await input.mouse('mouseMoved', 205, 312);
    await expect.poll(() => panel.ui?.position()).toEqual({ left: 200, top: 300 });
    expect(Number(panel.ui?.css('opacity'))).toBeLessThan(1);

    await input.mouse('mouseReleased', 205, 312, 'right');
    await input.mouse('mouseMoved', 17, 250);
    await expect.poll(() => panel.ui?.position()).toEqual({ left: 0, top: 240 });
    expect(panel.magnet).toEqual({ TOP: false, BOTTOM: false, LEFT: true, RIGHT: false });

    await input.mouse('mouseReleased', 17, 250);
    await expect.poll(() => drop).toHaveBeenCalledTimes(1);
    await input.mouse('mouseMoved', 100, 100);
    await nextFrame();
    await nextFrame();
    expect(panel.ui?.position()).toEqual({ left: 0, top: 240 });
});

test('a window no longer follows the mouse if its button was released where the page does not hear it', async () => {
    const panel = showPanel('Dragged', 50, 300);
    await press(60, 310);
    await input.mouse('mouseMoved', 105, 312);
    await expect.poll(() => panel.ui?.position()).toEqual({ left: 95, top: 302 });
    window.dispatchEvent(new MouseEvent('mousemove', { buttons: 0 }));
    await input.mouse('mouseMoved', 205, 352);
    await nextFrame();
    await nextFrame();
    expect(panel.ui?.position()).toEqual({ left: 95, top: 302 });
    await input.mouse('mouseReleased', 205, 352);
});

test('a window follows the finger that drags it, and no other, until the touch is cancelled', async () => {
    const panel = showPanel('Touched', 100, 100);
    const thumb = { x: 20, y: 300, id: 0 };
    const finger = (x: number, y: number) => ({ x, y, id: 1 });
    await input.touch('touchStart', thumb);
    await input.touch('touchStart', thumb, finger(110, 110));
    // The browser takes such a long movement for a scroll and ends the pointer events.
    for (const step of [20, 60, 120]) await input.touch('touchMove', thumb, finger(110 + step, 110 + step));
    await expect.poll(() => panel.ui?.position()).toEqual({ left: 220, top: 220 });
    await input.touch('touchCancel');
    Object.assign(MouseState.screen, { x: 40, y: 40 });
    await nextFrame();
    await nextFrame();
    expect(panel.ui?.position()).toEqual({ left: 220, top: 220 });
});

test('a window that closes during a drag is shown again in its usual state', async () => {
    const panel = showPanel('Closed', 100, 100);
    await input.touch('touchStart', { x: 110, y: 110 });
    await input.touch('touchMove', { x: 150, y: 150 });
    await expect.poll(() => Number(panel.ui?.css('opacity'))).toBeLessThan(1);
    panel.remove();
    await input.touch('touchEnd');
    panel.append();
    await nextFrame();
    await nextFrame();
    expect(panel._host?.style.opacity).toBe('1');
});

test('a dropped window moves to its grid', async () => {
    const panel = showPanel('Gridded', 100, 100);
    panel.gridSnap = { width: 50, height: 40, padY: 4 };
    panel.snapDuration = 20;
    await press(105, 105);
    await input.mouse('mouseMoved', 135, 130);
    await expect.poll(() => panel.ui?.position()).toEqual({ left: 130, top: 125 });
    await input.mouse('mouseReleased', 135, 130);
    await expect.poll(() => panel.ui?.position()).toEqual({ left: 150, top: 124 });
});

test('the map can be used again only when the last FREEZE window has closed', () => {
    const boxes = ['First', 'Second'].map((name) =>
        Object.assign(new GUIComponent(name), { mouseMode: MouseMode.FREEZE }),
    );
    for (const box of boxes) box.append();
    const frozen = boxes.map((box) => {
        box.remove();
        return [Session.FreezeUI, MouseState.intersect];
    });
    expect(frozen).toEqual([
        [true, false],
        [false, true],
    ]);
});

test('listeners are called for their own window only, after its own function', () => {
    const panel = new GUIComponent('Followed');
    const heard: string[] = [];
    const note = (step: string) => () => void heard.push(`${step} ${panel._host?.isConnected}`);
    panel.onBuilt(note('built'));
    panel.onShown(note('shown'));
    panel.onHidden(note('hidden'));
    for (const window of [panel, panel.clone('Copy', true)]) {
        window.append();
        window.remove();
        window.remove();
    }
    panel.onBuilt(note('late'));
    expect(heard).toEqual(['built false', 'shown true', 'hidden false', 'late false']);
});

test('timers and listeners of a shown window end with it, even if its cleanup fails', () => {
    const panel = new GUIComponent('Lamp');
    const calls: string[] = [];
    panel.mouseMode = MouseMode.FREEZE;
    panel.onAppend = () => {
        calls.push('on');
        panel.whileShown.add(() => calls.push('off'));
    };
    panel.onRemove = () => {
        throw new Error('No oil');
    };
    panel.append();
    panel.append();
    expect(calls).toEqual(['on', 'off', 'on']);
    expect(() => panel.remove()).toThrow('No oil');
    expect([calls.length, panel._host?.isConnected, Session.FreezeUI]).toEqual([4, false, false]);
});

test('style rules of the page do not affect windows, nor the other way round', () => {
    const outside = document.createElement('p');
    outside.className = 'note';
    const pageStyle = document.createElement('style');
    pageStyle.textContent = '.note { color: rgb(9, 9, 9); font-size: 40px; }';
    document.body.append(outside, pageStyle);
    const inside = getComputedStyle(showPanel('Styled', 0, 0).query('.note'));
    expect([inside.color, inside.fontSize]).toEqual(['rgb(1, 2, 3)', '12px']);
    expect(getComputedStyle(outside).color).toBe('rgb(9, 9, 9)');
    outside.remove();
    pageStyle.remove();
});

test("the system's pointer hides inside windows while the game draws its own", async () => {
    const note = showPanel('Pointed', 0, 0).query('.note');
    expect(getComputedStyle(note).cursor).toBe('auto');
    document.body.classList.add('custom-cursor');
    await expect.poll(() => getComputedStyle(note).cursor).toBe('none');
    document.body.classList.remove('custom-cursor');
});

test('a window may cancel its first appearance, and one that cannot be built is removed', () => {
    const shy = new GUIComponent('Shy');
    const onAppend = vi.fn();
    Object.assign(shy, { init: () => shy.remove(), onAppend });
    shy.append();
    expect([shy.__loaded, shy.__active, onAppend.mock.calls.length]).toEqual([true, false, 0]);

    const broken = new GUIComponent('Broken');
    broken.init = () => {
        throw new Error('No lamp');
    };
    expect(() => broken.append()).toThrow('No lamp');
    expect(document.getElementById('Broken')).toBeNull();
    broken.init = undefined;
    broken.append();
    expect(document.getElementById('Broken')).not.toBeNull();
    broken.remove();
});

test('a full clone is an independent window', () => {
    const source = showPanel('Source', 40, 40);
    source.magnet.RIGHT = true;
    source.onKeyDown = vi.fn();
    source.append();
    const clone = source.clone('Copy', true);
    clone.append();
    clone.remove();
    expect(clone.magnet.RIGHT).toBe(false);
    expect(clone.query('.note')).not.toBe(source.query('.note'));
    window.dispatchEvent(new KeyboardEvent('keydown'));
    expect(source.onKeyDown).toHaveBeenCalledTimes(1);
});
