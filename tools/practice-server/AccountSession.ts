/*
 * Answers a login with either a refusal or a packet that holds the account's numbers and the
 * address of the character server. The number from `game.logIn` goes to the client, and the shared
 * `game` lets the next servers recognise the account. Packets come in two forms, chosen once by
 * the client's date.
 */
import { PacketWriter } from './PacketWriter';
import { LOCALHOST, PORTS, type PracticeGame } from './PracticeGame';
import type { RequestReader } from './RequestReader';
import { noAnswer, type Request, type Send, type ServerSession } from './ServerSession';

const UNKNOWN_USER = 0;
const WRONG_PASSWORD = 1;

/** The account server: takes or refuses the player and names the character server. */
export class AccountSession implements ServerSession {
    /**
     * Each entry holds a packet's id, its length including the two bytes of the id, and its
     * handler. The handlers use `game` and `send` only when called, so the list may be created
     * before the constructor sets these.
     */
    readonly requests: readonly Request[] = [
        [0x0064, 55, (r) => this.logIn(r)],
        [0x0200, 26, noAnswer], // keeps the connection open
    ];
    private readonly game: PracticeGame;
    private readonly send: Send;
    private readonly isRecent: boolean;

    constructor(game: PracticeGame, send: Send) {
        this.game = game;
        this.send = send;
        this.isRecent = game.clientDate >= 20170315;
    }

    private logIn(r: RequestReader): void {
        const user = r.skip(4).text(24);
        const password = r.text(24);
        const account = this.game.accounts.find((known) => known.user === user);
        // For an unknown user this compares `undefined` with a text, so that case is refused here
        // too.
        if (account?.password !== password) {
            this.refuse(account ? WRONG_PASSWORD : UNKNOWN_USER);
            return;
        }
        const accepted = new PacketWriter(this.isRecent ? 0x0ac4 : 0x0069, -1)
            .u32(this.game.logIn(account))
            .u32(account.id)
            .u32(0) // level of the user
            .u32(0) // address and time of the last login
            .zeros(26)
            .u8(account.sex);
        if (this.isRecent) accepted.zeros(17); // no token, because there is no web server
        accepted
            .bytes(LOCALHOST)
            .u16(PORTS.character)
            .text('Practice', 20)
            .u16(this.game.playersOnline)
            .u16(0) // open
            .u16(0); // nothing special
        if (this.isRecent) accepted.text(`${LOCALHOST.join('.')}:${PORTS.character}`, 128);
        this.send(accepted);
    }

    private refuse(code: number): void {
        // The lengths include the 20 zeros added below: 2 + 4 + 20 = 26 bytes, or 2 + 1 + 20 = 23
        // for the old form.
        const refused = this.isRecent ? new PacketWriter(0x083e, 26).u32(code) : new PacketWriter(0x006a, 23).u8(code);
        this.send(refused.zeros(20));
    }
}
