/*
 * Draws the refining, grade and enchant windows. Small helpers build painters, and the table ties
 * them to file names and sizes. Animation frames and button looks both come from the state number:
 * the glow turns it into a radius, while buttons and cells use it to choose a look. Helpers that
 * remap states exist because some file lists skip a look that the button painter counts.
 */
import { at, byState, inState, layers } from './painters/arrange';
import { button, iconButton } from './painters/controls';
import { glyph, icon } from './painters/icons';
import { label } from './painters/label';
import { type Painter, type Tint, toColour } from './painters/Painter';
import { border, cell, fill, panel, plate } from './painters/surfaces';
import type { SkinRow, SkinTable } from './skinFiles';

/**
 * The prefixes end in a slash because the rows join them straight to the file name.
 */
const REFINE = 'refining_renewal/';
const GRADE = 'grade_enchant/';
const ENCHANT = 'enchantui/';
const NIGHT = '#232a3a';

/** A light around a point, given in parts of the picture, that swells and shrinks from state to state. */
const glowAt =
    (centreX: number, centreY: number, tint: Tint, size: number): Painter =>
    (canvas, state) => {
        // Any alpha from the tint is dropped here, as the fade below sets its own for each pixel.
        const [red, green, blue] = toColour(tint);
        // The sine keeps the radius within a quarter of its base. For a width of 66 and a size of
        // 0.25 the base is 16.5, which is the radius in state 0; state 1 gives about 20.5.
        const radius = canvas.width * size * (1 + 0.25 * Math.sin(state * 1.3));
        for (let y = 0; y < canvas.height; y++) {
            for (let x = 0; x < canvas.width; x++) {
                // The centre scales with width and height separately, but the radius with the
                // width alone, so the light stays round in the picture's own pixels.
                const distance = Math.hypot(x - centreX * canvas.width, y - centreY * canvas.height);
                // Alpha falls evenly from 255 at the centre to 0 at the rim, and is 128 halfway.
                // The strict test keeps it from going negative.
                if (distance < radius) canvas.dab(x, y, [red, green, blue, Math.round(255 * (1 - distance / radius))]);
            }
        }
    };

/**
 * Backgrounds of the forge. There are about seventy, so they have a quarter of the panel's size, and the panel
 * stretches them.
 */
function forge(name: string, first: number, last: number, tint: Tint, size: number): SkinRow {
    // Both ends are included and numbers get two digits: 9 to 13 gives 09, 10, 11, 12 and 13.
    const frames = Array.from({ length: last - first + 1 }, (_, i) => String(first + i).padStart(2, '0'));
    // The fill must come first, or it would cover the light. In a 66 by 75 picture the light's
    // centre is at 33, 51.
    const painter = layers(fill('#4a5570', NIGHT), glowAt(0.5, 0.68, tint, size));
    // Putting the array into the text joins it with commas and no spaces, which is just the list
    // the braces need, such as {09,10,11,12,13}.
    return [`${REFINE}bg_refining${name}_{${frames}}.bmp`, 66, 75, painter];
}

/**
 * For files named normal, press, disable. The button painter counts the hover look as state 1, so
 * the second and third files must ask for states 2 and 3.
 */
const pressable = (tint: Tint) => byState(button('', tint), inState(2, button('', tint)), inState(3, button('', tint)));
const row = (chosen: Tint = '#ffd98a') => byState(cell(), cell('#f8efd6'), cell(chosen));

/**
 * Positions fit a picture of 400 by 330. The two wide boxes on the right both end at x 388, and
 * the Zeny label starts 3 pixels after its cell, which ends at 277.
 */
const gradeBench = layers(
    panel({ title: 'Grade' }),
    at(22, 52, 108, 212, cell('#59647e')),
    at(153, 29, 235, 45, fill('#10141c')),
    at(189, 215, 199, 50, cell()),
    at(153, 298, 124, 20, cell()),
    at(280, 298, 30, 20, label('Zeny')),
);

/**
 * Each picture holds the whole strip of four tabs, and the state only decides which one is gold.
 * The plates themselves are drawn in state 0, so the strip's state doesn't change their shape. In
 * state 2 the gold tab starts at x 130; the last tab ends at 259 of 260.
 */
const tabs: Painter = (canvas, state) => {
    for (const tab of [0, 1, 2, 3]) at(tab * 65, 0, 64, 22, plate(tab === state ? 'gold' : 'paper'))(canvas, 0);
};

