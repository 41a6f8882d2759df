/*
 * Checks the encryption against a separate decoder, which repeats the shuffle with BigInt, so that
 * an error in the 32-bit arithmetic cannot cancel itself out. Input of the wrong length or beyond
 * the safe integers must give an empty text.
 */
import { expect, test, vi } from 'vitest';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { createDigitMap, encryptPincode } from './pinCipher';

const MULTIPLIER = 0xdead_beef;
const ADDEND = 0x9e37_79b9;

/** Decodes a PIN as the server does, with arithmetic that cannot overflow. */
function decode(sent: string, seed: number): string {
    const digits = [...'0123456789'];
    let state = BigInt(seed);
    for (let i = 1; i <= 9; i++) {
        state = (BigInt(ADDEND) + state * BigInt(MULTIPLIER)) % 2n ** 32n;
        const other = Number(state % BigInt(i + 1));
        [digits[i], digits[other]] = [digits[other], digits[i]];
    }
    // The map holds the place of each digit in the shuffled list, so a sent digit is an index into
    // that list.
    return [...sent].map((digit) => digits[Number(digit)]).join('');
}

test.each([0, 1, 0x8000_0000, 0xffff_ffff])('the server can decode a PIN that was sent with the seed %d', (seed) => {
    ConfigStore.setServer({ pinMultiplier: MULTIPLIER, pinAddend: ADDEND });
    for (const pin of ['0012', '345678', '99900']) {
        expect(decode(encryptPincode(pin, createDigitMap(seed)), seed)).toBe(pin);
    }
});

// The twenty nines already fail as an unsafe integer, before their length is looked at.
test.each(['123', '1234567', '9'.repeat(20)])('%s is no PIN, and stays out of the log', (pin) => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    expect(encryptPincode(pin, [0, 1, 2, 3, 4, 5, 6, 7, 8, 9])).toBe('');
    expect(String(log.mock.calls)).not.toContain(pin);
    log.mockRestore();
});
