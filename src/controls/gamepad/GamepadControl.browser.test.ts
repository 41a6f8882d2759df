import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { describeRequest } from '../../../tools/testing/packetFixtures';
import { Client } from '../../core/files/Client';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { SKID } from '../../db/tables/skills/SKID';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { NetworkManager } from '../../network/NetworkManager';
import { bag } from '../../player/belongings/bag';
import { TAB } from '../../player/belongings/itemRules';
import { hotkeys } from '../../player/skills/hotkeys';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { Camera } from '../../renderer/camera/Camera';
import { Cursor } from '../../renderer/cursor/Cursor';
import { Renderer } from '../../renderer/frame/Renderer';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { deepElementFromPoint } from '../../ui/drag/deepElementFromPoint';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { compareHeights } from '../../ui/window/layers';
import { UIManager } from '../../ui/window/UIManager';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { ItemInfo } from '../../windows/items/ItemInfo/ItemInfo';
import { ShortCut } from '../../windows/skills/ShortCut/ShortCut';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { MapControl } from '../map/MapControl';
import { GamepadButton } from './GamepadButton';
import { JoystickSelectionUI } from './JoystickSelectionUI/JoystickSelectionUI';
import { JoystickUI } from './JoystickUI/JoystickUI';
import { ShortCutSet } from './ShortCutSet';

const { A, B, X, Y, L1, R1, L2, R2, SELECT, START, DOWN, RIGHT } = GamepadButton;
const POTION = 501;
const SWORD = 1101;
const CARD = 4001;

const controls = { ...ControlsPreferences };
const session = structuredClone({ ...Session, Entity: undefined });
const pad = { buttons: Array.from({ length: 17 }, () => ({ pressed: false })), axes: [0, 0, 0, 0] };
let pads: unknown[] = [];
let calls: string[] = [];
const take = () => calls.splice(0);
const nameRequest = (request: object) => {
    const [name, fields] = describeRequest(request);
    return `${name} ${Object.values(fields)}`;
};

let inventory: GUIComponent;

const createItems = (): ItemEntry[] => [
    { index: 2, ITID: POTION, type: ItemTypes.HEALING, count: 5, IsIdentified: 1 },
    { index: 3, ITID: SWORD, type: ItemTypes.WEAPON, count: 1, IsIdentified: 1 },
    { index: 4, ITID: CARD, type: ItemTypes.CARD, count: 1, IsIdentified: 1 },
];

/** Prepares the inventory. All items are favourites, so that one tab shows them all. */
function fillInventory(): GUIComponent {
    Inventory.selectSpecificUIVersion(20_111_207);
    Object.assign(Inventory.frame.record, { x: 300, y: 0, show: true, magnet_left: false, tab: TAB.FAV });
    bag.setItems(createItems().map((item) => ({ ...item, PlaceETCTab: 2 })));
    return Inventory;
}

/** Holds exactly these buttons. By default this lasts for one poll. */
function hold(buttons: readonly number[], milliseconds = 100): void {
    pad.buttons.forEach((button, number) => {
        button.pressed = buttons.includes(number);
    });
    vi.advanceTimersByTime(milliseconds);
}

const release = () => hold([], 500);

function pointAt(element: Element): void {
    const { left, top } = element.getBoundingClientRect();
    Object.assign(MouseState.screen, { x: left + 5, y: top + 5 });
}

const findItem = (index: number) => inventory.query(`[data-index="${index}"]`);
const isOverlayShown = () => JoystickUI.ui?.is(':visible');
const readSlot = (slot: number) => {
    const element = JoystickUI.getRoot()?.querySelectorAll('.slot')[slot];
    return element?.querySelector<HTMLElement>('.icon')?.hidden ? '' : element?.querySelector('.amount')?.textContent;
};

