import { afterEach, expect, test } from 'vitest';
import { compareHeights, keepAbove, leaveLayer, openBeneath, openUnasked, placeOnTop, rememberPlaces } from './layers';

const shown = new Map<string, HTMLElement>();

function open(name: string): HTMLElement {
    const element = shown.get(name) ?? Object.assign(document.createElement('div'), { textContent: name });
    shown.set(name, element);
    document.body.append(element);
    placeOnTop(element);
    return element;
}

function close(name: string): void {
    const element = shown.get(name)!;
    element.remove();
    leaveLayer(element);
}

/** The elements' texts, from the topmost element down. */
const readOrder = () =>
    [...shown.values()]
        .filter(({ isConnected }) => isConnected)
        .sort(compareHeights)
        .map(({ textContent }) => textContent);

afterEach(() => {
    for (const name of shown.keys()) close(name);
    shown.clear();
});

test('a window that opens by itself lies beneath those that the player uses, and above the others', () => {
    openBeneath(() => ['map', 'chat'].forEach(open));
    open('letter');
    openBeneath(() => open('whisper'));
    expect(readOrder()).toEqual(['letter', 'whisper', 'chat', 'map']);
    open('whisper');
    // A window that is already open is opened again by itself. It keeps its place in the order.
    openBeneath(() => open('letter'));
    expect(readOrder()).toEqual(['whisper', 'letter', 'chat', 'map']);
});

test('a change of map leaves the order as it was, and a window that was closed has lost its place', () => {
    for (const name of ['bag', 'pet', 'armour', 'letter']) open(name);
    close('pet');
    rememberPlaces();
    for (const name of ['bag', 'armour']) close(name);
    openBeneath(() => ['armour', 'pet', 'bag'].forEach(open));
    expect(readOrder()).toEqual(['letter', 'armour', 'bag', 'pet']);
});

test('an element inside a window is as high as that window, and comes before it', () => {
    const names = ['armour', 'letter'].map((name) => {
        const window = open(name);
        const part = Object.assign(document.createElement('div'), { textContent: `${name}'s part` });
        part.style.zIndex = '100';
        (window.shadowRoot ?? window.attachShadow({ mode: 'open' })).append(part);
        shown.set(part.textContent!, part);
        return name;
    });
    expect(readOrder()).toEqual(names.reverse().flatMap((name) => [`${name}'s part`, name]));
});

test('a message stays above the window that it is about', () => {
    const keypad = open('keypad');
    keepAbove(open('message'), keypad);
    open('list');
    open('keypad');
    expect(readOrder()).toEqual(['message', 'keypad', 'list']);
});

test('a question that is about no window is covered by a window that opens later, but not by a press on an open one', () => {
    open('stall');
    keepAbove(open('price'));
    open('stall');
    expect(readOrder()).toEqual(['price', 'stall']);
    keepAbove(open('invitation'));
    open('letter');
    expect(readOrder()).toEqual(['letter', 'invitation', 'price', 'stall']);
    open('price');
    expect(readOrder()).toEqual(['price', 'letter', 'invitation', 'stall']);
});

test('what opens unasked covers no question that is in sight, and leaves covered ones where they are', () => {
    keepAbove(open('invitation'));
    open('letter');
    keepAbove(open('request'));
    openUnasked(() => open('trade'));
    expect(readOrder()).toEqual(['request', 'trade', 'letter', 'invitation']);
    open('trade');
    expect(readOrder()).toEqual(['request', 'trade', 'letter', 'invitation']);
});

test('a press on any window leaves the questions above it in sight, and those beneath it where they are', () => {
    const list = open('list');
    keepAbove(open('choices'), list);
    keepAbove(open('invitation'));
    open('choices');
    expect(readOrder()).toEqual(['invitation', 'choices', 'list']);
    open('letter');
    open('letter');
    expect(readOrder()).toEqual(['letter', 'invitation', 'choices', 'list']);
    open('list');
    expect(readOrder()).toEqual(['invitation', 'choices', 'list', 'letter']);
});
