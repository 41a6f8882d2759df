import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { mapState } from '../../renderer/map/mapState';
import { lookUnderPointer } from '../../scene/renderMapFrame';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { askNumber } from '../../ui/kit/prompts';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { Mobile } from './Mobile';

const input = new RealInput(cdp());
const calls: string[] = [];
let tick = 0;

/** Draws frames until the given time has passed on the game's clock. */
function pass(milliseconds: number) {
    drawFrame(milliseconds / 2);
    drawFrame(milliseconds / 2);
}

function drawFrame(milliseconds: number) {
    tick += milliseconds;
    TickTimers.process(tick);
}

beforeAll(() => Mobile.init());

beforeEach(() => {
    const { canvas } = Renderer;
    canvas.style.cssText = 'position: fixed; left: 0; top: 0; width: 100vw; height: 100vh; touch-action: none';
    document.body.append(canvas);
    const note = (name: string) => () => calls.push(`${name} ${MouseState.intersect ? 'on' : 'off'} the map`);
    Mobile.onTouchStart = note('press');
    Mobile.onTouchEnd = note('release');
    Object.assign(MouseState.screen, { width: innerWidth, height: innerHeight });
    MouseState.intersect = true;
    Session.Entity = new Entity();
    calls.length = 0;
});

afterEach(async () => {
    await input.liftFingers();
    UIManager.removeComponents();
    document.querySelector('button')?.remove();
    Renderer.canvas.remove();
    Session.FreezeUI = false;
    Session.Entity = undefined;
    mapState.light = null;
    EntityManager.free();
    TickTimers.free();
});

test('a tap presses and releases on the map once the scene has found what is under the finger', async () => {
    await input.tap({ x: 40, y: 60 });
    pass(199);
    expect(calls).toEqual([]);
    expect(MouseState.screen).toMatchObject({ x: 40, y: 60 });
    pass(1);
    expect(calls).toEqual(['press on the map', 'release on the map']);
    expect(MouseState.intersect).toBe(false);
});

test.each([
    { name: 'a finger', fingers: [{ x: 40, y: 60 }] },
    {
        name: 'a pair of fingers',
        fingers: [
            { x: 40, y: 60 },
            { x: 140, y: 60 },
        ],
    },
])('after $name was lifted, no entity is under the pointer', async ({ fingers }) => {
    const unit = new Entity();
    unit.onMouseOut = () => calls.push('out');
    await input.touch('touchStart', fingers[0]);
    pass(200);
    if (fingers.length > 1) await input.touch('touchStart', ...fingers);
    EntityManager.setOverEntity(unit);
    await input.touch('touchEnd');
    expect(calls.slice(0, 2)).toEqual(['press on the map', 'release on the map']);
    expect(calls.at(-1)).toBe('out');
    // A window that closes turns the map's input on again. Since no finger is down, there is still nothing under the
    // pointer.
    MouseState.intersect = true;
    expect([MouseState.screen.x, EntityManager.getOverEntity(), EntityManager.intersect()]).toEqual([-1, null, null]);
});

test.each([
    { name: 'a tap presses what was touched, though the scene has moved on', to: { x: 44, y: 60 }, unit: 2, column: 7 },
    { name: 'a finger that has moved presses what is under it now', to: { x: 100, y: 60 }, unit: 3, column: 9 },
])('$name', async ({ to, unit, column }) => {
    let columnOnScreen = 7;
    const intersect = vi.spyOn(WalkGrid, 'intersect');
    intersect.mockImplementation((_modelView, _projection, cell) => Boolean(Object.assign(cell, [columnOnScreen, 5])));
    vi.spyOn(WalkGrid, 'getCellHeight').mockReturnValue(0);
    mapState.light = {} as NonNullable<typeof mapState.light>;
    const [runner, follower] = [2, 3].map((GID) => EntityManager.add(Object.assign(new Entity(), { GID })));
    Mobile.onTouchStart = () => calls.push(`press on ${EntityManager.getOverEntity()?.GID} at ${MouseState.world.x}`);
    Object.assign(runner.boundingRect, { x1: 20, x2: 60, y1: 40, y2: 80 });
    await input.touch('touchStart', { x: 40, y: 60 });
    Object.assign(runner.boundingRect, { x1: 320, x2: 360 });
    Object.assign(follower.boundingRect, { x1: 20, x2: 120, y1: 40, y2: 80 });
    columnOnScreen = 9;
    lookUnderPointer(); // as each frame does
    await input.touch('touchMove', to);
    await input.touch('touchEnd');
    pass(200);
    expect(calls).toEqual([`press on ${unit} at ${column}`, 'release on the map']);
    vi.restoreAllMocks();
});

