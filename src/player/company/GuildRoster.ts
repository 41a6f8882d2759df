import { hasFeature } from '../../core/state/features';

/** The bits of a position's `right` that a master can set. */
export const POSITION_RIGHTS = { invite: 1, punish: 16, storage: 256 } as const;
/** The position of the guild master. The member list can neither give nor take it. */
export const MASTER_POSITION = 0;

const MAX_PAY_RATE = 99;

interface MemberIds {
    readonly AID: number;
    readonly GID: number;
}

export interface GuildMember extends MemberIds {
    readonly CharName: string;
    readonly Job: number;
    readonly Level: number;
    readonly MemberExp: number;
    readonly Memo: string;
    /** When the member last logged in, in seconds since 1970. */
    readonly LastLogin?: number;
    /** Not 0 while the member is online. */
    CurrentState: number;
    GPositionID: number;
    Sex: number;
    HeadType: number;
    HeadPalette: number;
}

export interface MemberStatus extends MemberIds {
    readonly status: number;
    readonly sex?: number;
    readonly head?: number;
    readonly headPalette?: number;
}

export interface GradeChange extends MemberIds {
    readonly positionID: number;
}

export interface GuildPosition {
    readonly positionID: number;
    readonly right: number;
    readonly ranking: number;
    /** The share of experience that goes to the guild, in percent. */
    readonly payRate: number;
    readonly posName: string;
}

/** A position of which only some fields may be known: names and rights come in separate packets. */
export type KnownPosition = Pick<GuildPosition, 'positionID'> & Partial<GuildPosition>;
export type PositionRights = Omit<GuildPosition, 'posName'> & { readonly posName?: string };

/** What the master has entered in a position's row. */
export interface PositionEntry {
    readonly positionID: number;
    readonly title: string;
    readonly tax: string;
    readonly tickedRights: number;
}

export const hasStorageRight = (): boolean => hasFeature('guildStorageRight');

export const sortOnlineFirst = (members: readonly GuildMember[]): GuildMember[] => [
    ...members.filter(({ CurrentState }) => CurrentState),
    ...members.filter(({ CurrentState }) => !CurrentState),
];

/** A guild's members and positions, with the master's changes that are not yet sent or answered. */
export class GuildRoster {
    /** The members in the server's order. */
    members: GuildMember[] = [];
    totalMemberExp = 0;
    hasMemo = false;
    private readonly positionTable = new Map<number, KnownPosition>();
    private readonly pendingGrades = new Map<number, GradeChange & { readonly previousID: number }>();
    private readonly requestedPayRates = new Map<number, number>();

    get positions(): KnownPosition[] {
        return [...this.positionTable.values()].sort((a, b) => a.positionID - b.positionID);
    }

    get hasPendingGrades(): boolean {
        return this.pendingGrades.size > 0;
    }

    getPosition(positionID: number): KnownPosition | undefined {
        return this.positionTable.get(positionID);
    }

    find({ AID, GID }: MemberIds): GuildMember | undefined {
        return this.members.find((member) => member.AID === AID && member.GID === GID);
    }

    isPending({ GID }: MemberIds): boolean {
        return this.pendingGrades.has(GID);
    }

    /** The member's share of the experience that all members have contributed, in whole percent. */
    getShare({ MemberExp }: GuildMember): number {
        return this.totalMemberExp ? Math.round((MemberExp / this.totalMemberExp) * 100) : 0;
    }

    setMembers(members: readonly GuildMember[], hasMemo: boolean): void {
        this.members = [];
        this.hasMemo = hasMemo;
        this.totalMemberExp = members.reduce((sum, { MemberExp }) => sum + MemberExp, 0);
        for (const member of members) this.setMember(member);
    }

    setMember(record: GuildMember): GuildMember {
        const known = this.find(record);
        if (known) return Object.assign(known, record);
        const member = { ...record };
        this.members.push(member);
        return member;
    }

