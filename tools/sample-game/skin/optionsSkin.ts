/*
 * Lists bitmaps by file name, width, height and painter: a wooden title strip and eight buttons of
 * 221 by 20 pixels. The letters in braces give the button's state: a is 0 (normal), b is 1
 * (hover), c is 2 (pressed).
 */
import { button } from './painters/controls';
import { titleBar } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

export const optionsSkin: SkinTable = [
    ['basic_interface/titlebar_fix.bmp', 280, 17, titleBar()],
    ['esc_01{a,b,c}.bmp', 221, 20, button('Choose another character')],
    ['esc_02{a,b,c}.bmp', 221, 20, button('Back to the game', 'wood')],
    ['esc_03{a,b,c}.bmp', 221, 20, button('Leave the game', 'red')],
    ['esc_04{a,b,c}.bmp', 221, 20, button('Return to the save point', 'green')],
    ['esc_05{a,b,c}.bmp', 221, 20, button('Rise again here', 'green')],
    ['esc_06{a,b,c}.bmp', 221, 20, button('Graphics')],
    ['esc_07{a,b,c}.bmp', 221, 20, button('Sound')],
    ['esc_08{a,b,c}.bmp', 221, 20, button('Keys and gamepad')],
];
