import { afterEach, beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { KeyState } from '../../core/input/KeyState';
import { GUIComponent } from '../window/GUIComponent';

const panel = new GUIComponent('Draughts');
panel.render = () => '<button type="button">Drink</button><input>';
let drunk: number;

beforeEach(() => {
    drunk = 0;
    panel.append();
    panel.query('button').onclick = () => drunk++;
});

afterEach(() => panel.remove());

test('Enter and the space bar press no button that was clicked, but one that was reached by Tab', async () => {
    await userEvent.click(panel.query('button'));
    await userEvent.keyboard('{Enter} ');
    expect(drunk).toBe(1);
    panel.query('button').focus();
    await userEvent.keyboard('{Enter} ');
    expect(drunk).toBe(3);
});

test('a field beside a clicked button is left, so that its text counts as complete', async () => {
    const field = panel.query<HTMLInputElement>('input');
    const texts: string[] = [];
    field.onchange = () => texts.push(field.value);
    await userEvent.click(field);
    await userEvent.keyboard('three');
    await userEvent.click(panel.query('button'));
    expect([texts, drunk, KeyState.getDeepActiveElement() === field]).toEqual([['three'], 1, false]);
});