test('a finger that stays down presses on the map until it is lifted', async () => {
    await input.touch('touchStart', { x: 40, y: 60 });
    pass(200);
    await input.touch('touchMove', { x: 90, y: 60 });
    pass(500);
    expect(calls).toEqual(['press on the map']);
    expect(MouseState.screen.x).toBe(90);
    await input.touch('touchEnd');
    expect(calls).toEqual(['press on the map', 'release on the map']);
});

test("a press that opens a window which freezes the map does not turn the map's input on again", async () => {
    Mobile.onTouchStart = () => {
        Session.FreezeUI = true;
        MouseState.intersect = false;
    };
    await input.touch('touchStart', { x: 40, y: 60 });
    pass(200);
    expect(MouseState.intersect).toBe(false);
});

test.each([
    {
        name: 'turn the camera',
        to: [
            { x: 130, y: 100 },
            { x: 230, y: 100 },
        ],
        isShift: false,
        zoom: 200,
    },
    {
        name: 'tilt the camera',
        to: [
            { x: 100, y: 130 },
            { x: 200, y: 130 },
        ],
        isShift: true,
        zoom: 200,
    },
    {
        name: 'zoom',
        to: [
            { x: 85, y: 100 },
            { x: 215, y: 100 },
        ],
        isShift: undefined,
        zoom: 197,
    },
])('two fingers $name and press nothing', async ({ to, isShift, zoom }) => {
    Camera.altitudeRange = -100;
    Camera.zoomFinal = 200;
    await input.touch('touchStart', { x: 100, y: 100 });
    await input.touch('touchStart', { x: 100, y: 100 }, { x: 200, y: 100 });
    pass(300);
    await input.touch('touchMove', ...to);
    expect(Camera.action.active ? KeyState.SHIFT : undefined).toBe(isShift);
    expect(Camera.zoomFinal).toBeCloseTo(zoom);
    await input.touch('touchEnd', to[0]);
    expect([Camera.action.active, KeyState.SHIFT]).toEqual([false, false]);
    expect(calls).toEqual([]);
    await input.touch('touchEnd');
    expect(calls).toEqual(['release on the map']);
});

test('a second finger ends the walk after the first one, and a cancelled gesture ends too', async () => {
    await input.touch('touchStart', { x: 100, y: 100 });
    pass(200);
    await input.touch('touchStart', { x: 100, y: 100 }, { x: 200, y: 100 });
    expect(calls).toEqual(['press on the map', 'release on the map']);
    await input.touch('touchMove', { x: 130, y: 100 }, { x: 230, y: 100 });
    expect(Camera.action.active).toBe(true);
    await input.touch('touchCancel');
    expect(Camera.action.active).toBe(false);
});

test('a gesture ends when its fingers are lifted, even if the scene has left the page meanwhile', async () => {
    await input.touch('touchStart', { x: 100, y: 100 });
    await input.touch('touchStart', { x: 100, y: 100 }, { x: 200, y: 100 });
    await input.touch('touchMove', { x: 130, y: 100 }, { x: 230, y: 100 });
    expect(Camera.action.active).toBe(true);
    Renderer.canvas.remove();
    await input.touch('touchEnd');
    document.body.append(Renderer.canvas);
    calls.length = 0;
    await input.tap({ x: 40, y: 60 });
    pass(200);
    expect([Camera.action.active, calls]).toEqual([false, ['press on the map', 'release on the map']]);
});

