import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';

const MSG_DELETE_DATE = 2097;
const MSG_REMAINING_TIME = 3349;

export function formatRemainingTime(seconds: number): string {
    const parts = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60), seconds % 60];
    return fillPlaceholders(getMessage(MSG_REMAINING_TIME), ...parts.map((part) => String(part).padStart(2, '0')));
}

/** Formats seconds since 1970 in local time. */
export function formatDeleteDate(seconds: number): string {
    const date = new Date(seconds * 1000);
    const parts = [date.getMonth() + 1, date.getDate(), date.getHours(), date.getMinutes(), date.getSeconds()];
    return fillPlaceholders(getMessage(MSG_DELETE_DATE), ...parts);
}
