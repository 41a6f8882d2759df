import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { KeyState } from '../../core/input/KeyState';
import { GUIComponent } from '../window/GUIComponent';

const MARKUP =
    '<input type="text"><input type="password"><div contenteditable="true"></div><textarea></textarea><button>OK</button>';
const panel = new GUIComponent('Form');
let entered: string[];

panel.render = () => MARKUP;
// This window notes each Enter but doesn't use the key, so the browser still adds a line break.
panel.onKeyDown = ({ keyCode, target }) => {
    const field = KeyState.getDeepActiveElement() as HTMLInputElement;
    if (keyCode === KeyState.ENTER && target) entered.push(field.value ?? field.textContent);
};

function pressScreenEnter(field: HTMLElement): void {
    const init = { bubbles: true, composed: true, cancelable: true };
    field.dispatchEvent(
        new KeyboardEvent('keydown', { ...init, key: 'Unidentified', keyCode: 229 } as KeyboardEventInit),
    );
    field.dispatchEvent(new InputEvent('beforeinput', { ...init, inputType: 'insertLineBreak' }));
}

afterEach(() => {
    for (const field of panel.queryAll<HTMLInputElement>('input')) field.value = '';
    panel.remove();
});

test.each([
    { selector: 'input', typed: 'Wren ', expected: ['Wren'] },
    { selector: 'input', typed: ' ', expected: [''] },
    { selector: '[type="password"]', typed: 'a ', expected: ['a '] },
    { selector: 'div[contenteditable]', typed: 'hello', expected: ['hello'] },
    { selector: 'textarea', typed: 'a', expected: [] },
])(
    'Enter on the screen after "$typed" in $selector reaches the window as $expected',
    async ({ selector, typed, expected }) => {
        entered = [];
        panel.append();
        const field = panel.query(selector);
        field.focus();
        await userEvent.keyboard(typed);
        pressScreenEnter(field);
        expect(entered).toEqual(expected);
    },
);

test('after a tap on the OK button of a window, the text has no space at its end', async () => {
    panel.append();
    const [field, ok] = [panel.query<HTMLInputElement>('input'), panel.query('button')];
    const read: string[] = [];
    ok.onclick = () => read.push(field.value);
    field.focus();
    await userEvent.keyboard('Ab ');
    // On a phone, the field keeps the focus after a tap on the button.
    ok.click();
    expect(read).toEqual(['Ab']);
});

test('an Enter key counts once, and a field that is left has no space at its end', async () => {
    entered = [];
    panel.append();
    const field = panel.query<HTMLInputElement>('input');
    field.focus();
    await userEvent.keyboard('Tea time {Enter} ');
    field.blur();
    expect([entered, field.value]).toEqual([['Tea time'], 'Tea time']);
});
