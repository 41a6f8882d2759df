/*
 * Builds the HTML of the four creation layouts as plain strings, put together once when the module
 * loads. Small helpers write the parts that recur, such as canvases, buttons, radio inputs with
 * their labels, and hair grids; the exported constants combine them. The ids and classes are a
 * contract: the window, ClassicChooser, the race controls and the hair arrows of each layout find
 * their elements by them, so a renamed one must be changed there too. Some ids also carry data,
 * since the number at the start of a hair radio's id is the value chosen.
 */
import { STATS } from '../../../player/status/stats';

/**
 * Every grid has this many cells, whether or not there is a style for each. The human grids fill
 * 23 of them and the doram grids 6; the others stay empty.
 */
const CELLS_OF_A_GRID = 24;
/**
 * The colours are numbered from 0, so these are the values 0 to 8 of headpalette.
 */
const HAIR_COLOURS = 9;

/**
 * Calls `part` with indexes from 0 and joins the results without a separator.
 */
const repeat = (count: number, part: (index: number) => string) =>
    Array.from({ length: count }, (_, i) => part(i)).join('');
/**
 * Takes a whole attribute, because some layouts find the canvas by class and others by id.
 * GROUND_X and GROUND_Y are fixed for this size, so they have to change along with it.
 */
const preview = (attribute: string) => `<canvas ${attribute} width="65" height="110"></canvas>`;
/**
 * The message number goes into an attribute and the fallback is the element's text. Without a
 * fallback the element starts empty.
 */
const text = (name: string, message: number, fallback = '') =>
    `<div class="${name}" data-text="${message}">${fallback}</div>`;
/**
 * The name becomes a class, by which the `hairArrows` option of a layout finds the button.
 */
const arrow = (name: string, picture: string) => `<ui-button class="arrow ${name}" bg="${picture}.bmp"></ui-button>`;
/**
 * `normal` is the ending of the picture at rest, which differs between picture sets. The stem
 * "make_character/btn_create" with "out" gives btn_create_out.bmp, btn_create_over.bmp and
 * btn_create_press.bmp.
 */
const button = (classes: string, stem: string, normal: string, content = '') =>
    `<ui-button class="${classes}" bg="${stem}_${normal}.bmp" hover="${stem}_over.bmp" down="${stem}_press.bmp">${content}</ui-button>`;
/**
 * The window looks for the id "char_name" in every layout, so each layout needs exactly one such
 * field.
 */
const nameField = (attribute: string) =>
    `<input id="char_name" type="text" data-max-bytes="23" aria-label="Name" autocomplete="off" spellcheck="false" ${attribute}>`;

const CLASSIC_NAME = nameField('data-background="login_interface/name-edit.bmp"');
const CLASSIC_BUTTONS = `
<div class="btns">
    <ui-button class="make" picture="btn_make">Create</ui-button>
    <ui-button class="cancel" picture="btn_cancel">Cancel</ui-button>
</div>`;

/**
 * The stat's name serves as class, picture name and caption. ClassicChooser adds its listener
 * through the class.
 */
const statButton = (stat: string) =>
    `<ui-button class="${stat} ui-textbutton" bg="login_interface/arw-${stat}0.bmp" down="login_interface/arw-${stat}1.bmp">${stat}</ui-button>`;

/**
 * The square canvas holds the stats' hexagon, whose radius is half its height. The 5 in each info
 * cell equals the starting stat and is overwritten when the window is reset.
 */
export const STATS_MARKUP = `
<div id="charcreate" class="form" data-background="login_interface/win_make.bmp">
    <div class="chargen">
        ${preview('class="preview"')}
        ${arrow('left', 'scroll1left')}${arrow('up', 'scroll0up')}${arrow('right', 'scroll1right')}
    </div>
    ${CLASSIC_NAME}
    <div class="graph"><canvas width="158" height="158"></canvas>${STATS.map(statButton).join('')}</div>
    <div class="info">${STATS.map((stat) => `<div class="${stat}">5</div>`).join('')}</div>
    ${CLASSIC_BUTTONS}
</div>`;

