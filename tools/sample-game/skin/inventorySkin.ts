/*
 * Lists the art for the inventory, equipment, swap and damage display windows. The equipment
 * backgrounds share one page layout and differ in tint, and each is held in state 0 so that its
 * place in a file list doesn't alter the cells. Buttons and glyphs smaller than their file are
 * placed inside it at fixed offsets.
 */
import { at, byState, inState, layers } from './painters/arrange';
import { button, iconButton, tabStrip } from './painters/controls';
import { glyph, icon } from './painters/icons';
import { label } from './painters/label';
import type { Tint } from './painters/Painter';
import { border, cell, fill, nothing, plate, titleBar } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * The number gives each row's place: the tops are at 1, 27, 53, 79 and 105, and the last cell, 25
 * high, ends at 130, the full height of the page. With cells from 1 to 114 and from 166 to 279,
 * the 52 pixels between them stay free. A sixth row would fall outside the picture.
 */
const ROWS = [0, 1, 2, 3, 4];
/**
 * The index becomes the last digit of the file name, so the first entry is icon_damage00 and the
 * dash is icon_damage03. Reordering the entries swaps the pictures.
 */
const DAMAGE_SAMPLES = [
    ['123', 'dark'],
    ['123', 'red'],
    ['1k', 'blue'],
    ['-', 'grey'],
] as const;

/** Five cells on either side of the figure. */
const slotPage = (tint: Tint) =>
    layers(fill(tint), ...ROWS.flatMap((row) => [1, 166].map((left) => at(left, row * 26 + 1, 113, 25, cell()))));

/** Inventory, equipment and the second set. */
export const inventorySkin: SkinTable = [
    ['basic_interface/tab_itm_0{1,2,3}.bmp', 20, 82, tabStrip('Use', 'Eq', 'Etc')],
    ['basic_interface/new_item.bmp', 32, 32, at(1, 1, 30, 30, border('gold', 2))],
    ['inventory/item_drop_lock_off.bmp', 14, 14, glyph('lock-open')],
    ['inventory/item_drop_lock_on.bmp', 14, 14, icon('lock', 'red')],
    ['inventory/item_compare_off.bmp', 12, 12, glyph('scale', 'grey')],
    ['inventory/item_compare_on.bmp', 12, 12, glyph('scale')],
    ['inventory/bt_itemdeal_lock_on{,_over,_press}.bmp', 26, 17, iconButton('lock', 'red')],
    ['inventory/bt_itemdeal_lock_{off,over,press}.bmp', 26, 17, iconButton('lock-open')],
    ['inventory/bt_sort{,_over,_press}.bmp', 25, 17, iconButton('arrow-down-up')],
    ['inventory/popup_itemdeal_lock.bmp', 242, 26, plate('sand')],
    ['inventory/bt_close.bmp', 7, 7, glyph('x')],
    ['swap_equipment/bg_change.bmp', 32, 32, fill('blue')],
    ['swap_equipment/ico_change.bmp', 13, 16, at(0, 0, 13, 13, iconButton('repeat', 'blue'))],
    ['swap_equipment/equipwin_{bg2,special}_change.bmp', 280, 130, inState(0, slotPage('steel'))],
    ['swap_equipment/btn_change2_{normal,over,press,disable}.bmp', 120, 20, button('', 'sand')],

    [
        'basic_interface/equipwin_{bg,special,costume}.bmp',
        280,
        130,
        byState(inState(0, slotPage('paper')), inState(0, slotPage('sand'))),
    ],
    ['basic_interface/equipwin_bg2.bmp', 280, 150, layers(nothing(), at(0, 130, 280, 20, titleBar()))],
    ['basic_interface/btn_items_{off,on}.bmp', 30, 20, iconButton('shopping-cart', 'wood')],
    ['basic_interface/btn_off.bmp', 36, 36, at(6, 16, 24, 18, button('Off', 'red'))],
    ['basic_interface/btn_e_change_{a,b}.bmp', 40, 20, button('Swap')],
    ['basic_interface/btn_e_off_{a,b}.bmp', 40, 20, button('Strip', 'wood')],
    ['basic_interface/lv_up_{off,on}.bmp', 43, 43, iconButton('chevrons-up', 'gold')],
    ['showdamage/bg_damage.bmp', 280, 130, fill('paper')],
    ['showdamage/btn_damage{,_press}.bmp', 64, 92, byState(inState(0, cell()), plate('sand'))],
    ['showdamage/btn_damage_pick.bmp', 64, 92, inState(1, cell())],
    ...DAMAGE_SAMPLES.map(
        ([text, tint], n) => [`showdamage/icon_damage0${n}.bmp`, 36, 36, label(text, { tint, scale: 2 })] as const,
    ),
];
