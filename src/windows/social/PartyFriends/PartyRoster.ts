export interface MemberLife {
    readonly hp: number;
    readonly hp_max: number;
    /** The bar under the member's figure, which the classic list copies. */
    readonly canvas?: HTMLCanvasElement;
}

export interface PartyMember {
    AID: number;
    GID?: number;
    characterName: string;
    mapName: string;
    /** 0 is the leader. */
    role: number;
    /** 0 is online. */
    state: number;
    class_?: number;
    baseLevel?: number;
    /** Absent until it is known. */
    life?: MemberLife;
    isDead?: boolean;
    /** Of the member's mark on the mini map. */
    color?: string;
}

/** In each, 0 is "everybody keeps their own" and 1 is "shared". */
export interface PartyOptions {
    exp_share: number;
    item_share: number;
    item_sharing_type: number;
}

const SHOWN_FIELDS = ['AID', 'characterName', 'baseLevel', 'class_', 'mapName', 'state', 'role'] as const;

export const isOnline = ({ state }: PartyMember): boolean => state === 0;
export const isLeader = ({ role }: PartyMember): boolean => role === 0;

/** The members in the order of their arrival. A kept record stays the same object through every update. */
export class PartyRoster {
    members: PartyMember[] = [];
    private readonly isRenewed: boolean;

    /** The renewed list knows a member again by account or by name, the classic one only by both. */
    constructor(isRenewed: boolean) {
        this.isRenewed = isRenewed;
    }

    find(AID: number): PartyMember | undefined {
        return this.members.find((member) => member.AID === AID);
    }

    findExactly(AID: number, name: string): PartyMember | undefined {
        return this.members.find((member) => member.AID === AID && member.characterName === name);
    }

    /** Adds or updates a member, and gives the kept record when its row has to be drawn anew. */
    merge(record: PartyMember): PartyMember | undefined {
        const { AID, characterName: name } = record;
        const kept = this.isRenewed
            ? this.members.find((member) => member.AID === AID || member.characterName === name)
            : this.findExactly(AID, name);
        if (!kept) {
            this.members.push({ ...record });
            return this.members.at(-1);
        }
        if (!this.isRenewed) return Object.assign(kept, record, { life: record.life });
        const hasChanged = SHOWN_FIELDS.some((field) => record[field] !== undefined && record[field] !== kept[field]);
        Object.assign(kept, record);
        return hasChanged ? kept : undefined;
    }

    /** Takes a life report, and gives the member that it is shown for. */
    setLife(AID: number, life: MemberLife): PartyMember | undefined {
        const member = this.members.find((known) => known.AID === AID && (this.isRenewed || isOnline(known)));
        if (!member) return undefined;
        member.life = life;
        if (this.isRenewed) member.isDead = life.hp === 0;
        return member;
    }

    remove(member: PartyMember): void {
        this.members = this.members.filter((known) => known !== member);
    }
}
