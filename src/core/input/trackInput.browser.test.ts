/*
 * Drives the input tracking with synthetic events and reads the result from the shared `KeyState`
 * and `MouseState` objects, which outlive a test. It also covers the texts for key bindings and
 * the search for the focused element.
 */
import { expect, test } from 'vitest';
import { KeyState } from './KeyState';
import { MouseState } from './MouseState';
import { trackInput } from './trackInput';

test('tracks modifier keys and the pointer until it is ended', () => {
    const end = trackInput();
    const held = () => [KeyState.SHIFT, KeyState.CTRL, KeyState.ALT];
    document.body.dispatchEvent(new KeyboardEvent('keydown', { shiftKey: true, altKey: true, bubbles: true }));
    expect(held()).toEqual([true, false, true]);
    window.dispatchEvent(new FocusEvent('focus'));
    expect(held()).toEqual([false, false, false]);

    // Without a `pointerType` the event doesn't count as a touch, so it moves the pointer. After
    // `end()` the second one changes nothing.
    window.dispatchEvent(new PointerEvent('pointermove', { clientX: 12, clientY: 34 }));
    end();
    window.dispatchEvent(new PointerEvent('pointermove', { clientX: 56, clientY: 78 }));
    expect(MouseState.screen).toMatchObject({ x: 12, y: 34 });
});

test('writes key bindings as players know them', () => {
    expect(KeyState.getKeyIdString({ key: '65', ctrl: true, shift: true })).toBe('SHIFT + CTRL + A');
    // No key has code 3, so its empty name is dropped and no " + " follows.
    expect(KeyState.getKeyIdString({ key: 3, alt: true })).toBe('ALT');
    expect([33, 49, 222].map(KeyState.toReadableKey)).toEqual(['PAGEDOWN', '1', "'"]);
});

test('finds the focused element inside nested window subtrees', () => {
    const host = document.body.appendChild(document.createElement('div'));
    const inner = host.attachShadow({ mode: 'open' }).appendChild(document.createElement('div'));
    const input = inner.attachShadow({ mode: 'open' }).appendChild(document.createElement('input'));
    input.focus();
    expect(KeyState.getDeepActiveElement()).toBe(input);
    host.remove();
});
