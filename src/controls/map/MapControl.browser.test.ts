import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { RealInput } from '../../../tools/testing/RealInput';
import { CompanionDriver } from '../../ai/AIDriver';
import { clock } from '../../core/clock';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { trackInput } from '../../core/input/trackInput';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { EquipLocations } from '../../db/tables/items/EquipLocations';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { getPlayer } from '../../entities/getPlayer';
import { bag } from '../../player/belongings/bag';
import { chatLog } from '../../player/chat/chatLog';
import { homunculus, mercenary } from '../../player/company/companions';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { type MapLight, mapState } from '../../renderer/map/mapState';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { attachDragSource } from '../../ui/drag/attachDragSource';
import type { DragPayload } from '../../ui/drag/DragPayload';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { openUnasked } from '../../ui/window/layers';
import { UIManager } from '../../ui/window/UIManager';
import { noteUnseenClosing } from '../../ui/window/unseenClosing';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { MouseMode } from '../../ui/window/windowTypes';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { keepFromMap } from '../touch/keepFromMap';
import { MapControl } from './MapControl';

const input = new RealInput(cdp());
const calls: string[] = [];
let endTracking: () => void;

async function click(x: number, y: number, button = 'left') {
    await input.mouse('mouseMoved', x, y);
    await input.mouse('mousePressed', x, y, button);
    await input.mouse('mouseReleased', x, y, button);
}

/** Puts an entity under the pointer and records its calls. `handling` names the calls that handle the press. */
function pointAt(objecttype: number, name: string, handling: readonly string[] = []): Entity {
    const entity = Object.assign(new Entity(), { GID: 7, objecttype });
    const note = (call: string) => () => {
        calls.push(`${name} ${call}`);
        return handling.includes(call);
    };
    Object.assign(entity, { onMouseOver() {}, onMouseOut() {}, onMouseDown: note('press'), onFocus: note('focus') });
    Object.assign(entity, { onMouseUp: note('release'), onContextMenu: note('menu') });
    entity.onFocusEnd = () => void calls.push(`${name} ${EntityManager.getFocusEntity() ? 'cancelled' : 'left'}`);
    EntityManager.setOverEntity(entity);
    return entity;
}

/** A finger comes down on the entity under the pointer. */
async function touchPointed(): Promise<void> {
    const look = [
        vi.spyOn(mapState, 'light', 'get').mockReturnValue({} as MapLight),
        vi.spyOn(EntityManager, 'intersect').mockReturnValue(EntityManager.getOverEntity()),
    ];
    await input.touch('touchStart', { x: 50, y: 50 });
    for (const spy of look) spy.mockRestore();
}

function addWindow(name: string, mouseMode: MouseMode): GUIComponent {
    const styles = ':host { width: 100px; height: 100px; left: 300px; top: 0; }';
    const panel = new GUIComponent(name, styles, { takesItems: true });
    panel.mouseMode = mouseMode;
    return UIManager.addComponent(panel);
}

beforeEach(() => {
    endTracking = trackInput();
    const { canvas } = Renderer;
    canvas.style.cssText = 'position: fixed; left: 0; top: 0; width: 100vw; height: 100vh';
    document.body.append(canvas);
    MapControl.init();
    MapControl.onRequestWalk = () => calls.push('walk');
    MapControl.onRequestStopWalk = () => calls.push('stop');
    MapControl.onRequestDropItem = (index, count) => calls.push(`drop ${count} of ${index}`);
    WindowLinks.aiDriver = Object.assign(new CompanionDriver(), {
        setmsg: (id: number, text: string) => calls.push(`${id}: ${text}`),
    });
    Session.Entity = new Entity();
    mercenary.arrive(20);
    homunculus.arrive(30);
    Object.assign(MouseState, { intersect: true, state: MouseState.MOUSE_STATE.NORMAL });
    Object.assign(MouseState.world, { x: 4, y: 9 });
    calls.length = 0;
});