    setStatus(change: MemberStatus): GuildMember | undefined {
        const member = this.find(change);
        if (!member) return undefined;
        member.CurrentState = change.status;
        // The packet for a member who logs out has zeros instead of the looks.
        if (!change.status) return member;
        member.Sex = change.sex ?? member.Sex;
        member.HeadType = change.head ?? member.HeadType;
        member.HeadPalette = change.headPalette ?? member.HeadPalette;
        return member;
    }

    /** Gives a member another position. Returns the member, or undefined when the change is refused. */
    setGrade(change: GradeChange, asPending: boolean): GuildMember | undefined {
        const member = this.find(change);
        if (!member) return undefined;
        const { GID, positionID } = change;
        const old = member.GPositionID;
        if (asPending) {
            if (positionID === MASTER_POSITION || old === MASTER_POSITION || positionID === old) return undefined;
            this.pendingGrades.set(GID, { ...change, previousID: this.pendingGrades.get(GID)?.previousID ?? old });
        }
        member.GPositionID = positionID;
        return member;
    }

    revertPendingGrades(): void {
        for (const change of this.pendingGrades.values()) {
            const member = this.find(change);
            if (member) member.GPositionID = change.previousID;
        }
        this.pendingGrades.clear();
    }

    /** Hands over the chosen positions for sending. The members keep them until the server answers. */
    takePendingGrades(): GradeChange[] {
        const changes = [...this.pendingGrades.values()].map(({ AID, GID, positionID }) => ({ AID, GID, positionID }));
        this.pendingGrades.clear();
        return changes;
    }

    /** Takes over positions from the server. Returns the pay rates that differ from what the master has asked for. */
    setPositions(list: readonly PositionRights[], replace: boolean): number[] {
        const { positionTable, requestedPayRates } = this;
        if (replace) for (const id of positionTable.keys()) if (id >= list.length) positionTable.delete(id);
        return list.flatMap(({ positionID, right, ranking, payRate, posName }) => {
            const old = positionTable.get(positionID);
            positionTable.set(positionID, { positionID, right, ranking, payRate, posName: posName || old?.posName });
            const requested = requestedPayRates.get(positionID) ?? payRate;
            // This list may have been sent before the server got the master's change, so the old rate is no refusal.
            if (requested !== payRate && replace && payRate === old?.payRate) return [];
            requestedPayRates.delete(positionID);
            return requested === payRate ? [] : payRate;
        });
    }

    setPositionNames(list: readonly Pick<GuildPosition, 'positionID' | 'posName'>[]): void {
        for (const { positionID, posName } of list) {
            this.positionTable.set(positionID, { ...this.positionTable.get(positionID), positionID, posName });
        }
    }

    /**
     * Hands over the positions that the master has changed, for sending. Rights without a tick box stay as they were.
     */
    takePositionChanges(entries: readonly PositionEntry[]): GuildPosition[] {
        const { invite, punish, storage } = POSITION_RIGHTS;
        const boxes = invite | punish | (hasStorageRight() ? storage : 0);
        const changes = entries.flatMap(({ positionID, title, tax, tickedRights }) => {
            const old = this.positionTable.get(positionID);
            if (old?.right === undefined) return [];
            const right = (old.right & ~boxes) | (tickedRights & boxes);
            const payRate = Math.min(Math.max(Number.parseInt(tax, 10) || 0, 0), MAX_PAY_RATE);
            if (right === old.right && title === (old.posName ?? '') && payRate === old.payRate) return [];
            return { positionID, ranking: old.ranking ?? 0, right, posName: title, payRate };
        });
        if (changes.length > 0) this.requestedPayRates.clear();
        for (const { positionID, payRate } of changes) this.requestedPayRates.set(positionID, payRate);
        return changes;
    }

    clear(): void {
        this.setMembers([], false);
        this.positionTable.clear();
        this.pendingGrades.clear();
        this.requestedPayRates.clear();
    }
}
