import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

export interface Friend {
    readonly AID: number;
    readonly GID: number;
    Name: string;
    /** 0 while the friend is online. Absent until the server has told it. */
    State?: number;
}

/** Account and character id together: several characters of one account can be friends. */
type FriendIds = Pick<Friend, 'AID' | 'GID'>;

export type FriendChange =
    /** A friend was added, went online or offline, or was removed. */
    { readonly kind: 'friend' | 'gone'; readonly friend: Friend } | { readonly kind: 'listed' };

const ONLINE = 0;

export const isFriendOnline = ({ State }: Friend): boolean => State === ONLINE;

/**
 * The player's friends in the server's order. The object of a friend stays the same until the server sends a new list.
 */
class Friends {
    private listed: Friend[] = [];
    private readonly changed = new Emitter<[FriendChange]>();
    readonly onChange = this.changed.on;

    get entries(): readonly Readonly<Friend>[] {
        return this.listed;
    }

    has(name: string): boolean {
        return this.listed.some(({ Name }) => Name === name);
    }

    find({ AID, GID }: FriendIds): Friend | undefined {
        return this.listed.find((friend) => friend.AID === AID && friend.GID === GID);
    }

    setFriends(friends: readonly Friend[]): void {
        this.listed = friends.map((friend) => ({ ...friend }));
        this.changed.emit({ kind: 'listed' });
    }

    /** Adds a friend, or updates one who is listed already. */
    updateFriend(record: Friend): void {
        const friend = Object.assign(this.find(record) ?? { ...record }, record, { State: record.State ?? ONLINE });
        if (!this.listed.includes(friend)) this.listed.push(friend);
        this.changed.emit({ kind: 'friend', friend });
    }

    /** Returns the friend, or undefined when nobody in the list has these ids. */
    updateFriendState(ids: FriendIds, state: number): Friend | undefined {
        const friend = this.find(ids);
        if (!friend) return undefined;
        friend.State = state;
        this.changed.emit({ kind: 'friend', friend });
        return friend;
    }

    removeFriend(ids: FriendIds): void {
        const friend = this.find(ids);
        if (!friend) return;
        this.listed = this.listed.filter((other) => other !== friend);
        this.changed.emit({ kind: 'gone', friend });
    }
}

export const friends = new Friends();

spans.stay.onEnd(() => friends.setFriends([]));
