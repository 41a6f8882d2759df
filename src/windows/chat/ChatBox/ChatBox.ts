import { Emitter } from '../../../core/Emitter';
import { KeyState } from '../../../core/input/KeyState';
import { listen } from '../../../core/listen';
import { hasFeature } from '../../../core/state/features';
import { spans } from '../../../core/state/spans';
import { stripColorCodes } from '../../../core/text/formatText';
import { formatTimeStamp } from '../../../core/text/formatTimeStamp';
import { type ChatLine, chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType, lineColor } from '../../../player/chat/lineKinds';
import { typedLine } from '../../../player/chat/typedLine';
import { unansweredTalk } from '../../../player/chat/unansweredTalk';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import { showMenu } from '../../../ui/boxes/ContextMenu/showMenu';
import { loadInterfacePicture, toBackground } from '../../../ui/elements/interfacePictures';
import { isTyping } from '../../../ui/kit/keys';
import { saveRecord } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode, type ShortCutCommand } from '../../../ui/window/windowTypes';
import { ChatBoxSettings } from '../ChatBoxSettings/ChatBoxSettings';
import { escapeHTML, hasItemTag, messageToHTML } from '../chatMarkup';
import { SlashCommands } from '../commands/SlashCommands';
import { InputHistory } from '../InputHistory';
import { KeyShortcuts } from '../KeyShortcuts';
import { openItemLinks } from '../openItemLinks';
import { WhisperBox } from '../WhisperBox/WhisperBox';
import styles from './ChatBox.css?raw';
import markup from './ChatBox.html?raw';
import { ChatBoxPreferences, type ChatTab, FONT_SCALES, snapFontScale } from './ChatBoxPreferences';
import { ChatHeight } from './ChatHeight';
import { ChatInput } from './ChatInput';
import { type DrawnLine, releaseLine } from './ChatPane';
import { ChatTabs, shieldFromMap } from './ChatTabs';
import { isFunctionKey, routeChatKey } from './routeChatKey';

const MAX_TABS = 6;
/** The page around the game sets this class on the body where there is a keyboard to chat with. */
const DESKTOP_CLASS = 'hvl-pc-ui';
const LINKS = 'a, .item-link';
const RIGHT_BUTTON = 2;
/** Sizes in pixels at the font scale 1. */
const TEXT_SIZES = { '--text-size': 12, '--line-height': 14, '--field-height': 18 };
const HISTORY_PAGE_HEAD =
    '<head><title>Chat History</title><style> body { background-color: DarkSlateGray; } </style></head>';

const isWithin = ({ target }: Event, selector: string) =>
    target instanceof Element && target.closest(selector) !== null;

function openNamedPartner(event: Event): void {
    const name = (event.target as Element).closest<HTMLElement>('.nickname-link')?.dataset.nickname;
    if (name === undefined || !hasFeature('whisperWindows')) return;
    event.stopPropagation();
    WhisperBox.show(name);
}

