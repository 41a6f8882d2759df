import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import { guildSkills } from '../skills/skillBooks';
import {
    type GradeChange,
    type GuildMember,
    type GuildPosition,
    GuildRoster,
    MASTER_POSITION,
    type MemberStatus,
    POSITION_RIGHTS,
    type PositionRights,
} from './GuildRoster';
import { MemberPlaces } from './MemberPlaces';

export interface GuildInformation {
    readonly GDID: number;
    readonly emblemVersion: number;
    readonly guildname: string;
    /** The master's name, or the account id in the version of the packet that has no name. */
    readonly masterName: string | number;
    readonly manageLand: string;
    readonly level: number;
    readonly exp: number;
    /** The number of members who are online. */
    readonly userNum: number;
    readonly maxUserNum: number;
    readonly userAverageLevel: number;
    readonly point: number;
    readonly honor: number;
    readonly virtue: number;
}

export interface GuildRelation {
    /** 0 for an ally, any other number for an antagonist. */
    readonly relation: number;
    readonly GDID: number;
    /** The other guild's name: the full list and the packet for a single new relation spell this field differently. */
    readonly guildName?: string;
    readonly guildname?: string;
}

interface ExpelledMember {
    readonly charname: string;
    readonly reason: string;
}

interface Standing {
    /** The rights of the player's position. */
    readonly right: number;
    readonly isMaster: boolean;
    readonly name?: string;
}

export type GuildChange =
    'standing' | 'access' | 'information' | 'relations' | 'members' | 'positions' | 'notice' | 'expelled' | 'cleared';

/** The access bits before the server has sent them: all are set, so that everything is open. */
export const UNKNOWN_ACCESS = -1;

export const isAlliance = ({ relation }: Pick<GuildRelation, 'relation'>): boolean => relation === 0;

const createFacts = () => ({
    information: undefined as GuildInformation | undefined,
    relations: [] as readonly GuildRelation[],
    expelled: [] as readonly ExpelledMember[],
    notice: { subject: '', body: '' },
    /** Bits for the parts of the guild window that the player may open. */
    access: UNKNOWN_ACCESS,
});

/** The player's guild, and what the player is in it. */
class PlayerGuild {
    /** Whether the player belongs to a guild. */
    exists = false;
    /** Whether the player is the guild's master. */
    isLed = false;
    /** What the player's position in the guild allows, as bits of `POSITION_RIGHTS`. */
    rights = 0;
    name = '';
    /** The guild's id; 0 or -1 while none is known. It is kept after the player has left, for the last requests. */
    id = -1;
    readonly places = new MemberPlaces();
    readonly roster = new GuildRoster();
    private facts = createFacts();
    private readonly changed = new Emitter<[GuildChange]>();
    readonly onChange = this.changed.on;

    /** The facts about the guild that the server has sent. */
    get told(): Readonly<ReturnType<typeof createFacts>> {
        return this.facts;
    }

    get mayInvite(): boolean {
        return this.exists && (this.rights & POSITION_RIGHTS.invite) !== 0;
    }

    get mayExpel(): boolean {
        return this.exists && (this.rights & POSITION_RIGHTS.punish) !== 0;
    }

    /** Finds a member by character id or name. Nobody is found before the list of members has arrived. */
    findMember(character: number | string): GuildMember | undefined {
        return this.roster.members.find(({ GID, CharName }) => GID === character || CharName === character);
    }

    setStanding({ right, isMaster, name }: Standing): void {
        const { exists: hadGuild, isLed: wasMaster } = this;
        Object.assign(this, { exists: true, rights: right, isLed: isMaster });
        if (name) this.name = name;
        if (isMaster === wasMaster) return;
        if (hadGuild) this.setAccess(UNKNOWN_ACCESS);
        this.roster.revertPendingGrades();
        this.changed.emit('standing');
    }

    setAccess(access: number): void {
        this.facts.access = access;
        this.changed.emit('access');
    }

    setGuildInformations(information: GuildInformation): void {
        this.exists = true;
        this.name = information.guildname;
        this.facts.information = information;
        this.changed.emit('information');
    }

    setRelations(relations: readonly GuildRelation[]): void {
        this.facts.relations = [...relations];
        this.changed.emit('relations');
    }

    addRelation(added: GuildRelation): void {
        this.removeRelation(added.GDID, added.relation);
        this.setRelations([...this.facts.relations, added]);
    }

    removeRelation(GDID: number, relation: number): void {
        const isKept = (known: GuildRelation) => known.GDID !== GDID || isAlliance(known) !== isAlliance({ relation });
        this.setRelations(this.facts.relations.filter(isKept));
    }

    setNotice(subject: string, body: string): void {
        this.facts.notice = { subject, body };
        this.changed.emit('notice');
    }

    setExpelList(expelled: readonly ExpelledMember[]): void {
        this.facts.expelled = expelled;
        this.changed.emit('expelled');
    }

    /** Takes over the full list of members. Positions that the master has chosen but not sent are dropped. */
    setMembers(members: readonly GuildMember[], hasMemo: boolean): void {
        this.roster.revertPendingGrades();
        this.roster.setMembers(members, hasMemo);
        this.places.keepOnly(members);
        this.changed.emit('members');
    }

    setMember(member: GuildMember): void {
        this.roster.setMember(member);
        this.changed.emit('members');
    }

    /** Returns the member, or undefined when nobody in the list has these ids. */
    updateMemberStatus(status: MemberStatus): GuildMember | undefined {
        const member = this.roster.setStatus(status);
        if (member) this.changed.emit('members');
        return member;
    }

    /** Takes over positions of members from the server. */
    setMemberPositions(changes: readonly GradeChange[]): void {
        this.roster.revertPendingGrades();
        for (const change of changes) if (change.positionID !== MASTER_POSITION) this.roster.setGrade(change, false);
        this.changed.emit('members');
    }

    /**
     * Gives a member another position. With `asPending`, this is the master's choice, which isn't sent yet. Returns
     * false when the member can't have the position.
     */
    updateMemberPosition(change: GradeChange, asPending: boolean): boolean {
        const isAccepted = this.roster.setGrade(change, asPending) !== undefined;
        if (isAccepted) this.changed.emit('members');
        return isAccepted;
    }

    dropGrades(): void {
        if (!this.roster.hasPendingGrades) return;
        this.roster.revertPendingGrades();
        this.changed.emit('members');
    }

    /** Takes over positions from the server. Returns the pay rates that differ from what the master has asked for. */
    setPositions(positions: readonly PositionRights[], replace: boolean): number[] {
        const capped = this.roster.setPositions(positions, replace);
        this.changed.emit('positions');
        return capped;
    }

    setPositionsName(names: readonly Pick<GuildPosition, 'positionID' | 'posName'>[]): void {
        this.roster.setPositionNames(names);
        this.roster.revertPendingGrades();
        this.changed.emit('members');
        this.changed.emit('positions');
    }

    /** Forgets whether there is a guild and what the player may do in it. The next map server sends this again. */
    awaitStanding(): void {
        this.exists = false;
        this.rights = 0;
        this.setAccess(UNKNOWN_ACCESS);
    }

    /** Forgets the guild when the player no longer belongs to it. */
    leave(): void {
        Object.assign(this, { exists: false, isLed: false, rights: 0, name: '' });
        this.clear();
    }

    clear(): void {
        this.roster.clear();
        this.facts = createFacts();
        this.places.clear();
        guildSkills.clear();
        this.changed.emit('cleared');
    }
}

export const guild = new PlayerGuild();

spans.stay.onEnd(() => {
    guild.leave();
    guild.id = 0;
});
