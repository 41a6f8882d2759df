/*
 * Covers two sets of mail windows, one under its own folder and one among the basic interface
 * files. Each set keeps its buttons in a short list that the table expands into full rows, so the
 * lists hold just what differs between buttons.
 */
import { button, iconButton, tickBox } from './painters/controls';
import { icon } from './painters/icons';
import { cell, panel, plate } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

const WODEX = 'basic_interface/wodexsystem/renewal/';

/**
 * Name, width and painter; the height of 24 and the three endings are added in the table. So
 * receive becomes btn_receive_{out,over,press}.bmp at 56 by 24. The const assertion keeps each
 * entry a typed triple, so that its parts can be unpacked below.
 */
const WODEX_BUTTONS = [
    ['refresh', 28, iconButton('refresh-cw')],
    ['write', 28, iconButton('pencil')],
    ['search', 28, iconButton('search')],
    ['prev', 28, iconButton('chevron-left')],
    ['next', 28, iconButton('chevron-right')],
    ['confirm_id_empty', 80, button('', 'sand')],
    ['reply', 56, iconButton('send')],
    ['receive', 56, button('Take')],
    ['delete', 56, button('Delete', 'wood')],
] as const;

/**
 * These share one size, 56 by 24, and have two pictures each: send gives send.bmp and send_a.bmp.
 */
const CLASSIC_BUTTONS = [
    ['inputzeny', button('Zeny', 'wood')],
    ['setzeny', button('Set')],
    ['send', button('Send')],
    ['cancel2', button('Cancel', 'wood')],
    ['return', button('Return', 'wood')],
    ['remail', button('Reply')],
    ['del', button('Delete', 'wood')],
] as const;

export const mailSkin: SkinTable = [
    [`${WODEX}bg_wodex_list.bmp`, 309, 416, panel({})],
    [`${WODEX}bg_wodex_read.bmp`, 300, 400, panel({})],
    [`${WODEX}bg_id_balloon.bmp`, 100, 36, plate('sand')],
    [`${WODEX}bg_weight.bmp`, 70, 22, cell()],
    [`${WODEX}bg_tax.bmp`, 70, 22, cell()],
    ...WODEX_BUTTONS.map(
        ([name, width, painter]) => [`${WODEX}btn_${name}_{out,over,press}.bmp`, width, 24, painter] as const,
    ),
    [`${WODEX}checkbox_search_{off,on}.bmp`, 12, 12, tickBox()],
    [`${WODEX}checkbox_off.bmp`, 12, 12, tickBox()],
    [`${WODEX}icon_status_mail_received.bmp`, 24, 24, icon('mail', 'gold')],
    [`${WODEX}icon_status_mail_read.bmp`, 24, 24, icon('mail-open', 'paper')],
    [`${WODEX}icon_zeny.bmp`, 24, 24, icon('coins', 'gold')],
    [`${WODEX}icon_item.bmp`, 24, 24, icon('package', 'wood')],
    [`${WODEX}icon_zeny_n_item.bmp`, 24, 24, icon('gift', 'orange')],
    [`${WODEX}icon_noti_gotmail.bmp`, 43, 43, iconButton('mail', 'blue')],
    ['navigation_interface3/btn_{normal,over,press}.bmp', 80, 24, button('', 'sand')],

    ['basic_interface/maillist{1,2,3}_bg.bmp', 300, 340, panel({})],
    ['basic_interface/close2{,_a}.bmp', 11, 11, iconButton('x', 'red')],
    ['basic_interface/envelop.bmp', 24, 24, icon('mail', 'gold')],
    ...CLASSIC_BUTTONS.map(([name, painter]) => [`basic_interface/${name}{,_a}.bmp`, 56, 24, painter] as const),
];
