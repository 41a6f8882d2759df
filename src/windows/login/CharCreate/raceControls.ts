/*
 * Connects the markup of the two layouts with races to a RaceChooser. Control runs in a circle:
 * the listeners from bind() call the chooser, which updates its choice and calls show(), and
 * show() sets the radio inputs and pictures from that choice. The handlers therefore paint nothing
 * themselves, and the objects here hold no state of their own. Turning the model is the exception
 * to the circle, as it changes only the figure's direction.
 */
import { showPicture } from '../../../ui/kit/showPicture';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import {
    CharCreateHairRange,
    CharCreateRace,
    CharCreateSex,
    CharCreateStep,
    CharCreateTurn,
    type HairPart,
    stepWithin,
} from './creationRules';
import type { RaceControls } from './RaceChooser';

/**
 * The names are parts of ids, classes and picture names, so they must agree with the markup.
 */
const RACES = [
    ['human', CharCreateRace.HUMAN],
    ['doram', CharCreateRace.DORAM],
] as const;
const GENDERS = [
    ['male', CharCreateSex.MALE],
    ['female', CharCreateSex.FEMALE],
] as const;

function on(window: GUIComponent, event: 'click' | 'mousedown', selector: string, action: () => void): void {
    window.query(selector).addEventListener(event, action);
}

/**
 * Uses an attribute selector because ids such as "7_human_male" start with a digit, which "#"
 * doesn't accept without escaping.
 */
function check(window: GUIComponent, radioId: string, isChecked: boolean): void {
    window.query<HTMLInputElement>(`input[id="${radioId}"]`).checked = isChecked;
}

/** The controls of a layout in which hair is chosen with arrows. */
export const arrowControls: RaceControls = {
    canvases: ['#canvas_human', '#canvas_doram', '#canvas_model'],

    bind(window, chooser) {
        const stepHair = (part: HairPart, step: number) => {
            const { choice } = chooser;
            // The range depends on the race: from style 6, a step up leads to 1 for a doram but to
            // 7 for a human. The job must be a key of CharCreateHairRange, or the lookup throws.
            chooser.choose({ [part]: stepWithin(choice[part], step, CharCreateHairRange[choice.job][part]) });
        };
        for (const [race, job] of RACES) on(window, 'click', `#${race}`, () => chooser.chooseRace(job));
        for (const [gender, sex] of GENDERS) on(window, 'click', `.button.${gender}`, () => chooser.choose({ sex }));
        on(window, 'click', '.rot_left', () => chooser.turn(CharCreateTurn.LEFT));
        on(window, 'click', '.rot_right', () => chooser.turn(CharCreateTurn.RIGHT));
        on(window, 'click', '.hairstyle .left', () => stepHair('head', CharCreateStep.DECREASE));
        on(window, 'click', '.hairstyle .right', () => stepHair('head', CharCreateStep.INCREASE));
        on(window, 'click', '.haircolor .left', () => stepHair('headpalette', CharCreateStep.DECREASE));
        on(window, 'click', '.haircolor .right', () => stepHair('headpalette', CharCreateStep.INCREASE));
    },

    show(window, choice) {
        for (const [race, job] of RACES) {
            const isChosen = job === choice.job;
            check(window, race, isChosen);
            // Only the chosen race gets the path of the mark; the other one passes undefined.
            const mark = isChosen ? 'make_character/select_mark_cha_create.bmp' : undefined;
            showPicture(window.query(`.${race} .mark`), mark);
        }
        for (const [gender, sex] of GENDERS) {
            const isChosen = sex === choice.sex;
            check(window, gender, isChosen);
            // The chosen gender shows the pressed picture all the time, as in
            // btn_gender_f_press.bmp for "female".
            const picture = `make_character/btn_gender_${gender[0]}_${isChosen ? 'press' : 'out'}.bmp`;
            showPicture(window.query(`#${gender}_container`), picture);
        }
    },
};

/** The controls of a layout in which hair is chosen from grids of pictures. */
export const gridControls: RaceControls = {
    canvases: ['#human', '#doram', '#style_model'],

    bind(window, chooser) {
        for (const [race, job] of RACES) on(window, 'click', `#${race}_race`, () => chooser.chooseRace(job));
        for (const [gender, sex] of GENDERS)
            on(window, 'mousedown', `.${gender}_button`, () => chooser.choose({ sex }));
        on(window, 'mousedown', '.rot_left', () => chooser.turn(CharCreateTurn.LEFT));
        on(window, 'mousedown', '.rot_right', () => chooser.turn(CharCreateTurn.RIGHT));
        for (const label of window.queryAll<HTMLLabelElement>('.hstyle_button, .hcolor_button')) {
            const part: HairPart = label.matches('.hstyle_button') ? 'head' : 'headpalette';
            // parseInt stops at the first character that isn't a digit, so "7_human_male" gives
            // style 7 and "3_color" gives colour 3.
            label.addEventListener('click', () => chooser.choose({ [part]: Number.parseInt(label.htmlFor, 10) }));
        }
    },

    show(window, { job, sex, head, headpalette }) {
        const paint = (element: HTMLElement, name: string) => showPicture(element, `make_character_ver2/${name}.bmp`);
        const toState = (isChosen: boolean) => (isChosen ? 'on' : 'off');
        for (const [race, raceJob] of RACES) {
            check(window, `${race}_race`, raceJob === job);
            paint(window.query(`.${race}_label`), `img_${race}_${toState(raceJob === job)}`);
        }
        for (const [gender, genderSex] of GENDERS) {
            check(window, gender, genderSex === sex);
            paint(window.query(`#${gender}_container`), `bt_${gender}_${toState(genderSex === sex)}`);
        }

        // Gives one of the four grid ids of GRIDS_MARKUP, such as "doram_female".
        const gridId = `${job === CharCreateRace.HUMAN ? 'human' : 'doram'}_${sex === CharCreateSex.MALE ? 'male' : 'female'}`;
        for (const grid of window.queryAll('.hair-style')) grid.hidden = grid.id !== gridId;
        // Checking one input is enough, since the browser clears the others of the same name. The
        // style must exist in this grid: style 20 has no input for a doram, which is why
        // chooseRace() goes back to style 1.
        check(window, `${head}_${gridId}`, true);
        // `:has(label)` leaves out the empty cells at the end of the grid. Positions count from 0
        // and styles from 1, so style 7 is the cell at position 6.
        for (const [i, cell] of window.queryAll(`#${gridId} .styleCol:has(label)`).entries()) {
            paint(cell, i + 1 === head ? 'bt_hairstyle_select' : 'bt_hairstyle_normal');
        }
        check(window, `${headpalette}_color`, true);
        // Here the position is itself the colour, and only the picture names count from 1: colour
        // 0 uses color01_on or color01_off.
        for (const [i, cell] of window.queryAll('.colorCol').entries()) {
            paint(cell, `color0${i + 1}_${toState(i === headpalette)}`);
        }
    },
};
