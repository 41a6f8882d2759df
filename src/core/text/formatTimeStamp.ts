const MINUTES_PER_HOUR = 60;
const MS_PER_MINUTE = 60_000;

/** The local date and time with the zone, such as "2025-03-05 14:03:07.250 (GMT +1)". */
export function formatTimeStamp(date: Date): string {
    const minutesWest = date.getTimezoneOffset();
    const local = new Date(date.getTime() - minutesWest * MS_PER_MINUTE).toISOString();
    const sign = minutesWest > 0 ? '-' : '+';
    const hours = Math.abs(minutesWest) / MINUTES_PER_HOUR;
    return `${local.replace('T', ' ').replace('Z', '')} (GMT ${sign}${hours})`;
}
