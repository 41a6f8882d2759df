import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { centerOf, input, setScreen } from '../../../tools/testing/useSampleGame';
import { MapControl } from '../../controls/map/MapControl';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../db/lookups/items/itemInfo';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { EntityManager } from '../../entities/EntityManager';
import { bag } from '../../player/belongings/bag';
import { itemRequests } from '../../player/belongings/itemRequests';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { chatLog } from '../../player/chat/chatLog';
import { ChatType } from '../../player/chat/lineKinds';
import { cooldowns } from '../../player/skills/cooldowns';
import { playerSkills } from '../../player/skills/skillBooks';
import { createButton } from '../../ui/kit/createElement';
import { DOUBLE_TAP } from '../../ui/kit/onSinglePress';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { ItemInfo } from '../../windows/items/ItemInfo/ItemInfo';
import { NpcBox } from '../../windows/npcs/NpcBox';
import { SkillList } from '../../windows/skills/SkillList/SkillList';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { closeMobileChat, openMobileChat } from '../chat/mobileChat';
import { installReferenceInventory } from '../inventory/installReferenceInventory';
import { loadIcon } from '../kit/showIcon';
import { restyleWindowRoot } from '../restyle/restyleWindowRoot';
import { enableSwipeScroll } from '../restyle/swipeScroll';
import { editHud } from '../slots/editHud';
import { assignTouchSlot, openSkillPicker } from '../slots/slotPickers';
import { touchSlotStorageKey } from '../slots/TouchSlotModel';
import { TouchSlots } from '../slots/TouchSlots';
import { coverSecondPress } from './coverSecondPress';
import { Hud } from './Hud';
import { installOnlineTouchControls } from './installOnlineTouchControls';

const stay = useHandlers([]);
let characterId = 900_000;
let used: number[];

const find = (selector: string) => MobileUI.query(selector);
const slot = (kind: string, index = 0) => find(`.touch-${kind}[data-slot="${index}"]`);
const button = (text: string) => MobileUI.queryAll('button').find(({ textContent }) => textContent === text)!;
const toast = () => find('.touch-toast').textContent;
const give = (index: number, ITID: number, type: number, count?: number, more = {}) =>
    bag.addItem({ index, ITID, type, count, IsIdentified: true, location: 2, ...more });

async function swipe(from: Element, dx: number, dy: number): Promise<void> {
    const { x, y } = centerOf(from);
    await input.touch('touchStart', { x, y });
    for (const share of [0.5, 1]) await input.touch('touchMove', { x: x + dx * share, y: y + dy * share });
    await input.touch('touchEnd');
}

beforeAll(() => {
    WindowLinks.phoneLayer = { restyleWindowRoot, applyTouchScroll: enableSwipeScroll };
    installOnlineTouchControls();
    installReferenceInventory();
});

beforeEach(async () => {
    await setScreen(844, 390);
    // Waits for the `resize` event, which comes with the next frame. During a test it would end the moving of a
    // control.
    await new Promise(requestAnimationFrame);
    used = [];
    Object.assign(Session, { Playing: true, GID: ++characterId });
    Inventory.onUseItem = itemRequests.equip = (index: number) => used.push(index) > 0;
    Inventory.append();
    Inventory.hide();
    MobileUI.append();
});

afterEach(() => {
    vi.restoreAllMocks();
});

