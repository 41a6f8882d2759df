/*
 * Prints modules from a small table, evaluates their source and compares the lengths they give for
 * a date with the expected ones. Malformed lines are then expected to raise an error with their
 * line number.
 */
import { expect, test } from 'vitest';
import { lengthsByDate } from '../src/Packets/lengthsByDate';
import { printPacketLengths } from './printPacketLengths';

const DATA = `
    # id length date
    0x0064 55
    0x0065, 17
    0x0066 3 20041216
    0x0066 0 20060102
    0x0072 19
    0x0072 22 20050705
    0x0072 0 20050718   // withdrawn, and back in the next year
    0x0072 -1 20060102
    0x26ac 23 20260101
`;

function runModule(year: number): ReturnType<typeof lengthsByDate> {
    // A function body can't hold an import or export, so `lengthsByDate` comes in as a parameter
    // and the table is returned.
    const code = printPacketLengths(DATA, year)
        .replace(/^import.*/, '')
        .replace('export const init =', 'return');
    return new Function('lengthsByDate', code)(lengthsByDate);
}

/**
 * Ids are decimal here: 0x0072 is 114. It is absent on 20051231 because the length 0 of 20050718
 * withdrew it.
 */
const YEARS = [
    { year: 2004, date: 20_041_215, lengths: { 100: 55, 101: 17, 114: 19 } },
    { year: 2005, date: 20_050_704, lengths: { 100: 55, 101: 17, 102: 3, 114: 19 } },
    { year: 2005, date: 20_050_705, lengths: { 100: 55, 101: 17, 102: 3, 114: 22 } },
    { year: 2005, date: 20_051_231, lengths: { 100: 55, 101: 17, 102: 3 } },
    { year: 2006, date: 20_060_102, lengths: { 100: 55, 101: 17, 114: -1 } },
    { year: 2025, date: 20_251_231, lengths: { 100: 55, 101: 17, 114: -1 } },
    { year: 2025, date: 20_300_101, lengths: { 100: 55, 101: 17, 114: -1, 9900: 23 } },
    { year: 2003, date: Number.NaN, lengths: { 100: 55, 101: 17, 114: 19 } },
];
for (const { year, date, lengths } of YEARS) {
    test(`the module of ${year} gives the lengths of ${date}`, () => expect(runModule(year)(date)).toEqual(lengths));
}

// In turn: no length, length 1, five hex digits, a date without eight digits, no numeric id.
test.each(['0x0064', '0x0064 1', '0x10000 2', '100 55 2004', 'length 55'])(
    'refuses the line "%s" and names its number',
    (line) => {
        expect(() => printPacketLengths(`0x0065 17\n${line}`, 2004)).toThrow(/Line 2/);
    },
);
