import { clock } from '../../../core/clock';
import { hasFeature } from '../../../core/state/features';
import { getMessage } from '../../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { type SentWhisper, unansweredTalk } from '../../../player/chat/unansweredTalk';
import { friends } from '../../../player/company/friends';
import { WhisperPreferences } from '../../../preferences/WhisperPreferences';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { escapeHTML, messageToHTML, nicknameToHTML } from '../../../windows/chat/chatMarkup';
import { signLine } from '../../../windows/chat/commands/socialCommands';
import { WhisperBox } from '../../../windows/chat/WhisperBox/WhisperBox';

const { CZ, ZC } = PACKET;

/** How long to wait for an answer. Some servers never answer whispers to a channel or an NPC. */
const SILENCE_MS = 8000;
/** Some clients put the number of their language before a line. */
const LANGUAGE_MARK = /\|\d\d/;
const RECEIVED_COLOR = '#b5deef';
const SENT_COLOR = '#ffff00';
const ANSWER = ChatType.PRIVATE | ChatType.ANSWER;

const FRIEND_MESSAGE = 102;
const NOBODY_BLOCKED_MESSAGE = 62;
const BLOCK_LIST_MESSAGE = 63;
/** Number of the first message; the server's answer is added to it. */
const WHISPER_RESULT_MESSAGES = 147;
const BLOCK_ONE_MESSAGES = 193;
const BLOCK_ALL_MESSAGES = 58;

/**
 * A whisper that the player got, or one that the player has sent and the server has passed on or refused, or may have
 * missed.
 */