beforeEach(() => {
    vi.useFakeTimers();
    calls = [];
    pads = [null, pad];
    pad.axes = [0, 0, 0, 0];
    vi.spyOn(navigator, 'getGamepads').mockImplementation(() => pads as never);
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onload) => void onload?.('blob:icon' as never));
    vi.spyOn(NetworkManager, 'sendPacket').mockImplementation((request) => void calls.push(nameRequest(request)));

    const { canvas } = Renderer;
    canvas.style.cssText = 'position: fixed; left: 0; top: 0; width: 100vw; height: 100vh';
    document.body.append(canvas);
    Object.assign(Renderer, { width: innerWidth, height: innerHeight });
    Object.assign(MouseState, { intersect: true, state: MouseState.MOUSE_STATE.NORMAL });
    Object.assign(MouseState.screen, { x: 100, y: 100, width: innerWidth, height: innerHeight });
    MapControl.init();
    MapControl.onRequestWalk = () => calls.push('walk');
    WalkGrid.init({ width: 40, height: 40, cells: new Float32Array(40 * 40 * 5).fill(WalkGrid.TYPE.WALKABLE) });
    const player = Object.assign(new Entity(), { objecttype: Entity.TYPE_PC, GID: 1, attack_range: 1 });
    player.position[0] = player.position[1] = 10;
    Object.assign(Session, { Entity: EntityManager.add(player), Playing: true });

    hotkeys.setList(Array.from({ length: 36 }, (_, index) => ({ isSkill: 1, ID: SKID.SM_BASH + index, count: 3 })));
    hotkeys.onAssign = (...change) => void calls.push(`change ${change}`);
    vi.spyOn(ShortCut, 'onShortCut').mockImplementation(({ cmd }) => void calls.push(cmd));
    inventory = fillInventory();
    JoystickUI.onRestore();
    JoystickUI.append();
});

afterEach(() => {
    release();
    UIManager.removeComponents();
    vi.runOnlyPendingTimers();
    vi.useRealTimers();
    vi.restoreAllMocks();
    EntityManager.setFocusEntity(null);
    EntityManager.free();
    Object.assign(Session, session);
    Object.assign(ControlsPreferences, controls);
    ShortCutSet.set(1);
    Renderer.canvas.remove();
});

test.each([
    { name: 'L1 and A', shoulders: [L1], faces: [A], expected: ['EXECUTE3'] },
    { name: 'L1 with Y and A', shoulders: [L1], faces: [Y, A], expected: ['EXECUTE0'] },
    { name: 'L1 with R1 and B', shoulders: [L1, R1], faces: [B], expected: ['EXECUTE26'] },
    { name: 'three shoulder buttons', shoulders: [L1, R1, L2], faces: [X], expected: ['EXECUTE1'] },
    { name: 'R2 in the second set', shoulders: [R2], faces: [Y], set: 2, expected: ['EXECUTE31'] },
])('$name fire a hotkey', ({ shoulders, faces, set = 1, expected }) => {
    ShortCutSet.set(set);
    hold(shoulders, 200);
    hold([...shoulders, ...faces]);
    expect(take()).toEqual(expected);
});

test('a face button pressed together with a shoulder button first acts alone, then as a hotkey', () => {
    hold([R1, A]);
    expect(take()).toEqual(['walk']);
    hold([R1, A], 300);
    expect(take()).toEqual(['EXECUTE12']);
});

test('an item that has run out is not used', () => {
    hotkeys.addElement(0, false, 999, 0);
    hold([L1], 200);
    hold([L1, Y]);
    expect(take()).toEqual([]);
});

test('equipment, which has no count, is put on from the hotkey bar', () => {
    bag.setItems([{ index: 5, ITID: 1202, type: ItemTypes.WEAPON, IsIdentified: 1 }]);
    hotkeys.addElement(0, false, 1202, 0);
    hold([L1], 200);
    hold([L1, Y]);
    expect(take()).toEqual(['EXECUTE0']);
});

test('A presses the element under the pointer, and clicks it when held, without a press on the map', () => {
    inventory.append();
    const item = findItem(2);
    for (const type of ['mousedown', 'mouseup', 'click'] as const) {
        item.addEventListener(type, ({ which }) => calls.push(`${type} ${which}`));
    }
    pointAt(item);
    hold([A]);
    vi.advanceTimersByTime(50);
    expect(take()).toEqual(['mousedown 1', 'mouseup 1']);
    vi.advanceTimersByTime(250);
    expect(take()).toEqual(['mousedown 1', 'mouseup 1', 'click 1']);
    expect(MouseState.intersect).toBe(false);

    release();
    take();
    pad.axes = [0, 0, -1, 0];
    while (MouseState.screen.x > 100) vi.advanceTimersByTime(100);
    pad.axes = [0, 0, 0, 0];
    expect(MouseState.intersect).toBe(true);
    hold([A]);
    expect(take()).toEqual(['walk']);
});