test('a second finger casts a skill, at the highest level still known, and not during a cooldown', async () => {
    const casts: number[] = [];
    playerSkills.onUse = (_: number, level: number) => void casts.push(level);
    playerSkills.setSkills([{ SKID: 28, type: 4, level: 3, spcost: 1, attackRange: 1, upgradable: 0 }]);
    assignTouchSlot('skills', 0, { id: 28, level: 5 });
    expect(slot('skills').querySelector('.slot-count')?.textContent).toBe('Lv.3');

    const thumb = centerOf(find('#joystickBase'));
    // Without real timers this is a tap, not a hold, however slow the machine is.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    await input.touch('touchStart', thumb);
    await input.touch('touchStart', thumb, centerOf(slot('skills')));
    await input.touch('touchEnd');
    vi.useRealTimers();
    await expect.poll(() => casts).toEqual([3]);

    cooldowns.start(600_000);
    slot('skills').click();
    expect(casts).toEqual([3]);
    await expect.poll(() => slot('skills').querySelector('.slot-cooldown')?.checkVisibility()).toBe(true);
});

test('slots follow the bag and the skills, and controls are blocked while a dialog of the game is open', async () => {
    const count = (kind: string) => slot(kind).querySelector('.slot-count')?.textContent;
    const isHeld = () => find('#MobileUI').matches('.npc-dialog-open');
    const bolt = { SKID: 28, type: 4, level: 3, spcost: 1, attackRange: 1, upgradable: 0 };
    playerSkills.setSkills([bolt]);
    give(2, 501, ItemTypes.HEALING, 5);
    assignTouchSlot('skills', 0, { id: 28, level: 5 });
    assignTouchSlot('items', 0, { id: 501 });
    bag.removeItem(2, 2);
    playerSkills.updateSkill({ ...bolt, level: 4 });
    await expect.poll(() => [count('skills'), count('items')]).toEqual(['Lv.4', '×3']);

    const box = UIManager.showMessageBox('Lantern', 'ok');
    expect(isHeld()).toBe(true);
    box.remove();
    expect(isHeld()).toBe(false);
    NpcBox.append();
    NpcBox.remove();
    // The controls stay blocked for a moment, so that the tap that has closed the dialog does nothing else.
    expect(isHeld()).toBe(true);
    await expect.poll(isHeld).toBe(false);

    slot('skills', 1).click();
    expect(Hud.dialogs.isOpen).toBe(true);
    SkillList.frame.close();
    expect(Hud.dialogs.isOpen).toBe(false);
});

test('a sideways swipe over the item slots turns the page and uses no item', async () => {
    give(2, 501, ItemTypes.HEALING, 5);
    assignTouchSlot('items', 3, { id: 501 });
    await swipe(slot('items', 3), -40, 40);
    await swipe(slot('items', 3), 40, 0);
    expect(TouchSlots.model.itemPage).toBe(1);
    await swipe(slot('items', 3), -40, 0);
    await expect.poll(() => find('.hvl-item-page').textContent).toBe('Items 2 / 3 · Swipe');
    expect([used, Hud.dialogs.isOpen]).toEqual([[], false]);
});

test('arrows that are not equipped yet can be equipped from a slot', () => {
    give(2, 1750, ItemTypes.AMMO, 50, { WearState: 32_768 });
    slot('items').click();
    find('.touch-item-choice').click();
    slot('items').click();
    expect(used).toEqual([2]);
});

test('errors and answers are shown above an open window, and talk stays in the chat', () => {
    const { ANSWER, BLUE, ERROR, PARTY, PUBLIC, SELF, TOLD } = ChatType;
    const told = (text: string, type: number) => {
        Hud.reset();
        chatLog.add(text, type);
        const isShown = find('.touch-toast').matches(':popover-open');
        return isShown ? toast() : undefined;
    };
    Inventory.show();
    expect(told('^ff0000Too <few> points', ERROR)).toBe('Too <few> points');
    expect(told('Posted', BLUE | ANSWER)).toBe('Posted');
    for (const type of [BLUE, PARTY, PUBLIC | SELF, ERROR | TOLD]) expect(told('Hello', type)).toBeUndefined();
    addChatMessage(55);
    const { x, y, width, height } = find('.touch-toast').getBoundingClientRect();
    // Hit tests don't find the toast, which takes no presses. So its place is checked.
    expect([width > 0, height > 0, x >= 0, y >= 0]).toEqual([true, true, true, true]);
    SkillTargetSelection.show();
    SkillTargetSelection.set({ SKID: 5, level: 1 }, SkillTargetSelection.TYPE.ENEMY);
    expect(toast()).toBe('Choose a target.');
    SkillTargetSelection.hide();
    expect(find('.touch-toast').matches(':popover-open')).toBe(false);
    openMobileChat();
    onTestFinished(closeMobileChat);
    expect(told('Read it there', ERROR)).toBeUndefined();
});

