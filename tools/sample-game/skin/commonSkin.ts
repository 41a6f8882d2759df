/*
 * Describes the general window art as rows of file name pattern, width, height and painter. The
 * alternatives between braces share one row, and their order counts, because a painter tells them
 * apart by a state number that starts at 0. The scroll thumb's parts are 4 pixels high but paint a
 * plate 24 high, shifted up by 0, 10 or 20, so they show its rows 0 to 3, 10 to 13 and 20 to 23
 * and join into one box.
 */
import { at, inState, layers } from './painters/arrange';
import { button, grip, iconButton, radioButton, tickBox } from './painters/controls';
import { glyph, icon } from './painters/icons';
import { label } from './painters/label';
import { bar, cell, fill, panel, plate, titleBar } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * The order sets the file numbers, because the table below names each picture from the index plus
 * one: D at index 0 becomes grade_icon1 and A at index 3 becomes grade_icon4. Moving an entry puts
 * its letter and tint under another number.
 */
const GRADES = [
    ['D', 'steel'],
    ['C', 'green'],
    ['B', 'blue'],
    ['A', 'gold'],
] as const;

/**
 * Leaves a one pixel margin on each side of a 32 by 32 picture. The plain item cell and its
 * inverted form both use it, so the two outlines cover the same pixels when one replaces the
 * other.
 */
const itemCell = at(1, 1, 30, 30, cell());
/** The scroll bar's thumb is cut from one box: its top, a piece of its middle and its bottom. */
const thumbPart = (top: number) => at(0, -top, 13, 24, plate('teal'));

/** Pictures that many windows share: boxes, buttons, frames, scroll bars, cells and gauges. */
export const commonSkin: SkinTable = [
    ['win_msgbox.bmp', 280, 120, panel({ title: '', foot: 26 })],
    ['btn_ok{,_a,_b,_dis}.bmp', 42, 20, button('OK')],
    ['btn_cancel{,_a,_b}.bmp', 42, 20, button('Cancel', 'wood')],
    ['btn_close{,_a,_b}.bmp', 42, 20, button('Close', 'wood')],
    ['btn_next{,_a,_b}.bmp', 42, 20, button('Next')],
    ['btn_back{,_a,_b}.bmp', 42, 20, button('Back', 'wood')],
    ['btn_view{,_a,_b}.bmp', 42, 20, button('View')],
    ['btn_edit{,_a,_b}.bmp', 42, 20, button('Edit')],
    ['btn_use{,_a,_b}.bmp', 42, 20, button('Use')],
    ['btn_buy{,_a,_b}.bmp', 42, 20, button('Buy')],
    ['btn_sell{,_a,_b}.bmp', 42, 20, button('Sell')],
    ['btn_resize.bmp', 13, 13, grip()],
    ['checkbox_{0,1}.bmp', 12, 12, tickBox()],
    ['radiobtn_{off,on}.bmp', 12, 12, radioButton()],
    ['basic_interface/titlebar_{left,mid,right}.bmp', 12, 17, titleBar()],
    ['basic_interface/btnbar_{mid,mid2}.bmp', 12, 29, titleBar()],
    ['basic_interface/sys_base_{off,on}.bmp', 11, 11, icon('circle', 'gold')],
    ['basic_interface/sys_mini_{off,on}.bmp', 11, 11, iconButton('minus')],
    ['basic_interface/sys_close_{off,on}.bmp', 11, 11, iconButton('x', 'red')],
    ['basic_interface/itemwin_mid.bmp', 32, 32, layers(fill('paper'), itemCell)],
    ['basic_interface/item_invert.bmp', 32, 32, inState(1, itemCell)],
    ['basic_interface/gzeblue_{left,right}.bmp', 4, 9, bar('blue')],
    ['basic_interface/gzeblue_mid.bmp', 1, 9, bar('blue')],
    ['basic_interface/gzered_{left,right}.bmp', 4, 9, bar('red')],
    ['basic_interface/gzered_mid.bmp', 1, 9, bar('red')],
    ['scroll0up.bmp', 13, 13, iconButton('chevron-up', 'wood')],
    ['scroll0down.bmp', 13, 13, iconButton('chevron-down', 'wood')],
    ['scroll0mid.bmp', 13, 13, fill('sand')],
    ['scroll0bar_up.bmp', 13, 4, thumbPart(0)],
    ['scroll0bar_mid.bmp', 13, 4, thumbPart(10)],
    ['scroll0bar_down.bmp', 13, 4, thumbPart(20)],
    ['basic_interface/dialscr_up.bmp', 10, 10, layers(fill('dark'), glyph('chevron-up', 'paper'))],
    ['basic_interface/dialscr_down.bmp', 10, 10, layers(fill('dark'), glyph('chevron-down', 'paper'))],
    ['buyingshop.bmp', 24, 24, icon('hand-coins', 'green')],
    ['shop.bmp', 24, 24, icon('store', 'gold')],
    ['chat_open.bmp', 24, 24, icon('message-circle', 'teal')],
    ['chat_close.bmp', 24, 24, icon('lock', 'steel')],
    ...GRADES.map(
        ([letter, tint], i) =>
            [`grade_enchant/grade_icon${i + 1}.bmp`, 12, 12, layers(plate(tint), label(letter))] as const,
    ),
];
