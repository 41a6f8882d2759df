import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { centerOf, input, setScreen, takeShot } from '../../../tools/testing/useSampleGame';
import { preventUnseenFlings } from '../../controls/touch/preventUnseenFlings';
import { Client } from '../../core/files/Client';
import { StatusParameter } from '../../db/tables/world/StatusParameter';
import { stats } from '../../player/status/stats';
import { Frame } from '../../ui/kit/Frame';
import { isPressCover } from '../../ui/window/coverLastPress';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { noteUnseenClosing } from '../../ui/window/unseenClosing';
import { WindowLinks } from '../../ui/window/WindowLinks';
import type { PhoneLook } from '../../ui/window/windowTypes';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { WorldMap } from '../../windows/navigation/WorldMap/WorldMap';
import { SkillListV2 } from '../../windows/skills/SkillList/SkillList';
import { WinStats } from '../../windows/status/WinStats/WinStats';
import { installSheet } from '../kit/installSheet';
import pageStyles from '../shell/page.css?raw';
import { installReferenceLayer } from './installReferenceLayer';
import { restyleWindowRoot } from './restyleWindowRoot';
import { enableSwipeScroll, installPanelSwipes, makeSwipeSurface } from './swipeScroll';

const nextFrame = () => new Promise(requestAnimationFrame);
const bodyClasses = () => expect.poll(() => [...document.body.classList].filter((name) => name.startsWith('hvl-')));

function showWindow(name: string, look: PhoneLook, styles = ':host { width: 200px; height: 150px; }') {
    const shown = new GUIComponent(name, styles, look);
    shown.render = () => `<div class="ui-window"><ui-titlebar buttons="base mini close">${name}</ui-titlebar></div>`;
    shown.staysInPage = true;
    const frame = new Frame(shown);
    UIManager.addComponent(shown).append();
    return Object.assign(shown, { frame });
}

function showInventory(styles: string) {
    const inventory = showWindow('Bag', { form: 'own' }, styles);
    inventory._host!.toggleAttribute('data-hvl-inventory', true);
    installReferenceLayer();
    return inventory;
}

/** Adds a list of buttons to the page, and records which are pressed. */
function addList(width = 200) {
    const list = document.createElement('section');
    list.style.cssText = 'position: fixed; left: 0; top: 0; width: 200px; height: 300px; overflow: auto';
    list.innerHTML = `<button style="display: block; width: ${width}px; height: 50px">Row</button>`.repeat(40);
    const pressed = vi.fn();
    list.addEventListener('click', pressed);
    document.body.append(list);
    return { list, pressed };
}

/** Moves a finger from (100, 200) through points and lifts it. The test sets the times, however slow the machine is. */
async function swipe(restMs: number, ...points: [x: number, y: number][]) {
    const time = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(0);
    await input.touch('touchStart', { x: 100, y: 200 });
    for (const [i, [x, y]] of points.entries()) {
        time.mockReturnValue((i + 1) * 10);
        await input.touch('touchMove', { x, y });
    }
    time.mockReturnValue(points.length * 10 + restMs);
    await input.touch('touchEnd');
    time.mockRestore();
}

beforeAll(async () => {
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    await setScreen(360, 640);
    WindowLinks.phoneLayer = { restyleWindowRoot, applyTouchScroll: enableSwipeScroll };
});

beforeAll(preventUnseenFlings);

afterEach(async () => {
    await input.liftFingers();
    UIManager.removeComponents();
    for (const list of document.querySelectorAll('section')) list.remove();
});

test('a finger drags a list of buttons without pressing one, and a tap presses', async () => {
    const { list, pressed } = addList();
    enableSwipeScroll(list);
    await swipe(200, [100, 160], [100, 120]);
    await nextFrame();
    expect([Math.round(list.scrollTop), list.matches('.is-dragging'), pressed.mock.calls]).toEqual([80, false, []]);
    await input.tap({ x: 100, y: 200 });
    await expect.poll(() => pressed).toHaveBeenCalledOnce();
});

test('a list follows one finger beside a thumb that rests elsewhere, and no other finger meanwhile', async () => {
    const { list } = addList();
    enableSwipeScroll(list);
    await input.touch('touchStart', { x: 300, y: 20, id: 1 });
    await input.touch('touchStart', { x: 100, y: 200, id: 2 });
    await input.touch('touchMove', { x: 100, y: 160, id: 2 });
    await input.touch('touchStart', { x: 150, y: 200, id: 3 });
    await input.touch('touchMove', { x: 150, y: 20, id: 3 });
    expect(Math.round(list.scrollTop)).toBe(40);
    await input.touch('touchMove', { x: 100, y: 120, id: 2 });
    expect(Math.round(list.scrollTop)).toBe(80);
});

test('a slider in a list follows the finger', async () => {
    const { list } = addList();
    list.innerHTML = '<input type="range" style="display: block; width: 200px; height: 40px; margin: 180px 0">';
    makeSwipeSurface(list);
    await swipe(0, [140, 200], [180, 200]);
    expect(Number(list.querySelector('input')?.value)).toBeGreaterThan(80);
});

