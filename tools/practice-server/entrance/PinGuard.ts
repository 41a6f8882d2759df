/*
 * Asks for, checks and replaces an account's PIN, and records in isOpen whether the visit may go
 * on. Each verdict goes out through tell, which also draws a new seed for the client's next entry.
 * What the client sends is therefore decoded with the seed of the latest answer, and has to be
 * decoded before the next tell.
 */
import { randomInt } from 'node:crypto';
import type { Connection } from '../Connection';
import { packet } from '../PacketWriter';
import type { PracticeSettings } from '../settings';
import type { Account } from '../world/Account';

const STATE = { ACCEPTED: 0, ASK: 1, CHOOSE: 2, UNFIT: 5, WRONG: 8 } as const;
const FIT_PIN = /^\d{4}$/;

/** Keeps the character select of one connection shut until the account's PIN has been given. */
export class PinGuard {
    isOpen: boolean;
    private readonly account: Account;
    private readonly connection: Connection;
    private readonly keys: PracticeSettings['pinKeys'];
    private seed = 0;

    constructor(account: Account, connection: Connection, keys: PracticeSettings['pinKeys']) {
        this.account = account;
        this.connection = connection;
        this.keys = keys;
        this.isOpen = account.pin === undefined;
    }

    ask(): void {
        if (!this.isOpen) this.tell(this.account.pin ? STATE.ASK : STATE.CHOOSE);
    }

    check(sent: string): void {
        this.tell(this.isRight(sent) ? STATE.ACCEPTED : STATE.WRONG);
    }

    choose(sent: string): void {
        if (this.account.pin) this.tell(STATE.WRONG);
        else this.replace(sent);
    }

    change(sentOld: string, sentNew: string): void {
        if (this.isRight(sentOld)) this.replace(sentNew);
        else this.tell(STATE.WRONG);
    }

    private isRight(sent: string): boolean {
        // The pattern comes first, so that decode gets four digits and nothing else.
        return FIT_PIN.test(sent) && this.decode(sent) === this.account.pin;
    }

    private replace(sent: string): void {
        const isFit = FIT_PIN.test(sent);
        // Must happen before tell, which replaces the seed that this entry was made with.
        if (isFit) this.account.pin = this.decode(sent);
        this.tell(isFit ? STATE.ACCEPTED : STATE.UNFIT);
    }

    private tell(state: number): void {
        // Any state but ACCEPTED shuts the guard, even if it was open: a failed change makes the
        // player enter the PIN again.
        this.isOpen = state === STATE.ACCEPTED;
        this.seed = randomInt(2 ** 32);
        this.connection.send(packet(0x08b9, 12).u32(this.seed).u32(this.account.id).u16(state));
    }

    /** The client sends, for each digit, its place among the ten digits as the seed shuffles them. */
    private decode(sent: string): string {
        if (!this.keys) throw new Error('an account with a PIN needs the setting pinKeys');
        const digits = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];
        let state = this.seed;
        for (let i = 1; i < digits.length; i++) {
            // Math.imul keeps the low 32 bits of the product, and >>> 0 makes the sum unsigned, so
            // that the remainder below can't be negative.
            state = (this.keys.addend + Math.imul(state, this.keys.multiplier)) >>> 0;
            const other = state % (i + 1);
            [digits[i], digits[other]] = [digits[other], digits[i]];
        }
        // If the shuffled digits begin with 3, 0, 7, the places "0212" stand for "3707".
        return [...sent].map((place) => digits[Number(place)]).join('');
    }
}