test.each([
    { name: 'soon after each other', pauseMs: 100, expected: 1 },
    { name: 'with a pause between them', pauseMs: 600, expected: 0 },
    { name: 'on two items', pauseMs: 100, next: 3, expected: 0 },
    { name: 'of which the second is held', pauseMs: 100, heldMs: 1000, expected: 1 },
])('two presses of A $name are $expected double clicks', ({ pauseMs, next = 2, heldMs = 100, expected }) => {
    inventory.append();
    let count = 0;
    inventory.query('.content').addEventListener('dblclick', () => count++, { capture: true });
    pointAt(findItem(2));
    hold([A]);
    hold([], pauseMs);
    pointAt(findItem(next));
    hold([A], heldMs);
    release();
    expect(count).toBe(expected);
});

test('a button that is still held after its click or key does nothing more', () => {
    const box = UIManager.showMessageBox('Welcome', 'ok');
    const onKey = ({ keyCode }: KeyboardEvent) => calls.push(`key ${keyCode}`);
    window.addEventListener('keydown', onKey);
    pointAt(box.query('.btn'));
    hold([A], 2000);
    expect([box.isShown, take()]).toEqual([false, []]);
    release();
    hold([START], 2000);
    expect(take()).toEqual(['key 13']);
    window.removeEventListener('keydown', onKey);
});

test('when A has closed a box, the pointer is on the map beneath it', () => {
    const box = UIManager.showMessageBox('Welcome', 'ok');
    pointAt(box.query('.btn'));
    hold([A], 400);
    release();
    expect([box.isShown, MouseState.intersect]).toEqual([false, true]);
});

test.each([
    ['A', A],
    ['B', B],
])('%s, held on the map, does not press a box that it has opened', (_name, button) => {
    const { x, y } = MouseState.screen;
    const boxes: GUIComponent[] = [];
    const open = () => {
        const box = UIManager.showMessageBox('Welcome', 'ok');
        box.ui?.css({ left: x - 20, top: y - 5 });
        box._host?.addEventListener('mousedown', () => calls.push('press on the box'));
        boxes.push(box);
    };
    Renderer.canvas.addEventListener('mousedown', open);
    hold([button], 3000);
    Renderer.canvas.removeEventListener('mousedown', open);
    for (const box of boxes) box.remove();
    expect([boxes.length, take().filter((call) => call !== 'walk')]).toEqual([1, []]);
});

test('Select, held on an item, does not close the details that it has opened', () => {
    inventory.append();
    pointAt(findItem(2));
    findItem(2).addEventListener('contextmenu', () => calls.push('details'));
    hold([SELECT], 3000);
    expect(take()).toEqual(['details']);
});

test('Select and Start close the window under the pointer, and the details that Select has opened on the way', () => {
    Inventory.show();
    const other = UIManager.addComponent(new GUIComponent('Other'));
    other.render = () => '<button class="close">x</button>';
    other.show();
    pointAt(findItem(2));
    hold([SELECT], 400);
    expect(ItemInfo.isShown).toBe(true);
    hold([SELECT, START], 200);
    expect([ItemInfo.isShown, Inventory.isShown, other.isShown]).toEqual([false, false, true]);
});

test('the pointer loses the sign of the ground when it comes onto a window', () => {
    inventory.append();
    Cursor.setType(Cursor.ACTION.NOWALK);
    pointAt(findItem(2));
    pad.axes = [0, 0, 0.2, 0];
    vi.advanceTimersByTime(100);
    expect(Cursor.getActualType()).toBe(Cursor.ACTION.DEFAULT);
});

test('the mouse can use the map again after the gamepad has used the pointer', () => {
    inventory.append();
    pointAt(findItem(2));
    hold([A]);
    release();
    const move = (target: Element) => {
        target.dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse', bubbles: true, composed: true }));
        return MouseState.intersect;
    };
    expect([move(findItem(3)), move(Renderer.canvas)]).toEqual([false, true]);
});

test('while a window waits for an answer, only clicks on windows, Enter and Escape work', () => {
    const onKey = ({ keyCode }: KeyboardEvent) => calls.push(`key ${keyCode}`);
    window.addEventListener('keydown', onKey);
    inventory.append();
    findItem(2).addEventListener('mousedown', () => calls.push('press'));
    Session.FreezeUI = true;
    pad.axes = [1, 0, 0, 0];
    for (const buttons of [[A], [B], [X], [Y], [L1], [L1, A], [START]]) {
        hold(buttons, 200);
        release();
    }
    expect(take()).toEqual(['key 13']);
    pointAt(findItem(2));
    hold([A]);
    hold([SELECT], 400);
    hold([SELECT, START], 300);
    expect(take()).toEqual(['press', 'key 27']);
    window.removeEventListener('keydown', onKey);
});

