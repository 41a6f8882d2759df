/*
 * Checks the calendar's arithmetic by reducing the states of all its days to a few numbers for
 * each status.
 */
import { expect, test } from 'vitest';
import { canClaim, DAILY_CALENDAR, getDayState } from './dailyCalendar';

const today = 20_260_102;

// `shown` holds the number of claimed days, the index of the day that is ready, or -1 for none,
// and whether a claim is possible. Seven claimed days fill the indexes 0 to 6, so the next one
// ready is 7.
test.each([
    { name: 'seven days claimed, the next one ready', last: today - 1, claimed: 7, vip: false, shown: [7, 7, true] },
    { name: 'claimed today', last: today, claimed: 7, vip: false, shown: [7, -1, false] },
    { name: 'a VIP may claim again', last: today, claimed: 7, vip: true, shown: [7, -1, true] },
    { name: 'the last day claimed today', last: today, claimed: 30, vip: false, shown: [30, -1, false] },
    {
        name: 'the day after a full calendar starts a new one',
        last: today - 1,
        claimed: 30,
        vip: false,
        shown: [0, 0, true],
    },
])('the calendar of rewards: $name', ({ last, claimed, vip, shown }) => {
    const status = { kind: 'rewards', today, last, claimed, vip, credits: 0 } as const;
    const days = DAILY_CALENDAR.map((_, day) => getDayState(day, status));
    expect([days.filter((day) => day === 'claimed').length, days.indexOf('ready'), canClaim(status)]).toEqual(shown);
});
