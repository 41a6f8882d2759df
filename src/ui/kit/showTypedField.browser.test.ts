import { afterEach, beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { setScreen } from '../../../tools/testing/useSampleGame';
import { Session } from '../../core/state/Session';
import { GUIComponent } from '../window/GUIComponent';

const form = new GUIComponent(
    'Form',
    ':host { top: 300px; left: 10px; width: 200px; scale: 0.4 } input { font: 12px Arial }',
);
form.render = () => '<input type="text">';

beforeEach(() => setScreen(844, 390));
afterEach(async () => {
    form.remove();
    Session.isTouchDevice = false;
    await setScreen(1280, 720);
});

test('a field that the keyboard of a phone leaves out of sight or tiny comes to the top while it is typed into', async () => {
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
