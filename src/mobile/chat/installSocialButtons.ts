import bubble from 'lucide-static/icons/message-circle.svg?raw';
import smiley from 'lucide-static/icons/smile.svg?raw';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { onTap } from '../../controls/touch/recognizePress';
import { createElement } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';
import { createDrawing } from '../kit/HudLineIcons';
import { setAttribute, setLabel } from '../kit/writeChanges';
import { closeMobileChat, installMobileChat, isMobileChatOpen, onMobileChatToggle, openMobileChat } from './mobileChat';

export interface SocialOptions {
    readonly openEmotes: () => void;
}

export function createSocialButton(id: string, drawing: string, word: string, action: () => void): HTMLButtonElement {
    const label = createElement('span', { className: 'hvl-sr', text: word });
    const button = createElement('button', { id, className: 'mobile-social-button' }, createDrawing(drawing), label);
    return onTap(button, action);
}

function buildSocialButtons({ openEmotes }: SocialOptions): void {
    const emote = createSocialButton('mobile-emote-toggle', smiley, 'Emote', openEmotes);
    setLabel(emote, 'Open Emotion List');
    const toggleChat = () => (isMobileChatOpen() ? closeMobileChat() : openMobileChat(true));
    const chat = createSocialButton('mobile-chat-toggle', bubble, 'Chat', toggleChat);
    const showState = (isOpen: boolean) => {
        setAttribute(chat, 'aria-expanded', isOpen);
        setLabel(chat, isOpen ? 'Hide chat' : 'Show chat');
    };
    setAttribute(chat, 'aria-controls', 'ChatBox');
    showState(isMobileChatOpen());
    onMobileChatToggle(showState);
    const group = 'mobile-social-buttons';
    Hud.rail.prepend(createElement('div', { id: group, className: group }, emote, chat));
}

/** Adds the Emote and Chat buttons to the HUD's row of small buttons. */
export function installSocialButtons(options: SocialOptions): void {
    installMobileChat();
    MobileUI.onBuilt(() => buildSocialButtons(options));
}
