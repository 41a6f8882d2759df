import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

interface ClanFacts {
    readonly clanId: number;
    readonly name: string;
    readonly master: string;
    /** The file name of the clan's map. */
    readonly territory: string;
    readonly allyList: readonly string[];
    readonly antagonistList: readonly string[];
}

/** The numbers of members; absent until the server has sent them. */
export interface ClanCounts {
    readonly membersOnline?: number;
    readonly membersTotal?: number;
}

/** The player's clan. */
class PlayerClan {
    /** Whether the player belongs to a clan. */
    exists = false;
    private known: ClanFacts | undefined;
    private counted: ClanCounts = {};
    private readonly changed = new Emitter();
    readonly onChange = this.changed.on;

    get facts(): ClanFacts | undefined {
        return this.known;
    }

    /** The numbers of members, which may arrive before the clan's other facts. */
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

// The server sends nothing about clans to a character without one, so the last character's clan must go.
spans.stay.onEnd(() => clan.leave());
