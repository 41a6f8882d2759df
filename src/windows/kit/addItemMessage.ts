import { getMessage } from '../../db/lookups/messages';
import { ChatBox } from '../chat/ChatBox/ChatBox';
import { ChatFilter } from '../chat/lineKinds';

/** Writes an item's plain name and a numbered message after it into the chat: "Knife is put on." */
export function addItemMessage(name: string, id: number, type: number): void {
    ChatBox.addText(`${name} ${getMessage(id)}`, type, ChatFilter.ITEM);
}
