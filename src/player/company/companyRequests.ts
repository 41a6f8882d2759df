import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { friends } from './friends';
import type { GradeChange, GuildPosition } from './GuildRoster';
import { guild } from './guild';
import { party } from './party';

const { CZ } = PACKET;

/** The notice, which comes after it, is never asked for. */
const LAST_GUILD_INFO = 4;

/** What is asked about those whom the player belongs to. What the player's standing does not allow is dropped without a word. */
export const companyRequests = {
    friends: {
        add: (name: string) => sendRequest(CZ.ADD_FRIENDS, { name }),

        /** The list changes when the server confirms. */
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
        /** 0 figures, 1 members, 2 positions, 3 skills, 4 the expelled. */
        tell(Type: number): void {
            if (Type <= LAST_GUILD_INFO) sendRequest(CZ.REQ_GUILD_MENU, { Type });
        },

        tellAccess: () => sendRequest(CZ.REQ_GUILD_MENUINTERFACE),

        setPositions: (memberList: GuildPosition[]) => sendRequest(CZ.REG_CHANGE_GUILD_POSITIONINFO, { memberList }),

        /** Position 0 makes a member the master. */
        setGrades: (memberInfo: GradeChange[]) => sendRequest(CZ.REQ_CHANGE_MEMBERPOS, { memberInfo }),

        setNotice: (subject: string, notice: string) =>
            sendRequest(CZ.GUILD_NOTICE, { GDID: guild.id, subject, notice }),

        leave: (AID: number, GID: number, reasonDesc: string) =>
            sendRequest(CZ.REQ_LEAVE_GUILD, { GDID: guild.id, AID, GID, reasonDesc }),

        expel: (AID: number, GID: number, reasonDesc: string) =>
            sendRequest(CZ.REQ_BAN_GUILD, { GDID: guild.id, AID, GID, reasonDesc }),

        /** Relation 0 is an alliance, 1 an antagonism. */
        endRelation: (OpponentGDID: number, Relation: number) =>
            sendRequest(CZ.REQ_DELETE_RELATED_GUILD, { OpponentGDID, Relation }),
    },
};