class ChatBoxWindow extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override captureKeyEvents = true;
    override staysAtWarp = true;

    readonly TYPE = ChatType;
    readonly FILTER = ChatFilter;
    readonly escapeHTML = escapeHTML;
    readonly messageToHTML = messageToHTML;
    readonly lineColor = lineColor;

    /** Where typed lines go: PUBLIC, PARTY, GUILD or CLAN. */
    sendTo: number = ChatType.PUBLIC;
    readonly PrivateMessageStorage = unansweredTalk;
    readonly nameHistory = new InputHistory(true);
    /** Sends a typed line; with a name it is a whisper. */
    onRequestTalk: (name: string, text: string, target: number) => void = () => {};
    /**
     * Whether the phone layer hides the box. New lines then don't scroll it: the layer does that when it shows the box
     * again.
     */
    isFoldedAway: () => boolean = () => false;

    private readonly lineBegun = new Emitter();
    /** Fires when Enter or another window has begun a line for the player, before the field gets the keyboard. */
    readonly onLineBegun = this.lineBegun.on;

    private readonly typingEnded = new Emitter();
    /** Fires when Enter in the empty field has given the keys back to the game. */
    readonly onTypingEnded = this.typingEnded.on;

    private queue: DrawnLine[] = [];
    // These parts are undefined until the window's elements exist.
    private tabRow: ChatTabs | undefined;
    private height: ChatHeight | undefined;
    private input: ChatInput | undefined;

    get tabs(): readonly (ChatTab | undefined)[] {
        return this.tabRow?.list ?? [];
    }

    get lastTabID(): number {
        return this.tabs.length - 1;
    }

    get tabCount(): number {
        return this.tabRow?.count ?? 0;
    }

    get activeTab(): number {
        return this.tabRow?.activeId ?? 0;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        ContextMenu.prepare();
        this.input = new ChatInput(this);
        this.tabRow = new ChatTabs(this);
        this.height = new ChatHeight(this, () => this.tabRow?.activePane?.scrollToEnd());
        this.height.attachResizeHandle(this.query('.event_add_cursor'));
        this.restorePlace();
        this.applyFontScale();
        this.wireButtons();
        this.wireLists();
        this.draggable('.input').draggable('.battlemode');
        // The box lets the pointer through to the map, and its parts keep their presses to themselves.
        this._host?.addEventListener('mousedown', () => this.focus(), { capture: true });
        for (const part of this.queryAll('.input, .chat-function, .battlemode, .event_add_cursor')) shieldFromMap(part);
        this.tabRow.restore();
        for (const line of chatLog.lines) this.queueLine(line);
        this.flushLines();
        chatLog.onLine((line) => this.queueLine(line));
        typedLine.onBegin((start) => {
            if ('receiver' in start) this.startWhisper(start.receiver);
            else this.insertItemLink(start.itemLink);
        });
        const save = () => this.saveCurrentTabChat();
        SlashCommands.add('savechat', 'Saves current chat tab to txt file.', save, ['sc'], false);
        spans.stay.onEnd(() => this.clean());
    }

    override onAppend(): void {
        this.showUsualBar();
        this.tabRow?.activePane?.scrollToEnd();
        // A phone may end a hidden app without warning, so the layout is saved as soon as the app is hidden.
        this.whileShown.add(listen(document, 'visibilitychange', () => this.saveLayout()));
    }

    override onRemove(): void {
        this.saveLayout();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        return !this.input || KeyShortcuts.isPaused || routeChatKey(event, this, this.input);
    }

    /** Handles the key that the player has bound to the chat's size. F10 is handled elsewhere, before it gets here. */
    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'updateHeight') this.updateHeight(true);
    }

    /** Adds a line to the chat log, whose lines the box shows. */
    addText(...line: Parameters<typeof chatLog.add>): void {
        chatLog.add(...line);
    }

    flushLines(): void {
        const lines = this.queue;
        this.queue = [];
        this.tabRow?.distribute(lines, !this.isFoldedAway());
        for (const line of lines) releaseLine(line);
    }

    /** Clears the chat log, and the histories of typed lines and of whisper partners. */
    clean(): void {
        chatLog.clear();
        for (const line of this.queue.splice(0)) releaseLine(line);
        this.tabRow?.clearPanes();
        this.input?.clear();
        this.nameHistory.clear();
    }

    /** Makes and shows a tab, with every filter unless some are given. Returns its id. */
    addNewTab(name?: string, filters?: readonly number[]): number {
        this.prepare();
        this.tabRow?.add(name, filters);
        return this.lastTabID;
    }

    removeTab(): void {
        this.tabRow?.removeActive();
    }

    switchTab(id: number): void {
        this.tabRow?.show(id);
    }

    toggleChatBattleOption(): void {
        ChatBoxSettings.toggle();
        ChatBoxSettings.updateTab(this.activeTab, this.tabRow?.activeName ?? '');
    }

    /** Goes to the next height step; without `skipHidden`, the step after the highest hides the window. */
    updateHeight(skipHidden = false): void {
        this.showInputBar(true);
        this.height?.next(skipHidden);
    }

    applyFontScale(): void {
        const scale = snapFontScale(ChatBoxPreferences.fontScale);
        ChatBoxPreferences.fontScale = scale;
        const { style } = this.query('#chatbox');
        for (const [name, size] of Object.entries(TEXT_SIZES)) style.setProperty(name, `${Math.round(size * scale)}px`);
    }

    /** Offers the shown tab as a page to download. */
    saveCurrentTabChat(): void {
        const stamp = formatTimeStamp(new Date());
        const name = escapeHTML(this.tabRow?.activeName ?? '');
        const page = `<html>${HISTORY_PAGE_HEAD}<body>${this.tabRow?.activePane?.element.outerHTML ?? ''}</body></html>`;
        const address = URL.createObjectURL(new Blob([page], { type: 'text/plain' }));
        const file = `ChatHistory [${name}] (${stamp}).html`;
        const link = `<a style="color:#F88" download="${file}" href="${address}" target="_blank">clicking here</a>`;
        const line = `Chat History [${name}] ${stamp} can be saved by ${link}.`;
        chatLog.add(line, ChatType.PUBLIC, ChatFilter.PUBLIC_LOG, null, true);
    }

    /** Shows the input bar, or else the battle bar, under which plain keys are shortcuts. */
    showInputBar(isShown: boolean): void {
        this.input?.showInputBar(isShown);
    }

    /** Makes plain keys shortcuts again. */
    endTyping(): void {
        this.showInputBar(false);
        this.typingEnded.emit();
    }

    /**
     * Sends a typed message or runs a typed command. With an empty field, it switches between input bar and battle bar.
     */
    submit(): void {
        this.input?.submit();
    }

    /**
     * Does what Enter does in the chat. Returns true, and does nothing, while the player is busy with another field.
     */
    toggleChat(): boolean {
        const focused = KeyState.getDeepActiveElement();
        if (isTyping() && focused !== this.input?.message.element) return true;
        this.input?.message.focus();
        this.submit();
        return false;
    }

    /** Runs the command that is bound to a key, unless the key is needed for typing. True when a command is bound. */
    processBattleMode(keyCode: number): boolean {
        const isBattleMode = this.input?.isInputBarShown === false;
        const isModifierHeld = KeyState.ALT || KeyState.SHIFT || KeyState.CTRL;
        const isShortcut = isBattleMode || isModifierHeld || isFunctionKey(keyCode) || keyCode === KeyState.INSERT;
        return isShortcut && KeyShortcuts.process(keyCode);
    }

    saveNickName(name: string): void {
        this.nameHistory.push(name);
    }

    /** Adds a text to the line that the player is typing. */
    insertText(text: string): void {
        this.input?.message.element.append(text);
        this.beginLine();
    }

    /** Replaces the line that the player is typing. */
    setTypedText(text: string): void {
        if (this.input) this.input.message.text = text;
        this.beginLine();
    }

    /** Adds an item's link, given as its tag, to the line that the player is typing. */
    insertItemLink(tag: string): void {
        this.input?.message.appendItemLink(tag);
        this.beginLine();
    }

    /** Begins a whisper to a player, whose name goes into the name field. */
    startWhisper(name: string): void {
        if (!this.input) return;
        this.input.nameField.value = name;
        this.beginLine();
    }

    /** Gives the chat's field the keyboard, even while the chat is hidden. */
    beginLine(): void {
        this.lineBegun.emit();
        this.input?.startTyping();
    }

    /** Shows a line with the next frame. */
    private queueLine(line: ChatLine): void {
        const plain = stripColorCodes(line.text);
        const isLinked = !line.override && hasItemTag(plain);
        // The renderer draws no frames while a map loads, so lines wait for a frame of the page instead.
        if (this.queue.length === 0) requestAnimationFrame(() => this.flushLines());
        const text = isLinked ? messageToHTML(line.text) : plain;
        this.queue.push({ ...line, text, override: line.override || isLinked, holders: 1 });
    }

    private showUsualBar(): void {
        this.showInputBar(document.body.classList.contains(DESKTOP_CLASS));
    }

    private restorePlace(): void {
        const { x, y, height, magnet_top, magnet_bottom, magnet_left, magnet_right } = ChatBoxPreferences;
        this.magnet = { TOP: magnet_top, BOTTOM: magnet_bottom, LEFT: magnet_left, RIGHT: magnet_right };
        this.ui?.css({ left: Number(x) || 0 });
        this.height?.restore(height, y ?? Number.POSITIVE_INFINITY);
    }

    private saveLayout(): void {
        const { magnet } = this;
        Object.assign(ChatBoxPreferences, {
            x: Number.parseFloat(this._host?.style.left ?? '') || 0,
            y: this.height?.bottom,
            height: this.height?.step,
            magnet_top: magnet.TOP,
            magnet_bottom: magnet.BOTTOM,
            magnet_left: magnet.LEFT,
            magnet_right: magnet.RIGHT,
            tabs: this.tabs,
            tabOption: ChatBoxSettings.tabOption,
            activeTab: this.activeTab,
        });
        saveRecord(ChatBoxPreferences);
    }

    private wireButtons(): void {
        const addTab = () => {
            if (this.tabCount >= MAX_TABS) return;
            this.addNewTab();
            this.showUsualBar();
        };
        this.query('.battleopt2').addEventListener('click', addTab);
        this.query('.wndminib').addEventListener('click', () => this.removeTab());
        this.query('.battleopt').addEventListener('click', () => this.toggleChatBattleOption());
        this.query('.chatmode').addEventListener('click', () => this.toggleChat());
        this.query('.size').addEventListener('click', (event) => {
            event.stopPropagation();
            this.updateHeight(true);
        });
    }

    private wireLists(): void {
        const body = this.query('.body');
        for (const arrow of ['up', 'down']) {
            const show = (address: string) => body.style.setProperty(`--scroll-${arrow}`, toBackground(address));
            loadInterfacePicture(`basic_interface/dialscr_${arrow}.bmp`, show);
        }
        openItemLinks(body);
        // Clicks on the page open item links outside of all windows. For links inside a window, the page can't see
        // which element was clicked.
        openItemLinks(document.body);
        body.addEventListener('click', openNamedPartner);
        const keepFromMap = (event: Event) => {
            const isRightButton = event instanceof MouseEvent && event.button === RIGHT_BUTTON;
            if (isRightButton || isWithin(event, `${LINKS}, .nickname-link`)) event.stopPropagation();
        };
        body.addEventListener('mousedown', keepFromMap);
        body.addEventListener('touchstart', keepFromMap, { passive: true });
        body.addEventListener('contextmenu', (event) => {
            if (!isWithin(event, `${LINKS}, .event_add_cursor`)) this.openFontMenu(event);
        });
    }

    private openFontMenu(event: MouseEvent): void {
        event.preventDefault();
        event.stopPropagation();
        const choose = (scale: number) => {
            ChatBoxPreferences.fontScale = scale;
            saveRecord(ChatBoxPreferences);
            this.applyFontScale();
            this.tabRow?.activePane?.scrollToEnd();
        };
        showMenu(
            event,
            FONT_SCALES.map((scale) => [`Chat font x${scale.toFixed(1)}`, () => choose(scale)]),
        );
    }
}

/** The chat box. It shows the chat log, and the player types messages and commands into it. */
export const ChatBox = UIManager.addComponent(new ChatBoxWindow('ChatBox', styles, { form: 'hud' }));
