/*
 * Runs parties from founding to the departure of the last member. A `Party` holds its members and
 * tells them about each other, while the subject finds the right party for a request and checks
 * who may act. Changes of members mostly end in `sendList`, which also starts the reports of life
 * and position afresh. Between lists, a timer calls `report`, which sends only what has changed
 * for a viewer. Invitations wait under the guest until they are answered, replaced or dropped when
 * the guest enters again.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { Player } from '../../world/Player';

const NAME_BYTES = 24;
const MAP_BYTES = 16;
const MAX_MEMBERS = 12;
const REPORT_MS = 500;
const CREATION = { DONE: 0, NAME_TAKEN: 1, IN_A_PARTY: 2 };
const ANSWER = { IN_A_PARTY: 0, REFUSED: 1, JOINED: 2, FULL: 3, SAME_ACCOUNT: 4, NOBODY_THERE: 7 };
const REMOVAL = { LEFT: 0, EXPELLED: 1 };
/**
 * Sent as the cell of a member whom the viewer cannot see on the same map.
 */
const NOWHERE = [-1, -1] as const;

class Party {
    readonly id: number;
    readonly name: string;
    readonly members: Player[];
    leader: Player;
    /** The rules for sharing experience, picking up items and dividing them. They are shown but have no effect. */
    rules: readonly [number, number, number];
    /** The last report that each member got about the others. */
    private readonly reported = new Map<string, string>();

    /**
     * The leader is the first member, and the experience rule starts at 0 because founding does
     * not ask for it.
     */
    constructor(id: number, name: string, leader: Player, pickup: number, division: number) {
        this.id = id;
        this.name = name;
        this.leader = leader;
        this.members = [leader];
        this.rules = [0, pickup, division];
    }

    send(...packets: PacketWriter[]): void {
        for (const member of this.members) member.send(...packets);
    }

    describeRules(): PacketWriter {
        const [experience, pickup, division] = this.rules;
        return packet(0x07d8, 8).u32(experience).u8(pickup).u8(division);
    }

    /**
     * `gone` is shown as offline whatever `isOnline` says, which the handler for leaving players
     * relies on.
     */
    sendList(gone?: Player): void {
        const list = packet(0x0ae5, -1).text(this.name, NAME_BYTES);
        for (const member of this.members) {
            list.u32(member.id, member.characterId).text(member.name, NAME_BYTES).text(`${member.map}.gat`, MAP_BYTES);
            // Both bytes are inverted: the leader gets 0 and others 1, then an online member gets
            // 0 and an offline one 1.
            list.u8(Number(member !== this.leader)).u8(Number(member === gone || !member.isOnline));
            list.u16(member.job).i16(member.level);
        }
        this.send(list);
        // Forgetting the earlier reports makes the next line send life and position again, even
        // where they have not changed.
        this.reported.clear();
        this.report();
    }

    /** Tells the members about changes in the others' life and position. */
    report(): void {
        // A viewer who is not on a map is passed over and nothing is noted for them, so they get
        // the missed changes once they are back.
        for (const viewer of this.members.filter(({ isOnMap }) => isOnMap)) {
            for (const member of this.members.filter((other) => other !== viewer)) {
                const { id, hp, maxHp } = member;
                const isNear = member.isOnMap && member.map === viewer.map;
                const [x, y] = isNear ? member.cell : NOWHERE;
                // The viewer comes first, so '1 2' and '2 1' are separate entries: what one player
                // knows about another says nothing of the reverse.
                const key = `${viewer.id} ${id}`;
                // Life and cell form one text, such as '40,50,12,8'. A step to x 13 alters it and
                // causes a report; standing still does not. For a member elsewhere it ends in
                // '-1,-1', so walking there causes none.
                const state = [hp, maxHp, x, y].join();
                if (this.reported.get(key) === state) continue;
                this.reported.set(key, state);
                viewer.send(packet(0x0107, 10).u32(id).i16(x).i16(y));
                // Life is sent only for a member on the viewer's map. From elsewhere the viewer
                // gets just the cell -1, -1.
                if (isNear) viewer.send(packet(0x080e, 14).u32(id).i32(hp, maxHp));
            }
        }
    }
}

