/*
 * Describes the pictures of the title, the login and the character windows as rows of a table: a
 * file name, a width, a height and a painter. Braces in a name stand for several files, and a
 * painter can draw each of them differently by its state, which is the place of the name within
 * the braces. The helpers build larger painters from smaller ones: at places one in a rectangle,
 * and layers puts later ones over earlier ones. Hair portraits and colour swatches are made in
 * loops and join the table at its end.
 */
import { HairStyleRemapTable } from '../../../src/db/tables/jobs/HairStyleRemapTable';
import { createPalette } from '../art/figures/createPalette';
import { drawFigure } from '../art/figures/drawFigure';
import { HAIR } from '../art/figures/noviceFigure';
import { findHairStyle, HAIR_COLOUR_COUNT, headColours, modelHead } from '../art/figures/noviceHead';
import { paintLoadingPicture } from '../art/paintLoadingPicture';
import { at, byState, inState, layers } from './painters/arrange';
import { button, iconButton, tickBox } from './painters/controls';
import { glyph, icon } from './painters/icons';
import { label } from './painters/label';
import { type Painter, put, type Tint } from './painters/Painter';
import { border, cell, fill, panel, plate, titleBar } from './painters/surfaces';
import type { SkinRow, SkinTable } from './skinFiles';

const STATS = ['STR', 'AGI', 'VIT', 'INT', 'DEX', 'LUK'];
const FACTS = ['Name', 'Job', 'Level', 'Exp', 'HP', 'SP'];
const [LOGIN, SELECT, CARDS] = ['login_interface', 'select_character', 'select_character_ver3'];
const [ARROWS, GRIDS] = ['make_character', 'make_character_ver2'];
/**
 * One row with this ending makes three pictures. The order gives the states, so a byState painter
 * has to list its looks in the same order: at rest, under the pointer, pressed.
 */
const OUT = '{out,over,press}.bmp';
/**
 * The same three states as OUT, for pictures whose first name is "normal".
 */
const NORMAL = '{normal,over,press}.bmp';

/**
 * Copies the pixels as they are, without scaling. So the row that uses it must have exactly the
 * size of the loading picture; with another width the lines would be torn apart, and a smaller
 * canvas makes set throw.
 */
const hills: Painter = (canvas) => canvas.data.set(paintLoadingPicture().data);
const text = (x: number, y: number, words: string) => at(x, y, 70, 13, label(words, { align: 'left' }));
/**
 * Writes the names below each other, a step apart. Rounding keeps the lines on whole pixels even
 * if the step is a fraction.
 */
const column = (x: number, y: number, step: number, names: readonly string[]) =>
    layers(...names.map((name, i) => text(x, Math.round(y + i * step), name)));
/** Sky and a patch of grass, on which a figure stands. */
const stage = (width: number, height: number, grass: number) =>
    layers(
        fill('#bfdde6', '#f6ecc9'),
        at(0, height - grass, width, grass, fill('#a9cc86', '#7fb069')),
        border('#7d5238', 1),
    );

/**
 * Draws a label and a field for each row. There are two labels, so rows may hold two heights at
 * most. The label is 13 high and is centred on its field; with an even height the extra half
 * brings it to a whole pixel: for y 29 and height 18 that is 29 + 2.5 + 0.5 = 32.
 */
const loginForm = (labelX: number, fieldX: number, width: number, rows: readonly number[], height: number) =>
    layers(
        ...rows.map((y, i) =>
            layers(
                text(labelX, y + (height - 13) / 2 + 0.5, ['ID', 'Password'][i]),
                at(fieldX, y, width, height, cell('white')),
            ),
        ),
    );

/**
 * Draws the frame that both selection windows share, with a stage at each left edge. The facts are
 * painted last, over the panel. All places are measured from the top left.
 */
const pagedSelect = (slotTop: number, slotWidth: number, lefts: readonly number[], info: Painter) =>
    layers(
        panel({ title: 'Choose a character', foot: 25 }),
        ...lefts.map((x) => at(x, slotTop, slotWidth, 132, stage(slotWidth, 132, 32))),
        info,
    );
/**
 * Serves two rows, one 342 and one 358 high. The slots and the facts stay in place, because they
 * do not depend on the height.
 */
const oldSelect = pagedSelect(
    44,
    126,
    [60, 224, 386],
    layers(column(22, 206, 16, [...FACTS, 'Map']), column(184, 206, 16, STATS)),
);
/**
 * "Map" stands apart from the column. As a seventh fact it would be at 200 + 6 * 17 = 302, but
 * this window has it at 308.
 */
