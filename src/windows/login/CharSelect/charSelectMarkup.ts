/*
 * Builds the HTML of the character windows as strings. The class names are the link to the code:
 * the window binds its actions to buttons by class and fills the info fields by class, while the
 * layouts match canvases to slots by their order in the document. Renaming a class or moving a
 * canvas therefore needs a change there too.
 */
import { CARD_COUNT } from './GridSlots';

const POSITIONS = [1, 2, 3];
const STATS = ['str', 'agi', 'vit', 'int', 'dex', 'luk'];

const fields = (...names: string[]) => names.map((name) => `<div class="${name}"></div>`).join('');

/**
 * The name of the normal picture differs between button sets, so it is a parameter. `btn_add` with
 * `out` gives `btn_add_out.bmp`, `btn_add_over.bmp` and `btn_add_press.bmp`.
 */
const pictures = (stem: string, normal: string) =>
    `bg="${stem}_${normal}.bmp" hover="${stem}_over.bmp" down="${stem}_press.bmp"`;

interface PagedParts {
    readonly id: string;
    readonly background: string;
    readonly hasReservation?: boolean;
    readonly hasPageBalls?: boolean;
}

const PAGE_TEXTS = `
<div class="box_select slot1" data-background="login_interface/box_select.bmp"></div>
${POSITIONS.map((n) => `<canvas class="slot${n}" width="126" height="132"></canvas>`).join('')}
<ui-button class="arrow left" bg="scroll1left.bmp"></ui-button>
<ui-button class="arrow right" bg="scroll1right.bmp"></ui-button>
<div class="pageinfo"><span class="current"></span> / <span class="count"></span></div>`;

/**
 * Each place has its own button for a new character, shown while its slot is empty. `pagebtn`
 * starts empty, and the layout fills it with a ball for each page.
 */
const PAGE_BALLS = `
<div class="box_select slot1" data-background="select_character/select_mark.bmp"></div>
${POSITIONS.map((n) => `<canvas class="slot${n}" width="133" height="132"></canvas>`).join('')}
${POSITIONS.map((n) => `<ui-button class="add make${n}" ${pictures('select_character/btn_add', 'out')}></ui-button>`).join('')}
<ui-button class="arrow left" ${pictures('select_character/chr_arrow_l', 'out')}></ui-button>
<ui-button class="arrow right" ${pictures('select_character/chr_arrow_r', 'out')}></ui-button>
<div class="pageinfo"><div class="pagebtn"></div></div>`;

const DIRECT_DELETION = '<ui-button class="btn delete" picture="btn_del">Delete</ui-button>';

/**
 * The window decides at each selection which of these buttons are visible. The labels count places
 * on the page from 1, not slots.
 */
const RESERVED_DELETION = `
${POSITIONS.map((n) => `<div class="timedelete slot${n}"></div>`).join('')}
<ui-button class="btn delete wide" picture="btn_del_res">Delete</ui-button>
<ui-button class="btn canceldelete wide" picture="btn_cancel_res">Keep</ui-button>
<ui-button class="btn finaldelete" picture="btn_del">Delete</ui-button>`;

export const createPagedMarkup = ({ id, background, hasReservation, hasPageBalls }: PagedParts): string => `
<div id="${id}" class="paged" data-background="${background}">
    ${hasPageBalls ? PAGE_BALLS : PAGE_TEXTS}
    <div class="slotinfo"><span class="number"></span></div>
    <div class="charinfo">
        <div class="column">${fields('name', 'job', 'lvl', 'exp', 'hp', 'sp', 'map')}</div>
        <div class="column stats">${fields(...STATS)}</div>
    </div>
    ${hasReservation ? RESERVED_DELETION : DIRECT_DELETION}
    <ui-button class="btn make" picture="btn_make">Create</ui-button>
    <ui-button class="btn ok" picture="btn_ok">OK</ui-button>
    <ui-button class="btn cancel" picture="btn_cancel">Cancel</ui-button>
</div>`;

/**
 * Slots count from 0 here. The canvas must stay a direct child of the card, because the layout
 * reaches the name and the job icon through the canvas's parent.
 */
const card = (slot: number) => `
<div class="char_canvas">
    <canvas id="slot${slot}" width="157" height="195"></canvas>
    <div class="name"></div>
    <div class="job_icon"></div>
    <div class="timedelete slot${slot} hidden"></div>
</div>`;

/**
 * The three deletion buttons share one set of pictures and differ by their text.
 */
const infoButton = (name: string, stem: string, normal: string, message: number, text: string) =>
    `<ui-button class="btn ${name}" ${pictures(`select_character_ver3/${stem}`, normal)}>` +
    `<ui-text msg="${message}">${text}</ui-text></ui-button>`;

/**
 * The info panel has no name field, since the cards show the names. There is no Create button
 * either: a double click or Enter on an empty slot asks for a new character.
 */
export const createGridMarkup = (): string => `
<div id="CharSelectV4">
    <div class="char_select_container">
        <div class="char_list ui-scroll">${Array.from({ length: CARD_COUNT }, (_, slot) => card(slot)).join('')}</div>
        <div class="charinfo ui-scroll" data-background="select_character_ver3/img_info.bmp">
            ${fields('map', 'job', 'lvl', 'exp', 'hp', 'sp', ...STATS)}
            ${infoButton('delete', 'bt_info', 'normal', 3339, 'Delete')}
            ${infoButton('canceldelete', 'bt_info', 'normal', 3340, 'Cancel deletion')}
            ${infoButton('finaldelete', 'bt_info', 'normal', 3342, 'Delete for good')}
            ${infoButton('ok', 'bt_gamestart', 'off', 3341, 'Start')}
        </div>
        <ui-button class="cancel ui-textbutton" ${pictures('select_character_ver3/bt_close2', 'normal')}>×</ui-button>
    </div>
</div>`;
