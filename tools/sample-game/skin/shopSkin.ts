/*
 * Pairs the file names of the bank and cash shop pictures with their sizes and painters. Buttons,
 * tabs, arrows and banners that differ in a detail or two come from short lists, which are mapped
 * to rows and spread into the one table. The place of a word inside a name's braces is the state
 * number that the painter gets.
 */
import { at, byState, layers } from './painters/arrange';
import { button, iconButton, radioButton, tab } from './painters/controls';
import { icon } from './painters/icons';
import { label } from './painters/label';
import { cell, fill, panel, plate } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * Name part, width and painter of each button; the height is 20 for all of them.
 */
const BANK_BUTTONS = [
    ['upper', 20, iconButton('plus')],
    ['buttom', 20, iconButton('minus')],
    ['deposit', 58, button('Deposit')],
    ['withdraw', 58, button('Withdraw')],
    ['max', 58, button('MAX', 'wood')],
    ['1000mil', 58, button('+10M', 'wood')],
    ['100mil', 58, button('+1M', 'wood')],
    ['10mil', 58, button('+100K', 'wood')],
] as const;

/**
 * The place in this list is the number in the file name: 'New' is painted as img_shop_tap0 and
 * 'Limited' as img_shop_tap8, so moving an entry renames its pictures.
 */
const CASH_TABS = ['New', 'Popular', 'Sale', 'Rental', 'Gear', 'Scrolls', 'Supplies', 'Other', 'Limited'];
const ARROWS = { L2: 'chevrons-left', L: 'chevron-left', R: 'chevron-right', R2: 'chevrons-right' } as const;
const BANNERS = [
    ['harvest', 'Harvest week', 'wheat', 'green'],
    ['hats', 'Hats for the summer', 'sun', 'orange'],
] as const;

/** The bank and the cash shop; the other shops are made of what all windows share. */
export const shopSkin: SkinTable = [
    ['basic_interface/itemwin_left.bmp', 12, 32, fill('paper')],
    ['bank/bg_bank.bmp', 280, 150, panel({ title: '', foot: 38 })],
    ...BANK_BUTTONS.map(
        ([name, width, painter]) => [`bank/btn_${name}_{out,over,press}.bmp`, width, 20, painter] as const,
    ),

    ['cashshop/img_shop_bg.bmp', 723, 540, panel({ title: '' })],
    ['cashshop/img_shop_cart_bg.bmp', 182, 32, fill('sand')],
    ['cashshop/img_shop_itembg.bmp', 172, 126, at(1, 2, 170, 123, cell())],
    ['cashshop/img_shop_itembg2.bmp', 182, 70, at(1, 1, 180, 68, cell())],
    ...CASH_TABS.map((text, i) => [`cashshop/img_shop_tap${i}_{off,on}.bmp`, 56, 31, tab(text)] as const),
    ...Object.entries(ARROWS).map(([name, shape]) => {
        // The name lists `on` before `off`, so the coloured button must come first and the grey
        // one second.
        const painter = byState(iconButton(shape), iconButton(shape, 'grey'));
        return [`cashshop/bt_arrow${name}_{on,off}.bmp`, 28, 22, painter] as const;
    }),
    ['cashshop/btn_ad_{off,on}.bmp', 12, 12, radioButton()],
    ['cashshop/btn_searchbar_{normal,over,press}.bmp', 28, 22, iconButton('search')],
    ['cashshop/btn_close.bmp', 16, 16, iconButton('x', 'red')],
    ['cashshop/btn_charge_{normal,press}.bmp', 60, 20, button('', 'gold')],
    ['cashshop/btn_add_{normal,press}.bmp', 76, 26, button('', 'gold')],
    ['cashshop/btn_buy_{normal,press}.bmp', 76, 26, button('', 'gold')],
    ...BANNERS.map(([name, text, shape, tint]) => {
        // The icon's 40 pixels and the 6 above it leave 6 below in a banner 52 high.
        const painter = layers(plate(tint), at(20, 6, 40, 40, icon(shape, 'gold')), label(text, { scale: 3 }));
        return [`cashshop/banner_${name}.bmp`, 529, 52, painter] as const;
    }),
];
