/*
 * Keeps a sign-in record for each account and pays daily gifts and code gifts from it. A claim
 * first opens a new day if the last one stored isn't today, then gives what that day still owes.
 * Characters of one account share the record, so a code used by one is used up for the others.
 */
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { memberships } from './memberships';
import { perAccount } from './perAccount';

const CYCLE_DAYS = 30;
const CREDITS_A_DAY = 10;
/** The gift that the calendar shows for its first day. Here, every day brings the same one. */
const DAILY_GIFT = [504, 30] as const;
const CODES: Readonly<Record<string, readonly [id: number, count: number]>> = { WELCOME: [501, 5] };

/**
 * The day in UTC as one number of eight digits, year first, so a new day starts at midnight UTC.
 */
const today = () => Number(new Date().toISOString().slice(0, 10).replaceAll('-', ''));

/** The daily sign-in and the redeem codes. */
export const calendar = subject((world) => {
    const calendarOf = perAccount(() => ({ last: 0, claimed: 0, credits: 0, giftsToday: 0, codes: new Set<string>() }));
    const isVip = (player: Player) => world.use(memberships).passOf(player).isVip;

    function tellStatus(player: Player): void {
        const { last, claimed, credits } = calendarOf(player);
        player.tell(['HVLRewards', today(), last, claimed, Number(isVip(player)), credits].join('|'));
    }

    function claim(player: Player): void {
        const days = calendarOf(player);
        if (days.last !== today()) {
            // Runs from 1 to 30 and starts over: 29 is followed by 30, and 30 by 1.
            const claimed = (days.claimed % CYCLE_DAYS) + 1;
            Object.assign(days, { last: today(), claimed, credits: days.credits + CREDITS_A_DAY, giftsToday: 0 });
        }
        // A player who becomes VIP after claiming can claim again on the same day: 2 - 1 leaves
        // one gift due.
        const due = (isVip(player) ? 2 : 1) - days.giftsToday;
        days.giftsToday += due;
        if (due > 0) player.give(DAILY_GIFT[0], DAILY_GIFT[1] * due);
        player.tell(due > 0 ? `You have claimed the reward of day ${days.claimed}.` : 'Come back tomorrow.');
    }

    function redeem(player: Player, code: string): void {
        const { codes } = calendarOf(player);
        // Tests own keys only, so inherited names such as toString count as unknown codes.
        if (!Object.hasOwn(CODES, code)) player.tell('[Redeem] There is no such code.');
        else if (codes.has(code)) player.tell('[Redeem] You have used this code already.');
        else {
            codes.add(code);
            player.give(...CODES[code]);
            player.tell('[Redeem] Your gift is in your inventory.');
        }
    }

    return { calendarOf, commands: { '@hvlrewards': tellStatus, '@dailyclaim': claim, '@redeem': redeem } };
});