test("the skill's level stands beside the mouse while the player aims, and a finger has none", () => {
    for (const [x, isVisible] of [
        [-1, false],
        [200, true],
    ] as const) {
        Object.assign(MouseState.screen, { x, y: x });
        SkillTargetSelection.show();
        SkillTargetSelection.set({ SKID: 19, level: 5 }, SkillTargetSelection.TYPE.ENEMY);
        expect(SkillTargetSelection.query('.level').checkVisibility()).toBe(isVisible);
        SkillTargetSelection.hide();
    }
});

test.each([
    { name: 'dialog', open: () => Hud.openDialog('Lantern'), selector: '.touch-close' },
    { name: 'menu', open: () => find('#hvl-menu-toggle').click(), selector: '#hvl-main-menu button' },
    { name: 'tool bar', open: () => TouchSlots.mover.start('skills:0'), selector: '.touch-move-tools button' },
])('where the $name was pressed to close, the next press hits no control', async ({ open, selector }) => {
    // However slow the machine is, the place is still covered when it is looked at.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => {
        vi.runOnlyPendingTimers();
        vi.useRealTimers();
        Hud.reset();
    });
    open();
    const button = MobileUI.queryAll(selector).find((element) => element.checkVisibility())!;
    const { x, y } = centerOf(button);
    await input.tap({ x, y });
    await expect.poll(() => button.checkVisibility()).toBe(false);
    expect([MobileUI._host, document.body, document.documentElement]).not.toContain(document.elementFromPoint(x, y));
});

test('Done and Cancel never cover the control that is being moved', () => {
    const moved = () => find('.touch-moving').getBoundingClientRect();
    for (const y of [0, 1]) {
        TouchSlots.model.positions['skills:0'] = { x: 0.5, y };
        TouchSlots.save();
        TouchSlots.mover.start('skills:0');
        const tools = find('.touch-move-tools').getBoundingClientRect();
        expect(tools.top >= moved().bottom || tools.bottom <= moved().top).toBe(true);
        TouchSlots.mover.cancel();
    }
});

test('the target button goes through the monsters from near to far, then starts again', () => {
    find('#touch-change-target').click();
    expect([toast(), stay.texts]).toEqual(['No nearby monster targets.', []]);
    for (const [GID, x] of [
        [7, 25],
        [9, 23],
        [8, 17],
        [6, 39],
    ])
        stay.addUnit(GID, { PosDir: [x, 20, 0] });
    const corpse = stay.addUnit(5, { PosDir: [21, 20, 0] });
    corpse.action = corpse.ACTION.DIE;
    const next = () => {
        find('#touch-change-target').click();
        return EntityManager.getFocusEntity()?.GID;
    };
    expect([next(), next(), next(), next()]).toEqual([8, 9, 7, 8]);
});

test('the mount button puts a rented mount on, and takes it off again', () => {
    const press = () => find('#touch-mount').click();
    const unequip = vi.spyOn(itemRequests, 'unequip').mockReturnValue();
    press();
    expect(toast()).toBe('Rent a mount from Premium Mount first.');
    give(4, 62_017, ItemTypes.ARMOR);
    press();
    bag.equip(bag.find(4)!, 2);
    press();
    expect([used, unequip.mock.calls]).toEqual([[4], [[4]]]);
});

