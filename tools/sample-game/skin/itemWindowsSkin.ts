/*
 * Draws item details, cart and storage art. One list of filters feeds the storage tab strips and
 * both versions of the filter buttons, so a shape changed there changes in all three. The strip's
 * row still spells out seven file numbers and a height of 252, which is 7 times 36, so a new
 * filter needs both adjusted.
 */
import { at, byState, inState, layers } from './painters/arrange';
import { button, iconButton, tab } from './painters/controls';
import { glyph, icon } from './painters/icons';
import type { Tint } from './painters/Painter';
import { bar, cell, fill, titleBar } from './painters/surfaces';
import type { Shape } from './painters/traceShape';
import type { SkinTable } from './skinFiles';

/** The storage's tabs. The files of their filter buttons have Korean names. */
const FILTERS: readonly (readonly [word: string, Shape])[] = [
    ['\xBC\xD2\xBA\xF1', 'flask-round'],
    ['\xC4\xB3\xBD\xC3', 'gem'],
    ['\xC0\xC7\xBB\xF3', 'shirt'],
    ['\xB9\xAB\xB1\xE2', 'sword'],
    ['\xC5\xF5\xBB\xE7\xC3\xBC', 'bow-arrow'],
    ['\xC4\xAB\xB5\xE5', 'rectangle-vertical'],
    ['\xB1\xE2\xC5\xB8', 'feather'],
];

/**
 * Paints the whole strip for one chosen filter: that tab gets state 1, the others 0. With 2
 * chosen, the tab at y 72 stands out. Each glyph of 16 sits centred in its 20 by 36 tab, and comes
 * after the tab so that it stays on top.
 */
const storageTabs = (chosen: number) =>
    layers(
        ...FILTERS.flatMap(([, shape], place) => [
            at(0, place * 36, 20, 36, inState(Number(place === chosen), tab(''))),
            at(2, place * 36 + 10, 16, 16, glyph(shape)),
        ]),
    );

/** The background of the item details, white like the panel that goes on below it if the description is long. */
const detailsPanel = (tint: Tint) => layers(fill('white'), at(88, 26, 184, 4, bar(tint)), at(8, 9, 79, 104, cell()));
/**
 * Listed in the order of the files g1 to g4, and the same order as the tints of the grade icons D
 * to A.
 */
const GRADE_TINTS = ['steel', 'green', 'blue', 'gold'] as const;

/** Item details, cart and storage. */
export const itemWindowsSkin: SkinTable = [
    ['basic_interface/collection_bg.bmp', 280, 120, detailsPanel('teal')],
    [
        'basic_interface/collection_bg_g{1,2,3,4}.bmp',
        280,
        120,
        byState(...GRADE_TINTS.map((tint) => inState(0, detailsPanel(tint)))),
    ],
    ['empty_card_slot.bmp', 24, 24, cell()],
    ['basic_interface/coparison_disable_card_slot.bmp', 24, 24, at(6, 6, 12, 12, glyph('x', 'grey'))],
    ['equip_preview/btn_mounting_{normal,over,press}.bmp', 80, 20, button('', 'sand')],
    [
        'basic_interface/tab_itm_ex_0{1,2,3,4,5,6,7}.bmp',
        20,
        252,
        byState(...FILTERS.map((_, chosen) => storageTabs(chosen))),
    ],
    ['basic_interface/btnbar_mid3.bmp', 12, 54, titleBar()],
    ['inventory/icon_num.bmp', 14, 14, icon('package', 'wood')],
    ['bt_search_{normal,over,press}.bmp', 20, 20, iconButton('search')],
    ...FILTERS.flatMap(
        ([word, shape]): SkinTable => [
            [`basic_interface/${word}-2.bmp`, 22, 22, iconButton(shape, 'wood')],
            [`basic_interface/${word}-1.bmp`, 22, 22, iconButton(shape, 'teal')],
        ],
    ),
];
