import Rijndael from 'rijndael-js';
import { errorText } from '../../core/errorText';

const BLOCK_SIZES = [16, 24, 32];
/** Supported modes. The cipher itself refuses "cfb". */
const MODES = ['ecb', 'cbc', 'cfb'];

/** Data or a key for the cipher: bytes, or a text in which each character stands for one byte. */
export type CipherBytes = ArrayLike<number> | string | null | undefined;

const toBytes = (bytes: ArrayLike<number> | string) =>
    typeof bytes === 'string' ? Uint8Array.from(bytes.split(''), (c) => c.charCodeAt(0)) : Uint8Array.from(bytes);

const createOperation =
    (direction: 'encrypt' | 'decrypt') =>
    (input: CipherBytes, key: CipherBytes, chain?: CipherBytes, blockSize = 16, mode = 'ecb') => {
        try {
            if (!BLOCK_SIZES.includes(blockSize)) throw new Error(`Invalid block size: ${blockSize}`);
            if (!MODES.includes(mode)) throw new Error(`Invalid mode: ${mode}`);
            if (key?.length !== blockSize) throw new Error(`Invalid key length: ${key?.length}`);
            if (chain && chain.length !== blockSize) throw new Error(`Invalid chain length: ${chain.length}`);
            if (!input || input.length % blockSize !== 0) throw new Error(`Invalid input length: ${input?.length}`);
            const cipher = new Rijndael(toBytes(key), mode);
            return Uint8Array.from(cipher[direction](toBytes(input), blockSize, chain ? toBytes(chain) : undefined));
        } catch (error) {
            console.error(`[RijndaelHelper] ${errorText(error)}`);
            return undefined;
        }
    };

/** The cipher of the encrypted login. It logs input that it can't use and returns nothing. */
export const RijndaelHelper = {
    encrypt: createOperation('encrypt'),
    decrypt: createOperation('decrypt'),
};
