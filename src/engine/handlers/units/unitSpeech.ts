/*
 * Turns the chat packets of units and NPCs into lines of the chat log and speech above the
 * speakers. Both handlers first offer the raw text to a shared check, which may use it up as a
 * service line. Only what is left loses its language mark and is shown. Speakers may be out of
 * sight, so the entity can be null throughout.
 */
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { chatRoom } from '../../../player/company/chatRoom';
import { ChatRoom } from '../../../windows/social/ChatRoom/ChatRoom';
import { showInBubble, takeServiceLine, toChatColor } from '../player/serverLines';

type Replies = typeof PACKET.ZC;

/** Removes the language number that some clients put after the speaker's name. */
const dropLanguageMark = (text: string) => text.replace(/: \|\d\d/, ': ');

function isOtherPlayer(unit: Entity | null): boolean {
    const isPlayer = unit?.objecttype === ObjectTypes.TYPE_PC || unit?.objecttype === ObjectTypes.TYPE_DISGUISED;
    return isPlayer && unit !== getPlayer();
}

/** Handles a line of the server itself. A line that begins with the name of someone out of sight is a player's. */
function takeServerLine(id: number, speaker: Entity | null, text: string): boolean {
    // With an unknown id other than 0, "Name : hello" is speech, but "hello" is offered as a
    // service line. Lines of the player's own character and of NPCs are offered too.
    const isSpeech = isOtherPlayer(speaker) || (!speaker && id !== 0 && text.includes(' : '));
    return !isSpeech && takeServiceLine(text);
}

export function onEntityChat({ GID, msg }: PacketOf<Replies['NOTIFY_CHAT']>): void {
    const speaker = EntityManager.get(GID);
    if (takeServerLine(GID, speaker, msg)) return;
    const text = dropLanguageMark(msg);
    // Inside a chat room, the line goes to the room alone, without a log entry or a bubble.
    if (chatRoom.isEntered) {
        ChatRoom.message(text);
        return;
    }
    // The marks are bits that are added to the public type, so a line can carry both.
    const marks = (speaker === getPlayer() ? ChatType.SELF : 0) | (speaker?.isAdmin ? ChatType.ADMIN : 0);
    chatLog.add(text, ChatType.PUBLIC | marks, ChatFilter.PUBLIC_CHAT);
    showInBubble(speaker, text);
}

export function onNpcChat({ accountID, color, msg }: PacketOf<Replies['NPC_CHAT']>): void {
    const speaker = EntityManager.get(accountID);
    if (takeServerLine(accountID, speaker, msg)) return;
    const text = dropLanguageMark(msg);
    // A speaker out of sight gets no dialog, but the line still reaches the log.
    speaker?.dialog.set(text);
    chatLog.add(text, ChatType.PUBLIC, ChatFilter.PUBLIC_CHAT, toChatColor(color));
}
