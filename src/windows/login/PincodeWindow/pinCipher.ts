// A PIN is never sent as it was typed. Client and server mix the digits in the same way, which depends on the server's
// seed.
import { ConfigStore } from '../../../core/state/ConfigStore';

const MIN_DIGITS = 4;
const MAX_DIGITS = 6;

/** For each digit, the digit that replaces it. */
export type DigitMap = readonly number[];

const readSetting = (key: 'pinMultiplier' | 'pinAddend') => Number(ConfigStore.get(key) ?? Number.NaN);

/**
 * Whether the operator has set the two constants of the random numbers that mix the digits. The character server must
 * have the same ones.
 */
export const hasPinSettings = (): boolean =>
    Number.isInteger(readSetting('pinMultiplier')) && Number.isInteger(readSetting('pinAddend'));

export const hasPinLength = (pin: string): boolean => pin.length >= MIN_DIGITS && pin.length <= MAX_DIGITS;

export const advanceSeed = (seed: number): number =>
    (readSetting('pinAddend') + Math.imul(seed, readSetting('pinMultiplier'))) >>> 0;

export function createDigitMap(seed: number): DigitMap {
    const digits = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];
    let state = seed;
    for (let i = 1; i < digits.length; i++) {
        state = advanceSeed(state);
        const other = state % (i + 1);
        [digits[i], digits[other]] = [digits[other], digits[i]];
    }
    return digits.map((_, digit) => digits.indexOf(digit));
}

/** The text that is sent for the typed digits. It is empty if they are no PIN, and the server then refuses it. */
export function encryptPincode(pin: string, map: DigitMap): string {
    if (!Number.isSafeInteger(Number(pin))) {
        console.log('ERROR: PincodeWindow.encryptPincode(): Unsafe Int.');
        return '';
    }
    if (!hasPinLength(pin)) {
        console.log('ERROR: PincodeWindow.encryptPincode(): Pincode length invalid.');
        return '';
    }
    return [...pin].map((digit) => map[Number(digit)]).join('');
}