const newSelect = pagedSelect(
    35,
    133,
    [57, 220, 386],
    layers(column(64, 200, 17, FACTS), text(64, 308, 'Map'), column(232, 200, 17, STATS)),
);

/**
 * Made for a picture of 157 by 195: the plate leaves a rim of 2 pixels on all sides, as 2 + 153 +
 * 2 = 157 and 2 + 191 + 2 = 195. What goes inside is placed in a field of 141 by 152, so usedCard
 * gives its stage the same size.
 */
const card = (inside: Painter) => layers(at(2, 2, 153, 191, plate('sand')), at(8, 8, 141, 152, inside));
const usedCard = card(stage(141, 152, 36));
/**
 * One tint for each of the eight pictures from img_slot_select0 to 7. They grow lighter up to the
 * fifth and then darker again, so that the last leads back to the first without a jump.
 */
const GLOW: readonly Tint[] = ['#e9a93a', '#efb94a', '#f6cc62', '#fde08a', '#fff0b8', '#fde08a', '#f6cc62', '#efb94a'];

/**
 * The braces in these rows hold "human" and "doram", which are not states of a button. Fixing the
 * state at 0 gives both the same cell; otherwise the second would be drawn as if the pointer were
 * over it.
 */
const racePanel = (height: number, tint: Tint) =>
    layers(inState(0, cell(tint)), at(10, 12, 80, height - 24, stage(80, height - 24, 36)));

/**
 * Returns a painter for a head with the given hair style. Styles count from 1, and sex is 0 for
 * the girls' pictures and 1 for the boys'. The head is drawn anew when the painter runs, not when
 * the table is built.
 */
const portrait =
    (style: number, sex: number, isDoram: boolean): Painter =>
    (canvas) => {
        // The Doram rows follow the two human ones, so a Doram with sex 1 reads row 3. A style
        // that the table lacks keeps its own number.
        const file = HairStyleRemapTable[isDoram ? sex + 2 : sex][style] ?? style;
        const head = drawFigure(modelHead(findHairStyle(file, sex, isDoram), 'open'), { yaw: -30, pitch: 9 });
        const palette = createPalette(headColours(0));
        // Twelve pixels of the drawing become ten in the picture. Pixels are left out and not
        // blended, because the drawing holds palette indices, and a mean of two indices would be
        // an unrelated colour.
        const shrink = 1.2;
        // The limit is the height after shrinking, so y * shrink stays below head.height and the
        // lookup stays inside the drawing. The same holds for x and the width.
        for (let y = 0; y < head.height / shrink; y++)
            for (let x = 0; x < head.width / shrink; x++) {
                // Turns a palette index into the place of its colour, at four bytes for each.
                // Inside this loop the name hides the imported painter helper.
                const at = head.data[Math.floor(y * shrink) * head.width + Math.floor(x * shrink)] * 4;
                // Centres the head on x 18, the middle of the 36 pixels, and adds the head's own
                // offset, shrunk by the same factor. The next line does so around y 20, a little
                // below the middle.
                const left = 18 + Math.round((head.x - head.width / 2) / shrink);
                const top = 20 + Math.round((head.y - head.height / 2) / shrink);
                // Index 0 is the empty part of the drawing. Skipping it leaves the canvas as it
                // was around the head.
                if (at > 0) put(canvas, left + x, top + y, [palette[at], palette[at + 1], palette[at + 2]]);
            }
    };

const portraits = (stem: string, count: number, sex: number, isDoram: boolean) =>
    Array.from({ length: count }, (_, i): SkinRow => {
        // The number in the name is also the style that is drawn, and both count from 1. The stem
        // "_girl" gives img_hairstyle_girl01.bmp to img_hairstyle_girl23.bmp.
        const name = `${GRIDS}/img_hairstyle${stem}${String(i + 1).padStart(2, '0')}.bmp`;
        return [name, 36, 36, portrait(i + 1, sex, isDoram)];
    });

/**
 * Makes a pair of pictures for each hair colour. The zero in the name is fixed, so the names have
 * two digits for up to nine colours; a tenth would be color010.
 */