test('an item that opens a dialog is used once, and the dialog stands above the HUD', () => {
    give(2, 62_000, ItemTypes.USABLE, 5);
    for (let use = 0; use < 2; use++) Inventory.useItem(bag.carried.entries[0]);
    expect([used, Hud.command('@test')]).toEqual([[2], false]);
    NpcBox.append();
    const [hud, dialog] = [MobileUI, NpcBox].map(({ _host }) => Number(getComputedStyle(_host!).zIndex));
    expect(hud).toBeLessThan(dialog);
});

test('an item that has no use by itself says so when it is used', () => {
    for (const type of [ItemTypes.ETC, ItemTypes.PETEGG]) {
        Hud.message('');
        Inventory.useItem({ index: 2, ITID: 9001, type } as ItemEntry);
        expect([used, toast()]).toEqual([[], "This can't be used by itself."]);
    }
});

test('right after a dialog of the game, blocked controls keep touches from the map', () => {
    NpcBox.append();
    NpcBox.remove();
    expect(Hud.isHudBlocked()).toBe(true);
    const controls = [...MobileUI.queryAll('.touch-skills'), find('#joystickBase'), find('#attackButton')];
    const isLetThrough = (control: HTMLElement) => {
        const { x, y } = centerOf(control);
        return document.elementFromPoint(x, y) !== MobileUI._host || control.contains(Hud.root.elementFromPoint(x, y));
    };
    expect(controls.filter(isLetThrough).map(({ id, dataset }) => id || dataset.slot)).toEqual([]);
});

test('Escape closes a touch dialog before the game gets the key, unless a dialog of the game lies above it', () => {
    const reachesGame = () =>
        document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }));
    Hud.openDialog('Lantern');
    NpcBox.append();
    expect([reachesGame(), Hud.dialogs.isOpen]).toEqual([true, true]);
    NpcBox.remove();
    expect([reachesGame(), Hud.dialogs.isOpen]).toEqual([false, false]);
    expect(reachesGame()).toBe(true);
});

test('no key gets past a touch dialog, not even to what has the focus beneath it', async () => {
    const form = UIManager.addComponent(new GUIComponent('Form'));
    const [onKeyDown, onClick] = [vi.fn(), vi.fn()];
    Object.assign(form, { render: () => '<input><button>Send</button>', onKeyDown });
    form.append();
    onTestFinished(() => form.remove());
    const field = form.query<HTMLInputElement>('input');
    const send = form.query('button');
    send.addEventListener('click', onClick);
    field.focus();
    await userEvent.keyboard('a');
    Hud.openDialog('Lantern');
    await userEvent.keyboard('b');
    Hud.closeDialog();
    await userEvent.keyboard('c');
    Hud.openDialog('Lantern');
    send.focus();
    await userEvent.keyboard('{Enter} ');
    send.blur();
    await userEvent.keyboard('d{Escape}e');
    expect([field.value, onClick.mock.calls.length]).toEqual(['ac', 0]);
    expect(onKeyDown.mock.calls.map(([{ key }]) => key)).toEqual(['a', 'c', 'e']);
});

/**
 * Presses the place of a button that opens a dialog three times: to open it, as the second press of a double press, and
 * later. Returns whether the dialog was open after the second and after the third press.
 */
async function pressThrice(place: { x: number; y: number }, open: () => void): Promise<boolean[]> {
    // However slow the machine is, the second press comes in time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    await input.tap(place);
    open();
    await input.tap(place);
    const isOpenAfterSecond = Hud.dialogs.isOpen;
    vi.runAllTimers();
    await input.tap(place);
    return [isOpenAfterSecond, Hud.dialogs.isOpen];
}

test.each([
    { place: 'beside a touch dialog', findPoint: () => ({ x: 5, y: 200 }) },
    { place: 'on its close button', findPoint: () => centerOf(find('.touch-close')) },
])('a press $place closes it, but not the second press on the button that has opened it', async ({ findPoint }) => {
    Hud.openDialog('Lantern');
    const place = findPoint();
    Hud.closeDialog();
    expect(await pressThrice(place, () => Hud.openDialog('Lantern'))).toEqual([true, false]);
});