/** A bar of three pictures. The middle one is repeated to fill the bar. */
const bar = (name: string, stem: string, end: string, content: string) => `
<div class="${name} bar" data-background="basic_interface/${stem}_mid${end}.bmp">
    <div class="end" data-background="basic_interface/${stem}_left${end}.bmp"></div>
    <div class="end" data-background="basic_interface/${stem}_right${end}.bmp"></div>
    ${content}
</div>`;

/**
 * Both pairs of arrows use the same two pictures, so only the classes tell style from colour.
 */
export const SMALL_MARKUP = `
<div id="charcreate_v2" class="form">
    ${bar('titlebar', 'titlebar', '', text('title', 2368, 'New character'))}
    <div class="content" data-background="login_interface/win_make2.bmp">
        ${preview('class="preview"')}
        ${CLASSIC_NAME}
        ${arrow('styleleft', 'scroll1left')}${arrow('styleright', 'scroll1right')}
        ${arrow('colorleft', 'scroll1left')}${arrow('colorright', 'scroll1right')}
    </div>
    ${bar('footer', 'btnbar', '2', CLASSIC_BUTTONS)}
</div>`;

/**
 * The three numbers are the messages for title, description and jobs, in this order. The preview
 * lies inside the label, so a click on the figure also presses the radio input, which is where the
 * listener sits.
 */
const arrowRacePanel = (race: string, [title, description, jobs]: readonly number[]) => `
<div class="race_panel ${race}">
    <input type="radio" name="race" id="${race}">
    <label class="label" for="${race}" data-background="make_character/img_${race}_off.bmp"
        data-hover="make_character/img_${race}_on.bmp" data-down="make_character/img_${race}_on.bmp">
        <div class="mark"></div>
        ${text('race_title', title, race)}${text('description', description)}${text('jobs', jobs)}
        ${preview(`id="canvas_${race}"`)}
    </label>
</div>`;

/**
 * The pictures are named by the first letter, as in btn_gender_m_over.bmp for "male". The picture
 * at rest isn't set here, because show() paints it on the container.
 */
const arrowGender = (gender: string) => `
<div id="${gender}_container">
    <input type="radio" name="gender" id="${gender}">
    <label class="button ${gender}" for="${gender}" data-hover="make_character/btn_gender_${gender[0]}_over.bmp"
        data-down="make_character/btn_gender_${gender[0]}_press.bmp"></label>
</div>`;

/**
 * Both rows use the classes "left" and "right", so a selector must start with the row's name, as
 * in ".hairstyle .left".
 */
const arrowRow = (name: string) => `
<div class="${name}">
    ${button('left', 'make_character/arrow_box_l', 'out')}${button('right', 'make_character/arrow_box_r', 'out')}
</div>`;

export const ARROWS_MARKUP = `
<div id="charcreate_v3" class="form" data-background="make_character/bg_create_character.bmp">
    <ui-button class="button close" bg="basic_interface/sys_close_off.bmp" hover="basic_interface/sys_close_on.bmp"></ui-button>
    ${arrowRacePanel('human', [3016, 3020, 3017])}
    ${arrowRacePanel('doram', [3018, 3021, 3019])}
    <div id="style">
        ${preview('id="canvas_model"')}
        ${button('rot_left', 'make_character/chr_arrow_rotate_l', 'out')}
        ${button('rot_right', 'make_character/chr_arrow_rotate_r', 'out')}
        ${nameField('maxlength="24"')}
        <div class="gender">${arrowGender('male')}${arrowGender('female')}</div>
        ${arrowRow('hairstyle')}${arrowRow('haircolor')}
    </div>
    ${button('button make ui-textbutton', 'make_character/btn_create', 'out', 'Create')}
</div>`;

/**
 * The canvas has the plain race as its id, so the radio input needs the longer one, such as
 * "human_race".
 */
