import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

interface ClanFacts {
    readonly clanId: number;
    readonly name: string;
    readonly master: string;
    /** A map's file name. */
    readonly territory: string;
    readonly allyList: readonly string[];
    readonly antagonistList: readonly string[];
}

/** Absent until the server has told them. */
export interface ClanCounts {
    readonly membersOnline?: number;
    readonly membersTotal?: number;
}

/** The player's clan. */
class PlayerClan {
    /** The player belongs to one. */
    exists = false;
    private known: ClanFacts | undefined;
    private counted: ClanCounts = {};
    private readonly changed = new Emitter();
    /** Tells after every change. */
    readonly onChange = this.changed.on;

    get facts(): ClanFacts | undefined {
        return this.known;
    }

    /** They may be told before the clan is. */
    get counts(): ClanCounts {
        return this.counted;
    }

    setFacts(facts: ClanFacts): void {
        this.exists = true;
        this.known = facts;
        this.changed.emit();
    }

    setCounts({ membersOnline, membersTotal }: ClanCounts): void {
        this.counted = { membersOnline, membersTotal };
        this.changed.emit();
    }

    leave(): void {
        this.exists = false;
        this.known = undefined;
        this.counted = {};
        this.changed.emit();
    }
}

export const clan = new PlayerClan();

// The next character may have no clan, and the server tells only of one that it has.
spans.stay.onEnd(() => clan.leave());
