/*
 * Builds the HTML of the status window from a layout's options. The cells are empty: the window
 * later finds them by their classes and fills them in, so a renamed class must be changed there
 * too. The labels are part of the background picture, so the order of the rows has to match it.
 */
import { STATS } from '../../../player/status/stats';

export interface WinStatsOptions {
    /**
     * Also becomes the id of the window's root element.
     */
    readonly name: string;
    /** The background picture, which contains the labels of the rows. */
    readonly background: string;
    /** Whether the rows show an explanation under the pointer. */
    readonly hasNotes?: boolean;
}

/** The message of each row, from the top. */
const NOTES = {
    'notes-stats': [3112, 3113, 3114, 3115, 3116, 3117],
    'notes-column1': [3118, 3124, 3120, 3121, 3123, 3122],
    'notes-column2': [3119, 3125, 3126, 3127],
};

const column = (className: string, rows: readonly string[]) => `<div class="${className}">${rows.join('')}</div>`;
const row = (key: string) => `<div class="${key}"></div>`;
/**
 * A value and its addition, as in `atak` and `atak2`, in one row.
 */
const sumRow = (key: string) => `<div><span class="${key}"></span> <span class="${key}2"></span></div>`;

const renderRaise = (
    stat: string,
) => `<button class="${stat}" data-raise aria-label="Increase ${stat.toUpperCase()}" tabindex="-1"
    data-background="basic_interface/arw_right.bmp" data-down="basic_interface/arw_right_on.bmp"></button>`;

/**
 * The cells stay empty and carry only a message number, which the window looks up when the pointer
 * rests on them.
 */
function renderNotes(): string {
    const note = (message: number) => `<div data-note="${message}"></div>`;
    const columns = Object.entries(NOTES).map(([name, messages]) => column(`notes ${name}`, messages.map(note)));
    return columns.join('');
}

/**
 * The class `common_stats` appears only together with the notes, and the window uses it to find
 * the block that gets touch rows.
 */
export function renderWinStats({ name, background, hasNotes }: WinStatsOptions): string {
    const defence = [sumRow('def'), sumRow('mdef'), sumRow('flee'), row('aspd')];
    return `
        <div id="${name}" class="ui-window">
            <ui-titlebar msg="105" buttons="base mini close">Status</ui-titlebar>
            <div class="panel">
                <div class="sheet ${hasNotes ? 'common_stats' : ''}" data-background="${background}">
                    ${column('stats', STATS.map(row))}
                    ${column('bonus', STATS.map(row))}
                    ${column('requirements', STATS.map(row))}
                    ${column('column1', [sumRow('atak'), sumRow('matak'), row('hit'), row('critical')])}
                    ${column('column2', [...defence, row('statuspoint'), row('guildname')])}
                    ${hasNotes ? renderNotes() : ''}
                    ${column('up', STATS.map(renderRaise))}
                </div>
            </div>
        </div>`;
}
