import { after } from '../../core/after';
import { Emitter } from '../../core/Emitter';
import { errorText } from '../../core/errorText';
import { listen } from '../../core/listen';
import { spans } from '../../core/state/spans';
import { findPhonePlugins } from '../../platform/PhonePlugins';
import { createButton } from '../../ui/kit/createElement';
import { coverLastPress } from '../../ui/window/coverLastPress';
import { closeByEscape } from '../../ui/window/keyRouting';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { installSheet } from '../kit/installSheet';
import { setStyle } from '../kit/writeChanges';
import styles from './mobileChat.css?raw';

const OPEN_CLASS = 'mobile-chat-open';
const MARGIN_PX = 12;
const KEYBOARD_DELAY_MS = 100;
const FOLDED_AWAY = `body.online-game:not(.${OPEN_CLASS}) > #ChatBox`;
const VISIBILITY_RULE = `${FOLDED_AWAY} { visibility: hidden; pointer-events: none; --chat-lines: hidden; }`;
const INPUT_ATTRIBUTES = {
    role: 'textbox',
    'aria-label': 'Chat message',
    'aria-multiline': 'false',
    inputmode: 'text',
    enterkeyhint: 'send',
    autocapitalize: 'sentences',
};

const toggled = new Emitter<[isOpen: boolean]>();
let stopKeyboardTimer: (() => void) | undefined;
let stopKeys: (() => void) | undefined;

/** Tells when the chat has opened or closed. */
export const onMobileChatToggle = toggled.on;

export const isMobileChatOpen = (): boolean => document.body.classList.contains(OPEN_CLASS);

function switchKeyboard(operation: 'showChatKeyboard' | 'hideChatKeyboard'): void {
    const report = (error: unknown) => console.warn(`[Chat] ${operation} failed: ${errorText(error)}`);
    findPhonePlugins()?.WoFiles[operation]().catch(report);
}

/** Sends the typed line as Enter does. Does nothing when it is empty. */
function sendChatInput(input: HTMLElement): void {
    if (!input.textContent?.trim()) return;
    input.focus({ preventScroll: true });
    ChatBox.toggleChat();
}

function decorateChat(): void {
    const root = ChatBox.getRoot();
    if (!root || !installSheet(root, 'mobile-chat-fit-style', styles)) return;
    const [box, row, input] = ['#chatbox', '.input', '.input-chatbox'].map((part) => ChatBox.query(part));
    for (const [name, value] of Object.entries(INPUT_ATTRIBUTES)) input.setAttribute(name, value);
    input.dataset.mobileImeSend = 'true';
    const send = createButton('Send', () => sendChatInput(input), {
        className: 'hvl-chat-send',
        label: 'Send chat message',
        data: { noDrag: '' },
    });
    // Keeps the focus in the text field, so that the phone's keyboard stays up.
    send.addEventListener('mousedown', (event) => event.preventDefault());
    row.append(send);
    box.append(createButton('×', closeMobileChat, { className: 'hvl-chat-close', label: 'Close chat' }));
    for (const type of ['mousedown', 'touchstart']) {
        box.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
    }
}

/** Places the open chat directly above the phone's keyboard. */
function fitMobileChat(): void {
    const host = ChatBox._host;
    if (!host || !isMobileChatOpen()) return;
    ChatBox.ui?.show();
    ChatBox.showInputBar(true);
    const { offsetTop = 0, height = window.innerHeight } = window.visualViewport ?? {};
    setStyle(host, '--visible-height', `${height}px`);
    setStyle(host, '--chat-top', `${Math.max(MARGIN_PX, offsetTop + height - host.offsetHeight - MARGIN_PX)}px`);
    for (const list of ChatBox.queryAll('.content')) list.scrollTop = list.scrollHeight;
}

export function openMobileChat(focus = false): void {
    document.body.classList.add(OPEN_CLASS);
    decorateChat();
    fitMobileChat();
    ChatBox.focus();
    stopKeys?.();
    stopKeys = ChatBox._host && closeByEscape(ChatBox._host, closeMobileChat, true);
    toggled.emit(true);
    if (!focus) return;
    ChatBox.query('.input-chatbox').focus({ preventScroll: true });
    stopKeyboardTimer?.();
    stopKeyboardTimer = after(KEYBOARD_DELAY_MS, () => switchKeyboard('showChatKeyboard'));
}

export function closeMobileChat(): void {
    if (!isMobileChatOpen()) return;
    if (ChatBox._host) coverLastPress(ChatBox._host);
    stopKeys?.();
    stopKeyboardTimer?.();
    switchKeyboard('hideChatKeyboard');
    const focused = ChatBox.getRoot()?.activeElement;
    if (focused instanceof HTMLElement) focused.blur();
    document.body.classList.remove(OPEN_CLASS);
    // Closes the input line, so that keys are shortcuts again.
    ChatBox.showInputBar(false);
    toggled.emit(false);
}

/** Hides the chat box until the player opens it. */
export function installMobileChat(): void {
    if (!installSheet(document, 'mobile-chat-visibility-style', VISIBILITY_RULE)) return;
    ChatBox.isFoldedAway = () => ChatBox._host?.matches(FOLDED_AWAY) ?? false;
    ChatBox.onShown(fitMobileChat);
    spans.stay.onEnd(closeMobileChat);
    ChatBox.onLineBegun(() => openMobileChat(true));
    // The box always shows its field here, so it must not stay open while keys are shortcuts.
    ChatBox.onTypingEnded(closeMobileChat);
    listen(window, 'resize', fitMobileChat);
    window.visualViewport?.addEventListener('resize', fitMobileChat);
}
