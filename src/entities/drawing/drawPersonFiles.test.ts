/*
 * Checks which files of a person reach the painter, and in what order, without loading or drawing
 * anything. `drawFrom` builds a bare entity whose files are plain names and a painter that only
 * records what it is handed, so each expectation is one readable string. The cart also depends on
 * the shared `Session.Playing`, which the hooks set and reset around each test.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Session } from '../../core/state/Session';
import type { Entity } from '../Entity';
import { drawPersonFiles } from './drawPersonFiles';
import type { ViewFilePainter } from './ViewFilePainter';

const SUPER_NOVICE = 23;
const NAMES = ['body', 'head', 'weapon', 'weapon_trail', 'shield', 'accessory', 'accessory2', 'accessory3', 'robe'];
const DRESSED = { weapon: 1, shield: 1, robe: 1, accessory: 10, accessory2: 20, accessory3: 30, hasCart: true };

/** The names of the files in the order in which they are drawn. */
function drawFrom(direction: number, look: object): string {
    const order: unknown[] = [];
    const draw = (file: unknown) => order.push(file);
    // Two carts, so that the result shows which index was taken: `CartNum` is 1, while a super
    // novice gets index 0.
    const files = {
        ...Object.fromEntries(NAMES.map((name) => [name, name])),
        cart: ['cart 0', 'cart 1'],
        cart_shadow: 'cart shadow',
    };
    // `look` is spread after the defaults, so a test overrides just the fields that it names.
    const entity = { _job: 0, CartNum: 1, ...DRESSED, ...look, files } as unknown as Entity;
    // `draw` and `drawShadow` share one recorder, which keeps the cart's shadow in sequence with
    // the sprites.
    drawPersonFiles(entity, { direction, draw, drawShadow: draw } as unknown as ViewFilePainter);
    return order.join(', ');
}

beforeEach(() => {
    Session.Playing = true;
});
afterEach(() => {
    Session.Playing = false;
});

const HATS = 'accessory3, accessory2, accessory';

// Direction 2 puts the shield first though the back isn't seen yet; at 4 robe and cart also move
// behind the head in the list, so they cover it.
test.each([
    [0, `cart shadow, cart 1, robe, body, head, ${HATS}, weapon, weapon_trail, shield`],
    [2, `shield, cart shadow, cart 1, robe, body, head, ${HATS}, weapon, weapon_trail`],
    [4, `shield, body, head, ${HATS}, robe, cart shadow, cart 1, weapon, weapon_trail`],
    [6, `cart shadow, cart 1, robe, body, head, ${HATS}, weapon, weapon_trail, shield`],
])('the files of a person who shows direction %i', (direction, order) => {
    expect(drawFrom(direction, {})).toBe(order);
});

const BARE = { weapon: 0, shield: 0, robe: 0, accessory: 0, accessory2: 0, accessory3: 0, hasCart: false };

// With 5, 5 and 6, `accessory3` differs and is drawn, `accessory2` equals `accessory` and is
// skipped.
test.each([
    ['one view id in all three slots', { accessory: 5, accessory2: 5, accessory3: 5 }, 'accessory'],
    ['the lower two alike', { accessory: 0, accessory2: 5, accessory3: 5 }, 'accessory3'],
    ['the upper two alike', { accessory: 5, accessory2: 5, accessory3: 6 }, 'accessory3, accessory'],
])('headgear is drawn once: %s', (_name, slots, drawn) => {
    expect(drawFrom(0, { ...BARE, ...slots })).toBe(`robe, body, head, ${drawn}`);
});

test('super novices have a cart of their own, and nobody has one before the game runs', () => {
    const look = { ...BARE, hasCart: true, _job: SUPER_NOVICE };
    expect(drawFrom(0, look)).toBe('cart shadow, cart 0, robe, body, head');
    Session.Playing = false;
    expect(drawFrom(0, look)).toBe('robe, body, head');
});
