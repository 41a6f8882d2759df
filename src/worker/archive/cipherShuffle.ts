/** How some 8-byte blocks of encrypted archive entries are rearranged. */
export interface CipherShuffle {
    /** For each of the bytes 0 to 6 of a decrypted block, the position of its value in the encrypted block. */
    readonly order: readonly number[];
    /** Pairs of values that replace each other in byte 7; all other values stay. There are seven pairs. */
    readonly exchangedPairs: readonly (readonly [number, number])[];
}

/**
 * These values belong to the game's archive format and don't come with the app. The operator fills them in, as `{
 * order: [...], exchangedPairs: [[..., ...], ...] }`. Until then, entries that need them are refused.
 */
export const CIPHER_SHUFFLE: CipherShuffle | undefined = undefined;