afterEach(() => {
    endTracking();
    UIManager.removeComponents();
    EntityManager.setFocusEntity(null);
    EntityManager.setOverEntity(null);
    Object.assign(KeyState, { ALT: false, SHIFT: false, CTRL: false });
    ControlsPreferences.noctrl = true;
    Session.TouchTargeting = false;
    Renderer.canvas.remove();
});

test('a press on the ground walks until the button is released, even outside the map', async () => {
    addWindow('Panel', MouseMode.STOP).append();
    await input.mouse('mouseMoved', 50, 50);
    await input.mouse('mousePressed', 50, 50);
    expect(calls).toEqual(['walk']);
    await input.mouse('mouseMoved', 350, 50);
    await input.mouse('mouseReleased', 350, 50);
    expect(calls).toEqual(['walk', 'stop']);
    await click(350, 50);
    expect(calls).toEqual(['walk', 'stop', 'stop']);
});

test('a press on the ground also ends over a control that keeps its own presses from the map', async () => {
    const control = keepFromMap(document.createElement('button'));
    control.style.cssText = 'position: fixed; left: 300px; top: 0; width: 100px; height: 100px';
    document.body.append(control);
    onTestFinished(() => control.remove());
    const target = pointAt(Entity.TYPE_MOB, 'Target');
    await input.mouse('mousePressed', 50, 50);
    await input.mouse('mouseMoved', 350, 50);
    await input.mouse('mouseReleased', 350, 50);
    expect(calls.splice(0)).toEqual(['Target press', 'Target focus', 'walk', 'Target release', 'stop']);
    await click(350, 50);
    expect([calls, EntityManager.getFocusEntity()]).toEqual([[], target]);
});

test.each([
    { name: 'the mouse comes back', happen: () => window.dispatchEvent(new MouseEvent('mousemove')) },
    { name: 'another window has the keyboard', happen: () => window.dispatchEvent(new Event('blur')) },
])('a press and a turn of the camera whose release was not heard end when $name', async ({ happen }) => {
    await input.mouse('mousePressed', 50, 50);
    await input.mouse('mousePressed', 50, 50, 'right');
    expect([calls, Camera.action.active]).toEqual([['walk'], true]);
    happen();
    expect([calls, Camera.action.active]).toEqual([['walk', 'stop'], false]);
    for (const button of ['left', 'right']) await input.mouse('mouseReleased', 50, 50, button);
});

test('a click walks to the clicked place, even if no frame was drawn since the mouse moved there', async () => {
    vi.spyOn(mapState, 'light', 'get').mockReturnValue({} as MapLight);
    vi.spyOn(WalkGrid, 'getCellHeight').mockReturnValue(0);
    vi.spyOn(WalkGrid, 'intersect').mockImplementation((_modelView, _projection, cell) =>
        Boolean(Object.assign(cell, [Math.round(MouseState.screen.x / 10), 7])),
    );
    pointAt(Entity.TYPE_NPC, 'Left behind', ['press']);
    MapControl.onRequestWalk = () => calls.push(`walk to ${MouseState.world.x}, ${MouseState.world.y}`);
    await click(120, 50);
    vi.restoreAllMocks();
    expect(calls).toEqual(['walk to 12, 7', 'stop']);
});

test('the character walks for as long as a finger rests on the ground', async () => {
    await input.touch('touchStart', { x: 50, y: 50 });
    TickTimers.process(100);
    TickTimers.process(200);
    expect(calls).toEqual(['walk']);
    await input.touch('touchEnd');
    expect(calls).toEqual(['walk', 'stop']);
    TickTimers.process(0);
});

test.each([
    { name: 'rests there', next: ['touchMove', { x: 52, y: 50 }], calls: ['Wren menu'] },
    {
        name: 'is lifted at once',
        next: ['touchEnd'],
        calls: ['Wren press', 'Wren focus', 'walk', 'Wren release', 'Wren left', 'stop'],
    },
    { name: 'moves on', next: ['touchMove', { x: 80, y: 50 }], calls: ['Wren press', 'Wren focus', 'walk'] },
    {
        name: 'is joined by a second one',
        next: ['touchStart', { x: 50, y: 50 }, { x: 150, y: 50 }],
        calls: [],
    },
] as const)('a finger on another player that $name', async ({ next: [type, ...fingers], calls: expected }) => {
    pointAt(Entity.TYPE_PC, 'Wren');
    await touchPointed();
    for (const tick of [100, 200, 300]) TickTimers.process(tick);
    expect(calls).toEqual([]);
    await input.touch(type, ...fingers);
    for (const tick of [400, 500]) TickTimers.process(tick);
    expect(calls).toEqual(expected);
    await input.liftFingers();
    TickTimers.process(0);
});

