import type { ServiceReply } from '../../../player/chat/readServiceReply';

const MAX_LEVEL = 50;
const LEVELS_A_WORD = 25;

/** The names of the pass's numbers. The server's line is read in this order, unless the operator sets another one. */
const FIELDS = [
    ...['level', 'exp', 'step', 'days', 'premium', 'mult', 'minutes', 'kills', 'mvp', 'quests', 'pvp'],
    ...['f1', 'f2', 'p1', 'p2'],
] as const;

/**
 * The numbers of the pass by name. `f1`, `f2` (free rewards) and `p1`, `p2` (VIP) have one bit for each claimed level.
 */
export type PassState = Readonly<Record<(typeof FIELDS)[number] | 'max', number> & { season: string }>;

export type PassTrack = 'free' | 'vip';

/**
 * Reads the state of the pass. Numbers that are missing in the order are 0, except for the highest level, which is 50.
 */
export function readPassState(
    { season, numbers }: ServiceReply<'passState'>,
    order: readonly unknown[] = FIELDS,
): PassState {
    const read = (field: string) => numbers[order.indexOf(field)] ?? 0;
    const values = Object.fromEntries(FIELDS.map((field) => [field, read(field)])) as Omit<PassState, 'season'>;
    const max = Math.min(read('max') || MAX_LEVEL, MAX_LEVEL);
    return { ...values, season, max, level: Math.min(values.level, max) };
}

function isClaimed({ f1, f2, p1, p2 }: PassState, level: number, track: PassTrack): boolean {
    const word = (track === 'vip' ? [p1, p2] : [f1, f2])[level > LEVELS_A_WORD ? 1 : 0];
    return ((word >>> ((level - 1) % LEVELS_A_WORD)) & 1) === 1;
}

export function describeReward(state: PassState, level: number, track: PassTrack) {
    if (isClaimed(state, level, track)) return { mark: 'claimed', text: 'CLAIMED' };
    if (track === 'vip' && !state.premium) return { mark: 'locked', text: 'VIP required' };
    return level > state.level ? { mark: 'locked', text: 'Locked' } : { mark: 'available', text: 'Ready' };
}

export function countReadyRewards(state: PassState): number {
    const levels = Array.from({ length: state.level }, (_, index) => index + 1);
    const count = (track: PassTrack) => levels.filter((level) => !isClaimed(state, level, track)).length;
    return count('free') + (state.premium ? count('vip') : 0);
}

/** Describes the experience within the current level, for the bar and as a text. */
export function describeProgress({ level, max, exp, step }: PassState) {
    const total = step || 1;
    if (level >= max) return { value: total, total, text: 'Max level' };
    const value = step ? exp % step : 0;
    return { value, total, text: `${value} / ${step} EXP` };
}
