import { getMessage } from '../../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { escapeHTML, messageToHTML, nicknameToHTML } from '../../../windows/chat/chatMarkup';
import { signLine } from '../../../windows/chat/commands/socialCommands';
import { ChatFilter, ChatType } from '../../../windows/chat/lineKinds';
import { WhisperBox } from '../../../windows/chat/WhisperBox/WhisperBox';
import { hasFeature } from '../../map/features';

const { CZ, ZC } = PACKET;

/** Some clients put the number of their language before what they send. */
const LANGUAGE_MARK = /\|\d\d/;
const RECEIVED_COLOR = '#b5deef';
const SENT_COLOR = '#ffff00';

const FRIEND_MESSAGE = 102;
const NOBODY_BLOCKED_MESSAGE = 62;
const BLOCK_LIST_MESSAGE = 63;
/** The first messages of runs that go by the server's answer. */
const WHISPER_RESULT_MESSAGES = 147;
const BLOCK_ONE_MESSAGES = 193;
const BLOCK_ALL_MESSAGES = 58;

/** A whisper that has come, or one of the player's that the server has passed on or refused. */
export interface WhisperEventDetail {
    /** The partner. */
    readonly name: string;
    readonly text: string;
    readonly dir: 'in' | 'out' | 'error';
    /** Why it was refused; empty for one that was passed on. */
    readonly error?: string;
}

declare global {
    interface WindowEventMap {
        'hvl-whisper': CustomEvent<WhisperEventDetail>;
    }
}

function announce(detail: WhisperEventDetail): void {
    window.dispatchEvent(new CustomEvent('hvl-whisper', { detail }));
}

function tell(text: string, type: number = ChatType.PRIVATE): void {
    ChatBox.addText(text, type, ChatFilter.WHISPER);
}

function showInChatBox(label: string, name: string, text: string): void {
    const line = `[ ${escapeHTML(label)} ${nicknameToHTML(name)} ] : ${messageToHTML(text)}`;
    ChatBox.addText(line, ChatType.PRIVATE, ChatFilter.WHISPER, null, true);
}

function sendWhisper(receiver: string, msg: string): void {
    Object.assign(ChatBox.PrivateMessageStorage, { nick: receiver, msg });
    sendRequest(CZ.WHISPER, { receiver, msg });
}

function onBlockAnswer({ type, result }: PacketOf<typeof ZC.SETTING_WHISPER_PC>): void {
    const name = ChatBox.PrivateMessageStorage.blockNicks.shift() ?? '';
    if (type > 1 || result > 2 || (type === 0 && result === 0)) return;
    tell(name + getMessage(BLOCK_ONE_MESSAGES + 3 * type + result));
}

function onBlockAllAnswer({ type, result }: PacketOf<typeof ZC.SETTING_WHISPER_STATE>): void {
    if (type <= 1 && result <= 1) tell(getMessage(BLOCK_ALL_MESSAGES + 2 * type + result));
}

function onBlockList({ wisperList }: PacketOf<typeof ZC.WHISPER_LIST>): void {
    tell(getMessage(wisperList.length > 0 ? BLOCK_LIST_MESSAGE : NOBODY_BLOCKED_MESSAGE), ChatType.BLUE);
    for (const { name } of wisperList) tell(name, ChatType.BLUE);
}

/** Whispers, and whom the player does not want to hear. */
export const WhisperHandlers = {
    init(): void {
        hookPackets([
            handle([ZC.WHISPER, ZC.WHISPER2], WhisperHandlers.onWhisper),
            handle([ZC.ACK_WHISPER, ZC.ACK_WHISPER2], WhisperHandlers.onWhisperAck),
            handle(ZC.SETTING_WHISPER_PC, onBlockAnswer),
            handle(ZC.SETTING_WHISPER_STATE, onBlockAllAnswer),
            handle(ZC.WHISPER_LIST, onBlockList),
        ]);
        WhisperBox.onRequestTalk = sendWhisper;
    },

    /** Whether a partner's whispers go to a window of their own, and not to the chat box. */
    usesWindow(name: string): boolean {
        if (!hasFeature('whisperWindows')) return false;
        const { open1to1Friend, open1to1Stranger } = WhisperBox.preferences;
        return WhisperBox.instances.has(name) || (WhisperBox.isFriend(name) ? open1to1Friend : open1to1Stranger);
    },

    onWhisper({ sender, msg }: { readonly sender: string; readonly msg: string }): void {
        const text = msg.replace(LANGUAGE_MARK, '');
        announce({ name: sender, text, dir: 'in' });
        if (WhisperHandlers.usesWindow(sender)) WhisperBox.addText(sender, `${sender} : ${text}`, RECEIVED_COLOR);
        else showInChatBox(WhisperBox.isFriend(sender) ? getMessage(FRIEND_MESSAGE) : 'From', sender, text);
        ChatBox.saveNickName(sender);
    },

    /** The answer names neither receiver nor text. */
    onWhisperAck({ result }: { readonly result: number }): void {
        const { nick: name, msg: text } = ChatBox.PrivateMessageStorage;
        // Before anybody is told, who may send the next whisper at once.
        Object.assign(ChatBox.PrivateMessageStorage, { nick: '', msg: '' });
        const isRefused = result !== 0;
        const error = isRefused ? getMessage(WHISPER_RESULT_MESSAGES + result) : '';
        if (name) announce({ name, text, dir: isRefused ? 'error' : 'out', error });
        if (isRefused) tell(`(${name}) : ${error}`);
        if (isRefused || !name || !text) return;
        if (WhisperHandlers.usesWindow(name)) WhisperBox.addText(name, signLine(text), SENT_COLOR);
        else showInChatBox('To', name, text);
    },
};
