import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { GUIComponent } from '../window/GUIComponent';

const panel = new GUIComponent('Letter');
panel.render = () => '<textarea data-max-bytes="6"></textarea>';

function open(text: string, caret: number): HTMLTextAreaElement {
    panel.append();
    const field = panel.query<HTMLTextAreaElement>('textarea');
    field.value = text;
    field.focus();
    field.setSelectionRange(caret, caret);
    return field;
}

test.each([
    { name: 'takes as many bytes as the packet holds', before: '', caret: 0, typed: 'äöüß', after: 'äöü' },
    { name: 'keeps what stands behind the caret', before: 'abcde', caret: 1, typed: 'äx', after: 'axbcde' },
    { name: 'cuts the end of a received text that was too long', before: 'äöüß', caret: 1, typed: 'x', after: 'äxö' },
])('a field $name', async ({ before, caret, typed, after }) => {
    const field = open(before, caret);
    expect(field.value).toBe(before);
    await userEvent.keyboard(typed);
    expect(field.value).toBe(after);
    panel.remove();
});

test('a word is cut only when it has been composed', () => {
    const field = open('abcd', 4);
    const tell = (event: Event) => field.dispatchEvent(event);
    const init = { bubbles: true, composed: true };
    tell(new CompositionEvent('compositionstart', init));
    field.value = 'abcdäöü';
    tell(new InputEvent('input', { ...init, isComposing: true }));
    expect(field.value).toBe('abcdäöü');
    tell(new CompositionEvent('compositionend', init));
    expect(field.value).toBe('abcdä');
    panel.remove();
});
