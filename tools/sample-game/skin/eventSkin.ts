/*
 * Pairs the roulette, cash shop and mileage pictures with painters. The round-the-screen buttons
 * are drawn smaller than their files and centred, for example 31 pixels with a margin of 6 on each
 * side of 43.
 */
import { at, byState, inState, layers } from './painters/arrange';
import { button, iconButton } from './painters/controls';
import { icon } from './painters/icons';
import type { Tint } from './painters/Painter';
import { border, paper, plate } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * Only the plate's tint varies; the cup stays in the lower left, from 5, 23 to 27, 45 in a picture
 * of 54 by 49.
 */
const cafePlate = (tint: Tint) => layers(plate(tint), at(5, 23, 22, 22, icon('coffee', 'gold')));

export const eventSkin: SkinTable = [
    ['basic_interface/roullette/roulletteBG.bmp', 600, 500, layers(paper(), border('wood', 3))],
    ['basic_interface/roullette/StartRoullette_{a,b}.bmp', 60, 20, button('Spin', 'red')],
    ['basic_interface/roullette/GetWinPrize_{a,b}.bmp', 60, 20, button('Get Prize')],
    ['basic_interface/roullette/RoulletteIcon.bmp', 43, 43, at(6, 6, 31, 31, iconButton('ferris-wheel', 'red'))],
    ['basic_interface/nc_cashshop.bmp', 43, 45, at(6, 7, 31, 31, iconButton('gem', 'purple'))],
    ['basic_interface/mileage_bg{1,2}.bmp', 54, 49, byState(inState(0, cafePlate('blue')), cafePlate('purple'))],
];
