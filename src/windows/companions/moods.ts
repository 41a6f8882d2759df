import { getMessage } from '../../db/lookups/messages';

type Bands = readonly (readonly [below: number, message: number])[];

// biome-ignore format: a scale reads best in a line
const HUNGER: Bands = [[10, 667], [25, 668], [75, 669], [90, 670], [Infinity, 671]];
// biome-ignore format: a scale reads best in a line
const INTIMACY: Bands = [[100, 672], [250, 673], [600, 669], [900, 674], [Infinity, 675]];

const describe = (bands: Bands, value: number) => getMessage((bands.find(([below]) => value < below) ?? bands[0])[1]);

/** Describes a fullness from 0 to 100. */
export const describeHunger = (fullness: number): string => describe(HUNGER, fullness);

/** Describes an intimacy from 0 to 1000. */
export const describeIntimacy = (intimacy: number): string => describe(INTIMACY, intimacy);
