import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { coverLastPress, watchLastPresses } from '../../ui/window/coverLastPress';
import { type JoystickSettings, loadJoystickSettings, saveJoystickSettings } from './JoystickSettings';
import { TouchJoystick } from './TouchJoystick';

const input = new RealInput(cdp());
const owned = new Disposables();
const vectors: string[] = [];

beforeEach(() => {
    localStorage.clear();
    vectors.length = 0;
});
afterEach(async () => {
    await input.liftFingers();
    owned.dispose();
});

/** A pad of 100 pixels around (100, 150), whose knob can go 30 pixels. */
function createJoystick(settings?: Partial<JoystickSettings>) {
    const pad = document.createElement('div');
    pad.style.cssText = 'position: fixed; left: 50px; top: 100px; width: 100px; height: 100px';
    pad.innerHTML = '<div style="height: 100%"><div style="width: 40px; height: 40px; margin: 30px"></div></div>';
    document.body.append(pad);
    owned.add(() => pad.remove());
    const [base, thumb] = pad.querySelectorAll('div');
    const joystick = new TouchJoystick({
        pad,
        thumb,
        onVector: (x, y) => vectors.push(`${x.toFixed(2)} ${y.toFixed(2)}`),
        getOptions: () => ({ mode: 'follow', sensitivity: 100, ...settings }),
    });
    owned.add(() => joystick.destroy());
    return { pad, base, thumb, joystick };
}

const shift = ({ style }: HTMLElement) => style.transform.match(/-?[\d.]+(?=px)/g)?.map((text) => Math.round(+text));

test('a thumb outside the dead zone gives a direction, which ends wherever the thumb is lifted', async () => {
    const { pad, thumb } = createJoystick();
    await input.touch('touchStart', { x: 101, y: 150 });
    expect(vectors).toEqual([]);
    await input.touch('touchMove', { x: 100, y: 130 });
    await input.touch('touchMove', { x: 112, y: 134 });
    expect(vectors).toEqual(['0.00 1.00', '0.60 0.80']);
    expect(shift(thumb)).toEqual([12, -16]);
    expect(pad.classList).toContain('hvl-joystick-active');

    await input.touch('touchMove', { x: 300, y: 150 });
    await input.touch('touchEnd');
    expect(vectors.slice(-2)).toEqual(['1.00 0.00', '0.00 0.00']);
    expect(shift(thumb)).toEqual([0, 0]);
    expect(pad.classList).not.toContain('hvl-joystick-active');
});

test('a thumb that stays while the pad is out of the page keeps its direction, and a lifted one lets go', async () => {
    const { pad, joystick } = createJoystick();
    const other = document.createElement('div');
    document.body.prepend(other);
    other.style.cssText = 'position: fixed; inset: 0';
    for (const type of ['pointerup', 'pointercancel']) other.addEventListener(type, (event) => event.stopPropagation());
    owned.add(() => other.remove());
    const comeBack = () => {
        document.body.append(pad);
        joystick.regainFinger();
    };
    await input.touch('touchStart', { x: 100, y: 130 });
    pad.remove();
    await input.touch('touchMove', { x: 101, y: 130 });
    comeBack();
    await input.touch('touchMove', { x: 300, y: 150 });
    expect(vectors).not.toContain('0.00 0.00');
    expect(vectors.splice(0).at(-1)).toBe('1.00 0.00');
    pad.remove();
    await input.touch('touchEnd');
    comeBack();
    expect([vectors, joystick.isPushed]).toEqual([['0.00 0.00'], false]);
});

test('a thumb that was lifted while the page got no events lets go with the next touch', async () => {
    const swallow = (event: Event) => event.stopImmediatePropagation();
    const lost = ['pointerup', 'lostpointercapture'].map((type) => listen(window, type, swallow, { capture: true }));
    createJoystick();
    await input.touch('touchStart', { x: 100, y: 130 });
    await input.touch('touchEnd');
    for (const hear of lost) hear();
    expect(vectors).toEqual(['0.00 1.00']);
    await input.touch('touchStart', { x: 300, y: 130 });
    expect(vectors).toEqual(['0.00 1.00', '0.00 0.00']);
});

test('right after a tap on something over the joystick, a thumb that stays there walks, but a second tap does not', async () => {
    // However slow the machine is, the thumb comes in time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    watchLastPresses();
    const { pad } = createJoystick();
    const choice = document.createElement('button');
    choice.style.cssText = 'position: fixed; left: 60px; top: 110px; width: 80px; height: 80px';
    const close = new Promise<void>((resolve) => {
        choice.addEventListener('click', () => {
            coverLastPress(choice);
            choice.remove();
            resolve();
        });
    });
    document.body.append(choice);
    await input.tap({ x: 100, y: 150 });
    await close;
    expect(pad.contains(document.elementFromPoint(100, 150))).toBe(false);
    await input.tap({ x: 100, y: 140 });
    expect(vectors.splice(0)).toEqual(['0.00 0.00']);
    await input.touch('touchStart', { x: 100, y: 140 });
    vi.runAllTimers();
    await input.touch('touchMove', { x: 120, y: 150 });
    expect(vectors.splice(0)).toEqual(['0.00 1.00', '1.00 0.00']);
    await input.touch('touchEnd');
    expect(vectors).toEqual(['0.00 0.00']);
});

test.each([
    { mode: 'fixed', finger: { x: 180, y: 150 }, base: [0, 0], thumb: [30, 0] },
    { mode: 'follow', finger: { x: 180, y: 150 }, base: [50, 0], thumb: [30, 0] },
    { mode: 'follow', finger: { x: 300, y: 150 }, base: [75, 0], thumb: [30, 0] },
    { mode: 'follow', finger: { x: 0, y: 150 }, base: [-46, 0], thumb: [-30, 0] },
] as const)('a $mode joystick with the finger at $finger.x', async ({ mode, finger, base, thumb }) => {
    const joystick = createJoystick({ mode });
    await input.touch('touchStart', { x: 100, y: 150 });
    await input.touch('touchMove', finger);
    expect([shift(joystick.base), shift(joystick.thumb)]).toEqual([base, thumb]);
});

test('changed settings let go of the joystick, and apply from the next press on', async () => {
    createJoystick();
    await input.touch('touchStart', { x: 130, y: 150 });
    expect(saveJoystickSettings({ mode: 'fixed', sensitivity: 250 })).toEqual({ mode: 'fixed', sensitivity: 140 });
    expect(vectors).toEqual(['1.00 0.00', '0.00 0.00']);
});

test.each([
    { stored: '{}', settings: { mode: 'follow', sensitivity: 100 } },
    { stored: '{"mode":"fixed","sensitivity":"70"}', settings: { mode: 'fixed', sensitivity: 70 } },
    { stored: '{"mode":"Fixed","sensitivity":0}', settings: { mode: 'follow', sensitivity: 100 } },
    { stored: 'null', settings: { mode: 'follow', sensitivity: 100 } },
    { stored: '{"mode', settings: { mode: 'follow', sensitivity: 100 } },
])('settings stored as $stored', ({ stored, settings }) => {
    localStorage.setItem('hvl-touch-joystick-v1', stored);
    expect(loadJoystickSettings()).toEqual(settings);
});
