/*
 * Keeps the state of one guild in memory and turns it into packets for the players' clients. The
 * member map ties each player to a position number, and that number is an index into the list of
 * positions, from which rights, titles and the master are derived. The describing methods build a
 * packet from the state at the moment of the call and return it unsent. Admitting a player or
 * changing a field sends nothing by itself.
 */
import { type PacketWriter, packet } from '../PacketWriter';
import type { Player } from './Player';

export const MAX_GUILD_MEMBERS = 16;
/**
 * Each right is a separate bit, so rights combine with a bitwise or: all three together give 1 +
 * 16 + 256 = 273.
 */
export const RIGHT = { INVITE: 1, PUNISH: 16, STORAGE: 256 };
export const RELATION = { ALLY: 0, HOSTILE: 1 };

const MASTER = 0;
const NEWCOMER = 2;
/** Two passive skills that every guild has. */
const SKILL_IDS = [10000, 10004];

/** A guild, and the packets that describe it. */
export class Guild {
    readonly id: number;
    readonly name: string;
    /** The members, each with the id of the position. */
    readonly members = new Map<Player, number>();
    /**
     * The array index is the position's id, as stored for each member and written into the
     * packets, so reordering entries would change what members hold.
     */
    readonly positions = [
        { title: 'Master', right: RIGHT.INVITE | RIGHT.PUNISH | RIGHT.STORAGE, tax: 0 },
        { title: 'Elder', right: RIGHT.INVITE, tax: 0 },
        { title: 'Fellow', right: 0, tax: 0 },
    ];
    readonly relations = new Map<Guild, number>();
    readonly expelled: { readonly player: Player; readonly reason: string }[] = [];
    /** The levels of the guild's skills, by skill id. */
    readonly skills = new Map(SKILL_IDS.map((id) => [id, 0]));
    skillPoints = 1;
    notice = { subject: '', text: '' };
    emblem?: Blob;
    emblemVersion = 0;

    constructor(id: number, name: string) {
        this.id = id;
        this.name = name;
    }

    get master(): Player | undefined {
        return [...this.members.keys()].find((member) => this.members.get(member) === MASTER);
    }

    /** Adds a member. The first one becomes the master. */
    admit(player: Player): void {
        // The size is read before the player is inserted, so it is 0 for the first one.
        this.members.set(player, this.members.size === 0 ? MASTER : NEWCOMER);
    }

    findMember(characterId: number): Player | undefined {
        return [...this.members.keys()].find((member) => member.characterId === characterId);
    }

    positionOf(member: Player) {
        // The fallback has to be ?? because the master's position is 0, which || would replace
        // with 2. A player who is not a member also gets position 2.
        return this.positions[this.members.get(member) ?? NEWCOMER];
    }

    send(...packets: PacketWriter[]): void {
        // Offline members are included, but their packets are lost because they have no
        // connection.
        for (const member of this.members.keys()) member.send(...packets);
    }

    describeMembership(member: Player): PacketWriter {
        const w = packet(0x02f7, 47).u32(this.id, this.emblemVersion, this.positionOf(member).right);
        return w
            .u8(Number(member === this.master))
            .u32(0)
            .text(this.name, 24)
            .u32(this.master?.characterId ?? 0);
    }

    describe(): PacketWriter {
        const members = [...this.members.keys()];
        const online = members.filter(({ isOnline }) => isOnline).length;
        // Offline members count too, and levels 5 and 8 average 6.5, which becomes 7. At least one
        // member is needed, since 0 / 0 gives NaN.
        const averageLevel = Math.round(members.reduce((sum, { level }) => sum + level, 0) / members.length);
        const w = packet(0x0b7b, 118).u32(this.id, 1, online, MAX_GUILD_MEMBERS, averageLevel);
        w.u32(0, 0, 0, 0, 0); // experience and what the next level takes, tax points, honour, virtue
        w.u32(this.emblemVersion).text(this.name, 24).text('None', 16).u32(0);
        return w.u32(this.master?.id ?? 0).text(this.master?.name ?? '', 24);
    }

    describeRelations(): PacketWriter {
        return packet(0x014c, -1).list(this.relations, (w, [{ id, name }, kind]) => w.u32(kind, id).text(name, 24));
    }

    describeMembers(): PacketWriter {
        return packet(0x0b7d, -1).list(this.members, (w, [member, position]) => {
            const { look, sex, job, level, isOnline } = member;
            // Characters of one account share the first id, so only the character id tells them
            // apart.
            w.u32(member.id, member.characterId).u16(look.hair, look.hairColour, sex, job, level);
            w.u32(0, Number(isOnline), position, 0).text(member.name, 24); // no contribution, no last login
        });
    }

    describeTitles(): PacketWriter {
        return packet(0x0166, -1).list(this.positions.entries(), (w, [id, { title }]) => w.u32(id).text(title, 24));
    }

    describeRights(): PacketWriter {
        return packet(0x0160, -1).list(this.positions.entries(), (w, [id, { right, tax }]) =>
            w.u32(id, right, id, tax),
        );
    }

    describeSkills(): PacketWriter {
        const list = packet(0x0162, -1).u16(this.skillPoints);
        // The last byte is 1 while the skill is at level 0, and 0 from level 1 on.
        return list.list(this.skills, (w, [id, level]) =>
            w.u16(id).u32(0).u16(level, 0, 0).zeros(24).u8(Number(!level)),
        );
    }

    describeExpelled(): PacketWriter {
        return packet(0x0b7c, -1).list(this.expelled, (w, { player, reason }) =>
            w.u32(player.characterId).text(reason, 40).text(player.name, 24),
        );
    }

    describeNotice(): PacketWriter {
        return packet(0x016f, 182).text(this.notice.subject, 60).text(this.notice.text, 120);
    }
}