test.each([
    { next: 'dialog', open: () => void Hud.openDialog('Oil'), findPart: () => find('.touch-close') },
    {
        next: 'skill window',
        open: () => openSkillPicker(0),
        findPart: () => SkillList.query('[data-index="28"] .name'),
    },
])("the second press on a dialog's button reaches nothing in the $next that it has opened", async (row) => {
    playerSkills.setSkills([{ SKID: 28, type: 4, level: 3, spcost: 1, attackRange: 1, upgradable: 0 }]);
    row.open();
    const place = centerOf(row.findPart());
    Hud.closeDialog();
    const openFromDialog = () => {
        Hud.openDialog('Lantern');
        row.open();
    };
    expect(await pressThrice(place, openFromDialog)).toEqual([true, false]);
});

test('right after a menu entry over the joystick was tapped, a thumb there holds it, unless a window has opened over it', async () => {
    // However slow the machine is, the thumb comes in time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const joystick = find('#joystickContainer');
    const place = centerOf(joystick);
    const isHeldAfterTap = async () => {
        await input.tap(place);
        onTestFinished(coverSecondPress());
        await input.touch('touchStart', place);
        await input.touch('touchMove', { x: place.x + 30, y: place.y });
        await input.touch('touchMove', { x: place.x + 31, y: place.y });
        const isHeld = joystick.classList.contains('hvl-joystick-active');
        await input.touch('touchEnd');
        return isHeld;
    };
    const held = [await isHeldAfterTap()];
    const window = Object.assign(document.createElement('div'), { style: 'position: fixed; inset: 0; z-index: 60' });
    document.body.append(window);
    held.push(await isHeldAfterTap());
    window.remove();
    expect(held).toEqual([true, false]);
});

test('a touch dialog closes when its map ends, and one that opens before the next map waits for the HUD', () => {
    Hud.openDialog('Lantern');
    MobileUI.remove();
    expect(Hud.dialogs.isOpen).toBe(false);
    Session.GID = ++characterId;
    Hud.openDialog('Rewards');
    MobileUI.append();
    expect(find('.touch-dialog h2').textContent).toBe('Rewards');
});

test('a touch dialog that still waits for the HUD is dropped when its character leaves', () => {
    MobileUI.remove();
    Hud.openDialog('Rewards');
    spans.stay.end();
    MobileUI.append();
    expect(Hud.isBusy()).toBe(false);
});

test('a touch dialog lies above windows opened earlier and below later ones; the controls lie below all', () => {
    const [form, box] = ['Form', 'Box'].map((name) => UIManager.addComponent(new GUIComponent(name)));
    const listFromTop = () =>
        [MobileUI, form, box]
            .filter(({ _host }) => _host?.isConnected)
            .sort((one, other) => Number(other._host?.style.zIndex) - Number(one._host?.style.zIndex))
            .map(({ name }) => name);
    const steps = [() => form.append(), () => Hud.openDialog('Lantern'), () => box.append(), Hud.closeDialog];
    const orders = steps.map((step) => {
        step();
        return listFromTop();
    });
    expect(orders).toEqual([
        ['Form', 'MobileUI'],
        ['MobileUI', 'Form'],
        ['Box', 'MobileUI', 'Form'],
        ['Box', 'Form', 'MobileUI'],
    ]);
});

test('a moved control stops at the edge of the screen, and Cancel puts it back', async () => {
    const attack = find('#attackButton');
    const home = attack.getBoundingClientRect().toJSON();
    editHud();
    button('Move attack').click();
    await swipe(attack, 55, -100);
    await expect.poll(() => attack.getBoundingClientRect().right).toBeCloseTo(844, 0);
    button('Cancel').click();
    expect(attack.getBoundingClientRect().toJSON()).toEqual(home);
    expect(TouchSlots.model.positions).toEqual({});
});

