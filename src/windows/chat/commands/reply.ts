import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';

/** A command's answer to the player. */
export function reply(text: string, type: number = ChatType.INFO): void {
    chatLog.add(text, type, ChatFilter.PUBLIC_LOG);
}
