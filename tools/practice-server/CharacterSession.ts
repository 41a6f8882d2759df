/*
 * Lets in an account that has logged in before, sends its single character and, once that is
 * selected, the address of the map server. `enter` has to succeed first, because selecting and
 * describing the character both read the account it stores. Old clients get the character at once,
 * while recent ones are told the number of pages and then ask for it.
 */
import { ByteWriter } from '../sample-game/ByteWriter';
import { PacketWriter } from './PacketWriter';
import { type Account, LOCALHOST, PORTS, type PracticeGame } from './PracticeGame';
import type { RequestReader } from './RequestReader';
import type { Request, Send, ServerSession } from './ServerSession';

const SLOTS = 9;
const REFUSED = 0;

/** The character server: lists the account's character and names the map server. */
export class CharacterSession implements ServerSession {
    readonly requests: readonly Request[] = [
        [0x0065, 17, (r) => this.enter(r)],
        [0x09a1, 2, () => this.send(this.writeCharacter(new PacketWriter(0x099d, -1)))],
        [0x0187, 6, (r) => this.send(new PacketWriter(0x0187, 6).u32(r.u32()))],
        [0x0066, 3, (r) => this.select(r.u8())],
    ];
    private readonly game: PracticeGame;
    private readonly send: Send;
    private readonly isRecent: boolean;
    /**
     * Set by `enter`, and undefined again if a later attempt fails.
     */
    private entered?: Account;

    constructor(game: PracticeGame, send: Send) {
        this.game = game;
        this.send = send;
        this.isRecent = game.clientDate >= 20170830;
    }

    private get account(): Account {
        if (!this.entered) throw new Error('nobody has entered');
        return this.entered;
    }

    private enter(r: RequestReader): void {
        // Arguments are evaluated from left to right, so the account's id is read first and the
        // login's code second.
        this.entered = this.game.findLoggedIn(r.u32(), r.u32());
        if (!this.entered) {
            this.send(new PacketWriter(0x006c, 3).u8(REFUSED));
            return;
        }
        // Four bare bytes without a packet id, hence a `ByteWriter` and not a `PacketWriter`.
        this.send(new ByteWriter().u32(this.entered.id)); // stands before the first packet
        if (this.isRecent) {
            this.send(new PacketWriter(0x082d, -1).u8(SLOTS).u8(0).u8(0).zeros(22));
            this.send(new PacketWriter(0x09a0, 6).u32(1)); // the client asks for so many pages
        } else this.send(this.writeCharacter(new PacketWriter(0x006b, -1).zeros(20)));
    }

    private select(slot: number): void {
        const { character } = this.account;
        // An account has just one character, so any slot but its own is an error.
        if (slot !== character.slot) throw new Error(`slot ${slot} is empty`);
        // 2 + 4 + 16 + 4 + 2 = 28 bytes, and 128 more for the address as text make 156.
        const server = new PacketWriter(this.isRecent ? 0x0ac5 : 0x0071, this.isRecent ? 156 : 28)
            .u32(character.id)
            .text(character.map, 16)
            .bytes(LOCALHOST)
            .u16(PORTS.map);
        if (this.isRecent) server.text(`${LOCALHOST.join('.')}:${PORTS.map}`, 128);
        this.send(server);
    }

    /** A record of 155 bytes, or of 106 for the old client. */
    private writeCharacter(w: PacketWriter): PacketWriter {
        const { isRecent } = this;
        const { character, sex } = this.account;
        // Recent clients read eight bytes here, the low half first, so the value itself must fit
        // into 32 bits.
        const wide = (value: number) => (isRecent ? w.u32(value).u32(0) : w.u32(value));
        // The old form has two bytes for this, so it holds at most 65535.
        const life = (value: number) => (isRecent ? w.u32(value) : w.u16(value));
        w.u32(character.id);
        wide(0); // experience
        w.u32(500); // money
        wide(0); // job experience
        w.u32(character.jobLevel);
        w.zeros(20); // states, virtue and honour
        w.u16(0); // job points
        life(character.hp);
        life(character.maxHp);
        w.u16(character.sp).u16(character.maxSp);
        w.u16(character.speed);
        w.u16(0).u16(character.hair); // a novice
        if (isRecent) w.u16(0); // body style
        w.u16(0).u16(character.level);
        w.zeros(14); // skill points, shield, headgear and palettes
        w.text(character.name, 24).bytes(character.stats);
        // The old record ends here, with the slot in two bytes. The recent one is 49 bytes longer:
        // 8 for both kinds of experience, 4 for the life, 2 for the body style and 35 from here
        // on.
        if (!isRecent) return w.u16(character.slot);
        w.u8(character.slot).u8(0).u16(0); // hair colour, and never renamed
        w.text(character.map, 16);
        return w.zeros(16).u8(sex); // deletion date, robe, moves and renames left
    }
}
