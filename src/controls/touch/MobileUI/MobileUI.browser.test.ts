import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { describeRequest } from '../../../../tools/testing/packetFixtures';
import { RealInput } from '../../../../tools/testing/RealInput';
import { clock } from '../../../core/clock';
import { Client } from '../../../core/files/Client';
import { KeyState } from '../../../core/input/KeyState';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { attackAfterWalk, SHORTEST_WALK } from '../../../entities/control/attackAfterWalk';
import { requestAfterWalk } from '../../../entities/control/requestAfterWalk';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { NetworkManager } from '../../../network/NetworkManager';
import { MobileUIPreferences } from '../../../preferences/MobileUIPreferences';
import { Camera } from '../../../renderer/camera/Camera';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { KeyShortcuts } from '../../../windows/chat/KeyShortcuts';
import { StatusIcons } from '../../../windows/status/StatusIcons/StatusIcons';
import { MobileUI } from './MobileUI';
import { openGuide } from './mobileGuide';

const input = new RealInput(cdp());
const session = structuredClone({ ...Session, Entity: undefined });
let keys: number[] = [];
const onKey = ({ keyCode, which, ctrlKey, altKey, shiftKey }: KeyboardEvent) => {
    if (which === keyCode && !ctrlKey && !altKey && !shiftKey) keys.push(keyCode);
};

beforeEach(() => {
    keys = [];
    window.addEventListener('keydown', onKey);
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    vi.spyOn(KeyShortcuts, 'process').mockReturnValue(false);
    MobileUIPreferences.guideNeverShow = true;
    Session.isTouchDevice = true;
    MobileUI.append();
    MobileUI.toggleControls();
});

afterEach(async () => {
    await input.liftFingers();
    vi.useRealTimers();
    vi.restoreAllMocks();
    window.removeEventListener('keydown', onKey);
    MobileUI.toggleControls();
    MobileUI.remove();
    StatusIcons.remove();
    EntityManager.free();
    Object.assign(Session, session);
    Camera.direction = 0;
    localStorage.clear();
});

const button = (id: string) => MobileUI.query(`#${id}Button`);
const isShown = (element: HTMLElement) => getComputedStyle(element).visibility === 'visible';

function listShownHotkeys(): string {
    const hotkeys = [...(MobileUI.getRoot()?.querySelectorAll<HTMLElement>('.FButton') ?? [])];
    return hotkeys
        .filter(isShown)
        .map(({ textContent }) => textContent)
        .join('');
}

function point(type: string, target: HTMLElement, clientX = 100, pointerType = 'touch'): void {
    const detail = type === 'click' ? 1 : 0;
    const place = { pointerId: 1, pointerType, clientX, clientY: 50, detail };
    target.dispatchEvent(new PointerEvent(type, { ...place, bubbles: true, cancelable: true, composed: true }));
}

test.each([
    { name: 'a tap', heldMs: 200, x: 109, end: 'pointerup', pressed: [112] },
    { name: 'a long press', heldMs: 1000, x: 100, end: 'pointerup', pressed: [] },
    { name: 'a long press that the browser ends', heldMs: 1000, x: 100, end: 'pointercancel', pressed: [] },
    { name: 'a finger that moves away', heldMs: 1500, x: 111, end: 'pointerup', pressed: [] },
    { name: 'a cancelled touch', heldMs: 200, x: 100, end: 'pointercancel', pressed: [] },
])('$name on a hotkey presses $pressed', ({ heldMs, x, end, pressed }) => {
    vi.useFakeTimers();
    const tip = MobileUI.query('#buttonTip');
    point('pointerdown', button('f1'));
    point('pointermove', button('f1'), x);
    vi.advanceTimersByTime(heldMs);
    // Once the tip is shown, it stays while the finger moves.
    if (heldMs === 1000) point('pointermove', button('f1'), x + 30);
    expect([keys, isShown(tip)]).toEqual([[], heldMs === 1000]);
    point(end, button('f1'), x);
    expect([keys, isShown(tip)]).toEqual([pressed, false]);

    // The browser may send a click after the touch, which must not press the key again.
    point('click', button('f1'));
    expect(keys).toEqual(pressed);
});

test('a mouse click acts at once, however long the mouse was down', () => {
    vi.useFakeTimers();
    point('pointerdown', button('f1'), 100, 'mouse');
    vi.advanceTimersByTime(1500);
    point('pointerup', button('f1'), 100, 'mouse');
    expect(keys).toEqual([]);
    point('click', button('f1'), 100, 'mouse');
    expect(keys).toEqual([112]);
});

test("a tap presses the button's key once, or runs what the player has bound to that key", async () => {
    // The timers stand still, so that the tap doesn't become a long press on a slow machine.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { left, top } = button('f2').getBoundingClientRect();
    const tap = async () => {
        await input.tap({ x: left + 8, y: top + 8 });
    };
    await tap();
    expect(keys).toEqual([KeyState.F2]);
    const process = vi.mocked(KeyShortcuts.process).mockClear().mockReturnValue(true);
    await tap();
    expect([keys, process.mock.calls]).toEqual([[KeyState.F2], [[KeyState.F2]]]);
});

