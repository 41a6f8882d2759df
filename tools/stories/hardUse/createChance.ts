import { createDice } from '../../sample-game/art/noise';

/** Creates a source of random choices, which are the same for the same seed. */
export function createChance(seed: number) {
    const roll = createDice(seed);
    /** Returns a whole number from 0 up to, but not including, the limit. */
    const below = (limit: number) => Math.floor(roll() * limit);
    return {
        roll,
        below,
        oneIn: (odds: number) => below(odds) === 0,
        pick: <T>(choices: readonly T[]): T => choices[below(choices.length)],
    };
}

export type Chance = ReturnType<typeof createChance>;
