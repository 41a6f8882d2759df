import { afterAll, beforeAll, expect, test } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { input, setScreen, takeShot } from '../../../tools/testing/useSampleGame';
import { getScale } from '../../ui/kit/withinReach';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { pressBack } from '../../ui/window/keyRouting';
import { UIManager } from '../../ui/window/UIManager';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { PartyHelper } from '../../windows/social/PartyHelper/PartyHelper';
import { restyleWindowRoot } from './restyleWindowRoot';
import { enableSwipeScroll } from './swipeScroll';

// Opens every window of the game on a phone. The windows are found by their files. Those with the form 'own' or 'hud'
// are left out: the phone layer lays them out, and has other tests for them.

import.meta.glob(['../../windows/**/*.ts', '!../../windows/**/*.test.ts'], { eager: true });
useHandlers([]);

/** A long time limit, since the first of the tests builds some hundred windows. */
const BUSY_MACHINE_MS = 180_000;
const LEAST_TEXT_PX = 11;
const LEAST_CONTROL_PX = 32;
/** The allowed difference, since some sizes come out a fraction of a pixel smaller. */
const SLACK_PX = 0.5;
const CONTROLS = 'button, ui-button, select, textarea, input:not([disabled])';
/** Controls that may be small: the corner that resizes a window, an icon without a function, and a slider's line. */
const NO_TARGETS = '.ui-grip, .base, [type="range"]';
/** This layout is left out: its tabs are painted in a single picture, and today's servers don't use it. */
const OLDEST_INVENTORY = 'InventoryV0';
/** Windows that "Back" doesn't close, because that would end or lose something. The server closes the last two. */
const STAY_OPEN = ['ChatRoom', 'ShortCut', 'Trade', 'VendingShop', 'Bank', 'Storage'];

const isSeen = (element: Element) => element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
const describe = (element: Element) => `${element.localName}.${element.className} "${element.textContent?.trim()}"`;

function findSmallTexts({ _host: host, _container: container }: GUIComponent): string[] {
    const texts = document.createTreeWalker(container!, NodeFilter.SHOW_TEXT);
    const small = new Set<Element>();
    while (texts.nextNode()) {
        const { parentElement: element } = texts.currentNode;
        if (!element || !texts.currentNode.textContent?.trim() || !isSeen(element)) continue;
        const { fontSize, color } = getComputedStyle(element);
        // If a button's picture contains its text, the text itself is transparent and may be small.
        if (color === 'rgba(0, 0, 0, 0)') continue;
        if (Number.parseFloat(fontSize) * getScale(host!) < LEAST_TEXT_PX - SLACK_PX) small.add(element);
    }
    return [...small].map((element) => `small text ${describe(element)}`);
}

/** The size of the area that takes presses, with a check box's label and the invisible rim around a picture. */
function measureTarget(control: HTMLElement): number {
    const target = (control.matches('[type="checkbox"], [type="radio"]') && control.closest('label')) || control;
    const { width, height } = target.getBoundingClientRect();
    const { content, position, top } = getComputedStyle(target, '::after');
    const rim = content !== 'none' && position === 'absolute' ? Math.max(0, -2 * Number.parseFloat(top) || 0) : 0;
    return Math.min(width, height + rim, width + rim);
}

function findBadControls(window: GUIComponent): string[] {
    return window.queryAll(CONTROLS).flatMap((control) => {
        const { left, top, right, bottom } = control.getBoundingClientRect();
        if (!isSeen(control) || right <= left || control.matches(NO_TARGETS)) return [];
        if (measureTarget(control) < LEAST_CONTROL_PX - SLACK_PX) return `small ${describe(control)}`;
        const isInList = control.closest('.ui-scroll, .hvl-swipe-surface');
        const isOff = left < -1 || top < -1 || right > innerWidth + 1 || bottom > innerHeight + 1;
        return isOff && !isInList ? `off the screen ${describe(control)}` : [];
    });
}

async function survey(window: GUIComponent, size: string): Promise<string[]> {
    window.append();
    window.ui?.show();
    await new Promise(requestAnimationFrame);
    await takeShot(`${window.name}-${size}`);
    const faults = window._host?.offsetWidth ? [...findSmallTexts(window), ...findBadControls(window)] : [];
    window.remove();
    return faults.map((fault) => `${window.name}: ${fault}`);
}

beforeAll(async () => {
    await input.actAsTouchScreen(true);
    WindowLinks.phoneLayer = { restyleWindowRoot, applyTouchScroll: enableSwipeScroll };
    // Without a mode this window would show the parts of all its modes.
    PartyHelper.setType(PartyHelper.Type.CREATE);
});

afterAll(() => input.actAsTouchScreen(false));

test.each([
    [844, 390],
    [390, 844],
    [640, 360],
])(
    'at %i x %i every window has readable texts and large enough controls',
    async (width, height) => {
        await setScreen(width, height);
        const faults: string[] = [];
        for (const window of [...UIManager.components.values()]) {
            const { form } = window.phoneLook;
            if (form === 'own' || form === 'hud' || window.name === OLDEST_INVENTORY) continue;
            faults.push(...(await survey(window, `${width}x${height}`)));
        }
        expect(faults).toEqual([]);
    },
    BUSY_MACHINE_MS,
);

test(
    'with a keyboard up sideways, windows with a text field keep the size of their texts',
    async () => {
        const shrunk: string[] = [];
        for (const window of [...UIManager.components.values()]) {
            await setScreen(640, 360);
            window.append();
            window.ui?.show();
            const fields = window.queryAll<HTMLInputElement>('.ui-window :is([type="text"], textarea)');
            if (fields.some((field) => isSeen(field) && !field.readOnly)) {
                await setScreen(640, 180);
                await new Promise(requestAnimationFrame);
                if (getScale(window._host!) < 1) shrunk.push(window.name);
            }
            window.remove();
        }
        expect(shrunk).toEqual([]);
    },
    BUSY_MACHINE_MS,
);

test(
    '"Back" closes every window that has a close button',
    async () => {
        await setScreen(844, 390);
        const stuck: string[] = [];
        for (const window of [...UIManager.components.values()]) {
            window.append();
            window.ui?.show();
            const hasCloseButton = window.queryAll('.titlebar .close, [data-close]').some(isSeen);
            if (hasCloseButton) pressBack();
            if (hasCloseButton && window.isShown) stuck.push(window.name);
            window.remove();
        }
        expect(stuck.filter((name) => !STAY_OPEN.includes(name))).toEqual([]);
    },
    BUSY_MACHINE_MS,
);