test('a list coasts after a flick with a limited speed, and the next touch stops it', async () => {
    const { list } = addList();
    enableSwipeScroll(list);
    await swipe(10, [100, 160], [100, 100]);
    await expect.poll(() => list.matches('.is-dragging')).toBe(false);
    expect(list.scrollTop).toBeGreaterThan(700);
    expect(list.scrollTop).toBeLessThan(800);
    await swipe(10, [100, 160], [100, 100]);
    await input.touch('touchStart', { x: 100, y: 200 });
    const stoppedAt = list.scrollTop;
    await nextFrame();
    expect([list.scrollTop, list.matches('.is-dragging')]).toEqual([stoppedAt, false]);
});

test('the first movement decides in which direction a list scrolls that overflows both ways', async () => {
    const { list } = addList(600);
    enableSwipeScroll(list);
    await swipe(200, [60, 190], [50, 100]);
    expect([Math.round(list.scrollLeft), list.scrollTop]).toEqual([50, 0]);
});

test('a list does not scroll when the finger began on a button or drags an item', async () => {
    const { list } = addList();
    makeSwipeSurface(list);
    await swipe(200, [100, 120]);
    expect(list.scrollTop).toBe(0);
    const { list: bag } = addList();
    enableSwipeScroll(bag);
    window._OBJ_DRAG_ = { type: 'item', from: 'Inventory', data: { index: 3, count: 1 } };
    await swipe(200, [100, 120]);
    delete window._OBJ_DRAG_;
    expect(bag.scrollTop).toBe(0);
});

test('of two nested lists only the inner one scrolls, unless its content fits', async () => {
    const [{ list: outer }, { list: inner }] = [addList(), addList()];
    inner.style.position = 'static';
    outer.prepend(inner);
    for (const list of [outer, inner]) enableSwipeScroll(list);
    await swipe(200, [100, 160]);
    expect([Math.round(inner.scrollTop), outer.scrollTop]).toEqual([40, 0]);
    inner.replaceChildren();
    await swipe(200, [100, 160]);
    expect(Math.round(outer.scrollTop)).toBe(40);
});

test("a scrolling element can be dragged from its first touch on, except for the HUD's controls", async () => {
    installPanelSwipes();
    const { list } = addList();
    list.className = 'touch-floating';
    await swipe(0);
    expect(list.dataset.hvlSwipeReady).toBeUndefined();
    list.className = '';
    await swipe(200, [100, 160], [100, 120]);
    expect([list.dataset.hvlSwipeReady, list.scrollTop > 0]).toEqual(['true', true]);
});

test('classes of the body tell which panels are open, and one event closes them all', async () => {
    const party = showWindow('Party', { form: 'panel', badge: '<svg/>' });
    await bodyClasses().toEqual(['hvl-reference-panel-open']);
    party.hide();
    await bodyClasses().toEqual([]);
    party.show();
    WorldMap.show();
    await bodyClasses().toEqual(['hvl-reference-panel-open', 'hvl-worldmap-open']);
    expect(WorldMap.query('.close').getBoundingClientRect()).toMatchObject({
        right: 348,
        top: 56,
        width: 108,
        height: 44,
    });
    window.dispatchEvent(new Event('hvl-close-reference-panels'));
    await bodyClasses().toEqual([]);
    expect(party.queryAll('.hvl-reference-badge')).toHaveLength(1);
});

test('the status window shows the stats, and only those can be raised that the points suffice for', async () => {
    const raised: number[] = [];
    WinStats.selectSpecificUIVersion(20_200_520);
    WinStats.show();
    WinStats.frame.setFolded(true);
    WinStats.onRequestUpdate = (statusId) => raised.push(statusId);
    const costs = { str3: 3, agi3: 8, vit3: 8, int3: 8, dex3: 8, luk3: 8 };
    stats.update({ ...costs, str: 12, str2: 2, agi: 3, atak: 40, atak2: 5, aspd: 250, statuspoint: 7 });
    await nextFrame();
    const rows = () => WinStats.queryAll('.hvl-native-status > *').map(({ textContent }) => textContent);
    expect(rows()).toEqual(expect.arrayContaining(['STR12 +2Cost 3+', 'AGI3Cost 8+', 'ATK40 + 5', 'ASPD175']));
    const buttons = WinStats.queryAll<HTMLButtonElement>('.hvl-native-stat button');
    expect(buttons.map(({ disabled }) => disabled)).toEqual([false, true, true, true, true, true]);
    await input.tap(centerOf(buttons[0]));
    await expect.poll(() => raised).toEqual([StatusParameter.STR]);
    await takeShot('restyled-status');
    stats.update({ statuspoint: 2 });
    await expect.poll(() => [rows()[0], buttons[0].disabled]).toEqual(['Status points: 2', true]);
});