test('a touch on a button never reaches the map, nor do the mouse events that follow', async () => {
    let clicks = 0;
    const button = document.createElement('button');
    button.style.cssText = 'position: fixed; left: 0; top: 0; width: 50px; height: 50px';
    button.addEventListener('click', () => clicks++);
    document.body.append(button);
    const states: boolean[] = [];
    const onMouseDown = () => states.push(MouseState.intersect);
    window.addEventListener('mousedown', onMouseDown);
    await input.tap({ x: 20, y: 20 });
    await expect.poll(() => clicks).toBe(1);
    expect(states).toEqual([false]);
    window.removeEventListener('mousedown', onMouseDown);
});

test('a tap beside an input box closes it, and a finger can drag a message box', async () => {
    const answer = vi.fn();
    askNumber(5, answer);
    await input.tap({ x: 5, y: 100 });
    await expect.poll(() => InputBox.isShown).toBe(false);
    const box = UIManager.showPromptBox('Join us?', 'ok', 'cancel', answer);
    const { left, top } = box.query('.text').getBoundingClientRect();
    await input.touch('touchStart', { x: left + 5, y: top + 5 });
    await input.touch('touchMove', { x: left + 35, y: top + 25 });
    await expect.poll(() => box.query('.text').getBoundingClientRect().left).toBe(left + 30);
    await input.touch('touchEnd');
    box.remove();
    pass(500);
    expect([answer.mock.calls, calls]).toEqual([[], []]);
});

test('while one finger rests on a window, a second one can use the map', async () => {
    const panel = new GUIComponent('Pad', ':host { left: 100px; top: 0; width: 50px; height: 50px }');
    UIManager.addComponent(panel).append();
    await input.touch('touchStart', { x: 120, y: 20 });
    pass(300);
    expect(calls).toEqual([]);
    await input.touch('touchStart', { x: 120, y: 20 }, { x: 200, y: 200 });
    await input.touch('touchMove', { x: 140, y: 20 }, { x: 260, y: 200 });
    pass(200);
    expect(calls).toEqual(['press on the map']);
    expect([MouseState.screen.x, Camera.action.active]).toEqual([260, false]);
    await input.touch('touchEnd', { x: 260, y: 200, id: 1 });
    expect(calls).toEqual(['press on the map', 'release on the map']);
});

test('a finger on a window does not release the one on the map', async () => {
    const panel = new GUIComponent('Pad', ':host { left: 100px; top: 0; width: 50px; height: 50px }');
    UIManager.addComponent(panel).append();
    await input.touch('touchStart', { x: 40, y: 200 });
    pass(200);
    await input.touch('touchStart', { x: 40, y: 200 }, { x: 120, y: 20 });
    await input.touch('touchEnd', { x: 120, y: 20, id: 1 });
    expect(calls).toEqual(['press on the map']);
    await input.touch('touchEnd');
    expect(calls).toEqual(['press on the map', 'release on the map']);
});

test('a control can be tapped right after a quick swipe over it', async () => {
    const button = document.body.appendChild(document.createElement('button'));
    button.style.cssText = 'position: fixed; inset: 0; width: 100vw; height: 100vh; touch-action: none';
    button.onclick = () => calls.push('click');
    await input.flick(...[380, 320, 260, 200, 140, 80].map((y) => ({ x: 100, y })));
    await input.tap({ x: 200, y: 200 });
    await expect.poll(() => calls, { timeout: 5000 }).toEqual(['click']);
});

test('after a touch, the mouse can use the map again', async () => {
    await input.touch('touchStart', { x: 40, y: 60 });
    pass(200);
    await input.touch('touchEnd');
    expect(document.body.classList).toContain('wo-touch-input');
    expect(MouseState.intersect).toBe(false);
    await input.mouse('mouseMoved', 60, 60);
    expect(document.body.classList).not.toContain('wo-touch-input');
    expect(MouseState.intersect).toBe(true);
});