test('a resting finger opens the menu of a player who stands behind the own character', async () => {
    const wren = pointAt(Entity.TYPE_PC, 'Wren');
    Object.assign(wren.boundingRect, { x1: 40, y1: 40, x2: 60, y2: 60 });
    EntityManager.add(wren);
    EntityManager.setOverEntity(getPlayer() ?? null);
    await touchPointed();
    for (const tick of [100, 200, 300, 400, 500]) TickTimers.process(tick);
    expect(calls).toEqual(['Wren menu']);
    EntityManager.free();
    await input.liftFingers();
    TickTimers.process(0);
});

test.each([
    { place: 'before', depth: 3, expected: ['Wren menu'] },
    { place: 'behind', depth: 9, expected: ['Miller press'] },
])('a finger rests on a player who stands $place an NPC', async ({ depth, expected }) => {
    const wren = Object.assign(pointAt(Entity.TYPE_PC, 'Wren'), { depth });
    Object.assign(wren.boundingRect, { x1: 40, y1: 40, x2: 60, y2: 60 });
    EntityManager.add(wren);
    pointAt(Entity.TYPE_NPC, 'Miller', ['press']).depth = 5;
    await touchPointed();
    for (const tick of [100, 200, 300, 400, 500]) TickTimers.process(tick);
    expect(calls).toEqual(expected);
    EntityManager.free();
    await input.liftFingers();
    TickTimers.process(0);
});

test('a tap on a window leaves the aiming as it is, and a click there ends it', async () => {
    addWindow('Panel', MouseMode.STOP).append();
    SkillTargetSelection.append();
    SkillTargetSelection.set({ SKID: 28, level: 3 }, SkillTargetSelection.TYPE.FRIEND);
    const pressed = vi.fn();
    onTestFinished(listen(window, 'mousedown', pressed));
    await input.tap({ x: 350, y: 50 });
    await expect.poll(() => pressed.mock.calls.length).toBe(1);
    expect(SkillTargetSelection.isShown).toBe(true);
    await click(350, 50);
    expect(SkillTargetSelection.isShown).toBe(false);
});

test('a finger that rests on an enemy attacks, and opens no menu', async () => {
    Session.mapState.isPVP = true;
    onTestFinished(() => {
        Session.mapState.isPVP = false;
    });
    pointAt(Entity.TYPE_PC, 'Wren', ['press']);
    await touchPointed();
    for (const tick of [100, 200, 300, 400, 500]) TickTimers.process(tick);
    expect(calls).toEqual(['Wren press']);
    await input.liftFingers();
    TickTimers.process(0);
});

test('lifting the finger ends the press on an NPC, even if a dialog has opened under it', async () => {
    pointAt(Entity.TYPE_NPC, 'A', ['press']);
    await touchPointed();
    TickTimers.process(100);
    TickTimers.process(200);
    MouseState.intersect = false;
    await input.touch('touchEnd');
    expect(calls).toEqual(['A press', 'A release', 'A left', 'stop']);
    TickTimers.process(0);
});

test('releasing the mouse button does so too', async () => {
    pointAt(Entity.TYPE_NPC, 'A', ['press']);
    await input.mouse('mousePressed', 50, 50);
    MouseState.intersect = false;
    await input.mouse('mouseReleased', 50, 50);
    expect(calls).toEqual(['A press', 'A release', 'A left', 'stop']);
});

