import { ChatBox } from '../ChatBox/ChatBox';
import { ChatFilter, ChatType } from '../lineKinds';

/** A command's answer to the player. */
export function reply(text: string, type: number = ChatType.INFO): void {
    ChatBox.addText(text, type, ChatFilter.PUBLIC_LOG);
}
