import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { centerOf, input, setScreen, takeShot, useSampleGame } from '../../../tools/testing/useSampleGame';
import { Client } from '../../core/files/Client';
import { deepElementFromPoint } from '../drag/deepElementFromPoint';
import { GUIComponent } from '../window/GUIComponent';
import { UIManager } from '../window/UIManager';
import { attachResizeHandle } from './attachResizeHandle';
import { Frame, type FrameOptions } from './Frame';
import { createGameText, createMarkup, onGameLink } from './gameText';
import { HoverLabel } from './HoverLabel';
import { Pager } from './Pager';
import { showPicture } from './showPicture';
import { Tabs } from './Tabs';
import { TickBox } from './TickBox';

const MARKUP = `
<div class="ui-window">
    <ui-titlebar buttons="base mini close">Lantern</ui-titlebar>
    <div class="panel"><div class="ui-tabs"><button>Oil</button><button>Wicks</button></div><p>Wick</p></div>
    <ui-footer>
        <span class="lit"></span> Lit <span class="ui-spacer"></span>
        <ui-button class="previous" picture="btn_unpainted">Back</ui-button>
        <ui-button class="next" picture="btn_ok">OK</ui-button>
        <ui-grip></ui-grip>
    </ui-footer>
</div>`;
const DEFAULTS = { x: 100, y: 50, show: true, reduce: false, magnet_left: false };

class LanternWindow extends GUIComponent {
    readonly frame: Frame<typeof DEFAULTS>;
    readonly label = new HoverLabel(this);

    constructor(width: number, height: number, options: FrameOptions<typeof DEFAULTS>) {
        super('Lantern', `:host { width: ${width}px; height: ${height}px }`);
        this.frame = new Frame(this, { defaults: DEFAULTS, escape: true, ...options });
    }

    override render(): string {
        return MARKUP;
    }
}

function openLantern(width = 240, height = 120, options: FrameOptions<typeof DEFAULTS> = {}): LanternWindow {
    const lantern = UIManager.addComponent(new LanternWindow(width, height, options));
    lantern.append();
    return lantern;
}

const boxOf = ({ _host }: GUIComponent) => {
    const { left, top, width, height } = _host!.getBoundingClientRect();
    return [left, top, width, height].map(Math.round);
};

async function dragBy(element: Element, dx: number, dy: number): Promise<void> {
    const { x, y } = centerOf(element);
    await input.mouse('mouseMoved', x, y);
    await input.mouse('mousePressed', x, y);
    await input.mouse('mouseMoved', x + dx, y + dy);
    await new Promise(requestAnimationFrame);
    await input.mouse('mouseReleased', x + dx, y + dy);
}

useSampleGame();
afterEach(() => vi.restoreAllMocks());

test('position, folding and hiding are restored in the next run, even if the window was hidden at the end', async () => {
    const first = openLantern();
    await dragBy(first.query('.base'), 60, 60);
    await dragBy(first.query('.text'), -95, 30);
    first.append();
    await userEvent.click(first.query('.mini'));
    await userEvent.keyboard('{Escape}');
    window.dispatchEvent(new Event('pagehide'));
    first._host?.remove();

    const second = openLantern();
    expect(second.isShown).toBe(false);
    second.onShortCut?.({ cmd: 'TOGGLE' });
    expect([boxOf(second), second.magnet.LEFT]).toEqual([[0, 80, 240, 17], true]);
    await userEvent.click(second.query('.mini'));
    expect(boxOf(second)[3]).toBe(120);
});

test.each([
    ['hidden', (lantern: LanternWindow) => lantern.hide()],
    ['closed by its button', (lantern: LanternWindow) => lantern.query('.close').click()],
    ['put away', (lantern: LanternWindow) => lantern.frame.putAway()],
    ['hidden through its element', (lantern: LanternWindow) => lantern.ui?.hide()],
    ['removed', (lantern: LanternWindow) => lantern.remove()],
    ['removed with the map', () => UIManager.removeComponents()],
])('timers, questions and labels of a window end when the window is %s', (_way, close) => {
    for (const staysInPage of [true, false]) {
        const lantern = openLantern();
        lantern.staysInPage = staysInPage;
        lantern.show();
        const stopTimer = vi.fn();
        lantern.whileShown.add(stopTimer);
        const question = UIManager.showPromptBox('Refill?', 'ok', 'cancel', undefined, undefined, lantern);
        lantern.label.show(lantern.query('p'), 'Cotton');
        close(lantern);
        const isLabelled = lantern.query('.ui-label').style.display !== 'none';
        expect([lantern.isShown, question.isShown, isLabelled, stopTimer.mock.calls.length]).toEqual([
            false,
            false,
            false,
            1,
        ]);
        lantern.remove();
    }
});

