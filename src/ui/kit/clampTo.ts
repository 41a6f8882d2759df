export interface Limits {
    readonly min: number;
    readonly max: number;
}

/**
 * The nearest value within the limits. If the value isn't a number, for example after damage in the storage, it is the
 * lower limit.
 */
export const clampTo = (value: number, { min, max }: Limits): number => (value > min ? Math.min(value, max) : min);
