import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';

/** Shows a command's answer in the chat. */
export function reply(text: string, type: number = ChatType.INFO): void {
    chatLog.add(text, type, ChatFilter.PUBLIC_LOG);
}
