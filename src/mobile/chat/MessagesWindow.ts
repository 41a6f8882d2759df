import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import {
    describeRefusal,
    type WhisperEventDetail,
    WhisperHandlers,
} from '../../engine/handlers/social/WhisperHandlers';
import { getPlayer } from '../../entities/getPlayer';
import { NetworkManager } from '../../network/NetworkManager';
import { friends, isFriendOnline } from '../../player/company/friends';
import { isOnline, party } from '../../player/company/party';
import { createButton, createElement } from '../../ui/kit/createElement';
import { holdBack } from '../../ui/window/holdBack';
import { WhisperBox } from '../../windows/chat/WhisperBox/WhisperBox';
import { Hud } from '../hud/Hud';
import { setAttribute, setHidden, setText } from '../kit/writeChanges';
import { makeSwipeSurface } from '../restyle/swipeScroll';
import { cleanChatText } from './paneLines';
import { WhisperThreads } from './WhisperThreads';

const MAX_NAME_LENGTH = 23;
const MAX_MESSAGE_LENGTH = 200;
const MAX_SHOWN_COUNT = 9;

const EMPTY_TEXTS = {
    Recent: 'No messages yet. Pick a friend or party member to start one.',
    Friends: 'No friends yet.',
    Party: 'You are not in a party.',
};

type Tab = keyof typeof EMPTY_TEXTS;

interface Person {
    readonly name: string;
    readonly status?: 'on' | 'off';
    readonly preview?: string;
    readonly unread?: number;
}

function showUnread(badge: HTMLElement, count: number): HTMLElement {
    setHidden(badge, count <= 0);
    setText(badge, count > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : String(count));
    return badge;
}

const createBadge = (count: number) => showUnread(createElement('span', { className: 'hvl-badge' }), count);

const listFriends = (): Person[] =>
    friends.entries.map((friend) => ({ name: friend.Name, status: isFriendOnline(friend) ? 'on' : 'off' }));

const listPartyMembers = (): Person[] =>
    party.members
        .filter(({ characterName }) => characterName !== getPlayer()?.display.name)
        .map((member) => ({ name: member.characterName, status: isOnline(member) ? 'on' : 'off' }));

/**
 * Whispers since the app was started, by account. The key names the server too, since two servers may use the same ids.
 */
const threadsByAccount = new Map<string, WhisperThreads>();

function getThreads(): WhisperThreads {
    const { address, port } = ConfigStore.getServer();
    const account = `${address}:${port} ${Session.AID}`;
    const threads = threadsByAccount.get(account) ?? new WhisperThreads();
    threadsByAccount.set(account, threads);
    return threads;
}

/**
 * The window with the whispers to and from each player. Its text fields are never rebuilt, so a new message takes
 * neither the typed text nor the keyboard away.
 */
export class MessagesWindow {
    /** Shows the number of unread whispers. */
    readonly badge = createBadge(0);

    private partner = '';
    /** Unsent messages by partner, without the one in the field. */
    private readonly drafts = new Map<string, string>();
    private tab: Tab = 'Recent';

    private readonly tabs = (Object.keys(EMPTY_TEXTS) as Tab[]).map((tab) =>
        createButton(tab, () => this.showTab(tab)),
    );
    private readonly search = createElement('input', {
        className: 'hvl-msg-search',
        label: 'Search name',
        attributes: { placeholder: 'Search name', maxlength: MAX_NAME_LENGTH, autocomplete: 'off' },
    });
    private readonly list = createElement('div', { className: 'hvl-msg-list' });
    private readonly note = createElement('p', {
        className: 'hvl-msg-empty',
        text: 'Choose a name to read or send messages.',
    });
    private readonly head = createElement('h3', { className: 'hvl-msg-head' });
    private readonly log = createElement('div', { className: 'hvl-msg-log', role: 'log' });
    private readonly input = createElement('input', {
        className: 'hvl-msg-input',
        label: 'Message',
        attributes: { maxlength: MAX_MESSAGE_LENGTH, enterkeyhint: 'send', autocomplete: 'off' },
    });
    private readonly form = createElement('form', { className: 'hvl-msg-form' }, this.input);
    private readonly shell = createElement('div', { className: 'hvl-msg-shell' });

    constructor() {
        const send = createElement('button', { text: 'Send', attributes: { type: 'submit' } });
        // Keeps the focus in the text field, so that the phone's keyboard stays up.
        send.addEventListener('mousedown', (event) => event.preventDefault());
        this.form.append(send);
        this.form.addEventListener('submit', (event) => {
            event.preventDefault();
            this.send();
        });
        this.search.addEventListener('input', () => this.drawList());
        friends.onChange(() => this.followPeople('Friends'));
        party.onChange(({ kind }) => kind !== 'life' && this.followPeople('Party'));
        WhisperHandlers.isShownElsewhere = (name) => this.shell.isConnected && name === this.partner;
        WhisperBox.onRead((name) => this.markRead(name));
        spans.stay.onEnd(() => this.forget());
        for (const area of [this.list, this.log]) makeSwipeSurface(area, { allowButtons: true });
        const tabs = createElement('div', { className: 'hvl-msg-tabs' }, ...this.tabs);
        this.shell.append(
            tabs,
            createElement('div', { className: 'hvl-msg-side' }, this.search, this.list),
            createElement('div', { className: 'hvl-msg-main' }, this.note, this.head, this.log, this.form),
        );
    }

