/*
 * Pairs the server list and PIN window pictures with painters, and generates the ten digit keys in
 * a loop.
 */
import { at, layers } from './painters/arrange';
import { button } from './painters/controls';
import { label } from './painters/label';
import { cell, panel } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * The braces around a,b,c have no dollar sign, so they stay in the text: digit 7 gives
 * 7-{a,b,c}.bmp. The button under the digit can vary by state, while the large white label looks
 * the same in each.
 */
const digitKey = (digit: number): SkinTable[number] => [
    `basic_interface/${digit}-{a,b,c}.bmp`,
    60,
    60,
    layers(button(''), label(String(digit), { tint: 'white', scale: 3 })),
];

/** The list of servers and the PIN window. */
export const loginSkin: SkinTable = [
    ['login_interface/win_service.bmp', 280, 200, panel({ title: 'Choose a server', foot: 27 })],
    ['basic_interface/2ndpassword_bg.bmp', 576, 358, layers(panel({ title: '' }), at(64, 84, 192, 252, cell()))],
    ...Array.from({ length: 10 }, (_, digit) => digitKey(digit)),
    [
        'basic_interface/reset-{a,b,c}.bmp',
        119,
        60,
        layers(button('', 'wood'), label('Clear', { tint: 'white', scale: 2 })),
    ],
    ['btn_big_ok{,_a,_b}.bmp', 100, 20, button('OK')],
    ['btn_big_next{,_a,_b}.bmp', 100, 20, button('Next')],
    ['btn_big_change{,_a,_b}.bmp', 100, 20, button('Change PIN')],
    ['btn_big_cancel{,_a,_b}.bmp', 100, 20, button('Cancel')],
];
