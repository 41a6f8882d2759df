/*
 * Runs the chat rooms that players open, enter and leave, and shows each room's sign around its
 * owner. The rooms live in one set that is searched for each lookup; open and findRefusal see to
 * it that a player is in one room at most. Requests to change a room, hand it over or expel
 * someone start from the room that the sender owns, so they do nothing for others. Leaving,
 * expulsion and removal from the world all end in leave, which passes the room on or deletes it.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { Player } from '../../world/Player';

const NAME_BYTES = 24;
const PASSWORD_BYTES = 8;
const PRIVATE = 0;
const ROLE = { OWNER: 0, MEMBER: 1 };
const CREATION = { DONE: 0, TOO_MANY: 1 };
const REFUSAL = { FULL: 0, WRONG_PASSWORD: 1, EXPELLED: 2 };
const EXIT = { LEFT: 0, EXPELLED: 1 };

/**
 * The reader is consumed in the order in which the properties are written, so this order has to
 * match the request's layout.
 */
const readSettings = (r: RequestReader) => ({
    limit: r.i16(),
    type: r.u8(),
    password: r.text(PASSWORD_BYTES),
    title: r.text(),
});
type Settings = ReturnType<typeof readSettings>;

interface Room {
    readonly id: number;
    /**
     * Includes the owner, and keeps the order of entry, which decides who inherits the room.
     */
    readonly members: Player[];
    /**
     * Kept as long as the room exists, so an expelled player can't come back to it.
     */
    readonly expelled: Set<Player>;
    owner: Player;
    settings: Settings;
}

function describe(id: number, { owner, id: roomId, members, settings }: Room): PacketWriter {
    const w = packet(id, -1).u32(owner.id, roomId).i16(settings.limit).i16(members.length);
    return w.u8(settings.type).text(settings.title, Buffer.byteLength(settings.title));
}

function send({ members }: Room, ...packets: PacketWriter[]): void {
    for (const member of members) member.send(...packets);
}

