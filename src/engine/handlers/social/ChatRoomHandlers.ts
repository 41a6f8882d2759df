import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { EntityRoomSign } from '../../../entities/overlays/EntityRoomSign';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { chatRoom } from '../../../player/company/chatRoom';
import { companyRequests, lastWanted } from '../../../player/company/companyRequests';
import { ChatRoom, OWNER_ROLE } from '../../../windows/social/ChatRoom/ChatRoom';

const { ZC } = PACKET;

const JOINED_MESSAGE = 179;
const LEFT_MESSAGE = 180;
const EXPELLED_MESSAGE = 181;
const ROOM_FULL_MESSAGE = 67;
const SILENT_REFUSAL = 3;

// Messages by the server's result.
const CREATION_MESSAGES = [64, 65, 66];
const REFUSAL_MESSAGES: Readonly<Partial<Record<number, number>>> = { 1: 7, 2: 68, 4: 55, 5: 432, 6: 433, 7: 434 };

function onCreated({ result }: PacketOf<typeof ZC.ACK_CREATE_CHATROOM>): void {
    const isAwaited = companyRequests.chatRoom.opening.settle();
    // A repeated answer must not remove members who have joined since.
    if (result === 0 && (isAwaited || !chatRoom.isEntered)) {
        const owner = getPlayer()?.display.name ?? '';
        chatRoom.enter({ ...lastWanted.room, count: 1, members: [owner], owner });
        ChatRoom.show();
    }
    const message = CREATION_MESSAGES[result];
    if (message) addChatMessage(message, result === 0 ? ChatType.BLUE : ChatType.ERROR);
}

/** Removes the signs of a room and returns their texts. A former owner's removed sign may still have the room's id. */
function takeSigns(roomID: number) {
    const signs: EntityRoomSign[] = [];
    EntityManager.forEach(({ room }) => {
        if (room.id === roomID) signs.push(room);
    });
    const shown = signs.find(({ node }) => node?.__active) ?? signs.at(0);
    for (const sign of signs) sign.remove();
    if (!shown) return {};
    const { title, limit, type } = shown;
    return { title, limit, type: Number(type === EntityRoomSign.Type.PUBLIC_CHAT) };
}

const isOwnerOfRoom = (AID: number) => EntityManager.get(AID)?.display.name === chatRoom.facts.owner;

function onChanged(change: PacketOf<typeof ZC.CHANGE_CHATROOM>): void {
    const { AID, roomID, maxcount, curcount, type, title } = change;
    // The packet may be about another room whose sign is in view.
    const { id } = chatRoom.facts;
    const isOwn = id === undefined ? isOwnerOfRoom(AID) : id === roomID;
    if (isOwn) chatRoom.learn({ id: roomID, limit: maxcount, count: curcount, type, title });
}

function onEntered({ roomID, memberList }: PacketOf<typeof ZC.ENTER_ROOM>): void {
    const members = memberList.map(({ name }) => name);
    const owner = memberList.find(({ role }) => role === OWNER_ROLE)?.name ?? '';
    chatRoom.enter({ ...takeSigns(roomID), id: roomID, members, owner, count: members.length });
    ChatRoom.show();
}

function onMemberJoined({ curcount, name }: PacketOf<typeof ZC.MEMBER_NEWENTRY>): void {
    if (!chatRoom.isEntered) return;
    chatRoom.learn({ count: curcount, members: [...chatRoom.facts.members, name] });
    ChatRoom.message(fillPlaceholders(getMessage(JOINED_MESSAGE), name), 'join');
}

function onRoleChanged({ role, name }: PacketOf<typeof ZC.ROLE_CHANGE>): void {
    if (role === OWNER_ROLE) chatRoom.learn({ owner: name });
}

function onMemberLeft({ curcount, name, type }: PacketOf<typeof ZC.MEMBER_EXIT>): void {
    if (!chatRoom.isEntered) return;
    const line = fillPlaceholders(getMessage(type === 0 ? LEFT_MESSAGE : EXPELLED_MESSAGE), name);
    if (name === getPlayer()?.display.name) {
        // Closes the room's window, so that a line being typed there doesn't go to everyone on the map.
        chatRoom.leave();
        chatLog.add(line, ChatType.ERROR, ChatFilter.PUBLIC_LOG);
        return;
    }
    const members = [...chatRoom.facts.members];
    if (members.includes(name)) members.splice(members.indexOf(name), 1);
    chatRoom.learn({ count: curcount, members });
    ChatRoom.message(line, 'leave');
}

function onRefused({ result }: PacketOf<typeof ZC.REFUSE_ENTER_ROOM>): void {
    if (result !== SILENT_REFUSAL) addChatMessage(REFUSAL_MESSAGES[result] ?? ROOM_FULL_MESSAGE);
}

/** The server has removed the player from the room together with the lost connection. */
function onResumed(): void {
    if (!chatRoom.isEntered) return;
    chatRoom.leave();
    chatLog.add('You have left the room, because the connection was lost.', ChatType.ERROR);
}

/** The room that the player opens or is in. The signs on the map belong to the units' handlers. */
export const ChatRoomHandlers = {
    init(): void {
        NetworkManager.onResumed(onResumed);
        hookPackets([
            handle(ZC.ACK_CREATE_CHATROOM, onCreated),
            handle(ZC.CHANGE_CHATROOM, onChanged),
            handle(ZC.ENTER_ROOM, onEntered),
            handle(ZC.MEMBER_NEWENTRY, onMemberJoined),
            handle(ZC.ROLE_CHANGE, onRoleChanged),
            handle(ZC.MEMBER_EXIT, onMemberLeft),
            handle(ZC.REFUSE_ENTER_ROOM, onRefused),
        ]);
    },
};
