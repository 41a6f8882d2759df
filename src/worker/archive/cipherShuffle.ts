/** How enciphered archive entries rearrange some of their 8-byte blocks. */
export interface CipherShuffle {
    /** For each of the bytes 0 to 6 of the deciphered block, the byte of the enciphered one that it comes from. */
    readonly order: readonly number[];
    /** The values that change places in byte 7; every other value stays. There are seven pairs. */
    readonly exchangedPairs: readonly (readonly [number, number])[];
}

/**
 * These values belong to the game's archive format and don't come with the app: whoever runs it fills them in, as
 * `{ order: [...], exchangedPairs: [[..., ...], ...] }`. Until then, entries that need them are refused.
 */
export const CIPHER_SHUFFLE: CipherShuffle | undefined = undefined;
