import { readWholeNumber } from '../../../core/text/formatText';

/** The most that the bank and the character can hold. */
const BANK_CAP = 2_147_483_647;
export const MAX_WORD = 'MAX';

/** A refusal: the number of the message in the window's error line, and that of the message in the chat. */
export interface BankRefusal {
    readonly line: number;
    readonly chat: number;
}

const NOTHING_THERE: BankRefusal = { line: 2785, chat: 2770 };

/** Reads a typed amount. MAX means everything that `source` holds, as far as `target` has room. */
function readAmount(text: string, source: number, target: number): number | BankRefusal {
    if (text === '') return { line: 2781, chat: 2779 };
    if (text === MAX_WORD) {
        if (source + target > BANK_CAP && target < BANK_CAP) return BANK_CAP - target;
        return source > 0 ? source : NOTHING_THERE;
    }
    const amount = readWholeNumber(text);
    if (amount === undefined || amount < 0) return { line: 2782, chat: 2488 };
    if (amount === 0) return { line: 2784, chat: 2769 };
    return amount > BANK_CAP ? { line: 2783, chat: 2768 } : amount;
}

/** The amount to put into the bank. If it is more than the zeny on hand, the server refuses it. */
export const findDeposit = (text: string, balance: number, onHand: number): number | BankRefusal =>
    readAmount(text, onHand, balance);

export function findWithdrawal(text: string, balance: number, onHand: number): number | BankRefusal {
    const amount = readAmount(text, balance, onHand);
    return typeof amount === 'number' && onHand + amount > BANK_CAP ? { line: 2787, chat: 2459 } : amount;
}
