/*
 * Supplies the art for item comparison, reform and the lapine windows, with cells placed at fixed
 * pixels on panels. Those offsets belong to the width and height in the same row, so a changed
 * size needs new offsets too. Where several file names should look alike, the painter is held in
 * one state.
 */
import { at, byState, inState, layers } from './painters/arrange';
import { button, grip, iconButton } from './painters/controls';
import { icon } from './painters/icons';
import { bar, cell, fill, panel } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * Made for 400 by 250 pixels. The cell ends at row 17 + 205 = 222, which is also 250 less the foot
 * of 28, so it stops where the foot begins.
 */
const boxPanel = layers(panel({ title: '', foot: 28 }), at(252, 17, 147, 205, cell()));
/**
 * Holds the fill in state 0, so the top, middle and bottom pieces of a scroll bar come out the
 * same and join without a visible step.
 */
const everyState = (tint: Parameters<typeof fill>[0]) => inState(0, fill(tint));

/** The windows in which players compare, reform, combine and upgrade items. */
export const craftingSkin: SkinTable = [
    [
        'basic_interface/collection_comparison_bg.bmp',
        280,
        120,
        layers(fill('white'), at(88, 26, 184, 4, bar('wood')), at(8, 9, 79, 104, cell())),
    ],
    ['basic_interface/btn_comparison_resize.bmp', 13, 13, grip()],
    [
        'itemreform/bg_reform.bmp',
        440,
        261,
        layers(panel({ title: '', foot: 28 }), at(54, 31, 36, 36, cell()), at(130, 31, 36, 36, cell())),
    ],
    [
        'itemreform/btn_reform_item{,_over,_press}.bmp',
        200,
        36,
        byState(inState(0, cell()), everyState('sand'), inState(1, cell())),
    ],
    ['tipbox/btn_close_{normal,over,press}.bmp', 56, 20, button('', 'gold')],
    ['equip_preview/btn_mounting_disable.bmp', 80, 20, fill('#dddddd')],
    ['lapine/bg_lapine.bmp', 400, 250, layers(boxPanel, at(24, 128, 172, 68, cell()))],
    ['lapine/bg_lapineupgrade.bmp', 400, 250, layers(boxPanel, at(85, 152, 50, 46, cell()))],
    ['lapine/shadow_item_off.bmp', 24, 4, bar('sand')],
    ['lapine/btn_cancel_{out,over,press}.bmp', 56, 20, button('Cancel', 'wood')],
    ['lapine/btn_make_{out,over,press,dis}.bmp', 56, 20, button('Make')],
    ['lapine/btn_moveitem_{out,over,press,dis}.bmp', 24, 24, iconButton('arrow-left')],
    ['lapine/icon_notify.bmp', 16, 16, icon('bell', 'gold')],
    ['lapine/list_selected_item.bmp', 98, 26, fill('#cde0ff')],
    ['lapine/scrollbar_bg_{top,mid,btm}.bmp', 8, 15, everyState('sand')],
    ['lapine/scrollbar_thumb_out_{top,mid,btm}.bmp', 8, 4, everyState('teal')],
    ['lapine/scrollbar_thumb_over_{top,mid,btm}.bmp', 8, 4, everyState('green')],
    ['lapine/scrollbar_thumb_press_{top,mid,btm}.bmp', 8, 4, everyState('dark')],
];
