import type { RecordedAt } from './format/containers';

export type ReplayKeys = readonly [number, number];

/** The cipher that scrambles the containers of a replay. */
export interface ReplayKeystream {
    /** The two 32-bit keys of a file. */
    deriveKeys(recordedAt: RecordedAt): ReplayKeys;
    /** The value with which the 32-bit word at this index is XORed. */
    wordAt(keys: ReplayKeys, index: number): number;
}

export const ZERO_KEYSTREAM: ReplayKeystream = { deriveKeys: () => [0, 0], wordAt: () => 0 };

/**
 * The two formulas belong to the game's replay format and don't come with the app: whoever runs it fills them in, as
 * `{ deriveKeys: (recordedAt) => [..., ...], wordAt: (keys, index) => ... }`. Until then only unscrambled files play.
 */
export const REPLAY_KEYSTREAM: ReplayKeystream = ZERO_KEYSTREAM;
