/*
 * Turns one value of the shared `stats` into the text that the status window and its touch rows
 * show, with the form chosen by the key.
 */
import { Session } from '../../../core/state/Session';
import { STATS, type StatKey, stats } from '../../../player/status/stats';

/**
 * The sign stands apart from the number: 7 becomes "+ 7" and -7 becomes "- 7".
 */
const toAddend = (value: number) => (value < 0 ? `- ${-value}` : `+ ${value}`);

function toBonus(value: number): string {
    if (value === 0) return '';
    return value < 0 ? toAddend(value) : `+${value}`;
}

/** The text of a value in the status window. */
export function formatStat(key: StatKey): string {
    const { [key]: value } = stats.values;
    // The stored value falls as the speed rises: 500 gives 200 - 50 = 150.
    if (key === 'aspd') return String(Math.floor(200 - value / 10));
    if (key === 'matak2' && !Session.isRenewal) return `~ ${value}`;
    if (!key.endsWith('2')) return String(value);
    return STATS.some((stat) => key.startsWith(stat)) ? toBonus(value) : toAddend(value);
}
