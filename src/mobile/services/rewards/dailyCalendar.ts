import type { ServiceReply } from '../../../player/chat/readServiceReply';

export type RewardsStatus = ServiceReply<'rewards'>;

// biome-ignore format: a row for each page
export const DAILY_CALENDAR: readonly (readonly [itemId: number, amount: number])[] = [
    [504, 30], [505, 20], [12210, 1], [607, 2], [7539, 10],
    [645, 10], [603, 5], [12208, 2], [985, 10], [984, 10],
    [656, 10], [608, 3], [12016, 2], [617, 2], [7539, 10],
    [657, 10], [12122, 3], [12123, 3], [7619, 5], [7620, 5],
    [603, 10], [607, 5], [12214, 1], [12202, 2], [12204, 2],
    [12206, 2], [12210, 2], [12103, 1], [617, 5], [616, 1],
];

export const isRewardWaiting = (status?: RewardsStatus): boolean =>
    status !== undefined && status.last !== status.today;

/** Whether the player can claim now. For a VIP this is always possible, since the VIP reward may still be open. */
export const canClaim = (status?: RewardsStatus): boolean => isRewardWaiting(status) || status?.vip === true;

/** The state of a day, counted from 0. A full calendar starts again on the day after its last claim. */
export function getDayState(day: number, status?: RewardsStatus): 'claimed' | 'ready' | 'coming' {
    if (!status) return 'coming';
    const isWaiting = isRewardWaiting(status);
    const next = isWaiting && status.claimed >= DAILY_CALENDAR.length ? 0 : status.claimed;
    if (day < next) return 'claimed';
    return day === next && isWaiting ? 'ready' : 'coming';
}