test('no button works while a window waits for an answer', () => {
    Session.FreezeUI = true;
    button('f1').click();
    expect(keys).toEqual([]);
});

test('a button shows the next row of hotkeys; hiding the controls ends targeting but not following', () => {
    const rows = [listShownHotkeys()];
    for (let i = 0; i < 5; i++) {
        button('switchshorcut').click();
        rows.push(listShownHotkeys());
    }
    expect(rows.slice(0, 4)).toEqual(['F1F2F3F4F5F6F7F8F9', '123456789', 'QWERTYUIO', 'ASDFGHJKL']);
    expect(rows.slice(4)).toEqual(rows.slice(0, 2));

    expect(isShown(button('toggleAutoTarget'))).toBe(false);
    button('toggleTargeting').click();
    button('toggleAutoTarget').click();
    expect([Session.TouchTargeting, Session.AutoTargeting, isShown(button('toggleAutoTarget'))]).toEqual(
        Array(3).fill(true),
    );
    Session.autoFollow = true;
    button('toggleUI').click();
    expect([Session.TouchTargeting, Session.AutoTargeting, Session.autoFollow]).toEqual([false, false, true]);
    expect([listShownHotkeys(), isShown(button('toggleAutoTarget')), isShown(button('toggleUI'))]).toEqual([
        '',
        false,
        true,
    ]);
    button('toggleUI').click();
    expect(listShownHotkeys()).toBe(rows[0]);
});

test('the controls do not overlap and lie inside the screen', async () => {
    button('toggleTargeting').click();
    const hitTest = (element: HTMLElement) => {
        const { left, top, width, height } = element.getBoundingClientRect();
        return MobileUI.getRoot()?.elementFromPoint(left + width / 2, top + height / 2);
    };
    const buttons = [...(MobileUI.getRoot()?.querySelectorAll<HTMLElement>('button') ?? [])].filter(isShown);
    expect(buttons).toContain(button('toggleTargeting'));
    for (const element of buttons) expect(hitTest(element)).toBe(element);
    // Between the controls the map gets the touches.
    expect(document.elementFromPoint(innerWidth / 2, innerHeight / 3)).not.toBe(MobileUI._host);
});

test('the status icons are hidden and shown by their button', () => {
    StatusIcons.append();
    const isOn = () => [StatusIcons.ui?.css('display') !== 'none', button('toggleStatus').matches('.active')];
    expect(isOn()).toEqual([true, true]);
    button('toggleStatus').click();
    expect(isOn()).toEqual([false, false]);
    button('toggleStatus').click();
    expect(isOn()).toEqual([true, true]);
});

