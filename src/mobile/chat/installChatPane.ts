import envelope from 'lucide-static/icons/mail.svg?raw';
import { keepFromMap } from '../../controls/touch/keepFromMap';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { onTap } from '../../controls/touch/recognizePress';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { type ChatLine, chatLog } from '../../player/chat/chatLog';
import { isAnswer } from '../../player/chat/lineKinds';
import { createElement } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';
import { installSheet } from '../kit/installSheet';
import { setHidden, setLabel } from '../kit/writeChanges';
import styles from './chatPane.css?raw';
import { createSocialButton } from './installSocialButtons';
import { MessagesWindow } from './MessagesWindow';
import { isMobileChatOpen, onMobileChatToggle, openMobileChat } from './mobileChat';
import { toGlance, toPaneLine } from './paneLines';

const PANE_LINES = 3;
const EMPTY_TEXT = 'Tap to chat';

function addPane(): void {
    const pane = createElement('button', { className: 'hvl-chat-pane empty', label: 'Open chat', text: EMPTY_TEXT });
    pane.dataset.plainRows = '';
    Hud.element.append(onTap(keepFromMap(pane, { keys: true }), () => openMobileChat(true)));
    const showOrHide = () => setHidden(pane, !Session.Playing || isMobileChatOpen());
    MobileUI.onShown(showOrHide);
    onMobileChatToggle(showOrHide);
    const show = ({ text, colorType, override }: ChatLine) => {
        const line = toPaneLine(text, colorType, override);
        if (!line) return;
        if (pane.classList.contains('empty')) pane.replaceChildren();
        pane.classList.toggle('empty', false);
        if (pane.childElementCount === PANE_LINES) pane.firstElementChild?.remove();
        pane.append(createElement('span', { className: `l ${line.kind}`.trim(), text: line.text }));
        showOrHide();
    };
    for (const line of chatLog.lines) show(line);
    chatLog.onLine(show);
    spans.stay.onEnd(() => {
        pane.textContent = EMPTY_TEXT;
        pane.classList.add('empty');
    });
}

/** Repeats the answer to a press as a toast, since the player may not be looking at the chat. */
function toastAnswers(): void {
    chatLog.onLine(({ text, colorType, override }) => {
        if (!isAnswer(colorType) || !MobileUI.isShown || isMobileChatOpen()) return;
        const answer = toGlance(text, override);
        if (answer) Hud.message(answer);
    });
}

function addMessages(): void {
    const messages = new MessagesWindow();
    const open = () => Hud.blocked() || messages.open();
    const button = createSocialButton('mobile-messages-toggle', envelope, 'Messages', open);
    setLabel(button, 'Messages');
    button.append(messages.badge);
    (Hud.root.getElementById('mobile-social-buttons') ?? Hud.rail).append(keepFromMap(button, { keys: true }));
    window.addEventListener('hvl-whisper', ({ detail }) => messages.take(detail));
    MobileUI.onShown(() => messages.drawBadge());
}

/**
 * Shows news while the chat is closed: its last lines in a pane, answers as toasts, and whispers in the Messages
 * window.
 */
export function installChatPane(): void {
    if (!installSheet(Hud.root, 'hvl-chat-pane-style', styles)) return;
    addPane();
    toastAnswers();
    addMessages();
}