test.each([
    { name: 'at once', joyQuick: 2, afterMs: 150, expected: ['EXECUTE0', 'cast'] },
    { name: 'not before the release', joyQuick: 1, afterMs: 1000, expected: ['EXECUTE0'] },
    { name: 'on the release', joyQuick: 1, end: release, expected: ['EXECUTE0', 'cast'] },
    {
        name: 'not after the player has walked on',
        joyQuick: 1,
        end: () => {
            pad.axes = [0, 1, 0, 0];
            vi.advanceTimersByTime(200);
            pad.axes = [0, 0, 0, 0];
            release();
        },
        expected: ['EXECUTE0', 'REQUEST_MOVE 10,7', 'REQUEST_MOVE 10,7'],
    },
    {
        name: 'not after the gamepad has gone',
        joyQuick: 1,
        end: () => {
            pads = [];
            window.dispatchEvent(new Event('gamepaddisconnected'));
            vi.advanceTimersByTime(1000);
        },
        expected: ['EXECUTE0'],
    },
    { name: 'not without a skill that waits', joyQuick: 2, isAiming: false, afterMs: 500, expected: ['EXECUTE0'] },
])('quick cast: $name', ({ joyQuick, isAiming = true, afterMs = 0, end, expected }) => {
    vi.spyOn(SkillTargetSelection, 'onMapMouseDown').mockImplementation(() => calls.push('cast') > 0);
    ControlsPreferences.joyQuick = joyQuick;
    hold([L1], 200);
    if (isAiming) MouseState.state = MouseState.MOUSE_STATE.USESKILL;
    hold([L1, Y]);
    hold([L1], afterMs);
    end?.();
    expect(take()).toEqual(expected);
});

test('the overlay appears with the first input and hides half a minute after the last', () => {
    expect(isOverlayShown()).toBe(false);
    hold([X]);
    release();
    vi.advanceTimersByTime(20_000);
    hold([X]);
    hold([], 29_500);
    expect(isOverlayShown()).toBe(true);
    vi.advanceTimersByTime(500);
    expect(isOverlayShown()).toBe(false);

    const moveMouse = (clientX: number) => document.dispatchEvent(new MouseEvent('mousemove', { clientX }));
    hold([X]);
    moveMouse(50);
    expect(isOverlayShown()).toBe(true);
    ControlsPreferences.joyAutoHide = true;
    moveMouse(55);
    expect(isOverlayShown()).toBe(true);
    moveMouse(61);
    expect(isOverlayShown()).toBe(false);

    release();
    hold([X]);
    expect(isOverlayShown()).toBe(true);
    window.dispatchEvent(new Event('gamepaddisconnected'));
    expect(isOverlayShown()).toBe(false);
});

test('the overlay opens beneath an open window, and lets presses through', () => {
    Inventory.show();
    hold([X]);
    expect(compareHeights(Inventory._host!, JoystickUI._host!)).toBeLessThan(0);
    const { left, top } = JoystickUI.query('.group').getBoundingClientRect();
    expect(isOverlayShown()).toBe(true);
    expect(document.elementFromPoint(left + 20, top + 20)).not.toBe(JoystickUI._host);
});

test("the overlay shows the hotkey bar's current set", () => {
    hotkeys.addElement(18, false, SWORD, 0);
    hotkeys.assign(0, false, POTION, 0);
    expect(readSlot(0)).toBe('5');
    // The last potion is used up.
    bag.updateItem(2, 0);
    hotkeys.setElement(false, POTION, 0);
    expect(readSlot(0)).toBe('5');
    bag.setItems(createItems());

    hold([L2, R2], 200);
    expect([ShortCutSet.getCurrentSet(), readSlot(0), readSlot(8)]).toEqual([2, '1', '3']);
    hotkeys.removeElement(false, SWORD, 2);
    expect(readSlot(0)).toBe('');
    hold([R1], 400);
    expect(JoystickUI.query('.group.active').dataset.group).toBe('R1');
});