/** Chat rooms and their signs. What is said in one stays in it. */
export const chatRooms = subject((world) => {
    const rooms = new Set<Room>();
    const roomOf = (player: Player) => [...rooms].find(({ members }) => members.includes(player));
    const ownedBy = (owner: unknown) => [...rooms].find((room) => room.owner === owner);
    // Gives undefined if the sender owns no room or nobody in it has that name; handOver and leave
    // both ignore undefined.
    const findGuest = (owner: Player, name: string) => ownedBy(owner)?.members.find((member) => member.name === name);
    const takeSignDown = (room: Room) => room.owner.sendAround(packet(0x00d8, 6).u32(room.id));

    function showSign(room: Room): void {
        const outside = world.playersOn(room.owner.map).filter((viewer) => !room.members.includes(viewer));
        for (const viewer of outside) viewer.send(describe(0x00d7, room));
    }

    function open(owner: Player, settings: Settings): void {
        const result = roomOf(owner) ? CREATION.TOO_MANY : CREATION.DONE;
        owner.send(packet(0x00d6, 3).u8(result));
        if (result !== CREATION.DONE) return;
        const room = { id: world.takeId(), members: [owner], expelled: new Set<Player>(), owner, settings };
        rooms.add(room);
        showSign(room);
    }

    function change(room: Room | undefined, settings: Settings): void {
        if (!room) return;
        room.settings = settings;
        send(room, describe(0x00df, room));
        showSign(room);
    }

    function findRefusal({ members, expelled, settings }: Room, guest: Player, password: string): number | undefined {
        // Comes before the password check, so the right password doesn't help an expelled guest.
        if (expelled.has(guest)) return REFUSAL.EXPELLED;
        if (settings.type === PRIVATE && password !== settings.password) return REFUSAL.WRONG_PASSWORD;
        // A guest who is already in a room, this one included, gets the same answer as for a full
        // one.
        return members.length >= settings.limit || roomOf(guest) ? REFUSAL.FULL : undefined;
    }

    function enter(guest: Player, roomId: number, password: string): void {
        const room = [...rooms].find(({ id }) => id === roomId);
        // A room that no longer exists is answered as full.
        const refusal = room ? findRefusal(room, guest, password) : REFUSAL.FULL;
        if (refusal !== undefined) guest.send(packet(0x00da, 3).u8(refusal));
        if (refusal !== undefined || !room) return;
        const count = room.members.length + 1;
        // Sent before the guest is added, so it reaches only those already inside, and the count
        // includes the newcomer: 3 for a room of two. The guest gets the whole list below instead.
        send(room, packet(0x00dc, 28).i16(count).text(guest.name, NAME_BYTES));
        room.members.push(guest);
        const list = packet(0x00db, -1).u32(room.id);
        // The number is 0 for the owner and 1 for the others, as in ROLE.
        for (const member of room.members) list.u32(Number(member !== room.owner)).text(member.name, NAME_BYTES);
        guest.send(list);
        showSign(room);
    }

    function handOver(heir: Player | undefined): void {
        const room = heir && roomOf(heir);
        if (!room) return;
        const giveRole = ({ name }: Player, role: number) => packet(0x00e1, 30).u32(role).text(name, NAME_BYTES);
        send(room, giveRole(room.owner, ROLE.MEMBER), giveRole(heir, ROLE.OWNER));
        // The sign has to come down while room.owner is still the former owner, since takeSignDown
        // sends around whoever is stored there. showSign likewise needs the new one.
        takeSignDown(room);
        room.owner = heir;
        showSign(room);
    }

    function leave(member: Player | undefined, how: number): void {
        const room = member && roomOf(member);
        if (!room) return;
        const count = room.members.length - 1;
        // Sent before the removal, so the one who leaves gets it too, with the count already
        // lowered by one.
        send(room, packet(0x00dd, 29).i16(count).text(member.name, NAME_BYTES).u8(how));
        room.members.splice(room.members.indexOf(member), 1);
        if (how === EXIT.EXPELLED) room.expelled.add(member);
        // The last member to leave is the owner, and room.owner still names them, so the sign can
        // be taken down after the room is deleted. Otherwise, a leaving owner is followed by
        // members[0], the one who has been inside longest.
        if (count === 0) {
            rooms.delete(room);
            takeSignDown(room);
        } else if (room.owner === member) handOver(room.members[0]);
        else showSign(room);
    }

    /** Says a line in the speaker's room. Returns false if the speaker is in none. */
    function sayInRoom(speaker: Player, line: string): boolean {
        // Without a room, the loop has nobody to go over, and false tells the caller that the line
        // still has to be handled elsewhere.
        const room = roomOf(speaker);
        for (const member of room?.members ?? []) {
            if (member === speaker) member.tell(line);
            else member.send(packet(0x008d, -1).u32(speaker.id).text(line));
        }
        return room !== undefined;
    }

    // Reaches viewers who come in sight of the owner later; showSign covers only those on the map
    // when it is called.
    world.seen.on((unit, viewer) => {
        const room = ownedBy(unit);
        if (room) viewer.send(describe(0x00d7, room));
    });
    // Without this, a player taken out of the world would keep a seat, and a room whose owner is
    // gone would never be handed on.
    world.removed.on((unit) => {
        if (unit instanceof Player) leave(unit, EXIT.LEFT);
    });

    return {
        requests: [
            [0x00d5, -1, (player, r) => open(player, readSettings(r))],
            [0x00de, -1, (player, r) => change(ownedBy(player), readSettings(r))],
            [0x00d9, 14, (player, r) => enter(player, r.u32(), r.text(PASSWORD_BYTES))],
            [0x00e0, 30, (player, r) => handOver(findGuest(player, r.skip(4).text(NAME_BYTES)))],
            [0x00e2, 26, (player, r) => leave(findGuest(player, r.text(NAME_BYTES)), EXIT.EXPELLED)],
            [0x00e3, 2, (player) => leave(player, EXIT.LEFT)],
        ],
        sayInRoom,
    };
});