test('the first press opens the status window above the equipment', () => {
    for (const window of [Equipment, WinStats]) window.selectSpecificUIVersion(20_200_520);
    Equipment.show();
    WinStats.toggle();
    const [status, equipment] = [WinStats, Equipment].map((window) => window.getUI()?._host);
    expect(status?.checkVisibility()).toBe(true);
    expect(Number(status?.style.zIndex)).toBeGreaterThan(Number(equipment?.style.zIndex));
});

test('pressing the mode that the skill list already shows changes nothing', async () => {
    SkillListV2.show();
    const tree = SkillListV2.query('.contentbig');
    await takeShot('restyled-skills');
    const [treeButton, listButton] = SkillListV2.queryAll('.hvl-skill-modes button');
    const hidden: unknown[] = [];
    for (const button of [treeButton, listButton, listButton, treeButton]) {
        await userEvent.click(button);
        hidden.push(tree.hidden);
        expect([treeButton, listButton].map(({ ariaPressed }) => ariaPressed)).toEqual(
            [!tree.hidden, tree.hidden].map(String),
        );
    }
    expect(hidden).toEqual([false, true, true, false]);
});

test('on an upright phone, the inventory and a window that takes its items never cover each other', async () => {
    installSheet(document, 'page-style', pageStyles);
    const mail = showWindow('Mail', { takesItems: true }, ':host { top: 170px; width: 300px; height: 340px; }');
    mail._host!.style.left = '200px'; // its own place, for which this screen has no room
    const inventory = showInventory(':host { top: var(--top, 72px) !important; width: 330px; height: 200px; }');
    const findGap = () => inventory._host!.getBoundingClientRect().top - mail._host!.getBoundingClientRect().bottom;
    await expect.poll(findGap).toBeGreaterThan(0);
    // The small window with some of the storage's items finds no room beside the other two, so it lies on the upper
    // one.
    const part = showWindow('StorageFilter_1', {}, ':host { top: 500px; width: 260px; height: 196px; }');
    expect(part._host!.getBoundingClientRect().bottom).toBeLessThan(mail._host!.getBoundingClientRect().bottom);
    inventory.hide();
    await expect.poll(() => mail._host!.getBoundingClientRect()).toMatchObject({ top: 170, right: 360 });
});

test.each([
    { closer: 'the player', note: () => {}, isCovered: false },
    { closer: 'somebody else', note: noteUnseenClosing, isCovered: true },
])(
    'when $closer closes a trade, the place that the inventory leaves is covered for a moment: $isCovered',
    async (row) => {
        installSheet(document, 'page-style', pageStyles);
        vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
        onTestFinished(() => void vi.runAllTimers().useRealTimers());
        const trade = showWindow('Deal', { takesItems: true });
        const inventory = showInventory(':host { top: var(--top, 72px) !important; width: 330px; height: 200px; }');
        const getPlace = () => inventory._host!.getBoundingClientRect();
        await expect.poll(() => getPlace().top).toBeGreaterThan(300);
        const { left, bottom } = getPlace();
        row.note(trade);
        trade.hide();
        await expect.poll(() => getPlace().top).toBe(72);
        expect(isPressCover(document.elementFromPoint(left + 1, bottom - 1))).toBe(row.isCovered);
    },
);

test('on a wide screen, only a window that would lie on the inventory moves aside', async () => {
    installSheet(document, 'page-style', pageStyles);
    const sizes = ':host { left: 500px; width: 390px; height: 300px; }';
    const storage = showWindow('Chest', { takesItems: true }, sizes);
    const equipment = showWindow('Wardrobe', { form: 'panel', takesItems: true });
    showInventory(':host { right: 8px; width: var(--width, 680px) !important; height: 200px; }');
    const boxes = () =>
        [storage, equipment].map((window) => {
            const { left, width } = window._host!.getBoundingClientRect();
            return [left, width].map(Math.round);
        });
    for (const [screen, places] of [
        [
            [1920, 1080],
            [
                [500, 390],
                [77, 1000],
            ],
        ],
        [
            [1280, 800],
            [
                [0, 390],
                [4, 714],
            ],
        ],
        [
            [1920, 1080],
            [
                [500, 390],
                [77, 1000],
            ],
        ],
    ] as const) {
        await setScreen(screen[0], screen[1]);
        await expect.poll(boxes).toEqual(places);
    }
    await setScreen(360, 640);
});

test("a window's controls already have the phone's size when the window is built", () => {
    const shop = new GUIComponent('NpcStore', '.titlebar { height: 17px; }');
    shop.render = () => '<div class="ui-window"><ui-titlebar>Goods</ui-titlebar></div>';
    let measured = 0;
    shop.init = () => {
        measured = shop.query('.titlebar').offsetHeight;
    };
    UIManager.addComponent(shop).append();
    expect(measured).toBe(36);
});

test('a list window is limited in size and moves back onto the screen', async () => {
    const list = showWindow('StatusV9', { form: 'list' }, ':host { width: 400px; height: 200px; }');
    Object.assign(list._host!.style, { left: '250px', top: '-80px' });
    const edges = () => {
        const { right, top, width } = list._host!.getBoundingClientRect();
        return [right, top, width].map(Math.round);
    };
    await expect.poll(edges).toEqual([348, 12, 310]);
});
