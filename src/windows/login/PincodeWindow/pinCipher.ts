// A PIN never travels as typed: client and server derive the same shuffle of the digits from the server's seed.
import { ConfigStore } from '../../../core/state/ConfigStore';

const MIN_DIGITS = 4;
const MAX_DIGITS = 6;

/** For each digit, the one that stands in its place. */
export type DigitMap = readonly number[];

const readSetting = (key: 'pinMultiplier' | 'pinAddend') => Number(ConfigStore.get(key) ?? Number.NaN);

/** The generator's constants are those of the operator's character server. */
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

/** What is sent for the typed digits; empty when they are no PIN, which the server then refuses. */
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