test('when storage is full, each character keeps its slots until the app is closed', () => {
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
        throw new DOMException('full', 'QuotaExceededError');
    });
    assignTouchSlot('items', 0, { id: 501 });
    expect(toast()).toContain('Storage is full.');
    const idsOf = (GID: number) => {
        Session.GID = GID;
        TouchSlots.followSession();
        return slot('items').dataset.id;
    };
    expect([idsOf(1), idsOf(characterId)]).toEqual(['', '501']);
});

test('a damaged record and a missing icon leave a slot that works', async () => {
    const record = { skills: 7, layouts: 'x', itemPageVersion: 1, itemPages: [[{ id: 501 }], 3] };
    Session.GID = ++characterId;
    localStorage.setItem(touchSlotStorageKey(Session.ServerName, Session.GID)!, JSON.stringify(record));
    give(2, 501, ItemTypes.HEALING, 5);
    const info = getItemInfo(501);
    const { identifiedResourceName } = info;
    info.identifiedResourceName = 'lost';
    onTestFinished(() => {
        info.identifiedResourceName = identifiedResourceName;
    });
    TouchSlots.followSession();

    expect(await loadIcon('lost')).toBeUndefined();
    slot('items').click();
    expect([used, slot('items').querySelector('img')?.hidden]).toEqual([[2], true]);
});

test('dropping an item is checked again at every step, and is requested only once', async () => {
    const drops = vi.spyOn(MapControl, 'onRequestDropItem').mockReturnValue();
    const choose = () => {
        Hud.closeDialog();
        find('#touch-inventory-button').click();
        find('.touch-item-choice').click();
    };
    const status = () => find('.touch-dialog [role="status"]').textContent;
    give(2, 909, ItemTypes.ETC, 5);
    choose();
    await Promise.resolve();
    for (const value of ['', '0', '2.5', '6']) {
        Object.assign(find('.touch-dialog input'), { value });
        button('Review drop').click();
        expect(status()).toBe('Enter a whole quantity within the amount you carry.');
    }
    bag.removeItem(2, 5);
    give(2, 909, ItemTypes.ETC, 5);
    button('Max and Drop').click();
    expect(status()).toBe('Your inventory changed. Choose the item again.');

    choose();
    give(2, 909, ItemTypes.ETC, 2);
    const drop = button('Max and Drop');
    drop.click();
    drop.click();
    expect(drops.mock.calls).toEqual([[2, 7]]);
});

test('a slow second tap on an item drops nothing, although "Max and Drop" has appeared there', async () => {
    const drops = vi.spyOn(MapControl, 'onRequestDropItem').mockReturnValue();
    give(2, 1201, ItemTypes.WEAPON);
    // However slow the machine is, the cover stays for exactly this time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const choose = async () => {
        find('#touch-inventory-button').click();
        find('.touch-item-choice').click();
        // The second tap comes too late for a double tap, also by the browser's count.
        const endsAt = performance.now() + 2 * DOUBLE_TAP.ms;
        while (performance.now() < endsAt) await new Promise(requestAnimationFrame);
    };
    await choose();
    const place = centerOf(button('Max and Drop'));
    const counts = [];
    for (const pauseMs of [500, 800]) {
        Hud.closeDialog();
        await input.tap(place);
        await choose();
        vi.advanceTimersByTime(pauseMs);
        await input.tap(place);
        counts.push(drops.mock.calls.length);
    }
    expect(counts).toEqual([0, 1]);
});

test.each([
    [2, '.hvl-panel-footer'],
    [3, '.hvl-panel-body'],
])('a panel with %i buttons has them in %s', async (length, part) => {
    Hud.openDialog('Test').append(...Array.from({ length }, () => createButton('Go', () => {})));
    await expect.poll(() => MobileUI.queryAll(`${part} > button`).length).toBe(length);
});