test.each([true, false])('`show` opens a window and `hide` closes it (stays in the page: %s)', (staysInPage) => {
    const [lantern, other] = [openLantern(), new GUIComponent('Candle')];
    lantern.remove();
    lantern.staysInPage = staysInPage;
    lantern.frame.record.show = false;
    const heard: string[] = [];
    lantern.onAppend = () => void heard.push('appended');
    lantern.onShown(() => heard.push('shown'));
    lantern.onHidden(() => heard.push('hidden'));

    lantern.show();
    UIManager.addComponent(other).show();
    lantern.show();
    expect([heard, lantern.isShown]).toEqual([['appended', 'shown'], true]);
    expect(Number(lantern._host?.style.zIndex)).toBeGreaterThan(Number(other._host?.style.zIndex));
    lantern.hide();
    lantern.hide();
    expect([heard.splice(0).at(-1), lantern._host?.isConnected]).toEqual(['hidden', staysInPage]);
    lantern.show();
    expect(heard).toEqual(staysInPage ? ['shown'] : ['appended', 'shown']);
});

test('damaged settings and a refused save cause no error', () => {
    localStorage.setItem('Lantern', JSON.stringify({ _version: 1, x: 5000, y: 'low' }));
    const lantern = openLantern();
    expect(boxOf(lantern)).toEqual([1024 - 240, 0, 240, 120]);
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
        throw new Error('full');
    });
    lantern.remove();
    expect(warn).toHaveBeenCalledWith(expect.stringContaining('full'));
});

test('an Escape key closes only one window, and no hidden one', async () => {
    const lantern = openLantern(240, 120, { escape: 'consume' });
    const later = vi.fn();
    window.addEventListener('keydown', later);
    await userEvent.keyboard('{Escape}');
    expect([lantern.isShown, later.mock.calls.length]).toEqual([false, 0]);
    await userEvent.keyboard('{Escape}');
    window.removeEventListener('keydown', later);
    expect([lantern.isShown, later.mock.calls.length]).toEqual([false, 1]);
});

test.each([
    [360, 640, true],
    [640, 360, true],
    [640, 360, false],
])('at %i x %i every control of a large window can be reached (movable: %s)', async (width, height, isMovable) => {
    const lantern = openLantern(720, 540, isMovable ? {} : { handle: false });
    await setScreen(width, height);
    for (const control of lantern.queryAll('button, ui-button')) {
        const { x, y } = centerOf(control);
        expect(deepElementFromPoint(x, y)).toBe(control);
    }
    await takeShot(`kit-${width}`);
    await setScreen(1024, 700);
    expect(boxOf(lantern).slice(2)).toEqual([720, 540]);
});

test.each([
    ['all of it', () => 0],
    ['a part of its close button', ({ bottom }: DOMRect) => bottom - 3],
])('opening a window again uncovers it, and closes it only if nothing lay over %s before', (_, findTop) => {
    const lantern = openLantern();
    const top = findTop(lantern.query('.close').getBoundingClientRect());
    const bag = UIManager.addComponent(new GUIComponent('Bag', `:host { inset: ${top}px 0 0 }`));
    bag.show();
    const pressBag = () => bag._host!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    const pressKey = () => document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }));
    const isInFront = () => document.elementFromPoint(150, 100) === lantern._host;
    const steps = [
        [pressKey, true],
        [pressKey, false],
        [pressKey, true],
        // The press itself covers the lantern.
        [pressBag, false],
        [pressKey, true],
        [() => [pressBag(), pressBag()], true],
    ] as const;
    const seen = steps.map(([press]) => {
        press();
        lantern.frame.toggle();
        return isInFront();
    });
    expect(seen).toEqual(steps.map(([, isSeen]) => isSeen));
});

