/*
 * Maps picture names to sizes and painters for skinFiles, with the one composed background built
 * beforehand.
 */
import { at, layers, tiled } from './painters/arrange';
import { button, iconButton } from './painters/controls';
import { glyph } from './painters/icons';
import { cell, plate } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * The 261 pixels hold nine tiles of 29; each cell is 26 wide, which leaves a gap of 3 after it.
 */
const barRow = layers(plate('paper'), at(4, 4, 261, 25, tiled(29, 25, at(0, 0, 26, 25, cell()))));

/** The skill windows, the hotkey bar and the key editor. */
export const skillsSkin: SkinTable = [
    ['basic_interface/skill_up_{a,b,c}.bmp', 24, 24, at(3, 3, 18, 18, iconButton('plus', 'gold'))],
    ['basic_interface/arw_left.bmp', 11, 11, iconButton('minus')],
    ['basic_interface/close{,_a}.bmp', 9, 10, glyph('x')],
    ['basic_interface/shortitem_bg.bmp', 280, 34, barRow],
    ['btn_apply{,_a,_b}.bmp', 42, 20, button('Apply')],
    ['btn_reset{,_a,_b}.bmp', 42, 20, button('Reset')],
];
