/*
 * Answers the requests of a connection to the character server, from entering to being sent on to
 * a map. A successful enter creates a visit, which ties the connection to its account and PIN
 * guard; the other handlers, apart from the echo of 0x0187, work on that visit and throw if there
 * is none. Selecting, creating and deleting see the account's characters through a getter that is
 * empty while the PIN is outstanding. Changes go straight into the account's own list, so they
 * outlast the connection.
 */
import { ByteWriter } from '../../sample-game/writers/ByteWriter';
import type { Connection } from '../Connection';
import { packet } from '../PacketWriter';
import type { RequestReader } from '../RequestReader';
import type { RequestRow } from '../Subject';
import type { Account } from '../world/Account';
import type { World } from '../world/World';
import { PinGuard } from './PinGuard';
import { writeCharacter } from './writeCharacter';

const SLOTS = 9;
const SHORTEST_NAME = 4;
const REFUSED = 0;
const CREATION = { NAME_TAKEN: 0, NO_SLOT: 3, DENIED: 255 } as const;
const DELETION = { DONE: 1, UNKNOWN: 3, TOO_EARLY: 4, WRONG_BIRTH_DATE: 5 } as const;

/** The visit of an account to the character server. */
class CharacterVisit {
    readonly pin: PinGuard;
    private readonly world: World;
    private readonly connection: Connection;
    private readonly account: Account;
    private readonly isRecent: boolean;

    constructor(world: World, connection: Connection, account: Account) {
        this.world = world;
        this.connection = connection;
        this.account = account;
        this.isRecent = world.settings.clientDate >= 20_170_830;
        this.pin = new PinGuard(account, connection, world.settings.pinKeys);
    }

    greet(): void {
        const { connection, account } = this;
        // An older client gets its characters at once. A recent one first gets the slot and page
        // counts, and the list follows when it sends 0x09a1.
        if (!this.isRecent) {
            connection.send(packet(0x006b, -1).zeros(20).list(account.characters, writeCharacter));
            return;
        }
        connection.send(packet(0x082d, -1).u8(SLOTS).u8(0).u8(0).zeros(22));
        connection.send(packet(0x09a0, 6).u32(1)); // the client asks for this many pages
    }

    list(): void {
        const id = this.world.isLatest ? 0x0b72 : 0x099d;
        this.connection.send(packet(id, -1).list(this.account.characters, writeCharacter));
        // The list itself doesn't wait for the PIN. The question follows it, and until the answer
        // is right the listed characters can't be used.
        this.pin.ask();
    }

    select(slot: number): void {
        const { connection, isRecent } = this;
        // While the PIN is outstanding this finds nothing, so the request is refused like one for
        // an empty slot.
        const character = this.characters.find((known) => known.slot === slot);
        // A character whose deletion is reserved can't be played until the reservation is
        // cancelled, even after the wait is over.
        if (!character || character.deletableAt !== undefined) {
            connection.send(packet(0x02ca, 3).u8(REFUSED));
            return;
        }
        this.account.chosen = character;
        // Both packets begin with the same 28 bytes: 2 id, 4 character id, 16 map, 4 address and 2
        // port. The recent one adds the address as text, which fills the other 128.
        const server = isRecent ? packet(0x0ac5, 156) : packet(0x0071, 28);
        connection.writeAddress(server.u32(character.characterId).text(`${character.map}.gat`, 16), 'map');
        connection.send(isRecent ? connection.writeAddressText(server, 'map') : server);
    }

    create(r: RequestReader): void {
        // The reads run in the order of this array, which has to match the order of the fields in
        // the packet. The skip passes over 2 bytes between job and sex.
        const [name, slot, hairColour, hair, job, sex] = [
            r.text(24),
            r.u8(),
            r.u16(),
            r.u16(),
            r.u16(),
            r.skip(2).u8(),
        ];
        const refusal = this.findRefusal(name, slot);
        if (refusal !== undefined) {
            this.connection.send(packet(0x006e, 3).u8(refusal));
            return;
        }
        const made = this.account.addCharacter({
            name,
            slot,
            job,
            sex,
            look: { hair, hairColour },
            level: 1,
            jobLevel: 1,
        });
        // The sizes are the 2 bytes of the id plus one list entry: 175 bytes for the latest
        // client, 155 for the one before.
        this.connection.send(writeCharacter(this.world.isLatest ? packet(0x0b6f, 177) : packet(0x006d, 157), made));
    }

