import { after } from '../../core/after';
import { hasFeature } from '../../core/state/features';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { getMessage } from '../../db/lookups/messages';
import { AwaitedAnswer, type BusyButton } from '../../network/AwaitedAnswer';
import { NAME_BYTES } from '../../network/packets/layout/packetTexts';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { chatLog } from '../chat/chatLog';
import { ChatFilter, ChatType } from '../chat/lineKinds';
import { chatRoom } from './chatRoom';
import { friends } from './friends';
import type { GradeChange, GuildPosition } from './GuildRoster';
import { guild } from './guild';
import { party } from './party';

const { CZ } = PACKET;

/** The longest name of a character, guild or party, in bytes. Its field also has a closing zero. */
export const LONGEST_NAME_BYTES = NAME_BYTES - 1;
/** The last kind of guild information to ask for. The notice, which has the next number, comes by itself. */
const LAST_GUILD_INFO = 4;
const INVITED_MESSAGE = 2059;
const MEMBER_INFO_MESSAGE = 129;
const MEMBER_INFO_TIMEOUT_MS = 3000;

interface WantedRoom {
    readonly title: string;
    readonly limit: number;
    /** 1 for a public room, 0 for one with a password. */
    readonly type: number;
    readonly password: string;
}

/** What was asked for last. The server's answers don't repeat it. */
export const lastWanted = spans.stay.keep(() => ({
    partyName: '',
    guildInvitee: '',
    room: { title: '', limit: 0, type: 0, password: '' } as WantedRoom,
}));

let cancelMemberInfoTimeout: (() => void) | undefined;

/**
 * Requests about friends, party, guild and chat room. A request that the player has no right to make is silently
 * dropped. The handlers end the waits `founding`, `disbanding` and `opening`.
 */
export const companyRequests = {
    friends: {
        add(name: string): void {
            chatLog.add(`You have asked ${name} to be your friend.`, ChatType.BLUE | ChatType.ANSWER);
            sendRequest(CZ.ADD_FRIENDS, { name });
        },

        /** Asks the server to remove a friend. The list changes when the server confirms. */
        remove(index: number): void {
            const friend = friends.entries[index];
            if (friend) sendRequest(CZ.DELETE_FRIENDS, { AID: friend.AID, GID: friend.GID });
        },
    },

    party: {
        founding: new AwaitedAnswer(),

        /** Creates a party. The rules for its items are optional. */
        create(
            groupName: string,
            rules?: { readonly ItemPickupRule: number; readonly ItemDivisionRule: number },
        ): void {
            if (party.exists) return;
            companyRequests.party.founding.ask(() => {
                lastWanted.partyName = groupName;
                if (rules) sendRequest(CZ.MAKE_GROUP2, { groupName, ...rules });
                else sendRequest(CZ.MAKE_GROUP, { groupName });
            });
        },

        /** Invites a player. `AID` is 0 if only the name is known. */
        invite(AID: number, CharName: string): void {
            if (!party.isLed) return;
            const note = getMessage(INVITED_MESSAGE, ' has recieved an invitation to join your party.');
            chatLog.add(`${CharName} ${note}`, ChatType.BLUE | ChatType.ANSWER, ChatFilter.PARTY_SETUP);
            sendRequest(CZ.REQ_JOIN_GROUP, { AID, CharName });
        },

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
        founding: new AwaitedAnswer(),
        disbanding: new AwaitedAnswer(),

        create(GName: string): void {
            companyRequests.guild.founding.ask(() => sendRequest(CZ.REQ_MAKE_GUILD, { GID: Session.GID, GName }));
        },

        /** Disbands the guild. The server asks for its name as a confirmation. `buttons` show the wait. */
        disband(key: string, buttons?: readonly BusyButton[]): void {
            companyRequests.guild.disbanding.ask(() => sendRequest(CZ.REQ_DISORGANIZE_GUILD, { key }), buttons);
        },

        invite(AID: number, name: string): void {
            lastWanted.guildInvitee = name;
            sendRequest(CZ.REQ_JOIN_GUILD, { AID, MyAID: Session.AID, MyGID: Session.GID });
        },

        inviteByName(name: string): void {
            if (!hasFeature('guildInvitationByName')) {
                const refusal = 'Guild invite by name requires client 2012-01-31 or newer.';
                chatLog.add(refusal, ChatType.ERROR, ChatFilter.PUBLIC_LOG);
                return;
            }
            lastWanted.guildInvitee = name;
            sendRequest(CZ.REQ_JOIN_GUILD2, { name });
        },

        /** Offers an alliance to the guild of a player. */
        ally: (AID: number) => sendRequest(CZ.REQ_ALLY_GUILD, { AID, MyAID: Session.AID, MyGID: Session.GID }),

        /** Declares the guild of a player to be hostile. */
        oppose: (AID: number) => sendRequest(CZ.REQ_HOSTILE_GUILD, { AID }),

        /** Asks for a member's information, and tells the player if the server doesn't answer. */
        viewMember(AID: number): void {
            sendRequest(CZ.REQ_OPEN_MEMBER_INFO, { AID });
            cancelMemberInfoTimeout?.();
            const complain = () => {
                const line = `${getMessage(MEMBER_INFO_MESSAGE, 'View Information')} : the server did not answer.`;
                chatLog.add(line, ChatType.ERROR, ChatFilter.GUILD);
            };
            cancelMemberInfoTimeout = after(MEMBER_INFO_TIMEOUT_MS, spans.stay.bind(complain));
        },

        /** Called when the server has answered `viewMember`. */
        onMemberViewed: () => cancelMemberInfoTimeout?.(),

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
        opening: new AwaitedAnswer(),

        /** Opens a chat room. `buttons` show the wait. */
        createChatRoom(room: WantedRoom, buttons: readonly BusyButton[]): void {
            const { title, limit: size, type, password: passwd } = room;
            companyRequests.chatRoom.opening.ask(() => {
                lastWanted.room = room;
                sendRequest(CZ.CREATE_CHATROOM, { size, type, passwd, title });
            }, buttons);
        },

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
