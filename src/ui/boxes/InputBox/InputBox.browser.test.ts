import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { GUIComponent } from '../../window/GUIComponent';
import { compareHeights } from '../../window/layers';
import { UIManager } from '../../window/UIManager';
import { InputBox, type InputType } from './InputBox';

const submitted = vi.fn();
const gameKeys = vi.fn();

function ask(type: InputType, isPersistent = false, defaultValue?: string | number) {
    InputBox.append();
    InputBox.setType(type, isPersistent, defaultValue);
    InputBox.onSubmitRequest = submitted;
}

afterEach(() => {
    InputBox.remove();
    submitted.mockClear();
});

test.each<[InputType, string, string | number]>([
    ['number', '12', 12],
    ['number', '{Backspace}', 0],
    ['price', '1,500', 1500],
    ['price', '4294967297', 2147483647],
    ['text', '12', '12'],
])('%s "%s" gives %s', async (type, typed, value) => {
    window.addEventListener('keydown', gameKeys);
    ask(type, false, 5);
    await userEvent.keyboard(`${typed}{Enter}`);
    expect(submitted.mock.calls).toEqual([[value]]);
    expect(gameKeys).not.toHaveBeenCalled();
    window.removeEventListener('keydown', gameKeys);
});

test('what is typed after a press beside the box is still the answer', async () => {
    ask('number', false, 15);
    InputBox.query<HTMLInputElement>('input').blur();
    await userEvent.keyboard('3{Enter}');
    expect(submitted.mock.calls).toEqual([[3]]);
});

test('a phone offers digits where a number is asked for', () => {
    const keyboards = (['number', 'price', 'item', 'birthdate', 'text', 'pass'] as const).map((type) => {
        ask(type);
        return InputBox.query<HTMLInputElement>('input').inputMode;
    });
    expect(keyboards).toEqual(['numeric', 'numeric', 'numeric', 'numeric', '', '']);
});

test.each(['7lamps', '1,50', '2.5'])('"%s" is no number, and stays in the field to be mended', async (typed) => {
    ask('price');
    await userEvent.keyboard(`${typed}{Enter}`);
    const complaint = () => document.getElementById('WinMSG')?.shadowRoot?.querySelector('.text')?.textContent;
    expect(complaint()).toContain(typed);
    await userEvent.keyboard('{Enter}');
    expect([complaint(), submitted.mock.calls, InputBox.query<HTMLInputElement>('input').value]).toEqual([
        undefined,
        [],
        typed,
    ]);
});

test('only a persistent box requires a value', async () => {
    ask('text', true);
    await userEvent.keyboard('{Enter}');
    expect(submitted).not.toHaveBeenCalled();
    expect(document.querySelector('.win_popup_overlay')).toBeNull();
    InputBox.remove();
    ask('text');
    await userEvent.keyboard('{Enter}');
    expect(submitted.mock.calls).toEqual([['']]);
});

test('a click beside the box hides it', () => {
    ask('pass');
    expect(InputBox.query<HTMLInputElement>('input').type).toBe('password');
    (document.elementFromPoint(1, 1) as HTMLElement).click();
    expect([InputBox.isShown, submitted.mock.calls.length]).toEqual([false, 0]);
    expect(document.querySelector('.win_popup_overlay')).toBeNull();
});

test('neither a question nor a message is covered by the window that is pressed meanwhile', () => {
    const stall = UIManager.addComponent(new GUIComponent('Stall'));
    stall.show();
    ask('price');
    const message = UIManager.showMessageBox('Hail and well met', 'ok');
    stall.focus();
    const hosts = [stall, InputBox, message].map(({ _host }) => _host!);
    expect(hosts.toSorted(compareHeights)).toEqual(hosts.toReversed());
    for (const window of [message, stall]) window.hide();
});
