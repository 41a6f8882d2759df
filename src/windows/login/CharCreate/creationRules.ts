import type { Stat } from '../../../player/status/stats';

export const CharCreateRace = { HUMAN: 0, DORAM: 4218 } as const;
export const CharCreateSex = { FEMALE: 0, MALE: 1 } as const;
export const CharCreateTurn = { LEFT: 1, RIGHT: -1 } as const;
export const CharCreateStep = { INCREASE: 1, DECREASE: -1 } as const;

/** The look that the player is choosing. */
export interface Choice {
    sex: number;
    job: number;
    head: number;
    headpalette: number;
}

export type HairPart = 'head' | 'headpalette';
type HairRange = Readonly<Record<HairPart, readonly [min: number, max: number]>>;

/**
 * The hairstyles and hair colours that the arrows offer for each race. The key is the job with which the race begins.
 */
export const CharCreateHairRange: Readonly<Record<number, HairRange>> = {
    [CharCreateRace.HUMAN]: { head: [1, 29], headpalette: [0, 8] },
    [CharCreateRace.DORAM]: { head: [1, 6], headpalette: [0, 7] },
};

/** The hair that the arrows offer in the layouts without races. */
export const CLASSIC_HAIR_RANGE: HairRange = { head: [2, 26], headpalette: [0, 9] };

/** Adds a step to a value. After the last value comes the first one, and the other way round. */
export function stepWithin(value: number, step: number, [min, max]: readonly [number, number]): number {
    const next = value + step;
    if (next > max) return min;
    return next < min ? max : next;
}

export type Stats = Record<Stat, number>;

const HIGHEST_STAT = 9;
const OPPOSITES: Readonly<Record<Stat, Stat>> = {
    str: 'int',
    int: 'str',
    agi: 'luk',
    luk: 'agi',
    vit: 'dex',
    dex: 'vit',
};
/** The stats at the corners of the hexagon: clockwise, from the corner straight below the centre. */
const CORNERS: readonly Stat[] = ['int', 'dex', 'agi', 'str', 'vit', 'luk'];

export const createStats = (value: number): Stats => ({
    str: value,
    agi: value,
    vit: value,
    int: value,
    dex: value,
    luk: value,
});

/** Raises a stat, and lowers the opposite one. */
export function raiseStat(stats: Stats, stat: Stat): void {
    if (stats[stat] >= HIGHEST_STAT) return;
    stats[stat]++;
    stats[OPPOSITES[stat]]--;
}

/** The corners of the stats' hexagon, from its centre; y grows downward. */
export function listCorners(stats: Stats, radius: number): (readonly [x: number, y: number])[] {
    return CORNERS.map((stat, i) => {
        const distance = Math.floor((radius * (stats[stat] + 1)) / (HIGHEST_STAT + 1));
        return [-Math.sin((i * Math.PI) / 3) * distance, Math.cos((i * Math.PI) / 3) * distance];
    });
}
