import { groupThousands } from '../../core/text/formatText';
import type { Figures } from './character';

/** Turns a weight from the server, which counts in tenths, into the number that the player reads. */
export const toShownWeight = (tenths: number): number => tenths / 10;

/** Something that the player can carry or spend: a number, or a weight with its limit. */
export interface Means {
    /** The name of the number in `character.figures`. It is also the class of the number's element. */
    readonly key: keyof Figures;
    readonly label: string;
    readonly value: number;
    readonly max?: number;
}

/**
 * The numbers that stand beside each other in the status window, on the phone's status card and in the phone's
 * inventory. A new row here appears in all three.
 */
export const listMeans = ({ weight, zeny }: Figures): readonly Means[] => [
    { key: 'weight', label: 'Weight', value: toShownWeight(weight.value), max: toShownWeight(weight.max) },
    { key: 'zeny', label: 'Zeny', value: zeny },
];

/** Whether at least half of the limit is used. The number is then shown in a warning colour. */
export const isHeavy = ({ value, max = 0 }: Means): boolean => max > 0 && value * 2 >= max;

export const describeMeans = ({ value, max }: Means): string =>
    max === undefined ? groupThousands(value) : `${Math.trunc(value)} / ${Math.trunc(max)}`;
