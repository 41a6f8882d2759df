export interface Limits {
    readonly min: number;
    readonly max: number;
}

/** The nearest value within the limits; what is no number, as from a damaged record, gives the lower one. */
export const clampTo = (value: number, { min, max }: Limits): number => (value > min ? Math.min(value, max) : min);
