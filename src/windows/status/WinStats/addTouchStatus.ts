/*
 * Builds a block with the status points, a row with a raise button for each stat, and rows of
 * combat values. Each row owns its elements and reads the shared `stats` anew in `refresh`. All
 * rows are refreshed once at the start and then after changes in `stats`. A press only calls
 * `raise`, so the numbers stay as they are until `stats` changes.
 */
import { STATS, type Stat, type StatKey, stats } from '../../../player/status/stats';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { oncePerFrame } from '../../../ui/kit/oncePerFrame';
import { formatStat } from './formatStat';

/**
 * The values of a row are shown side by side, such as "50 + 7" for `atak` 50 and `atak2` 7.
 */
const COMBAT_ROWS: Readonly<Record<string, readonly StatKey[]>> = {
    ATK: ['atak', 'atak2'],
    MATK: ['matak', 'matak2'],
    DEF: ['def', 'def2'],
    MDEF: ['mdef', 'mdef2'],
    HIT: ['hit'],
    FLEE: ['flee', 'flee2'],
    CRIT: ['critical'],
    ASPD: ['aspd'],
};

interface Row {
    readonly element: HTMLElement;
    /** Updates the rows from the character's stats. */
    refresh(): void;
}

/**
 * A bonus of zero has an empty text, which is dropped so that no space trails behind the value.
 */
const join = (keys: readonly StatKey[]) => keys.map(formatStat).filter(Boolean).join(' ');

function createStatRow(stat: Stat, raise: (stat: Stat) => void): Row {
    const name = stat.toUpperCase();
    const value = createElement('span');
    const cost = createElement('small');
    // The `raise` mark lets the window find this button together with its own through
    // `[data-raise]`.
    const button = createButton('+', () => raise(stat), { label: `Increase ${name}`, data: { raise: '' } });
    const parts = [createElement('strong', { text: name }), value, cost, button];
    return {
        element: createElement('div', { className: 'hvl-native-stat' }, ...parts),
        refresh() {
            // The suffix 2 stands for the bonus of a stat, and 3 for the points that the next
            // raise costs.
            value.textContent = join([stat, `${stat}2`]);
            cost.textContent = `Cost ${formatStat(`${stat}3`)}`;
            button.disabled = !stats.canRaise(stat);
        },
    };
}

function createCombatRow(name: string): Row {
    const value = createElement('span');
    const className = 'hvl-native-combat-stat';
    return {
        element: createElement('div', { className }, createElement('strong', { text: name }), value),
        refresh() {
            value.textContent = join(COMBAT_ROWS[name]);
        },
    };
}

/**
 * Shows the character's stats in rows that are large enough for a finger, in place of the status window's own block.
 */
export function addTouchStatus(block: HTMLElement, raise: (stat: Stat) => void): void {
    const heading = createElement('h3');
    const rows = [...STATS.map((stat) => createStatRow(stat, raise)), ...Object.keys(COMBAT_ROWS).map(createCombatRow)];
    const options = { className: 'hvl-native-status', label: 'Character status' };
    const refresh = () => {
        heading.textContent = `Status points: ${stats.values.statuspoint}`;
        for (const row of rows) row.refresh();
    };
    // The old block stays in the page, because the window goes on writing its values there.
    block.classList.add('hvl-status-source');
    block.after(createElement('section', options, heading, ...rows.map(({ element }) => element)));
    refresh();
    // Several changes within one frame lead to a single refresh.
    stats.onChange(oncePerFrame(refresh));
}