test('while a window freezes the map, presses do nothing there, not even the one that closes the window', async () => {
    const box = addWindow('Box', MouseMode.FREEZE);
    box.append();
    MouseState.intersect = true;
    box._host?.addEventListener('mouseup', () => box.remove());
    await click(50, 50);
    await input.mouse('mousePressed', 50, 50, 'right');
    expect(Camera.action.active).toBe(false);
    await input.mouse('mouseReleased', 50, 50, 'right');
    await click(350, 50);
    expect(calls).not.toContain('walk');
});

const { TYPE_MOB, TYPE_NPC, TYPE_PC, TYPE_TRAP } = Entity;

test.each([
    {
        name: 'handled by its press',
        type: TYPE_NPC,
        handling: ['press'],
        expected: ['A press', 'A release', 'A left', 'stop'],
    },
    { name: 'attacked', type: TYPE_MOB, handling: ['focus'], expected: ['A press', 'A focus', 'A release', 'stop'] },
    {
        name: 'attacked without a lock',
        type: TYPE_MOB,
        handling: ['focus'],
        noctrl: false,
        expected: ['A press', 'A focus', 'A release', 'A left', 'stop'],
    },
    {
        name: 'neither pressed nor attacked',
        type: TYPE_PC,
        handling: [],
        expected: ['A press', 'A focus', 'walk', 'A release', 'A left', 'stop'],
    },
])('an entity that is $name', async ({ type, handling, noctrl = true, expected }) => {
    ControlsPreferences.noctrl = noctrl;
    pointAt(type, 'A', handling);
    await click(50, 50);
    expect(calls).toEqual(expected);
});

test('a press beside the selected target deselects it, except during touch targeting', async () => {
    const target = pointAt(TYPE_MOB, 'A');
    EntityManager.setFocusEntity(target);
    EntityManager.setOverEntity(null);
    Session.TouchTargeting = true;
    await click(50, 50);
    expect(calls).toEqual(['walk', 'A release', 'stop']);
    Session.TouchTargeting = false;
    calls.length = 0;
    await click(50, 50);
    expect(calls).toEqual(['A cancelled', 'walk', 'stop']);
});

test('a right click opens a menu, and a right drag turns the camera', async () => {
    pointAt(TYPE_PC, 'A');
    await click(50, 50, 'right');
    expect(calls).toEqual(['A menu']);
    await input.mouse('mousePressed', 50, 50, 'right');
    expect(Camera.action.active).toBe(true);
    await input.mouse('mouseMoved', 90, 50);
    MouseState.intersect = false;
    await input.mouse('mouseReleased', 90, 50, 'right');
    expect(Camera.action.active).toBe(false);
    expect(calls).toEqual(['A menu']);
});

test.each([
    { button: 'left', type: TYPE_MOB, expected: '20: 3,7' },
    { button: 'right', type: TYPE_MOB, expected: '30: 3,7' },
    { button: 'left', type: TYPE_TRAP, expected: '20: 1,4,9' },
])('Alt with the $button button commands a companion: $expected', async ({ button, type, expected }) => {
    pointAt(type, 'A');
    KeyState.ALT = true;
    await click(50, 50, button);
    expect(calls[0]).toBe(expected);
    expect(calls).not.toContain('walk');
});

test('the wheel zooms, and sets the level of a skill that waits for its target', async () => {
    const setZoom = vi.spyOn(Camera, 'setZoom').mockImplementation((step) => calls.push(`zoom ${step}`));
    const setLevel = vi.spyOn(SkillTargetSelection, 'setSkillLevelDelta');
    setLevel.mockImplementation((delta) => calls.push(`level ${delta}`));
    const turn = (deltaY: number) => Renderer.canvas.dispatchEvent(new WheelEvent('wheel', { deltaY }));
    turn(-10);
    turn(10);
    MouseState.state = MouseState.MOUSE_STATE.USESKILL;
    turn(-10);
    turn(0);
    expect(calls).toEqual(['zoom 1', 'zoom -1', 'level 1', 'level -1']);
    setZoom.mockRestore();
    setLevel.mockRestore();
});

function dropOnCanvas(text: string): Event {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', text);
    const event = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true });
    Renderer.canvas.dispatchEvent(event);
    return event;
}

