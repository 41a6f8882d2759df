import { Emitter } from '../../core/Emitter';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { MemberPlaces } from './MemberPlaces';

export interface MemberLife {
    readonly hp: number;
    readonly hp_max: number;
}

export interface PartyMember {
    AID: number;
    GID?: number;
    characterName: string;
    mapName: string;
    /** 0 for the party's leader. */
    role: number;
    /** 0 while the member is online. */
    state: number;
    class_?: number;
    baseLevel?: number;
    /** The member's hit points. The server tells them only while the member is on the player's map. */
    life?: MemberLife;
    isDead?: boolean;
}

/** How the party shares experience and items: 0 is "everybody keeps their own", 1 is "shared". */
export interface PartyOptions {
    readonly exp_share: number;
    readonly item_share: number;
    readonly item_sharing_type: number;
}

export type PartyChange =
    /** A member has joined, looks different, has other hit points, or has gone. */
    | { readonly kind: 'member' | 'life' | 'gone'; readonly member: PartyMember }
    /** The party's name or options have changed, or the player's role in it. */
    | { readonly kind: 'party' };

/** Since this client date a list from the server updates the known members; before, it replaces them. */
const COMPLETING_LISTS_DATE = 20_170_524;
const OWN_SHARES: PartyOptions = { exp_share: 0, item_share: 0, item_sharing_type: 0 };
const SHOWN_FIELDS = ['AID', 'characterName', 'baseLevel', 'class_', 'mapName', 'state', 'role'] as const;

export const isOnline = ({ state }: Pick<PartyMember, 'state'>): boolean => state === 0;
export const isLeader = ({ role }: Pick<PartyMember, 'role'>): boolean => role === 0;

const areListsCompleting = () => PACKETVER.value >= COMPLETING_LISTS_DATE;

/** The player's party. */
class Party {
    /** Whether the player belongs to a party. */
    exists = false;
    /** Whether the player leads the party. Only the leader invites, expels, and sets the options. */
    isLed = false;
    readonly places = new MemberPlaces();
    private title = '';
    private rules = OWN_SHARES;
    private listed: readonly PartyMember[] = [];
    private readonly changed = new Emitter<[PartyChange]>();
    readonly onChange = this.changed.on;
    private readonly left = new Emitter();
    /** Tells when the player has left the party or was expelled. */
    readonly onLeave = this.left.on;

    get name(): string {
        return this.title;
    }

    get options(): PartyOptions {
        return this.rules;
    }

    /** The members in the order in which they joined. A member's object stays the same through every update. */
    get members(): readonly PartyMember[] {
        return this.listed;
    }

    has(name: string): boolean {
        return this.listed.some(({ characterName }) => characterName === name);
    }

    /** Takes over the server's list of members. Since `COMPLETING_LISTS_DATE`, an empty list removes nobody. */
    setParty(name: string, records: readonly PartyMember[]): void {
        const before = this.listed;
        if (!areListsCompleting()) this.listed = [];
        const changed = records.flatMap((record) => this.merge(record) ?? []);
        const accounts = new Set(records.map(({ AID }) => AID));
        if (accounts.size > 0) this.listed = this.listed.filter(({ AID }) => accounts.has(AID));
        this.title = name;
        this.exists = true;
        this.noteLeader();
        this.places.keepOnly(this.listed);
        const redrawn = new Set([...changed, ...this.forgetAbsentLives()]);
        this.changed.emit({ kind: 'party' });
        for (const member of before) if (!this.listed.includes(member)) this.changed.emit({ kind: 'gone', member });
        for (const member of redrawn) this.changed.emit({ kind: 'member', member });
    }

    /** Adds a member, or updates one who is listed already. */
    addPartyMember(record: PartyMember): void {
        if (record.AID === Session.AID) this.exists = true;
        const changed = this.merge(record);
        this.noteLeader();
        const redrawn = new Set([...(changed ? [changed] : []), ...this.forgetAbsentLives()]);
        for (const member of redrawn) this.changed.emit({ kind: 'member', member });
    }

    /** Removes a member. When it is the player's own account, the whole party is forgotten. */
    removePartyMember(AID: number, name: string): void {
        if (AID === Session.AID) {
            this.clear();
            this.left.emit();
            return;
        }
        const member = this.listed.find((known) => known.AID === AID && known.characterName === name);
        this.places.delete(AID);
        if (!member) return;
        this.listed = this.listed.filter((known) => known !== member);
        this.changed.emit({ kind: 'gone', member });
    }

    updateMemberLife(AID: number, life: MemberLife): void {
        const member = this.listed.find((known) => known.AID === AID && (areListsCompleting() || isOnline(known)));
        if (!member) return;
        const wasDead = Boolean(member.isDead);
        Object.assign(member, { life, isDead: life.hp === 0 });
        this.changed.emit({ kind: member.isDead === wasDead ? 'life' : 'member', member });
    }

    updateMemberDead(AID: number, isDead: boolean): void {
        const member = this.listed.find((known) => known.AID === AID);
        if (!member) return;
        member.isDead = isDead;
        this.changed.emit({ kind: 'member', member });
    }

    /** Changes the party's options. One that is not given stays as it is. */
    setOptions(expOption?: number, itemPickupRule?: number, itemDivisionRule?: number): void {
        this.rules = {
            exp_share: expOption ?? this.rules.exp_share,
            item_share: itemPickupRule ?? this.rules.item_share,
            item_sharing_type: itemDivisionRule ?? this.rules.item_sharing_type,
        };
        this.changed.emit({ kind: 'party' });
    }

    /** Forgets the party after the player has left it, or before the next map server sends it again. */
    clear(): void {
        const gone = this.listed;
        this.listed = [];
        this.title = '';
        this.rules = OWN_SHARES;
        this.exists = this.isLed = false;
        this.places.clear();
        for (const member of gone) this.changed.emit({ kind: 'gone', member });
        this.changed.emit({ kind: 'party' });
    }

    /**
     * Forgets how members fare who are offline, or no longer on the player's map. Returns those whose hit points were
     * known.
     */
    private forgetAbsentLives(): PartyMember[] {
        const own = this.listed.find(({ AID }) => AID === Session.AID);
        const isAbsent = (member: PartyMember) =>
            member !== own && (!isOnline(member) || (own !== undefined && member.mapName !== own.mapName));
        const forgotten = this.listed.filter((member) => (member.life || member.isDead) && isAbsent(member));
        for (const member of forgotten) Object.assign(member, { life: undefined, isDead: false });
        return forgotten;
    }

    private noteLeader(): void {
        this.isLed = this.listed.some((member) => member.AID === Session.AID && isLeader(member));
    }

    /** Adds or updates a member. Returns the listed member if it looks different now. */
    private merge(record: PartyMember): PartyMember | undefined {
        const { AID, characterName: name } = record;
        const isCompleting = areListsCompleting();
        const kept = this.listed.find((member) => {
            const [hasAccount, hasName] = [member.AID === AID, member.characterName === name];
            return isCompleting ? hasAccount || hasName : hasAccount && hasName;
        });
        if (!kept) {
            const member = { ...record };
            this.listed = [...this.listed, member];
            return member;
        }
        if (!isCompleting) return Object.assign(kept, record, { life: record.life });
        const hasChanged = SHOWN_FIELDS.some((field) => record[field] !== undefined && record[field] !== kept[field]);
        Object.assign(kept, record);
        return hasChanged ? kept : undefined;
    }
}

export const party = new Party();

spans.stay.onEnd(() => party.clear());
