import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { listen } from '../../core/listen';
import { GUIComponent } from '../window/GUIComponent';
import { openUnasked } from '../window/layers';

const panel = new GUIComponent('Offer');
panel.render = () => '<input>';

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Types into the panel, closes it, types on, and returns the keys that reach the game. */
async function typeOn(before: string, after: string, pauseMs = 0): Promise<string[]> {
    const heard: string[] = [];
    panel.append();
    await userEvent.click(panel.query('input'));
    await userEvent.keyboard(before);
    panel.remove();
    onTestFinished(listen<KeyboardEvent>(window, 'keydown', ({ key }) => heard.push(key)));
    await wait(pauseMs);
    await userEvent.keyboard(after);
    return heard;
}

test('when a window closes by itself, the rest of what is typed there triggers no shortcuts', async () => {
    expect(await typeOn('12', '50{Backspace}0{Enter}3')).toEqual([]);
    expect(await typeOn('To ', '{Shift>}T{/Shift}om')).toEqual(['Shift']);
    expect(await typeOn('T{Shift>}', 'O{/Shift}m')).toEqual([]);
    expect(await typeOn('{Shift}', '25')).toEqual([]);
});

test('what is typed into a window that has opened too shortly before triggers no shortcuts', async () => {
    const heard: string[] = [];
    onTestFinished(listen<KeyboardEvent>(window, 'keydown', ({ key }) => heard.push(key)));
    openUnasked(() => panel.append());
    onTestFinished(() => panel.remove());
    const { x, y } = panel.query('input').getBoundingClientRect();
    window.dispatchEvent(new PointerEvent('pointerdown', { clientX: x + 5, clientY: y + 5 }));
    await userEvent.keyboard('2345{Enter}');
    for (const words of ['I have ', '12 red ones ', 'and ', '21 white ones']) {
        await wait(600);
        await userEvent.keyboard(words);
    }
    expect(heard).toEqual([]);
    await wait(1100);
    await userEvent.keyboard('6');
    expect(heard).toEqual(['6']);
});

test.each([
    { name: 'one shortcut that is pressed again and again', keys: ['3', '3'] },
    { name: 'two shortcuts that are pressed in turn', keys: ['4', '3', '4', '3'] },
])('after a text, $name is soon heard', async ({ keys }) => {
    const heard = await typeOn('12', '3');
    for (const key of keys) {
        await wait(600);
        await userEvent.keyboard(key);
    }
    expect(heard.at(-1)).toBe('3');
});

test.each([
    { way: 'by Enter', before: '12{Enter}', pauseMs: 0 },
    { way: 'by a shortcut', before: '12{Alt>}q{/Alt}', pauseMs: 0 },
    { way: 'a while ago', before: '12', pauseMs: 1100 },
])('when the player has closed it $way, shortcuts work', async ({ before, pauseMs }) => {
    expect(await typeOn(before, '5', pauseMs)).toEqual(['5']);
});