    reserveDeletion(id: number): void {
        const character = this.find(id);
        const seconds = this.world.settings.deletionWaitSeconds;
        // The tick counts milliseconds. With a wait of 10 seconds at tick 5000, deletion is
        // possible from tick 15000. Reserving again starts the wait anew.
        if (character) character.deletableAt = this.world.tick + seconds * 1000;
        this.connection.send(
            packet(0x0828, 14)
                .u32(id)
                .i32(character ? DELETION.DONE : DELETION.UNKNOWN, seconds),
        );
    }

    cancelDeletion(id: number): void {
        const character = this.find(id);
        if (character) character.deletableAt = undefined;
        this.connection.send(
            packet(0x082c, 10)
                .u32(id)
                .i32(character ? DELETION.DONE : DELETION.UNKNOWN),
        );
    }

    delete(id: number, birthDate: string): void {
        const answer = (result: number) => this.connection.send(packet(0x082a, 10).u32(id).i32(result));
        const character = this.find(id);
        // Without a reservation the time counts as Infinity, so delete answers TOO_EARLY until
        // reserveDeletion has been called and its wait has passed. The birth date is compared last
        // and without its first two characters: a setting of "20010203" is matched by "010203".
        if (!character) answer(DELETION.UNKNOWN);
        else if ((character.deletableAt ?? Infinity) > this.world.tick) answer(DELETION.TOO_EARLY);
        else if (birthDate !== this.account.settings.birthDate.slice(2)) answer(DELETION.WRONG_BIRTH_DATE);
        else {
            // The index is valid because find searched this same array. The splice changes it in
            // place, so the slot is free for create right away.
            this.account.characters.splice(this.account.characters.indexOf(character), 1);
            answer(DELETION.DONE);
        }
    }

    /** The characters that can be chosen. There are none before the PIN was entered. */
    private get characters() {
        return this.pin.isOpen ? this.account.characters : [];
    }

    private find(id: number) {
        return this.characters.find(({ characterId }) => characterId === id);
    }

    private findRefusal(name: string, slot: number): number | undefined {
        // Spaces at the ends don't count towards the four characters a name needs. A shut PIN
        // guard is also answered with DENIED, before anything is said about names or slots.
        if (!this.pin.isOpen || name.trim().length < SHORTEST_NAME) return CREATION.DENIED;
        // Names are compared with those of the whole world, but slots only within this account.
        // Valid slots run from 0 to 8.
        if (this.world.findPlayer(name)) return CREATION.NAME_TAKEN;
        if (slot >= SLOTS || this.characters.some((known) => known.slot === slot)) return CREATION.NO_SLOT;
        return undefined;
    }
}

/** The character server: lists, creates and deletes an account's characters, and names the map server. */
export function characterRequests(world: World, connection: Connection): RequestRow<Connection>[] {
    // Belongs to one connection, since characterRequests makes a new set of handlers at each call.
    let entered: CharacterVisit | undefined;

    function visit(): CharacterVisit {
        if (!entered) throw new Error('nobody has entered');
        return entered;
    }

    function enter(accountId: number, authCode: number): void {
        connection.send(new ByteWriter().u32(accountId)); // comes before the first packet in any case
        const account = world.findLoggedIn(accountId, authCode);
        // A failed enter also clears an earlier visit, so later requests on this connection throw
        // until an enter succeeds.
        entered = account && new CharacterVisit(world, connection, account);
        if (entered) entered.greet();
        else connection.send(packet(0x006c, 3).u8(REFUSED));
    }

    // Each size counts the 2 bytes of the id. A PIN change has 14: the id, 4 bytes that are
    // skipped, and 4 digits each for the old and the new PIN.
    return [
        [0x0065, 17, (_, r) => enter(r.u32(), r.u32())],
        [0x0187, 6, (_, r) => connection.send(packet(0x0187, 6).u32(r.u32()))],
        [0x09a1, 2, () => visit().list()],
        [0x0066, 3, (_, r) => visit().select(r.u8())],
        [0x0a39, 36, (_, r) => visit().create(r)],
        [0x0827, 6, (_, r) => visit().reserveDeletion(r.u32())],
        [0x082b, 6, (_, r) => visit().cancelDeletion(r.u32())],
        [0x0829, 12, (_, r) => visit().delete(r.u32(), r.text(6))],
        [0x08b8, 10, (_, r) => visit().pin.check(r.skip(4).text(4))],
        [0x08ba, 10, (_, r) => visit().pin.choose(r.skip(4).text(4))],
        [0x08be, 14, (_, r) => visit().pin.change(r.skip(4).text(4), r.text(4))],
    ];
}
