import { fillPlaceholders } from '../../core/text/formatText';
import { getMessage } from '../../db/lookups/messages';
import { chatLog } from './chatLog';
import { ChatFilter, ChatType } from './lineKinds';

interface ChatMessageOptions {
    /** Values for the message's placeholders, in order. */
    readonly values?: readonly (string | number | bigint)[];
    /** One of `ChatFilter`; the public log by default. */
    readonly filter?: number;
    readonly color?: string;
    /** The text to show when the message table lacks the message. */
    readonly fallback?: string;
}

/** Writes a numbered message of the game into the chat, as an error line unless another type is given. */
export function addChatMessage(id: number, type: number = ChatType.ERROR, options: ChatMessageOptions = {}): void {
    const { values = [], filter = ChatFilter.PUBLIC_LOG, color, fallback } = options;
    chatLog.add(fillPlaceholders(getMessage(id, fallback), ...values), type, filter, color);
}
