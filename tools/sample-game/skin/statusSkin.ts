/*
 * Builds the rows for the basic information window, its menus in several styles and the status
 * window. Lists of entries are mapped to rows, while small functions put together painters that
 * several rows share. The status backgrounds go one level deeper: statusSheet calls rowLabels for
 * each block of fields and stacks the results on paper. A painter gets its canvas only when
 * skinFiles runs, so one painter can serve pictures of different sizes.
 */
import { at, inState, layers } from './painters/arrange';
import { button, iconButton } from './painters/controls';
import { glyph, icon } from './painters/icons';
import { label } from './painters/label';
import { cell, panel, paper, plate } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * Each entry becomes three rows: the normal icon, the pressed one and a pair for wo_menu_icon. The
 * pressed icon has a name without braces, which would mean state 0; inState gives it state 2
 * instead, the place of `press` in the names of the menu bars.
 */
const MENU = [
    ['status', 'user', 'teal'],
    ['equip', 'shirt', 'blue'],
    ['item', 'backpack', 'wood'],
    ['skill', 'sparkles', 'purple'],
    ['party', 'users', 'green'],
    ['guild', 'shield', 'red'],
    ['quest', 'scroll-text', 'orange'],
    ['map', 'map', 'green'],
    ['navigation', 'compass', 'teal'],
    ['option', 'settings', 'steel'],
    ['bank', 'landmark', 'orange'],
    ['mail', 'mail', 'blue'],
    ['achievement', 'trophy', 'purple'],
    ['attendance', 'calendar-check', 'red'],
    ['repute', 'handshake', 'pink'],
] as const;

/**
 * One pixel more than the height of a cell, so that a gap stays between rows.
 */
const ROW_HEIGHT = 16;

/**
 * The menu of old clients: the name of each entry's picture, and the text on it. The picture "items" is missing here,
 * because the equipment window uses it too: it is in inventorySkin.ts.
 */
const SIDE_MENU = {
    option: 'Opt',
    status: 'Stat',
    equip: 'Gear',
    map: 'Map',
    skill: 'Skill',
    friend: 'Pals',
    dialog: 'Chat',
};
/**
 * Each word is both the file name and the text on the button.
 */
const STRIP_MENU = ['info', 'skill', 'item', 'map', 'party', 'guild', 'quest', 'option'];

const titledPanel = panel({ title: '' });
const menuBar = (arrow: 'up' | 'down') => layers(button('', 'wood'), glyph(`chevron-${arrow}`, 'paper'));

/**
 * Gives two painters for each text, the cell and then its label, in a flat list to be spread into
 * `layers`. `firstRow` moves the block down by whole rows.
 */
const rowLabels = (left: number, width: number, texts: readonly string[], firstRow = 0) =>
    texts.flatMap((text, row) => {
        // Row 4, where 'Status points' stands, lies at 5 + 4 * 16 = 69.
        const top = 5 + (firstRow + row) * ROW_HEIGHT;
        // The text starts 3 pixels into the cell and is 3 narrower, so both end at the same edge.
        return [at(left, top, width, 15, cell()), at(left + 3, top, width - 3, 15, label(text, { align: 'left' }))];
    });

/**
 * The background of the status window. `statsEnd` is the right edge of its first column, which shows the stats and what
 * it costs to raise them. Older versions of the window have a wider one.
 */
const statusSheet = (statsEnd: number) =>
    layers(
        paper(),
        ...rowLabels(4, statsEnd - 4, ['STR', 'AGI', 'VIT', 'INT', 'DEX', 'LUK']),
        ...rowLabels(statsEnd + 3, 191 - statsEnd, ['Atk', 'Matk', 'Hit', 'Critical']),
        ...rowLabels(196, 81, ['Def', 'Mdef', 'Flee', 'Aspd']),
        ...rowLabels(statsEnd + 3, 274 - statsEnd, ['Status points', 'Guild'], 4),
    );

/**
 * In a picture 35 wide, 21 + 14 puts the mark in the top right corner.
 */
const newMark = at(21, 0, 14, 14, icon('sparkle', 'gold'));

/** The basic information window with its menu, and the status window. */
export const statusSkin: SkinTable = [
    ['data/texture/effect/gogi.tga', 32, 32, iconButton('drumstick', 'orange')],
    ['data/texture/effect/i_kaupe.tga', 32, 32, iconButton('wind', 'teal')],
    ['basic_interface/basewin_bg2.bmp', 220, 135, titledPanel],
    ['basic_interface/w_basewin_bg2.bmp', 220, 150, titledPanel],
    ['menu_icon/bg_menu.tga', 220, 132, plate('sand')],
    ['menu_icon/bt_menu_{normal,over,press}.bmp', 219, 9, menuBar('down')],
    ['menu_icon/bt_menu_close_{normal,over,press}.bmp', 219, 9, menuBar('up')],
    ...MENU.flatMap(
        ([name, shape, tint]): SkinTable => [
            [`menu_icon/bt_${name}.bmp`, 32, 32, iconButton(shape, tint)],
            [`menu_icon/bt_${name}_press.bmp`, 32, 32, inState(2, iconButton(shape, tint))],
            [`wo_menu_icon/${name}_{1,2}.bmp`, 36, 36, iconButton(shape, tint)],
        ],
    ),
    ['menu_icon/bt_item_new{,_press}.bmp', 35, 40, newMark],
    ['wo_menu_icon/btn_show{1,2,3}.bmp', 216, 9, menuBar('down')],
    ['wo_menu_icon/btn_hide{1,2,3}.bmp', 216, 9, menuBar('up')],
    ['basic_interface/basewin_bg.bmp', 280, 120, titledPanel],
    ['basic_interface/basewin_mini.bmp', 280, 33, plate('sand')],
    ...Object.entries(SIDE_MENU).map(
        ([name, text]) => [`basic_interface/btn_${name}_{off,on}.bmp`, 30, 20, button(text)] as const,
    ),
    ...STRIP_MENU.map((name) => [`basic_interface/${name}{1,2,3}.bmp`, 54, 18, button(name)] as const),
    ['basic_interface/viewon.bmp', 9, 14, iconButton('chevron-down', 'wood')],
    ['basic_interface/viewoff.bmp', 9, 14, iconButton('chevron-up', 'wood')],
    ['statuswnd/w_statwin_bg.bmp', 280, 123, statusSheet(100)],
    ['basic_interface/statwin_bg.bmp', 280, 103, statusSheet(104)],
    ['basic_interface/statwin0_bg.bmp', 280, 103, statusSheet(110)],
    ['basic_interface/arw_right{,_on}.bmp', 11, 11, iconButton('plus')],
];
