import { byState, layers } from './painters/arrange';
import { iconButton } from './painters/controls';
import { icon } from './painters/icons';
import { fill, titleBar } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/** The chat box and the window of its filters. */
export const chatSkin: SkinTable = [
    ['basic_interface/dialog_bg.bmp', 600, 25, layers(fill('sand'), titleBar())],
    ['basic_interface/dialog_btn{0,1,2}.bmp', 14, 18, iconButton('chevron-up', 'wood')],
    ['basic_interface/chatmode_on.bmp', 15, 15, iconButton('message-circle', 'teal')],
    ['basic_interface/chatmode_off.bmp', 15, 15, iconButton('message-circle', 'grey')],
    ['basic_interface/battle_option2_a.bmp', 15, 15, iconButton('funnel', 'wood')],
    ['basic_interface/battle_option_a.bmp', 15, 15, iconButton('plus', 'green')],
    ['basic_interface/wnd_mini_b.bmp', 15, 15, iconButton('minus', 'red')],
    ['basic_interface/stickoff.bmp', 15, 15, iconButton('pin', 'grey')],
    ['basic_interface/lock_dragwnd.bmp', 15, 15, iconButton('lock', 'grey')],
    ['basic_interface/chatwin1_mid.bmp', 32, 32, fill('paper')],
    ['basic_interface/grp_{online,offline}.bmp', 12, 12, byState(icon('circle', 'green'), icon('circle', 'white'))],
];
