import { spans } from '../../../core/state/spans';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { UIManager } from '../../../ui/window/UIManager';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { socialRequests } from '../../../windows/chat/commands/socialCommands';
import { ChatFilter, ChatType } from '../../../windows/chat/lineKinds';
import { addChatMessage } from '../../../windows/kit/addChatMessage';
import { type Friend, FriendList, indexOfFriend } from '../../../windows/social/FriendList';
import { PartyFriends } from '../../../windows/social/PartyFriends/PartyFriends';

const { CZ, ZC } = PACKET;

const ONLINE = 0;
const GREETING = '(Hi) *^_^*';
const REQUEST_MESSAGE = 818;
/** By the server's result: added, refused, the player's list is full, the other's is. */
const RESULT_MESSAGES = [821, 822, 819, 820];

function onFriendsList({ friendList }: PacketOf<typeof ZC.FRIENDS_LIST>): void {
    FriendList.entries = [...friendList];
    PartyFriends.setFriends(friendList);
}

function onFriendState(packet: PacketOf<typeof ZC.FRIENDS_STATE>): void {
    const index = indexOfFriend(FriendList.entries, packet);
    if (index < 0) return;
    FriendList.entries[index].State = packet.State;
    PartyFriends.updateFriendState(index, packet.State);
}

function onFriendRequest({ ReqAID, ReqGID, Name }: PacketOf<typeof ZC.REQ_ADD_FRIENDS>): void {
    const answer = (Result: number) => () => FriendsEngine.answerFriendRequest(ReqAID, ReqGID, Result);
    UIManager.showPromptBox(
        fillPlaceholders(getMessage(REQUEST_MESSAGE), Name),
        'ok',
        'cancel',
        answer(1),
        answer(0),
        spans.stay,
    );
}

function onAddFriendsList({ Result, AID, GID, Name }: PacketOf<typeof ZC.ADD_FRIENDS_LIST>): void {
    const message = RESULT_MESSAGES[Result];
    if (message) addChatMessage(message, Result === 0 ? ChatType.BLUE : ChatType.ERROR, { values: [Name] });
    if (Result !== 0) return;
    const { entries } = FriendList;
    const friend = { AID, GID, Name, State: ONLINE };
    const found = indexOfFriend(entries, friend);
    const index = found < 0 ? entries.length : found;
    entries[index] = friend;
    PartyFriends.updateFriend(index, friend);
}

function onDeleteFriend(packet: PacketOf<typeof ZC.DELETE_FRIENDS>): void {
    const index = indexOfFriend(FriendList.entries, packet);
    if (index < 0) return;
    FriendList.entries.splice(index, 1);
    PartyFriends.removeFriend(index);
}

/** Keeps the friend list as the server has it, and the list window's copy in the same order. */
export const FriendsEngine = {
    init(): void {
        hookPackets([
            handle(ZC.FRIENDS_LIST, onFriendsList),
            handle(ZC.FRIENDS_STATE, onFriendState),
            handle(ZC.REQ_ADD_FRIENDS, onFriendRequest),
            handle(ZC.ADD_FRIENDS_LIST, onAddFriendsList),
            handle(ZC.DELETE_FRIENDS, onDeleteFriend),
        ]);
        PartyFriends.onRequestNewFriend = FriendsEngine.addFriend;
        PartyFriends.onRemoveFriend = FriendsEngine.removeFriend;
        socialRequests.greetFriends = FriendsEngine.sayHi;
    },

    free(): void {
        FriendList.entries = [];
    },

    getFriends: (): readonly Readonly<Friend>[] => FriendList.entries,

    isFriend: (name: string): boolean => FriendList.has(name),

    addFriend(name: string): void {
        sendRequest(CZ.ADD_FRIENDS, { name });
    },

    /** The list changes when the server confirms. */
    removeFriend(index: number): void {
        const friend = FriendList.entries[index];
        if (friend) sendRequest(CZ.DELETE_FRIENDS, { AID: friend.AID, GID: friend.GID });
    },

    /** 1 accepts, 0 refuses. */
    answerFriendRequest(ReqAID: number, ReqGID: number, Result: number): void {
        sendRequest(CZ.ACK_REQ_ADD_FRIENDS, { ReqAID, ReqGID, Result });
    },

    sayHi(): void {
        for (const { Name, State } of FriendList.entries) {
            if (State === ONLINE) sendRequest(CZ.WHISPER, { receiver: Name, msg: GREETING });
        }
        ChatBox.addText(`[ To Friends ] : ${GREETING}`, ChatType.PRIVATE, ChatFilter.WHISPER);
    },
};
