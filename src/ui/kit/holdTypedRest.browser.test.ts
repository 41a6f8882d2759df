import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { listen } from '../../core/listen';
import { GUIComponent } from '../window/GUIComponent';
import { openUnasked } from '../window/layers';

const panel = new GUIComponent('Offer');
panel.render = () => '<input>';

/** Types into the panel, closes it, types on, and returns the keys that reach the game. */
async function typeOn(before: string, after: string, pauseMs = 0): Promise<string[]> {
    const heard: string[] = [];
    panel.append();
    panel.query('input').focus();
    await userEvent.keyboard(before);
    panel.remove();
    onTestFinished(listen<KeyboardEvent>(window, 'keydown', ({ key }) => heard.push(key)));
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
    await userEvent.keyboard(after);
    return heard;
}

test('when a window closes by itself, the rest of what is typed there triggers no shortcuts', async () => {
    expect(await typeOn('12', '50{Backspace}0{Enter}3')).toEqual([]);
    expect(await typeOn('To ', '{Shift>}T{/Shift}om')).toEqual(['Shift']);
    expect(await typeOn('T{Shift>}', 'O{/Shift}m')).toEqual([]);
});

test('what is typed into a window that has opened too shortly before triggers no shortcuts', async () => {
    const heard: string[] = [];
    onTestFinished(listen<KeyboardEvent>(window, 'keydown', ({ key }) => heard.push(key)));
    openUnasked(() => panel.append());
    onTestFinished(() => panel.remove());
    const { x, y } = panel.query('input').getBoundingClientRect();
    window.dispatchEvent(new PointerEvent('pointerdown', { clientX: x + 5, clientY: y + 5 }));
    await userEvent.keyboard('2345{Enter}');
    expect(heard).toEqual([]);
    await new Promise((resolve) => setTimeout(resolve, 1100));
    await userEvent.keyboard('6');
    expect(heard).toEqual(['6']);
});

test('a shortcut that is pressed again and again works after a second', async () => {
    const heard = await typeOn('12', '3');
    for (let count = 0; count < 2; count++) {
        await new Promise((resolve) => setTimeout(resolve, 600));
        await userEvent.keyboard('3');
    }
    expect(heard).toContain('3');
});

test.each([
    { way: 'by Enter', before: '12{Enter}', pauseMs: 0 },
    { way: 'by a shortcut', before: '12{Alt>}q{/Alt}', pauseMs: 0 },
    { way: 'a while ago', before: '12', pauseMs: 1100 },
])('when the player has closed it $way, shortcuts work', async ({ before, pauseMs }) => {
    expect(await typeOn(before, '5', pauseMs)).toEqual(['5']);
});
