/*
 * Keeps the friend list in step with the server and lets the player answer requests and greet
 * friends. Packets change the shared `friends` state first or report a result in the chat, and
 * requests go out through `sendRequest` or as whispers. `init` registers the hooks and also
 * supplies the chat commands with the greeting, so it must run before either works. `free` empties
 * the list.
 */
import { spans } from '../../../core/state/spans';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { type Friend, friends, isFriendOnline } from '../../../player/company/friends';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { UIManager } from '../../../ui/window/UIManager';
import { socialRequests } from '../../../windows/chat/commands/socialCommands';
import { WhisperHandlers } from './WhisperHandlers';

const { CZ, ZC } = PACKET;

const GREETING = '(Hi) *^_^*';
const REQUEST_MESSAGE = 818;
const LOGGED_IN = { id: 1041, fallback: '%s has logged in.' } as const;
const LOGGED_OUT = { id: 1042, fallback: '%s has logged out.' } as const;
/** Messages by the server's result: added, refused, own list full, friend's list full. */
const RESULT_MESSAGES = [821, 822, 819, 820];

function onFriendsList({ friendList }: PacketOf<typeof ZC.FRIENDS_LIST>): void {
    friends.setFriends(friendList);
}

function onFriendState(packet: PacketOf<typeof ZC.FRIENDS_STATE>): void {
    // The state is updated before the preference is checked, so the list stays right even if the
    // player has turned these messages off. Without a matching friend there is nothing to
    // announce.
    const friend = friends.updateFriendState(packet, packet.State);
    if (!friend || !UIPreferences.li) return;
    // Reads the friend after the update, so this is the new state.
    const { id, fallback } = isFriendOnline(friend) ? LOGGED_IN : LOGGED_OUT;
    addChatMessage(id, ChatType.BLUE, { values: [friend.Name], fallback });
}

function onFriendRequest({ ReqAID, ReqGID, Name }: PacketOf<typeof ZC.REQ_ADD_FRIENDS>): void {
    // Calling `answer` only builds a callback. The request goes out when the invitation runs it,
    // so `answer(1)` and `answer(0)` below send nothing by themselves.
    const answer = (Result: number) => () => FriendsEngine.answerFriendRequest(ReqAID, ReqGID, Result);
    UIManager.showInvitation(fillPlaceholders(getMessage(REQUEST_MESSAGE), Name), answer(1), answer(0), spans.stay);
}

function onAddFriendsList({ Result, AID, GID, Name }: PacketOf<typeof ZC.ADD_FRIENDS_LIST>): void {
    // Results 0 to 3 are positions in the table: 2 gives 819. A higher result finds no message and
    // shows nothing.
    const message = RESULT_MESSAGES[Result];
    const type = Result === 0 ? ChatType.BLUE | ChatType.ANSWER : ChatType.ERROR;
    if (message) addChatMessage(message, type, { values: [Name] });
    // Only an accepted request changes the list. After a refusal or a full list, the message is
    // all that happens.
    if (Result === 0) friends.updateFriend({ AID, GID, Name });
}

/** Handles packets and requests about friends. */
export const FriendsEngine = {
    init(): void {
        hookPackets([
            handle(ZC.FRIENDS_LIST, onFriendsList),
            handle(ZC.FRIENDS_STATE, onFriendState),
            handle(ZC.REQ_ADD_FRIENDS, onFriendRequest),
            handle(ZC.ADD_FRIENDS_LIST, onAddFriendsList),
            handle(ZC.DELETE_FRIENDS, (packet) => friends.removeFriend(packet)),
        ]);
        // Passed without its object, so `sayHi` must not use `this`.
        socialRequests.greetFriends = FriendsEngine.sayHi;
    },

    // Empties the list but leaves the hooks in place, so a later list packet fills it again.
    free(): void {
        friends.setFriends([]);
    },

    getFriends: (): readonly Readonly<Friend>[] => friends.entries,

    isFriend: (name: string): boolean => friends.has(name),

    /** Answers a friend request. 1 accepts, 0 refuses. */
    answerFriendRequest(ReqAID: number, ReqGID: number, Result: number): void {
        sendRequest(CZ.ACK_REQ_ADD_FRIENDS, { ReqAID, ReqGID, Result });
    },

    // Whispers the greeting to each friend who is online, and then logs one line for all of them.
    // With three friends online, three whispers go out and one line appears. With nobody online,
    // the line still appears.
    sayHi(): void {
        for (const { Name } of friends.entries.filter(isFriendOnline)) {
            WhisperHandlers.send(Name, GREETING, true);
        }
        chatLog.add(`[ To Friends ] : ${GREETING}`, ChatType.PRIVATE, ChatFilter.WHISPER);
    },
};
