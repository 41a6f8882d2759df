/*
 * Lists the pictures for quests, achievements, attendance and reputation, each with its file name,
 * width, height and painter. Names in braces are counted from 0, and that number reaches the
 * painter as its state, so their order decides which picture looks chosen or pressed. Larger
 * pictures are built with `layers`, where later painters cover earlier ones, and `at`, which
 * places a part by its left, top, width and height in pixels.
 */
import { at, byState, inState, layers } from './painters/arrange';
import { button, iconButton, radioButton, tabStrip, tickBox } from './painters/controls';
import { glyph, icon } from './painters/icons';
import { label } from './painters/label';
import { border, cell, fill, panel, paper, titleBar } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * The text starts at the left edge of an area of 80 by 12 pixels; whatever goes beyond that area
 * is cut off.
 */
const caption = (left: number, top: number, text: string) => at(left, top, 80, 12, label(text, { align: 'left' }));

/**
 * The panel must come first, as it fills the whole picture. The positions suit the 350 by 375
 * pixels given in `quests`: the fields leave 20 pixels on both sides, and the captions "Summary"
 * and "Task" start 14 pixels above their fields.
 */
const classicPane = layers(
    panel({ title: 'Quest' }),
    at(40, 40, 50, 50, icon('scroll-text', 'sand')),
    caption(25, 116, 'Summary'),
    at(20, 130, 310, 130, cell()),
    caption(25, 265, 'Task'),
    at(20, 279, 310, 48, cell()),
    caption(214, 330, 'Done'),
    caption(288, 330, 'Of'),
);

/**
 * The four backgrounds differ only in the chosen tab: `layers` and `at` pass the state on to
 * `tabStrip`, which gives each tab 400 / 4 = 100 pixels. In the narrow strip of 93 pixels each tab
 * gets 31, enough for three letters below each other, so longer words would be cut there.
 * `byState` calls its painters with state 0, so the second picture of a pair such as lock and
 * lock-open is a normal button, not one under the pointer.
 */
const quests: SkinTable = [
    [
        'renew_questui/bg_quest{1,2,3,4}.bmp',
        381,
        466,
        layers(panel({ foot: 26 }), at(2, 20, 28, 400, tabStrip('Ongoing', 'Special', 'Resting', 'Waiting'))),
    ],
    ['renew_questui/bg_questsub.bmp', 342, 17, titleBar()],
    ['renew_questui/checkbox_{off,on}.bmp', 12, 12, tickBox()],
    ['renew_questui/bg_questlist{,_check}.bmp', 330, 42, cell()],
    ['renew_questui/bt_lock{,_open}.bmp', 20, 20, byState(iconButton('lock', 'steel'), iconButton('lock-open'))],
    ['renew_questui/bt_check_{off,on}.bmp', 20, 20, byState(iconButton('eye-off', 'steel'), iconButton('eye'))],
    ['renew_questui/ico_nq.bmp', 24, 24, icon('scroll-text', 'sand')],
    ['renew_questui/img_radere.bmp', 14, 14, icon('leaf', 'green')],
    ['renew_questui/img_questiocn.bmp', 38, 38, cell()],
    ['basic_interface/btn_close{,_a,_b}.bmp', 42, 20, button('Close', 'wood')],
    ['basic_interface/tab_que_0{1,2,3}.bmp', 20, 93, tabStrip('On', 'Off', 'All')],
    ['basic_interface/quest_window.bmp', 350, 375, classicPane],
    ['item/SG_FEEL.bmp', 24, 24, icon('scroll-text', 'sand')],
];

/**
 * Since `byState` passes on state 0, the pressed tabs need `inState(1, …)` to get the tinted face
 * of a chosen cell. Lists with a plain `cell()` receive the state directly. A border has to follow
 * its cell, which would otherwise paint over it. The reward icons are centred: 8 + 28 + 8 = 44.
 */