export interface WhisperEventDetail {
    /** The other player's name. */
    readonly name: string;
    /** Empty if it is the automatic greeting that was refused. */
    readonly text: string;
    readonly dir: 'in' | 'out' | 'error';
    /** Why the whisper has not arrived; empty if it was passed on. */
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

function tell(text: string, type: number): void {
    chatLog.add(text, type, ChatFilter.WHISPER);
}

/** Writes into the chat why a whisper has not arrived. */
function tellFailure(receiver: string, text: string, type: number): void {
    const isRead = WhisperHandlers.isShownElsewhere(receiver);
    tell(`(${receiver}) : ${text}`, isRead ? type | ChatType.TOLD : type);
}

function showInChatBox(label: string, name: string, text: string): void {
    const line = `[ ${escapeHTML(label)} ${nicknameToHTML(name)} ] : ${messageToHTML(text)}`;
    chatLog.add(line, ChatType.PRIVATE, ChatFilter.WHISPER, null, true);
}

/**
 * Finds the whisper that an answer belongs to. Answers arrive in the order of the whispers, but some never do: old
 * whispers are dropped if a recent one waits, too. If all of them are old, the connection is just slow.
 */
function takeAnswered(): SentWhisper | undefined {
    const { whispers } = unansweredTalk;
    const firstRecent = whispers.findIndex(({ sentAt }) => clock.now() - sentAt <= SILENCE_MS);
    if (firstRecent > 0) whispers.splice(0, firstRecent);
    return whispers.shift();
}

/** Shows a sent whisper. */
function showSent({ receiver, msg, opensNoWindow }: SentWhisper): void {
    const usesWindow = opensNoWindow ? WhisperBox.isOpen(receiver) : WhisperHandlers.usesWindow(receiver);
    if (usesWindow) WhisperBox.addText(receiver, signLine(msg), SENT_COLOR);
    else showInChatBox('To', receiver, msg);
}

function onBlockAnswer({ type, result }: PacketOf<typeof ZC.SETTING_WHISPER_PC>): void {
    const name = unansweredTalk.blockNicks.shift() ?? '';
    if (type > 1 || result > 2 || (type === 0 && result === 0)) return;
    tell(`${name} ${getMessage(BLOCK_ONE_MESSAGES + 3 * type + result).trimStart()}`, ANSWER);
}

function onBlockAllAnswer({ type, result }: PacketOf<typeof ZC.SETTING_WHISPER_STATE>): void {
    if (type <= 1 && result <= 1) tell(getMessage(BLOCK_ALL_MESSAGES + 2 * type + result), ANSWER);
}

function onBlockList({ wisperList }: PacketOf<typeof ZC.WHISPER_LIST>): void {
    tell(getMessage(wisperList.length > 0 ? BLOCK_LIST_MESSAGE : NOBODY_BLOCKED_MESSAGE), ChatType.BLUE);
    for (const { name } of wisperList) tell(name, ChatType.BLUE);
}

/** Forgets what the lost connection has left without an answer, or the next answer would be taken for that of these. */
function onResumed(): void {
    const { whispers, blockNicks, lines } = unansweredTalk;
    for (const { receiver, msg, isTold } of whispers.splice(0)) {
        announce({ name: receiver, text: isTold ? '' : msg, dir: 'error', error: 'This may not have arrived.' });
        tellFailure(receiver, `This may not have arrived: ${msg}`, ChatType.ERROR);
    }
    for (const { text } of lines) chatLog.add(`This may not have arrived: ${text}`, ChatType.ERROR);
    lines.clear();
    blockNicks.length = 0;
}

/** Tells why a whisper was refused, and repeats its text, which is shown nowhere else by then. */
export const describeRefusal = (reason: string, text: string): string => (text ? `${reason} "${text}"` : reason);

/** Handles whispers and the list of players whose whispers are blocked. */
export const WhisperHandlers = {
    /**
     * Whether the player sees a partner's whispers without a whisper window. Then they open none. The phone's
     * "Messages" fills this slot.
     */
    isShownElsewhere: (_name: string): boolean => false,

    init(): void {
        NetworkManager.onResumed(onResumed);
        hookPackets([
            handle([ZC.WHISPER, ZC.WHISPER2], WhisperHandlers.onWhisper),
            handle([ZC.ACK_WHISPER, ZC.ACK_WHISPER2], WhisperHandlers.onWhisperAck),
            handle(ZC.SETTING_WHISPER_PC, onBlockAnswer),
            handle(ZC.SETTING_WHISPER_STATE, onBlockAllAnswer),
            handle(ZC.WHISPER_LIST, onBlockList),
        ]);
    },

    /**
     * Sends a whisper. The chat shows it once the server has passed it on, unless `isTold` says that it was already
     * shown.
     */
    send(receiver: string, msg: string, isTold = false): void {
        const opensNoWindow = WhisperHandlers.isShownElsewhere(receiver);
        unansweredTalk.whispers.push({ receiver, msg, sentAt: clock.now(), isTold, opensNoWindow });
        sendRequest(CZ.WHISPER, { receiver, msg });
    },

    /** Whether a partner's whispers go to a window of their own, and not to the chat box. */
    usesWindow(name: string): boolean {
        if (!hasFeature('whisperWindows')) return false;
        if (WhisperBox.isOpen(name)) return true;
        if (WhisperHandlers.isShownElsewhere(name)) return false;
        const { open1to1Friend, open1to1Stranger } = WhisperPreferences;
        return friends.has(name) ? open1to1Friend : open1to1Stranger;
    },

    onWhisper({ sender, msg }: { readonly sender: string; readonly msg: string }): void {
        const text = msg.replace(LANGUAGE_MARK, '');
        announce({ name: sender, text, dir: 'in' });
        if (WhisperHandlers.usesWindow(sender)) WhisperBox.addText(sender, `${sender} : ${text}`, RECEIVED_COLOR);
        else showInChatBox(friends.has(sender) ? getMessage(FRIEND_MESSAGE) : 'From', sender, text);
        ChatBox.saveNickName(sender);
    },

    /** Handles the answer to a whisper. It names neither the receiver nor the text. */
    onWhisperAck({ result }: { readonly result: number }): void {
        const whisper = takeAnswered();
        const { receiver = '', msg = '', isTold } = whisper ?? {};
        if (result === 0) {
            if (whisper) announce({ name: receiver, text: msg, dir: 'out', error: '' });
            if (whisper && !isTold) showSent(whisper);
            return;
        }
        const error = getMessage(WHISPER_RESULT_MESSAGES + result);
        const text = isTold ? '' : msg;
        if (whisper) announce({ name: receiver, text, dir: 'error', error });
        tellFailure(receiver, describeRefusal(error, text), ANSWER);
    },
};
