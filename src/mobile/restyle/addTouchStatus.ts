import { listen } from '../../core/listen';
import { STATS, type Stat, type StatKey, stats } from '../../player/status/stats';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { formatStat } from '../../windows/status/WinStats/formatStat';
import { WinStats } from '../../windows/status/WinStats/WinStats';
import { setText } from '../kit/writeChanges';
import { addElement } from './windowRoots';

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

/** Brings one row in step with the character's stats. */
type Refresh = () => void;

const join = (keys: readonly StatKey[]) => keys.map(formatStat).filter(Boolean).join(' ');

function addRow(section: HTMLElement, className: string, name: string): HTMLElement {
    const row = Object.assign(addElement(section, 'div'), { className });
    addElement(row, 'strong', name);
    return row;
}

function addStatRow(section: HTMLElement, stat: Stat): Refresh {
    const name = stat.toUpperCase();
    const row = addRow(section, 'hvl-native-stat', name);
    const value = addElement(row, 'span');
    const cost = addElement(row, 'small');
    const raise = Object.assign(addElement(row, 'button', '+'), { ariaLabel: `Increase ${name}` });
    raise.dataset.raise = '';
    listen(raise, 'click', () => WinStats.raiseStat(stat));
    return () => {
        setText(value, join([stat, `${stat}2`]));
        setText(cost, `Cost ${formatStat(`${stat}3`)}`);
        raise.disabled = !stats.canRaise(stat);
    };
}

function addCombatRow(section: HTMLElement, name: string): Refresh {
    const value = addElement(addRow(section, 'hvl-native-combat-stat', name), 'span');
    return () => setText(value, join(COMBAT_ROWS[name]));
}

/** Shows the character's stats in rows for a finger, in place of the status window's own block. */
export function addTouchStatus(block: HTMLElement): void {
    const section = document.createElement('section');
    Object.assign(section, { className: 'hvl-native-status', ariaLabel: 'Character status' });
    const heading = addElement(section, 'h3');
    const rows = [
        ...STATS.map((stat) => addStatRow(section, stat)),
        ...Object.keys(COMBAT_ROWS).map((name) => addCombatRow(section, name)),
    ];
    const refresh = () => {
        setText(heading, `Status points: ${stats.values.statuspoint}`);
        for (const refreshRow of rows) refreshRow();
    };
    block.classList.add('hvl-status-source');
    block.after(section);
    refresh();
    stats.onChange(oncePerFrame(refresh));
}