test('changes of map add no elements, and drawing the slots without a change writes nothing', async () => {
    give(2, 501, ItemTypes.HEALING, 5);
    assignTouchSlot('items', 0, { id: 501 });
    await expect.poll(() => slot('items').querySelector('img')?.hidden).toBe(false);
    const count = MobileUI.queryAll('*').length;
    const watch = new MutationObserver(() => {});
    for (const group of ['#touch-items', '#touch-skills']) {
        watch.observe(find(group), { subtree: true, attributes: true, childList: true });
    }
    for (let change = 0; change < 50; change++) {
        MobileUI.remove();
        MobileUI.append();
    }
    expect([MobileUI.queryAll('*').length, watch.takeRecords().length]).toEqual([count, 0]);
});

test("on a phone held sideways, a tapped item's details stand beside the inventory, also after a turn", async () => {
    const isBeside = () => {
        const { right } = ItemInfo.query('.container').getBoundingClientRect();
        return right > 0 && right < Inventory.query('.ui-window').getBoundingClientRect().left;
    };
    give(2, 501, ItemTypes.HEALING, 5);
    await setScreen(390, 844);
    Inventory.show();
    Inventory.query('[data-tab="item"]').click();
    Inventory.query('.content .item').click();
    await setScreen(844, 390);
    await expect.poll(isBeside).toBe(true);
    ItemInfo.remove();
    Inventory.query('.content .item').click();
    expect(isBeside()).toBe(true);
});

test('on a small phone held sideways, the inventory keeps its height for items when one is chosen', async () => {
    await setScreen(640, 360);
    for (let index = 2; index < 12; index++) give(index, 1201, ItemTypes.WEAPON);
    Inventory.show();
    Inventory.query('[data-tab="equip"]').click();
    const { offsetHeight } = Inventory.query('.scroll-host');
    Inventory.query('.content .item').click();
    expect(Inventory.query('.scroll-host').offsetHeight).toBe(offsetHeight);
});

test('the inventory fills its rows with empty cells, searches, and forgets a selected item that is gone', async () => {
    const shown = (selector: string) => Inventory.queryAll(`.content ${selector}:not([hidden])`).length;
    give(2, 1201, ItemTypes.WEAPON);
    give(3, 2101, ItemTypes.ARMOR);
    Inventory.show();
    Inventory.query('[data-tab="equip"]').click();
    expect([shown('.item'), shown('.hvl-inventory-placeholder')]).toEqual([2, 19]);
    // Beside another window, the inventory is narrower and has fewer columns.
    const { style } = Inventory.getUI()!._host!;
    style.setProperty('--width', '300px');
    style.setProperty('--grid-columns', '5');
    await expect.poll(() => shown('.hvl-inventory-placeholder')).toBe(13);
    for (const name of ['--width', '--grid-columns']) style.removeProperty(name);
    await expect.poll(() => shown('.hvl-inventory-placeholder')).toBe(19);

    const [knife, shield] = Inventory.queryAll('.content .item');
    const search = Inventory.query<HTMLInputElement>('.hvl-inventory-search');
    search.value = ` ${knife.ariaLabel?.slice(1, 5).toUpperCase()}`;
    search.dispatchEvent(new Event('input'));
    expect([shown('.item'), shown('.hvl-inventory-placeholder')]).toEqual([1, 20]);

    shield.click();
    knife.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
    expect(used).toEqual([]);
    const equip = Inventory.query('[aria-label="Use / Equip"]');
    equip.click();
    expect(used).toEqual([2]);
    bag.removeItem(2, 1);
    await expect.poll(() => equip.hidden).toBe(true);

    Inventory.query('.hvl-inventory-find').click();
    search.value = 'knife';
    spans.stay.end();
    expect([search.hidden, search.value], "the next character's items are not filtered").toEqual([true, '']);
});
