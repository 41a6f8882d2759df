/*
 * Formats one fixed instant under several time zones, restoring the environment after each case.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { formatTimeStamp } from './formatTimeStamp';

afterEach(() => {
    vi.unstubAllEnvs();
});

// Etc zone names have inverted signs: "Etc/GMT-1" lies east, its offset is -60 minutes, and the
// stamp shows +1.
test.each([
    ['Etc/GMT-1', '2025-03-05 14:03:07.250 (GMT +1)'],
    ['Etc/GMT+5', '2025-03-05 08:03:07.250 (GMT -5)'],
    ['Asia/Kolkata', '2025-03-05 18:33:07.250 (GMT +5.5)'],
    ['UTC', '2025-03-05 13:03:07.250 (GMT +0)'],
])('writes the local time of %s', (zone, stamp) => {
    vi.stubEnv('TZ', zone);
    expect(formatTimeStamp(new Date(Date.UTC(2025, 2, 5, 13, 3, 7, 250)))).toBe(stamp);
});