test('a window that is drawn smaller can be dragged, labelled and resized in its own pixels', async () => {
    await setScreen(360, 640);
    const lantern = openLantern(720, 200);
    await dragBy(lantern.query('.text'), 0, 485);
    expect([boxOf(lantern), lantern.magnet.BOTTOM]).toEqual([[0, 540, 360, 100], true]);
    await dragBy(lantern.query('.text'), 0, -440);

    const wick = lantern.query('p');
    lantern.label.show(wick, 'A wick', { dx: 40, dy: -10 });
    const [label, target] = [lantern.query('.overlay'), wick].map((element) => element.getBoundingClientRect());
    expect([label.left - target.left, label.top - target.top].map(Math.round)).toEqual([20, -5]);

    const sizes = [4];
    attachResizeHandle(lantern, '.extend', {
        rows: { min: 2, max: 9 },
        getSize: () => ({ rows: sizes.at(-1) }),
        apply: ({ rows }) => sizes.push(rows),
    });
    const grip = centerOf(lantern.query('.extend'));
    const moveBy = (dy: number) => input.touch('touchMove', { x: grip.x, y: grip.y + dy });
    await input.touch('touchStart', grip);
    await moveBy(15);
    await input.touch('touchEnd');
    expect(sizes).toEqual([4]);
    await input.touch('touchStart', grip);
    await moveBy(40);
    await expect.poll(() => sizes).toEqual([4, 6]);
    await moveBy(400);
    await expect.poll(() => sizes).toEqual([4, 6, 9]);
    lantern.remove();
    await moveBy(0);
    await input.touch('touchEnd');
    expect(sizes).toEqual([4, 6, 9]);
});

test('a window that becomes larger than the screen shrinks by itself', async () => {
    const lantern = openLantern();
    lantern.ui?.css({ height: 1400 });
    await expect.poll(() => boxOf(lantern)).toEqual([100, 0, 120, 700]);
});

test('tabs, tick box and pager report each press once', async () => {
    const lantern = openLantern();
    const told: unknown[] = [];
    const tell = (value: unknown) => told.push(value);
    const tabs = lantern.queryAll('.ui-tabs button');
    new Tabs(tabs, { selected: 9, onSelect: tell });
    new TickBox(lantern.query('.lit'), { onChange: tell });
    const [previous, next] = lantern.queryAll('ui-button');
    const pager = new Pager({ pageSize: 2, previous, next, onPage: () => tell(pager.slice([...'abc']).join('')) });
    pager.setCount(3);
    expect(tabs[1].className).toBe('selected');
    await takeShot('kit', lantern);
    for (const control of [tabs[0], lantern.query('.lit'), previous, next, next]) await dragBy(control, 0, 0);
    pager.setCount(2);
    expect(told).toEqual(['ab', 0, true, 'c', 'ab']);
});

test("another tab's content is shown from its start", () => {
    const lantern = openLantern();
    const list = lantern.query('.panel');
    list.style.cssText = 'flex: none; height: 50px; overflow: auto';
    const panes = [0, 1].map(() => list.appendChild(document.createElement('p')));
    for (const pane of panes) pane.style.height = '400px';
    const tabs = new Tabs(lantern.queryAll('.ui-tabs button'), { panes });
    list.scrollTop = 120;
    tabs.select(0);
    expect(list.scrollTop).toBe(120);
    tabs.select(1);
    expect(list.scrollTop).toBe(0);
});

test('the newest picture wins, and a missing one removes the older one', () => {
    const answers: [(address: never) => void, (error: never) => void][] = [];
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onload, onerror) => void answers.push([onload!, onerror!]));
    const slot = document.createElement('div');
    showPicture(slot, 'slow.bmp');
    showPicture(slot, 'quick.bmp');
    answers[1][0]('quick' as never);
    answers[0][0]('slow' as never);
    expect(slot.style.backgroundImage).toBe('url("quick")');
    showPicture(slot, 'missing.bmp');
    answers[2][1]('missing' as never);
    expect(slot.style.backgroundImage).toBe('');
});

test('markup in a text stays text, and a click on a link reports its item', () => {
    const line = document.createElement('div');
    const links = '<ITEM><img><INFO>501x</INFO></ITEM><ITEM>-<INFO>x</INFO></ITEM><NAVI>inn<INFO>"a",1</INFO></NAVI>';
    line.append(createGameText(`<img src=x>${links}`, { links: 'dialog' }), createMarkup('<img src=x>&lt;<b>!</b>'));
    const told: unknown[] = [];
    onGameLink(line, { item: (itemId) => told.push(itemId), navigation: (...link) => told.push(link) });
    for (const link of line.querySelectorAll('span')) link.click();
    expect([line.textContent, line.querySelector('img')]).toEqual(['<img src=x><img>-inn<!', null]);
    expect(told).toEqual([501, ['"a",1', 'inn']]);
});
