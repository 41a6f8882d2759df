import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { chatRoom } from './chatRoom';
import { friends } from './friends';
import type { GradeChange, GuildPosition } from './GuildRoster';
import { guild } from './guild';
import { party } from './party';

const { CZ } = PACKET;

/** The last kind of guild information to ask for. The notice, which has the next number, comes by itself. */
const LAST_GUILD_INFO = 4;

/**
 * Requests about friends, party, guild and chat room. A request that the player has no right to make is silently
 * dropped.
 */
export const companyRequests = {
    friends: {
        add: (name: string) => sendRequest(CZ.ADD_FRIENDS, { name }),

        /** Asks the server to remove a friend. The list changes when the server confirms. */
        remove(index: number): void {
            const friend = friends.entries[index];
            if (friend) sendRequest(CZ.DELETE_FRIENDS, { AID: friend.AID, GID: friend.GID });
        },
    },

    party: {
        leave(): void {
            if (party.exists) sendRequest(CZ.REQ_LEAVE_GROUP);
        },

        expel(AID: number, characterName: string): void {
            if (party.isLed) sendRequest(CZ.REQ_EXPEL_GROUP_MEMBER, { AID, characterName });
        },

        setOptions(expOption: number, ItemPickupRule: number, ItemDivisionRule: number): void {
            if (party.isLed) sendRequest(CZ.GROUPINFO_CHANGE_V2, { expOption, ItemPickupRule, ItemDivisionRule });
        },

        changeLeader(AID: number): void {
            if (party.isLed) sendRequest(CZ.CHANGE_GROUP_MASTER, { AID });
        },
    },

    guild: {
        /** Asks for guild information: 0 figures, 1 members, 2 positions, 3 skills, 4 expelled members. */
        tell(Type: number): void {
            if (Type <= LAST_GUILD_INFO) sendRequest(CZ.REQ_GUILD_MENU, { Type });
        },

        tellAccess: () => sendRequest(CZ.REQ_GUILD_MENUINTERFACE),

        setPositions: (memberList: GuildPosition[]) => sendRequest(CZ.REG_CHANGE_GUILD_POSITIONINFO, { memberList }),

        /** Asks for new positions of members. Position 0 makes a member the guild master. */
        setGrades: (memberInfo: GradeChange[]) => sendRequest(CZ.REQ_CHANGE_MEMBERPOS, { memberInfo }),

        setNotice: (subject: string, notice: string) =>
            sendRequest(CZ.GUILD_NOTICE, { GDID: guild.id, subject, notice }),

        leave: (AID: number, GID: number, reasonDesc: string) =>
            sendRequest(CZ.REQ_LEAVE_GUILD, { GDID: guild.id, AID, GID, reasonDesc }),

        expel: (AID: number, GID: number, reasonDesc: string) =>
            sendRequest(CZ.REQ_BAN_GUILD, { GDID: guild.id, AID, GID, reasonDesc }),

        /** Ends a relation to another guild: 0 is an alliance, 1 an antagonism. */
        endRelation: (OpponentGDID: number, Relation: number) =>
            sendRequest(CZ.REQ_DELETE_RELATED_GUILD, { OpponentGDID, Relation }),
    },

    chatRoom: {
        /** Leaves the chat room, unless the player has been thrown out already. */
        exitRoom(): void {
            if (!chatRoom.isEntered) return;
            sendRequest(CZ.EXIT_ROOM);
            chatRoom.leave();
        },

        changeChatRoom: (title: string, size: number, type: number, passwd = '') =>
            sendRequest(CZ.CHANGE_CHATROOM, { size, type, passwd, title }),

        /** Gives a member a new role. Role 0 makes the member the owner. */
        requestRoleChange: (role: number, name: string) => sendRequest(CZ.REQ_ROLE_CHANGE, { role, name }),

        requestExpelMember: (name: string) => sendRequest(CZ.REQ_EXPEL_MEMBER, { name }),
    },
};
