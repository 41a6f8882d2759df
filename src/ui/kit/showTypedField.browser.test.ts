import { afterEach, beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { setScreen } from '../../../tools/testing/useSampleGame';
import { Session } from '../../core/state/Session';
import { GUIComponent } from '../window/GUIComponent';

const form = new GUIComponent(
    'Form',
    ':host { top: 300px; left: 10px; width: 200px; scale: 0.4 } input { font: 12px Arial }',
);
form.render = () => '<input type="text"><input type="text">';

const letter = new GUIComponent(
    'Letter',
    ':host { top: 10px; left: 20px; width: 300px; height: 380px } input { font: 12px Arial }',
);
letter.render = () => '<button>Send</button><input type="text">';

beforeEach(() => setScreen(844, 390));
afterEach(async () => {
    form.remove();
    Session.isTouchDevice = false;
    await setScreen(1280, 720);
});

test('a field that the keyboard of a phone covers, or that is tiny, moves to the top while the player types', async () => {
    Session.isTouchDevice = true;
    form.append();
    const field = form.query<HTMLInputElement>('input');
    const place = field.getBoundingClientRect().toJSON();
    field.focus();
    await setScreen(844, 170);
    await expect.poll(() => field.getBoundingClientRect().top).toBeLessThan(20);
    const { width, height } = field.getBoundingClientRect();
    expect([width > 400, height]).toEqual([true, 44]);
    await userEvent.keyboard('Wren');
    expect([field.value, document.elementFromPoint(100, 20)]).toEqual(['Wren', form._host]);
    field.blur();
    await setScreen(844, 390);
    expect(field.getBoundingClientRect().toJSON()).toEqual(place);
});

test('the field at the top follows the player from one field of a window to the next, and back', async () => {
    Session.isTouchDevice = true;
    form.append();
    const [to, text] = form.queryAll<HTMLInputElement>('input');
    const lifted = () => [to, text].map((field) => field.matches(':popover-open'));
    // A tap on the window itself comes first, as it does on the phone.
    form._host!.tabIndex = -1;
    form._host!.focus();
    text.focus();
    await setScreen(844, 170);
    await expect.poll(lifted).toEqual([false, true]);
    to.focus();
    await expect.poll(lifted).toEqual([true, false]);
    to.value = '';
    await userEvent.keyboard('Hazel');
    expect([to.value, text.value]).toEqual(['Hazel', '']);
    to.blur();
    expect(lifted()).toEqual([false, false]);
});

test('the window of a field that has come to the top leaves its buttons free', async () => {
    Session.isTouchDevice = true;
    for (const [width, height] of [
        [844, 170],
        [380, 170],
    ]) {
        await setScreen(width, 390);
        letter.append();
        const place = letter._host!.getBoundingClientRect().toJSON();
        const field = letter.query<HTMLInputElement>('input');
        field.focus();
        await setScreen(width, height);
        await expect.poll(() => field.matches(':popover-open')).toBe(true);
        const box = letter.query('button').getBoundingClientRect();
        const hit = letter.getRoot()?.elementFromPoint((box.left + box.right) / 2, (box.top + box.bottom) / 2);
        expect([hit, box.bottom <= height], `${width}`).toEqual([letter.query('button'), true]);
        field.blur();
        await setScreen(width, 390);
        await expect.poll(() => letter._host!.getBoundingClientRect().toJSON()).toEqual(place);
        letter.remove();
    }
});