const gridRacePanel = (race: string, title: number, description: number) => `
<div class="${race}">
    <input type="radio" name="race" class="race" id="${race}_race">
    <label class="${race}_label" for="${race}_race">
        ${text('race_title', title, race)}${text('description', description)}${preview(`id="${race}"`)}
    </label>
</div>`;

const gridGender = (gender: string) => `
<div id="${gender}_container">
    <input type="radio" name="gender" class="gender_button" id="${gender}">
    <label class="${gender}_button" for="${gender}"></label>
</div>`;

/**
 * The id joins race and sex, as in "doram_male", and show() builds the same text to find the grid.
 * Grids start hidden until show() reveals the one that fits the choice. All four share one radio
 * name, so only one style can be checked among them.
 */
function styleGrid(id: string, stem: string, styleCount: number): string {
    // Styles count from 1. Style 7 of "human_male" gets the id "7_human_male" and, with the stem
    // "img_hairstyle", the picture img_hairstyle07.bmp.
    const choice = (style: number) =>
        `<input type="radio" name="hstyle" class="hstyle" id="${style}_${id}">` +
        `<label class="hstyle_button" for="${style}_${id}" ` +
        `data-background="make_character_ver2/${stem}${String(style).padStart(2, '0')}.bmp"></label>`;
    // Filled cells come before the empty ones, so a cell's position plus 1 is its style. The
    // painting in show() relies on that.
    const cell = (i: number) => `<div class="styleCol style${i + 1}">${i < styleCount ? choice(i + 1) : ''}</div>`;
    return `<div class="hair-style" id="${id}" hidden>${repeat(CELLS_OF_A_GRID, cell)}</div>`;
}

/**
 * Unlike styles, colours count from 0, so the first radio input has the id "0_color".
 */
const colourCell = (colour: number) => `
<div class="colorCol cstyle0${colour}">
    <input type="radio" name="hcolor" class="hcolor" id="${colour}_color">
    <label class="hcolor_button" for="${colour}_color"></label>
</div>`;

/**
 * The style counts must cover the styles that can be chosen: show() looks up a radio input for the
 * current style and race. The Back button has the class "return" and closes the window just as
 * "cancel" does.
 */
export const GRIDS_MARKUP = `
<div id="charcreate_v4" class="form" data-background="make_character_ver2/bg_makebg.bmp">
    ${text('title', 3355, 'New character')}
    <div class="race_select">${gridRacePanel('human', 3016, 3020)}${gridRacePanel('doram', 3018, 3021)}</div>
    <div id="style">
        <div class="gender">${gridGender('male')}${gridGender('female')}</div>
        <div class="model">${preview('id="style_model"')}</div>
        ${button('rot_left', 'make_character_ver2/bt_leftturn', 'normal')}
        ${button('rot_right', 'make_character_ver2/bt_rightturn', 'normal')}
        ${nameField('maxlength="24"')}
    </div>
    <div id="hair_setting">
        <div class="hairstyle_row">
            ${text('hair_style_title', 3346, 'Hair style')}
            <div class="hair_styles">
                ${styleGrid('human_male', 'img_hairstyle', 23)}
                ${styleGrid('human_female', 'img_hairstyle_girl', 23)}
                ${styleGrid('doram_male', 'img_hairstyle_doramboy', 6)}
                ${styleGrid('doram_female', 'img_hairstyle_doramgirl', 6)}
            </div>
        </div>
        <div class="haircolor_row">
            ${text('hair_color_title', 3347, 'Hair colour')}
            <div class="hair_colors">${repeat(HAIR_COLOURS, colourCell)}</div>
        </div>
    </div>
    <div class="btns">
        ${button('btn cancel', 'make_character_ver2/bt_close', 'normal')}
        ${button('btn make', 'make_character_ver2/bt_make', 'normal', '<ui-text msg="3345">Create</ui-text>')}
        ${button('btn return', 'make_character_ver2/bt_make', 'normal', '<ui-text msg="3351">Back</ui-text>')}
    </div>
</div>`;