describe('walking with the joystick', () => {
    const walks: unknown[] = [];
    let center = { x: 0, y: 0 };
    let player = new Entity();

    beforeEach(() => {
        walks.length = 0;
        const note = (request: object) => void walks.push(describeRequest(request));
        vi.spyOn(NetworkManager, 'sendPacket').mockImplementation(note);
        const cells = new Float32Array(40 * 40 * 5).fill(WalkGrid.TYPE.WALKABLE);
        WalkGrid.init({ width: 40, height: 40, cells });
        player = Object.assign(new Entity(), { GID: 1, objecttype: Entity.TYPE_PC });
        player.position[0] = player.position[1] = 10;
        EntityManager.add(player);
        Object.assign(Session, { Entity: player, Playing: true });
        const { left, top, width, height } = MobileUI.query('#joystickBase').getBoundingClientRect();
        center = { x: left + width / 2, y: top + height / 2 };
    });

    const push = async (x: number, y: number) => {
        await input.touch('touchStart', center);
        await input.touch('touchMove', { x: center.x + x, y: center.y + y });
    };
    const pushBriefly = async (x: number, y: number) => {
        await push(x, y);
        await input.touch('touchEnd');
        return walks.splice(0);
    };
    const goTo = (x: number, y: number) => ['REQUEST_MOVE', { dest: [x, y] }];

    test('its directions turn with the camera, and a wall stops it', async () => {
        Session.moveAction = 'attack' as never;
        expect(await pushBriefly(0, -30)).toEqual([goTo(10, 12)]);
        expect(Session.moveAction).toBeUndefined();
        Camera.direction = 2;
        expect(await pushBriefly(0, -30)).toEqual([goTo(12, 10)]);
        for (const y of [9, 10, 11]) WalkGrid.setCellType(11, y, 1);
        expect(await pushBriefly(0, -30)).toEqual([]);
    });

    test.each([
        { outcome: 'done', waitMs: 400, goals: [goTo(15, 10)] },
        { outcome: 'dropped', waitMs: 1200, goals: [] },
    ])(
        'what the other thumb has ordered meanwhile is $outcome if the first is lifted after $waitMs ms',
        async ({ waitMs, goals }) => {
            await push(0, -30);
            requestAfterWalk('attack' as never, [15, 10]);
            walks.length = 0;
            vi.spyOn(clock, 'now').mockReturnValue(clock.now() + waitMs);
            player.position[1] = 11;
            await expect.poll(() => walks.splice(0)).toEqual([goTo(10, 13)]);
            await input.touch('touchEnd');
            expect(walks).toEqual(goals);
        },
    );

    test('an attack that the joystick has ended goes on when it is soon released, unless the target is gone', async () => {
        vi.spyOn(clock, 'now').mockReturnValue(clock.now());
        const monster = Object.assign(new Entity(), { GID: 5, objecttype: Entity.TYPE_MOB });
        Object.assign(monster.position, [11, 10]);
        EntityManager.add(monster);
        const attack = ['REQUEST_ACT', { action: 7, targetGID: 5 }];
        for (const isGone of [false, true]) {
            await push(0, -30);
            attackAfterWalk(player, monster, SHORTEST_WALK);
            if (isGone) EntityManager.remove(5);
            expect(walks.splice(0)).toContainEqual(attack);
            await input.touch('touchEnd');
            if (isGone) expect(walks).not.toContainEqual(attack);
            else expect(walks).toContainEqual(attack);
        }
    });

    test('an old order is dropped at a wall too, where the joystick leads nowhere', async () => {
        for (const x of [9, 10, 11]) WalkGrid.setCellType(x, 11, 1);
        await push(0, -30);
        requestAfterWalk('attack' as never, [15, 10]);
        vi.spyOn(clock, 'now').mockReturnValue(clock.now() + 3000);
        await expect.poll(() => Session.moveAction).toBeUndefined();
    });

    test('a thumb that stays on it walks on after a dialog or a change of map, but not after the stay', async () => {
        const { classList } = MobileUI.query('#MobileUI');
        classList.add('npc-dialog-open');
        await push(0, -30);
        expect(walks).toEqual([]);
        classList.remove('npc-dialog-open');
        await expect.poll(() => walks.splice(0)).toEqual([goTo(10, 12)]);
        MobileUI.remove();
        player.position[1] = 20;
        await new Promise((resolve) => setTimeout(resolve, 100));
        expect(walks).toEqual([]);
        MobileUI.append();
        await expect.poll(() => walks.splice(0)).toEqual([goTo(10, 22)]);
        spans.stay.end();
        player.position[1] = 10;
        await input.touch('touchMove', { x: center.x, y: center.y - 25 });
        await new Promise((resolve) => setTimeout(resolve, 100));
        expect(walks).toEqual([]);
    });

    test('on a slow line the goal lies further ahead, and never comes back towards the player', async () => {
        Session.ping = { ...Session.ping, value: 320 };
        await push(0, -30);
        expect(walks.splice(0)).toEqual([goTo(10, 14)]);
        Session.ping.value = 10;
        player.position[1] = 11;
        player.walk.path.set([10, 10, 10, 14]);
        player.walk.total = 4;
        await new Promise((resolve) => setTimeout(resolve, 100));
        expect(walks).toEqual([]);
        // A blow ends the walk, so the nearer goal counts at once.
        player.walk.total = 0;
        await expect.poll(() => walks.splice(0)).toEqual([goTo(10, 13)]);
        // So it does when the other thumb has sent the character back.
        player.position[1] = 10;
        player.walk.path.set([10, 13, 10, 5]);
        player.walk.total = 4;
        await expect.poll(() => walks).toEqual([goTo(10, 12)]);
    });

    test('a goal that the player does not come nearer to is requested again, as after a refused walk', async () => {
        await push(0, -30);
        await expect.poll(() => walks).toEqual([goTo(10, 12), goTo(10, 12)]);
    });
});

test('the guide opens by itself once, and is shown alone while the overlay is hidden', () => {
    const guide = MobileUI.query('#guideWindow');
    const isOpen = () => guide.getClientRects().length > 0;
    MobileUI.onShortCut({ cmd: 'SHOW' });
    expect(isOpen()).toBe(false);
    MobileUIPreferences.guideNeverShow = false;
    expect([MobileUI.show(), isOpen()]).toEqual([true, true]);
    MobileUI.query('#guideNeverShow').click();
    expect(JSON.parse(localStorage.getItem('MobileUI') ?? '')).toMatchObject({ guideNeverShow: true });
    MobileUIPreferences.guideNeverShow = false;
    button('guideClose').click();
    expect([isOpen(), MobileUI.show(), isOpen()]).toEqual([false, false, false]);

    Session.isTouchDevice = false;
    MobileUI.remove();
    MobileUI.append();
    expect(MobileUI.ui?.is(':visible')).toBe(false);
    openGuide();
    expect([isOpen(), isShown(button('toggleUI'))]).toEqual([true, false]);
    button('guideClose').click();
    expect(MobileUI.ui?.is(':visible')).toBe(false);
});