test('B, held over an item, lets the player put it on the hotkey bar', () => {
    inventory.append();
    pointAt(findItem(4));
    hold([B], 700);
    expect(JoystickSelectionUI.active()).toBe(false);
    release();

    pointAt(findItem(2));
    hold([B], 100);
    expect(JoystickSelectionUI.active()).toBe(false);
    hold([B], 400);
    expect(JoystickSelectionUI.active()).toBe(true);
    release();
    for (const button of [L2, R2, DOWN, RIGHT]) {
        hold([button]);
        release();
    }
    expect(JoystickSelectionUI.query('.slots .active').textContent).toBe('R2+Y');
    let clicks = 0;
    findItem(2).addEventListener('mousedown', () => clicks++);
    hold([A], 1000);
    expect(take()).toEqual([`change 13,false,${POTION},5`]);
    expect([hotkeys.find(13)?.ID, JoystickSelectionUI.active(), clicks]).toEqual([POTION, false, 0]);

    release();
    hold([B], 500);
    window.dispatchEvent(new Event('gamepaddisconnected'));
    expect(JoystickSelectionUI.active()).toBe(false);
});

test('the direction pad goes from item to item, scrolls to them, and stays on the last one', () => {
    inventory.append();
    inventory.query('.scroll-host').style.height = '64px';
    inventory.query('.content').style.width = '32px';
    pointAt(findItem(2));
    for (const expected of [3, 4, 4]) {
        hold([RIGHT]);
        release();
        const pointedAt = deepElementFromPoint(MouseState.screen.x, MouseState.screen.y);
        expect(pointedAt?.closest('.item')).toBe(findItem(expected));
    }
});

test("the walking stick's directions turn with the camera, and walking cancels an order that waited for a walk", () => {
    Session.moveAction = 'attack' as never;
    Camera.direction = 2;
    pad.axes = [0, -1, 0, 0];
    vi.advanceTimersByTime(100);
    pad.axes = [0.05, -0.1, 0, 0];
    vi.advanceTimersByTime(100);
    Camera.direction = 0;
    expect([take(), Session.moveAction]).toEqual([['REQUEST_MOVE 13,10'], undefined]);
});

test('the camera can be turned round and round', () => {
    Camera.angle[1] = 350;
    Camera.angleFinal[1] = 356;
    hold([SELECT], 200);
    hold([SELECT, RIGHT]);
    expect([Camera.angle[1], Camera.angleFinal[1]]).toEqual([-10, 1]);
    Camera.angle[1] = Camera.angleFinal[1] = 0;
});

/** Adds an entity in the same row as the player. */
function place(objecttype: number, GID: number, x: number, hp = 0): Entity {
    const entity = Object.assign(new Entity(), { objecttype, GID });
    entity.position[0] = x;
    entity.position[1] = 10;
    entity.life.hp = hp;
    vi.spyOn(entity, 'onFocus').mockReturnValue(true);
    vi.spyOn(entity, 'onFocusEnd').mockReturnValue(undefined);
    return EntityManager.add(entity);
}

test('a skill hotkey aims at the chosen target first', () => {
    ControlsPreferences.attackTargetMode = 2;
    mat4.perspective(Camera.projection, 0.3, innerWidth / innerHeight, 1, 1000);
    // The camera looks at the middle of the target's cell.
    Camera.setTarget(place(Entity.TYPE_MOB, 50, 12));
    Camera.update(1e6);
    hold([L1], 200);
    hold([L1, Y]);
    expect(MouseState.screen).toMatchObject({ x: innerWidth / 2, y: innerHeight / 2 - 13 });
    place(Entity.TYPE_MOB, 51, 11);
    hold([L1, Y], 300);
    expect(MouseState.screen.x).toBeLessThan(innerWidth / 2);
    expect(take()).toEqual(['EXECUTE0', 'EXECUTE0']);
});

test('X attacks the target that the chosen mode selects, and Y picks up the nearest item', () => {
    place(Entity.TYPE_MOB, 50, 11, 90);
    place(Entity.TYPE_MOB, 51, 18, 10);
    place(Entity.TYPE_ITEM, 60, 15);
    hold([X]);
    expect(take()).toEqual(['REQUEST_ACT 50,7']);
    release();
    ControlsPreferences.attackTargetMode = 1;
    hold([X]);
    expect([take(), nameRequest(Session.moveAction ?? {})]).toEqual([['REQUEST_MOVE 16,10'], 'REQUEST_ACT 51,7']);
    release();
    hold([Y]);
    expect(take()).toEqual(['ITEM_PICKUP 60']);
});
