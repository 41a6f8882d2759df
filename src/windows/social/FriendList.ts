import { spans } from '../../core/state/spans';

export interface Friend {
    readonly AID: number;
    readonly GID: number;
    Name: string;
    /** 0 is online. Absent until the server has told. */
    State?: number;
}

/** One account can be a friend with several of its characters. -1 when the list lacks this one. */
export const indexOfFriend = (friends: readonly Friend[], { AID, GID }: Pick<Friend, 'AID' | 'GID'>): number =>
    friends.findIndex((friend) => friend.AID === AID && friend.GID === GID);

/** The player's friends in the server's order. Only the friends engine changes them. */
export const FriendList = {
    entries: [] as Friend[],

    has(name: string): boolean {
        return FriendList.entries.some(({ Name }) => Name === name);
    },
};

spans.stay.onEnd(() => {
    FriendList.entries = [];
});
