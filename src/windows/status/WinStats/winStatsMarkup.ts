export interface WinStatsOptions {
    readonly name: string;
    /** It has the rows' labels in it. */
    readonly background: string;
    /** The rows explain themselves under the pointer. */
    readonly hasNotes?: boolean;
}

export const STATS = ['str', 'agi', 'vit', 'int', 'dex', 'luk'] as const;

/** The message of each row, from the top. */
const NOTES = {
    'notes-stats': [3112, 3113, 3114, 3115, 3116, 3117],
    'notes-column1': [3118, 3124, 3120, 3121, 3123, 3122],
    'notes-column2': [3119, 3125, 3126, 3127],
};

const column = (className: string, rows: readonly string[]) => `<div class="${className}">${rows.join('')}</div>`;
const row = (key: string, text: string) => `<div class="${key}">${text}</div>`;
const sumRow = (key: string) => `<div><span class="${key}">0</span> <span class="${key}2">+ 0</span></div>`;
const statRows = (text: string) => STATS.map((stat) => row(stat, text));

const renderRaise = (stat: string) => `<button class="${stat}" aria-label="Increase ${stat.toUpperCase()}" tabindex="-1"
    data-background="basic_interface/arw_right.bmp" data-down="basic_interface/arw_right_on.bmp"></button>`;

function renderNotes(): string {
    const note = (message: number) => `<div data-note="${message}"></div>`;
    const columns = Object.entries(NOTES).map(([name, messages]) => column(`notes ${name}`, messages.map(note)));
    return columns.join('');
}

export function renderWinStats({ name, background, hasNotes }: WinStatsOptions): string {
    const defence = [sumRow('def'), sumRow('mdef'), sumRow('flee'), row('aspd', '160')];
    return `
        <div id="${name}" class="ui-window">
            <ui-titlebar msg="105" buttons="base mini close">Status</ui-titlebar>
            <div class="panel">
                <div class="sheet ${hasNotes ? 'common_stats' : ''}" data-background="${background}">
                    ${column('stats', statRows('1'))}
                    ${column('bonus', statRows(''))}
                    ${column('requirements', statRows('2'))}
                    ${column('column1', [sumRow('atak'), sumRow('matak'), row('hit', '200'), row('critical', '0')])}
                    ${column('column2', [...defence, row('statuspoint', '0'), row('guildname', '')])}
                    ${hasNotes ? renderNotes() : ''}
                    ${column('up', STATS.map(renderRaise))}
                </div>
            </div>
        </div>`;
}