const swatches = Array.from({ length: HAIR_COLOUR_COUNT }, (_, i): SkinRow => {
    // Takes the third shade of the hair as the colour to show. The shades are hex digits without
    // the "#". The swatch leaves 3 pixels free on each side of the 28.
    const swatch = at(3, 3, 22, 22, plate(`#${headColours(i)[HAIR][2]}`));
    // For "off" the swatch stands alone. For "on" a teal plate lies below it and shows as a rim in
    // the free 3 pixels, so the plate has to come first in layers.
    return [`${GRIDS}/color0${i + 1}_{off,on}.bmp`, 28, 28, byState(swatch, layers(plate('teal'), swatch))];
});

/** The title backgrounds, and the windows that log in, choose a character and create one. */
// biome-ignore format: a row for each picture
export const characterScreenSkin: SkinTable = [
    ['{bgi_temp.bmp,t_login.jpg}', 320, 200, hills],
    [`${LOGIN}/win_login.bmp`, 280, 120, layers(panel({ title: 'Log in', foot: 28 }), loginForm(30, 91, 127, [29, 61], 18))],
    [`${LOGIN}/bg_login.tga`, 301, 132, layers(panel({ title: 'Log in' }), loginForm(10, 58, 138, [30, 58], 22), at(283, 2, 14, 14, iconButton('x', 'red')))],
    [`${LOGIN}/chk_save{off,on}.bmp`, 42, 12, tickBox('Save')],
    [`${LOGIN}/btn_request{,_a,_b}.bmp`, 42, 20, button('Join', 'wood')],
    [`${LOGIN}/btn_connect{,_a,_b}.bmp`, 42, 20, button('Log in')],
    [`${LOGIN}/btn_exit{,_a,_b}.bmp`, 42, 20, button('Exit', 'wood')],
    [`${LOGIN}/bt_start_${NORMAL}`, 84, 84, button('Log in')],
    [`${LOGIN}/bt_join_${NORMAL}`, 84, 21, button('', 'sand')],

    [`${LOGIN}/win_select.bmp`, 576, 342, oldSelect],
    [`${LOGIN}/win_select2.bmp`, 576, 358, oldSelect],
    [`${LOGIN}/box_select.bmp`, 139, 144, border('teal', 3)],
    ['scroll1left.bmp', 13, 13, iconButton('chevron-left', 'wood')],
    ['scroll1right.bmp', 13, 13, iconButton('chevron-right', 'wood')],
    ['btn_make{,_a,_b}.bmp', 42, 20, button('Create')],
    ['btn_del{,_a,_b}.bmp', 42, 20, button('Delete', 'red')],
    ['btn_del_res{,_a,_b}.bmp', 67, 20, button('Delete...', 'red')],
    ['btn_cancel_res{,_a,_b}.bmp', 67, 20, button('Keep')],
    [`${SELECT}/bg_select_character.bmp`, 576, 358, newSelect],
    [`${SELECT}/select_mark.bmp`, 134, 144, border('teal', 3)],
    [`${SELECT}/chr_arrow_l_${OUT}`, 14, 20, iconButton('chevron-left', 'wood')],
    [`${SELECT}/chr_arrow_r_${OUT}`, 14, 20, iconButton('chevron-right', 'wood')],
    [`${SELECT}/btn_add_${OUT}`, 32, 32, iconButton('plus')],
    [`${SELECT}/page_ball_{empty,fill}.bmp`, 8, 8, byState(plate('sand'), plate('teal'))],
    [`${CARDS}/img_slot_normal.bmp`, 157, 195, usedCard],
    [`${CARDS}/img_slot2_normal.bmp`, 157, 195, card(layers(cell(), at(50, 44, 40, 40, glyph('plus', 'wood')), at(0, 90, 141, 24, label('Double-click\nto create', { tint: '#7d5238' }))))],
    [`${CARDS}/img_slot_select{0,1,2,3,4,5,6,7}.bmp`, 157, 195, byState(...GLOW.map((tint) => layers(usedCard, border(tint, 4))))],
    [`${CARDS}/img_info.bmp`, 185, 585, layers(panel({ title: 'Character' }), at(68, 28, 48, 48, icon('scroll-text', 'sand')), column(18, 89, 17, ['Map', ...FACTS.slice(1), ...STATS]))],
    [`${CARDS}/bt_info_${NORMAL}`, 131, 24, button('', 'sand')],
    [`${CARDS}/bt_gamestart_{off,over,press}.bmp`, 165, 110, button('')],
    [`${CARDS}/bt_close2_${NORMAL}`, 17, 18, iconButton('x', 'red')],
    ['renewalparty/icon_jobs_0.bmp', 25, 25, iconButton('sprout', 'green')],
    ['renewalparty/icon_jobs_4218.bmp', 25, 25, iconButton('cat', 'orange')],

    [`${LOGIN}/win_make.bmp`, 576, 342, layers(panel({ title: 'New character', foot: 28 }), at(36, 90, 120, 146, stage(120, 146, 36)), text(28, 246, 'Name'), column(456, 40, 16, STATS))],
    [`${LOGIN}/win_make2.bmp`, 150, 240, layers(fill('paper'), at(24, 8, 102, 124, stage(102, 124, 30)), at(0, 174, 150, 13, label('Hair style')), at(0, 204, 150, 13, label('Hair colour')))],
    [`${LOGIN}/name-edit.bmp`, 102, 18, cell('white')],
    ...STATS.map((stat): SkinRow => [`${LOGIN}/arw-${stat.toLowerCase()}{0,1}.bmp`, 36, 36, byState(button(stat), inState(2, button(stat)))]),
    ['basic_interface/btnbar_{left2,right2}.bmp', 12, 29, titleBar()],
    [`${ARROWS}/bg_create_character.bmp`, 576, 358, layers(panel({ title: 'New character' }), at(400, 30, 120, 128, stage(120, 128, 34)), column(364, 171, 32, ['Name', 'Sex', 'Hair style', 'Hair colour']))],
    [`${ARROWS}/img_{human,doram}_off.bmp`, 330, 156, racePanel(156, '#efe2c0')],
    [`${ARROWS}/img_{human,doram}_on.bmp`, 330, 156, racePanel(156, '#d3e6cf')],
    [`${ARROWS}/select_mark_cha_create.bmp`, 330, 156, border('teal', 3)],
    [`${ARROWS}/chr_arrow_rotate_l_${OUT}`, 24, 24, iconButton('rotate-cw', 'wood')],
    [`${ARROWS}/chr_arrow_rotate_r_${OUT}`, 24, 24, iconButton('rotate-ccw', 'wood')],
    [`${ARROWS}/btn_gender_m_${OUT}`, 60, 22, byState(button('Male', 'sand'), button('Male', 'paper'), button('Male'))],
    [`${ARROWS}/btn_gender_f_${OUT}`, 60, 22, byState(button('Female', 'sand'), button('Female', 'paper'), button('Female'))],
    [`${ARROWS}/arrow_box_l_${OUT}`, 60, 22, iconButton('chevron-left', 'wood')],
    [`${ARROWS}/arrow_box_r_${OUT}`, 60, 22, iconButton('chevron-right', 'wood')],
    [`${ARROWS}/btn_create_${OUT}`, 148, 36, button('Create')],
    [`${GRIDS}/bg_makebg.bmp`, 794, 422, layers(panel({ title: '', foot: 43 }), at(314, 32, 238, 340, stage(238, 340, 120)), text(345, 319, 'Name'))],
    [`${GRIDS}/img_{human,doram}_off.bmp`, 280, 166, racePanel(166, '#efe2c0')],
    [`${GRIDS}/img_{human,doram}_on.bmp`, 280, 166, layers(racePanel(166, '#d3e6cf'), border('teal', 3))],
    [`${GRIDS}/bt_male_{off,on}.bmp`, 84, 30, byState(button('Male', 'sand'), button('Male'))],
    [`${GRIDS}/bt_female_{off,on}.bmp`, 84, 30, byState(button('Female', 'sand'), button('Female'))],
    [`${GRIDS}/bt_leftturn_${NORMAL}`, 30, 30, iconButton('rotate-cw', 'wood')],
    [`${GRIDS}/bt_rightturn_${NORMAL}`, 30, 30, iconButton('rotate-ccw', 'wood')],
    [`${GRIDS}/bt_hairstyle_{normal,select}.bmp`, 40, 38, byState(cell(), layers(inState(1, cell()), border('teal')))],
    [`${GRIDS}/bt_close_${NORMAL}`, 17, 16, iconButton('x', 'red')],
    [`${GRIDS}/bt_make_${NORMAL}`, 130, 30, button('', 'sand')],
    ...portraits('', 23, 1, false),
    ...portraits('_girl', 23, 0, false),
    ...portraits('_doramboy', 6, 1, true),
    ...portraits('_doramgirl', 6, 0, true),
    ...swatches,
];