const item = (count: number, from = 'Inventory'): DragPayload => ({ type: 'item', from, data: { index: 3, count } });

test('an inventory item dragged onto the map is dropped, a stack only after asking for the amount', () => {
    dropOnCanvas(JSON.stringify(item(1)));
    expect(calls).toEqual(['drop 1 of 3']);
    dropOnCanvas(JSON.stringify(item(30)));
    const amount = InputBox.query<HTMLInputElement>('input');
    expect(amount.value).toBe('30');
    amount.value = '12';
    InputBox.query('ui-button').click();
    dropOnCanvas(JSON.stringify(item(30)));
    InputBox.query<HTMLInputElement>('input').value = '500';
    InputBox.query('ui-button').click();
    expect(calls).toEqual(['drop 1 of 3', 'drop 12 of 3', 'drop 30 of 3']);
    expect(InputBox.isShown).toBe(false);
});

test('an item that has taken the place of the dragged one meanwhile is not dropped', () => {
    bag.setItems([{ index: 3, ITID: 501, type: 0, count: 30 }]);
    dropOnCanvas(JSON.stringify(item(30)));
    bag.removeItem(3, 30);
    bag.setItems([{ index: 3, ITID: 909, type: 3, count: 30 }]);
    InputBox.query('ui-button').click();
    bag.clear();
    expect(calls).toEqual([]);
});

test('an item is not dropped where a window has closed, moved away or just opened during the drag', async () => {
    const list = document.createElement('div');
    list.innerHTML =
        '<div class="slot" style="position: fixed; inset: 0 auto auto 0; width: 50px; height: 50px"></div>';
    document.body.append(list);
    onTestFinished(() => list.remove());
    attachDragSource(list, { itemSelector: '.slot', getPayload: () => item(1) });
    const panel = addWindow('Panel', MouseMode.STOP);
    panel.show();
    const dragToPanel = async (leave = () => {}, leaveEarly = () => {}) => {
        await input.touch('touchStart', { x: 10, y: 10 });
        leaveEarly();
        await expect.poll(() => window._OBJ_DRAG_).toBeDefined();
        await input.touch('touchMove', { x: 350, y: 50 });
        leave();
        await input.touch('touchEnd');
    };
    await dragToPanel(() => panel.ui?.css({ left: 100 }));
    panel.ui?.css({ left: 300 });
    await dragToPanel(() => panel.hide());
    panel.show();
    await dragToPanel(undefined, () => panel.hide());
    // It takes no drop as long as the finger rests on it.
    await dragToPanel(() => openUnasked(() => panel.show()));
    const time = vi.spyOn(clock, 'frameTime').mockReturnValue(0); // however slow the machine is
    noteUnseenClosing(panel);
    panel.hide();
    await dragToPanel();
    expect(calls).toEqual([]);
    time.mockReturnValue(300);
    await dragToPanel();
    expect(calls).toEqual(['drop 1 of 3']);
    time.mockRestore();
});

test('anything else that is dragged onto the map is ignored', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    Inventory.selectSpecificUIVersion(20_181_219);
    Inventory.frame.record.itemlock = true;
    for (const text of ['', 'null', JSON.stringify(item(1, 'Storage')), JSON.stringify(item(1))]) {
        expect(dropOnCanvas(text).defaultPrevented).toBe(true);
    }
    Inventory.frame.record.itemlock = false;

    const said: string[] = [];
    onTestFinished(chatLog.onLine(({ text }) => said.push(text)));
    Equipment.selectUIVersionDefault();
    Equipment.toggle();
    dropOnCanvas(JSON.stringify(item(1)));
    expect(said).toHaveLength(1);
    Equipment.remove();

    bag.equip({ index: 3, ITID: 1750, type: ItemTypes.AMMO, count: 9 }, EquipLocations.AMMO);
    dropOnCanvas(JSON.stringify(item(9)));
    bag.clear();
    expect([said.at(-1), InputBox.isShown, calls]).toEqual(['Unequip this item before dropping it.', false, []]);
    log.mockRestore();
});
