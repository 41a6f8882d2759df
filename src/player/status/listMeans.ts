import { groupThousands } from '../../core/text/formatText';
import type { Figures } from './character';

/** The server counts weights in tenths. */
const WEIGHT_UNIT = 10;

/** What the player can carry or spend: a number, or a load with its limit. */
export interface Means {
    /** The figure that is shown. The names of its elements' classes are made from this. */
    readonly key: keyof Figures;
    readonly label: string;
    readonly value: number;
    readonly max?: number;
}

/**
 * The numbers that stand beside each other in the status window, on the phone's status card and in the phone's
 * inventory. A new line here is shown in all three.
 */
export const listMeans = ({ weight, zeny }: Figures): readonly Means[] => [
    { key: 'weight', label: 'Weight', value: weight.value / WEIGHT_UNIT, max: weight.max / WEIGHT_UNIT },
    { key: 'zeny', label: 'Zeny', value: zeny },
];

/** From half of its limit on, a load is shown in a warning colour. */
export const isHeavy = ({ value, max = 0 }: Means): boolean => max > 0 && value * 2 >= max;

export const describeMeans = ({ value, max }: Means): string =>
    max === undefined ? groupThousands(value) : `${Math.trunc(value)} / ${Math.trunc(max)}`;