/** Parties: founding, inviting, leaving, their chat, and the members' life and places. */
export const parties = subject((world) => {
    const all = new Set<Party>();
    const invitations = new Map<Player, Party>();
    const partyOf = (player: Player) => [...all].find(({ members }) => members.includes(player));
    const ledBy = (player: Player) => [...all].find(({ leader }) => leader === player);

    function found(player: Player, name: string, pickup = 0, division = 0): void {
        let result = partyOf(player) ? CREATION.IN_A_PARTY : CREATION.DONE;
        // DONE is 0, so a taken name counts only if no other reason was found before.
        if ([...all].some((party) => party.name === name)) result ||= CREATION.NAME_TAKEN;
        // The result is sent in both cases, and on success it comes ahead of the member list.
        player.send(packet(0x00fa, 3).u8(result));
        if (result !== CREATION.DONE) return;
        const party = new Party(world.takeId(), name, player, pickup, division);
        all.add(party);
        party.sendList();
        party.send(party.describeRules());
    }

    // Returns undefined if the guest may join. IN_A_PARTY is 0, so the result must not be tested
    // for truth.
    function findObstacle(party: Party, guest: Player): number | undefined {
        if (partyOf(guest)) return ANSWER.IN_A_PARTY;
        // Compares ids and not players: two characters with the same id may not be in one party.
        if (party.members.some(({ id }) => id === guest.id)) return ANSWER.SAME_ACCOUNT;
        return party.members.length < MAX_MEMBERS ? undefined : ANSWER.FULL;
    }

    function tellLeader({ leader }: Party, name: string, answer: number): void {
        leader.send(packet(0x02c5, 30).text(name, NAME_BYTES).i32(answer));
    }

    function invite(player: Player, name: string): void {
        const party = ledBy(player);
        if (!party) return;
        const guest = world.findPlayer(name);
        // An unknown name and an offline player get the same answer, NOBODY_THERE.
        const obstacle = guest?.isOnline ? findObstacle(party, guest) : ANSWER.NOBODY_THERE;
        if (obstacle !== undefined) tellLeader(party, name, obstacle);
        if (obstacle !== undefined || !guest) return;
        // A guest holds one invitation, so a second party's invitation replaces the first.
        invitations.set(guest, party);
        guest.send(packet(0x02c6, 30).u32(party.id).text(party.name, NAME_BYTES));
    }

    function answer(guest: Player, partyId: number, accepts: number): void {
        const party = invitations.get(guest);
        // Also refuses a party that has been dissolved since it sent the invitation.
        if (party?.id !== partyId || !all.has(party)) return;
        invitations.delete(guest);
        // The obstacles are checked again, as the party may have filled up in the meantime. `??`
        // keeps an obstacle of 0, which `||` would turn into JOINED.
        const result = accepts ? (findObstacle(party, guest) ?? ANSWER.JOINED) : ANSWER.REFUSED;
        tellLeader(party, guest.name, result);
        if (result !== ANSWER.JOINED) return;
        party.members.push(guest);
        party.sendList();
        // The rules go to the guest alone; the others were given them earlier.
        guest.send(party.describeRules());
    }

    function remove(member: Player | undefined, reason: number): void {
        const party = member && partyOf(member);
        if (!party) return;
        // Sent before the removal, so that the departing member gets it too. The packet after the
        // removal reaches only those who stay.
        party.send(packet(0x0105, 31).u32(member.id).text(member.name, NAME_BYTES).u8(reason));
        party.members.splice(party.members.indexOf(member), 1);
        party.send(packet(0x0107, 10).u32(member.id).i16(-1).i16(-1));
        // An empty party is dropped, which frees its name. If the leader goes, the
        // longest-standing remaining member takes over: from [A, B, C] with A leading, B becomes
        // leader.
        if (party.members.length === 0) all.delete(party);
        else if (party.leader === member) handOver(party, party.members[0]);
    }

    // Accepts undefined for both, so the request handler can pass on its lookups unchecked.
    function handOver(party: Party | undefined, heir: Player | undefined): void {
        if (!party || !heir) return;
        party.leader = heir;
        party.sendList();
    }

    // Searches only the party that the asker leads. For others it gives undefined, and then
    // `remove` and `handOver` do nothing.
    const findLed = (leader: Player, id: number) => ledBy(leader)?.members.find((member) => member.id === id);

    function setRules(player: Player, ...rules: [number, number, number]): void {
        const party = ledBy(player);
        if (!party) return;
        party.rules = rules;
        party.send(party.describeRules());
    }

    function speak(player: Player, line: string): void {
        // The line must begin with the sender's own name, as it is passed on unchanged.
        if (!line.startsWith(`${player.name} : `)) throw new Error(`${player.name} speaks under another name`);
        partyOf(player)?.send(packet(0x0109, -1).u32(player.id).text(line));
    }

    world.entered.on((player) => invitations.delete(player));
    world.ready.on((player) => partyOf(player)?.sendList());
    // The player stays in the party while away, and the list marks them as offline.
    world.left.on((player) => partyOf(player)?.sendList(player));
    world.died.on((unit) => {
        // Other units can die as well, so the class is tested at run time.
        if (unit instanceof Player) partyOf(unit)?.send(packet(0x0ab2, 7).u32(unit.id).u8(1));
    });
    world.every(REPORT_MS, () => {
        for (const party of all) party.report();
    });

    return {
        requests: [
            [0x00f9, 26, (player, r) => found(player, r.text(NAME_BYTES))],
            [0x01e8, 28, (player, r) => found(player, r.text(NAME_BYTES), r.u8(), r.u8())],
            [0x02c4, 26, (player, r) => invite(player, r.text(NAME_BYTES))],
            [0x02c7, 7, (player, r) => answer(player, r.u32(), r.u8())],
            [0x0100, 2, (player) => remove(player, REMOVAL.LEFT)],
            [0x0103, 30, (player, r) => remove(findLed(player, r.u32()), REMOVAL.EXPELLED)],
            [0x07da, 6, (player, r) => handOver(ledBy(player), findLed(player, r.u32()))],
            [0x07d7, 8, (player, r) => setRules(player, r.u32(), r.u8(), r.u8())],
            [0x0108, -1, (player, r) => speak(player, r.text())],
        ],
        partyOf,
    };
});
