import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MouseState } from '../../../core/input/MouseState';
import { ContextMenu } from './ContextMenu';

const SCENE = { width: 400, height: 300 };

beforeEach(() => Object.assign(MouseState.screen, SCENE));
afterEach(() => ContextMenu.remove());

function open(x: number, y: number, action = vi.fn()) {
    Object.assign(MouseState.screen, { x, y });
    ContextMenu.remove();
    ContextMenu.append();
    ContextMenu.addElement('Ask for a trade', action);
    ContextMenu.nextGroup();
    ContextMenu.addElement('Whisper', () => {});
    return ContextMenu.query('.menu');
}

test('opens on the side that has room', () => {
    const inside = open(10, 10).getBoundingClientRect();
    expect([inside.left, inside.top]).toEqual([10, 10]);
    const corner = open(390, 290).getBoundingClientRect();
    expect([corner.right, corner.bottom].map(Math.round)).toEqual([390, 290]);
    for (let i = 0; i < 60; i++) ContextMenu.addElement('A friend', () => {});
    expect(ContextMenu.query('.menu').getBoundingClientRect().top).toBe(0);
});

test('an entry hides the menu before its action runs, and a press beside the menu only hides it', () => {
    const action = vi.fn(() => expect(ContextMenu.isShown).toBe(false));
    const menu = open(10, 10, action);
    const press = () => new MouseEvent('mousedown', { bubbles: true, composed: true });
    menu.querySelector('hr')?.dispatchEvent(press());
    expect(ContextMenu.isShown).toBe(true);
    menu.querySelector<HTMLElement>('.entry')?.click();
    expect([action.mock.calls.length, menu.childElementCount]).toEqual([1, 0]);

    open(10, 10, action);
    const onMapPress = vi.fn();
    window.addEventListener('mousedown', onMapPress, { once: true });
    ContextMenu.query('#ContextMenu').dispatchEvent(press());
    window.removeEventListener('mousedown', onMapPress);
    expect([action.mock.calls.length, onMapPress.mock.calls.length, ContextMenu.isShown]).toEqual([1, 0, false]);
});
