// Why the account and character servers say no: the message of the game's table for each code.
import { getMessage } from '../db/lookups/messages';

export interface RefusalTable {
    readonly messages: Readonly<Record<number, number>>;
    readonly otherwise: number;
    /** The text in these messages that is replaced by the time at which the ban ends. */
    readonly placeholder?: string;
}

/** Creates a table for consecutive codes with consecutive messages. */
const run = (firstCode: number, lastCode: number, firstMessage: number) =>
    Object.fromEntries(Array.from({ length: lastCode - firstCode + 1 }, (_, i) => [firstCode + i, firstMessage + i]));

const same = (codes: readonly number[], message: number) => Object.fromEntries(codes.map((code) => [code, message]));

export const LOGIN_REFUSALS: RefusalTable = {
    messages: {
        0: 6,
        1: 267,
        2: 8,
        3: 3,
        4: 266,
        5: 310,
        6: 449,
        7: 439,
        8: 681,
        ...run(9, 15, 703),
        ...run(17, 18, 1380),
        ...run(19, 20, 1751),
        21: 1786,
        ...same([22, 23, 24, 25, 26, 27, 30], 3440),
        ...run(28, 29, 2731),
        33: 2682,
        36: 3453,
        99: 368,
        ...run(100, 102, 809),
        ...run(103, 104, 859),
        105: 1372,
        106: 1293,
        ...run(108, 109, 1393),
        110: 2345,
        112: 2410,
        242: 3439,
        243: 3687,
        244: 4190,
        5011: 1839,
        5012: 823,
        ...same([5013, 5054], 1789),
        ...same([5014, 5016, 5019, 5021, 5052, 5053, 5055, 5056, 5057, 5058, 5059, 5060, 5061], 1838),
        5015: 1840,
        5017: 1841,
        5018: 1786,
        5050: 1830,
        5051: 5,
        5062: 266,
        ...run(5063, 5064, 1793),
        5300: 3534,
        5301: 3539,
    },
    otherwise: 9,
    placeholder: '%s',
};

export const USA_REFUSALS: RefusalTable = { messages: run(5200, 5214, 3314), otherwise: 3314, placeholder: '%d' };

export const TAREN_REFUSALS: RefusalTable = { messages: { ...run(1, 6, 3196), 7: 3214, 9: 3911 }, otherwise: 3202 };

export const TAREN_REFUSALS2: RefusalTable = {
    messages: { ...TAREN_REFUSALS.messages, 101: 449 },
    otherwise: 3202,
    placeholder: '%s',
};

export const BANS: RefusalTable = {
    messages: {
        ...run(0, 2, 3),
        3: 241,
        4: 264,
        5: 305,
        6: 764,
        8: 440,
        ...run(9, 10, 529),
        ...run(11, 15, 575),
        ...run(16, 17, 606),
        18: 678,
        100: 1123,
        ...run(101, 102, 1178),
        ...run(103, 105, 1309),
        106: 1373,
        107: 1429,
        ...run(108, 109, 1582),
        110: 1589,
    },
    otherwise: 3,
};

export const ENTRY_REFUSALS: RefusalTable = { messages: { 1: 208, 111: 1865, 118: 3818, 119: 2929 }, otherwise: 2 };

export const SELECTION_REFUSALS: RefusalTable = { messages: { ...run(0, 4, 1350), 5: 1364 }, otherwise: 2 };

export const CREATION_REFUSALS: RefusalTable = { messages: { 0: 10, 1: 298, 2: 1272, 3: 1355 }, otherwise: 11 };

export interface Refusal {
    readonly ErrorCode: number;
    readonly blockDate?: string | number;
}

export function getRefusalText(table: RefusalTable, { ErrorCode, blockDate = '' }: Refusal): string {
    const text = getMessage(table.messages[ErrorCode] ?? table.otherwise);
    return table.placeholder ? text.replace(table.placeholder, () => String(blockDate)) : text;
}
