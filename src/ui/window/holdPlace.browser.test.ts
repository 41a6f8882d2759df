import { expect, test } from 'vitest';
import { setScreen, useSampleGame } from '../../../tools/testing/useSampleGame';
import { overlap } from './findPlaceBeside';
import { GUIComponent } from './GUIComponent';
import type { PlaceRule } from './holdPlace';
import { UIManager } from './UIManager';

useSampleGame();

function createWindow(name: string, width: number, height: number, placeRule?: PlaceRule): GUIComponent {
    const window = new GUIComponent(name, `:host { width: ${width}px; height: ${height}px; }`);
    window.render = () => '<div class="body">Text</div>';
    window.init = () => void window.draggable();
    window.placeRule = placeRule;
    return UIManager.addComponent(window);
}

const measure = ({ _host: host }: GUIComponent) => host!.getBoundingClientRect();

function isInSight(window: GUIComponent): boolean {
    const { left, top, right, bottom } = measure(window);
    return left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight;
}

/** The phone's sizes as it is turned, each without and with an on-screen keyboard, and back to the first. */
const SCREENS = [
    [844, 390],
    [844, 195],
    [640, 360],
    [640, 180],
    [390, 844],
    [390, 422],
    [1024, 700],
] as const;

test('a question and its answers stay in sight beside each other, however the screen changes', async () => {
    const question = createWindow('Question', 276, 170, { at: ({ width }) => ({ left: width / 3, top: 100 }) });
    const at = () => ({ left: 100, top: 150 });
    const answers = createWindow('Answers', 276, 170, { at, partner: () => question, sides: ['below', 'right'] });
    question.append();
    answers.append();
    const places = [];
    for (const [width, height] of [SCREENS.at(-1)!, ...SCREENS]) {
        await setScreen(width, height);
        const isBeside = !overlap(measure(question), measure(answers));
        expect([width, height, isInSight(question), isInSight(answers), isBeside]).toEqual([
            width,
            height,
            true,
            true,
            true,
        ]);
        places.push(question._host!.style.cssText + answers._host!.style.cssText);
    }
    expect(places.at(-1)).toBe(places[0]);
    answers.isPlacedByHand = true;
    answers.ui?.css({ left: 0, top: 0 });
    await setScreen(844, 390);
    expect(measure(answers)).toMatchObject({ left: 0, top: 0 });
});

test('a window without a rule is back in its place when the screen has room for it again', async () => {
    const shop = createWindow('Shop', 290, 150);
    shop.append();
    shop.ui?.css({ left: 500, top: 400 });
    for (const [width, height] of SCREENS) {
        await setScreen(width, height);
        expect([width, height, isInSight(shop)]).toEqual([width, height, true]);
    }
    expect(measure(shop)).toMatchObject({ left: 500, top: 400 });
});

test('a window that always stands beside another one moves with it', async () => {
    const details = createWindow('Details', 280, 120);
    const comparison = createWindow('Comparison', 280, 120, { partner: () => details, sides: ['left', 'right'] });
    details.append();
    details.ui?.css({ left: 300, top: 200 });
    comparison.append();
    expect(measure(comparison)).toMatchObject({ left: 20, top: 200 });
    details.ui?.css({ left: 400, top: 250 });
    await expect.poll(() => measure(comparison)).toMatchObject({ left: 120, top: 250 });
    details.ui?.css({ left: 100 });
    await expect.poll(() => measure(comparison).left).toBe(380);
});

test('a dialog lies within the window that it belongs to when there is no room beside it', async () => {
    const list = createWindow('List', 360, 300);
    const dialog = createWindow('Dialog', 300, 230, { partner: () => list, isPartOfPartner: true });
    list.append();
    dialog.append();
    for (const [width, height] of [
        [640, 360],
        [390, 422],
    ]) {
        await setScreen(width, height);
        list.ui?.css({ left: 15, top: 20 });
        await expect.poll(() => measure(dialog)).toMatchObject({ left: 45, top: 90, right: 345, bottom: 320 });
    }
});