export const enhancementSkin: SkinTable = [
    forge('_wait', 0, 3, 'steel', 0.25),
    forge('a_ready', 0, 2, 'gold', 0.3),
    forge('b_ready', 0, 2, 'blue', 0.3),
    forge('a_process', 0, 8, 'gold', 0.45),
    forge('b_process', 0, 8, 'orange', 0.45),
    forge('_process', 9, 13, 'white', 0.6),
    forge('_success', 0, 16, 'green', 0.5),
    forge('_fail', 0, 19, 'red', 0.4),
    [`${REFINE}slot_select_blue{0,1,2,3}.bmp`, 46, 53, border('blue')],
    [`${REFINE}slot_select_red.bmp`, 46, 53, border('red')],
    [`${REFINE}bt_refining_{normal,press,disable}.bmp`, 92, 45, pressable('teal')],
    [`${REFINE}bt_refining_return_success_{normal,press}.bmp`, 101, 38, pressable('teal')],
    [`${REFINE}bt_refining_return_fail_{normal,press}.bmp`, 101, 38, pressable('wood')],
    [`${REFINE}bt_refining_again_success_{normal,press,disable}.bmp`, 101, 50, pressable('green')],
    [`${REFINE}bt_refining_again_fail_{normal,press,disable}.bmp`, 101, 50, pressable('red')],
    [`${REFINE}ico_notice.bmp`, 14, 14, glyph('info')],
    ['btn_cancel2_{normal,over,press}.bmp', 42, 20, button('Cancel')],

    [`${GRADE}bg_grade_enchant.bmp`, 400, 330, gradeBench],
    [`${GRADE}bg_gradeitem{1,2,3,4,5}.bmp`, 104, 208, layers(fill('#3d5f8a', NIGHT), glowAt(0.5, 0.4, 'teal', 0.5))],
    [`${GRADE}gradewheel{1,2,3}.bmp`, 43, 23, icon('cog', 'steel')],
    [`${GRADE}btn_start{,_disable}.bmp`, 82, 28, byState(button('Start'), inState(3, button('Start')))],
    [`${GRADE}btn_material{,_over,_pick}.bmp`, 235, 37, row()],
    [`${GRADE}btn_chance_up{,_over,_pick}.bmp`, 34, 24, iconButton('plus')],
    [`${GRADE}btn_chance_down{,_over,_pick}.bmp`, 34, 24, iconButton('minus')],
    [`${GRADE}caution.bmp`, 9, 9, glyph('dot', 'gold')],
    ['cashemotion/btn_close_{normal,over}.bmp', 13, 13, iconButton('x')],
    ['inventory/btn_close_{out,over,press}.bmp', 64, 24, button('Close')],

    [`${ENCHANT}bg_enchantui.bmp`, 69, 47, fill('paper', 'sand')],
    [
        `${ENCHANT}bg_subpage{,b,y}.bmp`,
        47,
        38,
        byState(fill('#f6ecd0', '#e6d29c'), fill('#e2edf8', '#b4cdea'), fill('#e8f3d8', '#c2dca4')),
    ],
    [`${ENCHANT}bg_enc_menu{0,1,2,3}.bmp`, 260, 22, tabs],
    [`${ENCHANT}btn_enc{,_over,_press,_dis}.bmp`, 140, 40, iconButton('wand-sparkles')],
    [`${ENCHANT}scroll_arrow_up.bmp`, 13, 13, iconButton('chevron-up')],
    [`${ENCHANT}scroll_arrow_dowm.bmp`, 13, 13, iconButton('chevron-down')],
    [`${ENCHANT}scroll_{bg,btn}.bmp`, 13, 13, byState(fill('sand'), fill('teal'))],
    [`${ENCHANT}bg_enc_gear{,_over,_press}.bmp`, 200, 50, row()],
    [`${ENCHANT}btn_enc_item{,_over,_press}.bmp`, 150, 30, row()],
    [
        `${ENCHANT}btn_socket_{out,over,select}.bmp`,
        44,
        44,
        byState(icon('circle', 'paper'), icon('circle', 'white'), icon('circle', 'gold')),
    ],
    [`${ENCHANT}bg_enc_{on,off}.bmp`, 70, 50, byState(cell('#d5ecc0'), cell('#f0c4b8'))],
];
