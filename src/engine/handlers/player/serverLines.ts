import { replaceItemLinks } from '../../../core/text/parseGameText';
import { getItemNameFromLink } from '../../../db/lookups/items/itemLinks';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { isShownReply, readServiceReply } from '../../../player/chat/readServiceReply';
import { ServiceLines } from '../../../player/chat/ServiceLines';
import { chatRoom } from '../../../player/company/chatRoom';
import { Announce } from '../../../windows/chat/Announce';
import { signLine } from '../../../windows/chat/commands/socialCommands';
import { ChatRoom } from '../../../windows/social/ChatRoom/ChatRoom';

const BROADCAST_COLOR = '#FFFF00';
/** A broadcast without a colour may start with letters that stand for one. */
const COLOR_PREFIXES = [
    ['blue', '#00FFFF'],
    ['ssss', BROADCAST_COLOR],
];

/** Message and chat colour by error code. */
const ACTION_FAILURES = [
    [242, 'ERROR'],
    [243, 'ERROR'],
    [244, 'ERROR'],
    [245, 'BLUE'],
] as const;

const toBytes = (color: number) => [color & 0xff, (color >> 8) & 0xff, (color >> 16) & 0xff];

/** Converts a colour whose lowest byte is red. */
export const toChatColor = (color: number): string => `rgb(${toBytes(color).join()})`;

/**
 * Handles a line that no player has said. Some services of the server, such as the item shop, answer in chat lines.
 * Returns true if the line was such an answer, and was used or written into the chat.
 */
export function takeServiceLine(text: string): boolean {
    // The player's own line is never such an answer, even if the player's name begins like one.
    if (text.startsWith(signLine(''))) return false;
    if (ServiceLines.offer(text)) return true;
    const reply = readServiceReply(text);
    const isServiceLine = reply !== undefined && !isShownReply(reply);
    if (isServiceLine) chatLog.add(text, ChatType.BLUE, ChatFilter.PUBLIC_CHAT);
    return isServiceLine;
}

export function showInBubble(speaker: Entity | null | undefined, text: string): void {
    speaker?.dialog.set(replaceItemLinks(text, (tag) => `<${getItemNameFromLink(tag) ?? ''}>`));
}

export function onBroadcast({ msg, fontColor }: { readonly msg: string; readonly fontColor?: number }): void {
    const [prefix, color] = fontColor
        ? ['', `rgb(${toBytes(fontColor).reverse().join()})`]
        : (COLOR_PREFIXES.find(([letters]) => msg.startsWith(letters)) ?? ['', BROADCAST_COLOR]);
    const text = msg.slice(prefix.length);
    if (ServiceLines.offer(text)) return;
    chatLog.add(text, ChatType.ANNOUNCE, ChatFilter.PUBLIC_CHAT, color);
    Announce.say(text, color);
}

export function onNumberedMessage({ msg, color }: { readonly msg: number; readonly color?: number }): void {
    addChatMessage(msg, ChatType.PUBLIC | ChatType.ANSWER, { color: color ? toChatColor(color) : undefined });
}

export function onActionFailure({ errorCode }: { readonly errorCode: number }): void {
    const failure = ACTION_FAILURES[errorCode];
    if (failure) addChatMessage(failure[0], ChatType[failure[1]] | ChatType.ANSWER, { filter: ChatFilter.ITEM });
}

/** Handles the player's own lines, which the server sends back, and lines of the server itself. */
export function onOwnChat({ msg }: { readonly msg: string }): void {
    if (takeServiceLine(msg)) return;
    if (chatRoom.isEntered) {
        ChatRoom.message(msg);
        return;
    }
    chatLog.add(msg, ChatType.PUBLIC | ChatType.SELF, ChatFilter.PUBLIC_CHAT);
    showInBubble(getPlayer(), msg);
}
