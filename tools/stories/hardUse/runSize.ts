/** `HARD_USE=long` asks for the runs at full length. */
export const IS_LONG = process.env.HARD_USE === 'long';
/** `HARD_USE_SEED=n` asks for other choices; a run's title names its seed. */
export const SEED = Number(process.env.HARD_USE_SEED ?? 1);

if (!Number.isInteger(SEED)) throw new Error(`HARD_USE_SEED must be a whole number, not ${process.env.HARD_USE_SEED}`);

export const runSize = (short: number, long: number): number => (IS_LONG ? long : short);
