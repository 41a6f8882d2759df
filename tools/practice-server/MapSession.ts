/*
 * Brings a character onto the map and keeps track of where it stands. `enter` stores the account,
 * and the handlers that need the character throw before that. No timer moves the character: a walk
 * is stored with its starting tick, and the current cell is worked out from it when needed. The
 * character's own `cell` changes only on leaving or on a restart, so a later connection can start
 * from there.
 */
import { ByteWriter } from '../sample-game/ByteWriter';
import { type Cell, PacketWriter } from './PacketWriter';
import { type Account, type Character, type PracticeGame, START_CELL } from './PracticeGame';
import type { RequestReader } from './RequestReader';
import { noAnswer, type Request, type Send, type ServerSession } from './ServerSession';
import { StraightWalk } from './StraightWalk';

const TO_CHARACTER_SELECT = 1;

/** The character's numbers by the ids under which the client knows them. */
const parametersOf = (character: Character): readonly (readonly [id: number, value: number])[] => [
    [0, character.speed],
    [5, character.hp],
    [6, character.maxHp],
    [7, character.sp],
    [8, character.maxSp],
    [11, character.level],
    [24, 300], // weight
    [25, 20000], // most that can be carried
    [55, character.jobLevel],
];

/** The map server: lets the character in, walks it and answers what the client asks. */
export class MapSession implements ServerSession {
    /**
     * Filled in the constructor, because many of the ids depend on the client's date.
     */
    readonly requests: readonly Request[];
    private readonly game: PracticeGame;
    private readonly send: Send;
    private readonly isRecent: boolean;
    private entered?: Account;
    /**
     * The latest walk. It is kept after the character has arrived, because `character.cell` still
     * holds the cell from before the walk.
     */
    private walk?: StraightWalk;

    constructor(game: PracticeGame, send: Send) {
        this.game = game;
        this.send = send;
        this.isRecent = game.clientDate >= 20180307;
        // Reads `isRecent` while the list below is being built, so that has to be set first.
        const byDate = (recent: number, old: number) => (this.isRecent ? recent : old);
        this.requests = [
            [byDate(0x0436, 0x0072), 19, (r) => this.enter(r)],
            [0x007d, 2, () => this.sendParameters()], // the client has loaded the map
            [0x0447, 2, noAnswer],
            [byDate(0x0360, 0x007e), 6, () => this.send(new PacketWriter(0x007f, 6).u32(this.game.tick))],
            [byDate(0x035f, 0x0085), 5, (r) => this.walkTo(r.position())],
            [byDate(0x0368, 0x0094), 6, (r) => this.sendName(r.u32())],
            [byDate(0x0369, 0x0193), 6, (r) => this.sendCharacterName(r.u32())],
            [0x00b2, 3, (r) => this.restart(r.u8())],
            [0x0082, 2, () => this.send(new PacketWriter(0x0083, 2))],
            [0x018a, 4, () => this.send(new PacketWriter(0x018b, 4).u16(0))],
        ];
    }

    /**
     * Writes the cell reached so far back to the character. Does nothing for a client that was
     * never let in, which wasn't counted either. Each other call takes one player off the count,
     * so it belongs once at the end of a connection.
     */
    leave(): void {
        if (!this.entered) return;
        this.character.cell = this.cell;
        this.game.playersOnline--;
    }

    private get character(): Character {
        if (!this.entered) throw new Error('nobody has entered');
        return this.entered.character;
    }

    private get cell(): Cell {
        // The walk takes precedence over the stored cell, so whoever sets `character.cell` must
        // also drop the walk.
        return this.walk?.cellAt(this.game.tick) ?? this.character.cell;
    }

    private enter(r: RequestReader): void {
        const [accountId, characterId, authCode] = [r.u32(), r.u32(), r.u32()];
        const account = this.game.findLoggedIn(accountId, authCode);
        // Covers both a failed login, where the left side is undefined, and a character that
        // belongs to another account.
        if (account?.character.id !== characterId) {
            this.send(new PacketWriter(0x0074, 3).u8(0));
            return;
        }
        this.entered = account;
        this.game.playersOnline++;
        this.send(this.isRecent ? new PacketWriter(0x0283, 6).u32(accountId) : new ByteWriter().u32(accountId));
        // The position takes three bytes: 2 + 4 + 3 + 1 + 1 = 11, and the font adds two more for
        // recent clients.
        const accepted = new PacketWriter(this.isRecent ? 0x02eb : 0x0073, this.isRecent ? 13 : 11)
            .u32(this.game.tick)
            .position(this.cell)
            .u8(5)
            .u8(5);
        this.send(this.isRecent ? accepted.u16(0) : accepted); // the font
    }

    private sendParameters(): void {
        for (const [id, value] of parametersOf(this.character)) {
            this.send(new PacketWriter(0x00b0, 8).u16(id).u32(value));
        }
    }

    private walkTo(target: Cell): void {
        const { tick, isFree } = this.game;
        // Must be read before `walk` is replaced, so that a new target given on the way starts
        // from the cell reached by then.
        const from = this.cell;
        this.walk = new StraightWalk(from, target, this.character.speed, tick, isFree);
        // Tells the client where the walk really ends, which need not be the cell it asked for.
        this.send(new PacketWriter(0x0087, 12).u32(tick).move(from, this.walk.end));
    }

    private sendName(accountId: number): void {
        const account = this.game.accounts.find(({ id }) => id === accountId);
        // An unknown id gets no answer, and the connection goes on.
        if (!account) return;
        // 2 + 4 + 24 = 30 bytes, and the 76 zeros below make 106.
        const name = new PacketWriter(this.isRecent ? 0x0a30 : 0x0095, this.isRecent ? 106 : 30)
            .u32(accountId)
            .text(account.character.name, 24);
        this.send(this.isRecent ? name.zeros(76) : name); // party, guild, position and title
    }

    private sendCharacterName(characterId: number): void {
        // Searches by the character's id, unlike `sendName`, which gets the account's.
        const account = this.game.accounts.find(({ character }) => character.id === characterId);
        if (!account) return;
        const name = this.isRecent ? new PacketWriter(0x0af7, 32).u16(0) : new PacketWriter(0x0194, 30);
        this.send(name.u32(characterId).text(account.character.name, 24));
    }

    private restart(type: number): void {
        if (type === TO_CHARACTER_SELECT) {
            // Only confirms the request. The cell stays as it is until `leave` stores it.
            this.send(new PacketWriter(0x00b3, 3).u8(type));
            return;
        }
        // Otherwise the old walk would still decide the cell, and `leave` would save that over the
        // start cell.
        this.walk = undefined;
        this.character.cell = START_CELL;
        this.send(new PacketWriter(0x0091, 22).text(this.character.map, 16).u16(START_CELL[0]).u16(START_CELL[1]));
    }
}