    open(name = this.partner): void {
        const panel = Hud.openDialog('Messages');
        panel.classList.add('hvl-msg-panel');
        panel.append(this.shell);
        this.choose(name);
    }

    take({ name, text, dir, error }: WhisperEventDetail): void {
        if (!name) return;
        const shown = dir === 'error' ? describeRefusal(error || 'Message not delivered.', text) : text;
        const isFirst = getThreads().listRecent().at(0)?.name === name;
        getThreads().add(name, { dir, text: cleanChatText(shown) });
        if (this.shell.isConnected) this.draw();
        else this.drawBadge();
        // The rows have moved, perhaps under a finger that comes down on another one.
        if (!isFirst && this.tab === 'Recent' && this.shell.isConnected) holdBack(this.list);
    }

    /** Shows the number of unread whispers of the current account. */
    drawBadge(): void {
        showUnread(this.badge, getThreads().unread);
    }

    /** Marks whispers as read that the player has seen in their own window. */
    private markRead(name: string): void {
        if (!getThreads().find(name)?.unread) return;
        getThreads().markRead(name);
        this.drawBadge();
        if (this.shell.isConnected) this.drawList();
    }

    /** Clears what was typed and chosen. The whispers themselves are kept for their account. */
    private forget(): void {
        this.partner = this.search.value = this.input.value = '';
        this.drafts.clear();
        this.tab = 'Recent';
        this.shell.remove();
        for (const part of [this.list, this.head, this.log]) part.replaceChildren();
        showUnread(this.badge, 0);
    }

    private choose(name: string): void {
        if (name !== this.partner) {
            this.drafts.set(this.partner, this.input.value);
            this.input.value = this.drafts.get(name) ?? '';
        }
        this.partner = name;
        this.draw();
    }

    private showTab(tab: Tab): void {
        this.tab = tab;
        this.drawList();
    }

    private followPeople(tab: Tab): void {
        if (this.tab === tab && this.shell.isConnected) this.drawList();
    }

    private draw(): void {
        const { partner, log } = this;
        const threads = getThreads();
        threads.markRead(partner);
        this.drawBadge();
        this.drawList();
        setHidden(this.note, partner !== '');
        for (const part of [this.head, log, this.form]) setHidden(part, partner === '');
        setText(this.head, partner);
        this.input.placeholder = `Message ${partner}`;
        const messages = threads.find(partner)?.messages ?? [];
        log.replaceChildren(
            ...messages.map(({ dir, text }) => createElement('div', { className: `hvl-msg-line ${dir}`, text })),
        );
        log.scrollTop = log.scrollHeight;
    }

    private listPeople(): Person[] {
        if (this.tab === 'Friends') return listFriends();
        if (this.tab === 'Party') return listPartyMembers();
        return getThreads()
            .listRecent()
            .map(({ name, messages, unread }) => ({ name, unread, preview: messages.at(-1)?.text }));
    }

    private drawList(): void {
        for (const tab of this.tabs) setAttribute(tab, 'aria-pressed', tab.textContent === this.tab);
        const wanted = this.search.value.trim().toLowerCase();
        const people = this.listPeople().filter(({ name }) => name !== '' && name.toLowerCase().includes(wanted));
        this.list.replaceChildren(...people.map((person) => this.createPersonRow(person)));
        if (people.length > 0) return;
        this.list.append(createElement('p', { className: 'hvl-msg-empty', text: EMPTY_TEXTS[this.tab] }));
    }

    private createPersonRow({ name, status, preview, unread = 0 }: Person): HTMLElement {
        const attributes = { 'aria-pressed': name === this.partner };
        const row = createButton('', () => this.choose(name), { className: 'hvl-msg-person', attributes });
        row.append(
            createElement('i', { className: status ? `dot ${status}` : 'dot' }),
            createElement('b', { text: name }),
        );
        if (preview) row.append(createElement('small', { text: preview }));
        row.append(createBadge(unread));
        return row;
    }

    /** Sends the typed message. It appears among the whispers once the server has confirmed it. */
    private send(): void {
        const text = this.input.value.trim();
        if (!text) return;
        if (!Session.Playing) {
            Hud.message('Enter the game to send messages.');
            return;
        }
        WhisperBox.onRequestTalk(this.partner, text);
        if (!NetworkManager.isRestoring) this.input.value = '';
    }
}