const achievements: SkinTable = [
    ['achievement_re/bg_upper.bmp', 750, 46, fill('sand', 'paper')],
    ['achievement_re/upper_trophy.bmp', 24, 24, icon('trophy', 'gold')],
    ['achievement_re/btn_radio_{off,on}.bmp', 12, 12, radioButton()],
    ['achievement_re/bg_tab.bmp', 100, 16, fill('sand')],
    ['achievement_re/bg_{summary,list,detail}.bmp', 64, 64, paper()],
    ['achievement_re/tab_{out,over,press}.bmp', 98, 34, byState(cell('sand'), cell('white'), inState(1, cell()))],
    ['achievement_re/tab_sub_{out,over,press}.bmp', 86, 24, byState(cell(), cell('white'), inState(1, cell()))],
    ['achievement_re/list_{out,press}.bmp', 305, 81, cell()],
    ['achievement_re/list_complete_{out,press}.bmp', 305, 81, layers(cell(), border('gold', 2))],
    ['achievement_re/detail_stamp.bmp', 56, 56, glyph('badge-check', 'red')],
    ['achievement_re/badge_complete.bmp', 28, 28, icon('medal', 'gold')],
    [
        'achievement_re/list_rewardbox_{default,not_receive}.bmp',
        26,
        26,
        byState(icon('gift', 'grey'), icon('gift', 'red')),
    ],
    ['achievement_re/reward_title.bmp', 44, 44, layers(cell(), at(8, 8, 28, 28, icon('crown', 'gold')))],
    ['achievement_re/reward_buff.bmp', 44, 44, layers(cell(), at(8, 8, 28, 28, icon('sparkles', 'blue')))],
    ['achievement_re/reward_item.bmp', 44, 44, cell()],
    ['achievement_re/btn_receive_{out,over,press}.bmp', 90, 30, button('Receive', 'green')],
    ['achievement_re/icon_battle.bmp', 40, 40, icon('swords', 'steel')],
    ['achievement_re/icon_adventure.bmp', 40, 40, icon('map', 'green')],
    ['achievement_re/icon_.bmp', 40, 40, icon('trophy', 'grey')],
];

/**
 * The 20 slots form four rows of five, with gaps of 6 pixels. Slot 7 is in column 2 of row 1, at
 * 10 + 2 * 64 = 138 and 91 + 66 = 157. Their size of 58 by 60 is also that of the
 * `bt_slot_{a,press}` pictures below, so change both together.
 */
const attendance: SkinTable = [
    [
        'check_attendance/attendance_bg.bmp',
        488,
        413,
        layers(
            paper(),
            border('wood', 2),
            at(371, 150, 80, 80, icon('calendar-check', 'orange')),
            at(350, 272, 122, 62, fill('teal')),
            ...Array.from({ length: 20 }, (_, i) => at(10 + (i % 5) * 64, 91 + Math.floor(i / 5) * 66, 58, 60, cell())),
        ),
    ],
    ['check_attendance/bt_ok_{normal,press}.bmp', 146, 30, button('Close', 'wood')],
    ['check_attendance/bt_slot_{a,press}.bmp', 58, 60, layers(cell(), border('orange', 2))],
    [
        'check_attendance/bt_slot_{off,complete}.tga',
        44,
        44,
        byState(glyph('circle-check', 'grey'), glyph('circle-check', 'red')),
    ],
];

/**
 * The arrows are single pictures and are painted in state 0. On these buttons the shape measures
 * 14 pixels, which is 0.68 of the shorter side of 20, rounded.
 */
const reputation: SkinTable = [
    ['reputation/bg_{info,highlight}.bmp', 313, 82, cell()],
    [
        'reputation/light_{empty,blue,red}.bmp',
        12,
        12,
        byState(icon('circle', 'white'), icon('circle', 'blue'), icon('circle', 'red')),
    ],
    ['reputation/btn_search{,_over,_press}.bmp', 24, 20, iconButton('search')],
    ['reputation/arrow_prev.bmp', 24, 20, iconButton('chevron-left')],
    ['reputation/arrow_next.bmp', 24, 20, iconButton('chevron-right')],
];

export const questSkin: SkinTable = [...quests, ...achievements, ...attendance, ...reputation];
