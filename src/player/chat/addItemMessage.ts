import { getMessage } from '../../db/lookups/messages';
import { chatLog } from './chatLog';
import { ChatFilter } from './lineKinds';

/** Writes an item's plain name and a numbered message after it into the chat: "Knife is put on." */
export function addItemMessage(name: string, id: number, type: number): void {
    chatLog.add(`${name} ${getMessage(id)}`, type, ChatFilter.ITEM);
}
