import { ConfigStore } from '../../../core/state/ConfigStore';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { NetworkManager } from '../../../network/NetworkManager';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import { openMenu } from '../../../ui/boxes/ContextMenu/showMenu';
import { isTyping } from '../../../ui/kit/keys';
import { showPicture } from '../../../ui/kit/showPicture';
import { SlashCommands } from '../commands/SlashCommands';
import { InputHistory } from '../InputHistory';
import { MessageField, swallowDrops } from '../MessageField';
import type { ChatBox } from './ChatBox';

const NO_PARTNERS_MESSAGE = 192;
const REFOCUS_MS = 1000;
const MENU_GAP_PX = 5;
const TARGET_MENU_OVERHANG_PX = 25;

/** The channels for typed lines, each with the class that colours the text in the field. */
const TARGETS = [
    { type: ChatType.PUBLIC, message: 85, className: undefined },
    { type: ChatType.PARTY, message: 86, className: 'party' },
    { type: ChatType.GUILD, message: 437, className: 'guild' },
    { type: ChatType.CLAN, message: 2361, className: 'clan' },
] as const;

/** The chat box's two bars: the one in which the player types, and the one that leaves the keys to the game. */
export class ChatInput {
    readonly message: MessageField;
    readonly nameField: HTMLInputElement;
    readonly lineHistory = new InputHistory();
    private readonly box: typeof ChatBox;
    /** The field that the player has just left on purpose. It must not take the keyboard back. */
    private escaped: HTMLElement | undefined;

    constructor(box: typeof ChatBox) {
        this.box = box;
        this.message = new MessageField(box.query('.input-chatbox'));
        this.nameField = box.query('.username');
        this.wireFields();
        box.query('.list').addEventListener('click', () => this.openNameMenu());
        box.query('.filter').addEventListener('click', () => this.openTargetMenu());
        box.query('.bmtoggle').addEventListener('click', () => this.showInputBar(!this.isInputBarShown));
        for (const control of box.queryAll('.input > *, .battlemode > *')) {
            control.dataset.noDrag = '';
            control.addEventListener('mousedown', (event) => event.stopPropagation());
        }
    }

    get isInputBarShown(): boolean {
        return this.box.query('.input').style.display !== 'none';
    }

    /** Shows the input bar, or the battle bar in its place. */
    showInputBar(isShown: boolean): void {
        const { box } = this;
        box.query('.input').style.display = isShown ? '' : 'none';
        box.query('.battlemode').style.display = isShown ? 'none' : '';
        showPicture(box.query('.chatmode'), `basic_interface/chatmode_${isShown ? 'on' : 'off'}.bmp`);
    }

    startTyping(): void {
        if (!this.isInputBarShown) this.showInputBar(true);
        this.message.focus();
    }

    /** Takes the keyboard from a field, which then does not take it back. */
    leave(field: HTMLElement): void {
        this.escaped = field;
        field.blur();
    }

    submit(): void {
        const { box } = this;
        const name = this.nameField.value.replaceAll('\u00a0', ' ').trim();
        const line = this.message.text.trim();
        if (!NetworkManager.isRestoring) this.message.text = '';
        if (!line) {
            this.switchBars();
            return;
        }
        this.lineHistory.push(line);
        if (line.startsWith('/')) {
            SlashCommands.processCommand(line.slice(1));
            return;
        }
        if (name) {
            box.nameHistory.push(name);
            // The newest name is already in the field, so Up must bring the one before it.
            box.nameHistory.previous();
        }
        box.onRequestTalk(name, line, box.sendTo);
    }

    clear(): void {
        this.message.text = '';
        this.nameField.value = '';
        this.lineHistory.clear();
        this.sendTo(ChatType.PUBLIC);
    }

    private sendTo(chosenType: number): void {
        this.box.sendTo = chosenType;
        for (const { type, className } of TARGETS) {
            if (className) this.message.element.classList.toggle(className, type === chosenType);
        }
    }

    private switchBars(): void {
        if (!this.isInputBarShown) {
            this.startTyping();
            return;
        }
        // A hidden field would keep the keyboard until the next frame, so it gives it up now.
        this.leave(this.message.element);
        this.box.endTyping();
    }

    private wireFields(): void {
        const { message, nameField } = this;
        for (const type of ['click', 'focus']) message.element.addEventListener(type, () => message.moveCaretToEnd());
        nameField.addEventListener('mousedown', (event) => {
            event.preventDefault();
            nameField.focus();
            nameField.select();
        });
        swallowDrops(nameField);
        this.keepFocus(message.element, () => ConfigStore.get('restoreChatFocus', false));
        this.keepFocus(nameField, () => true);
    }

    /** Gives a field the keyboard back after a click on the map has taken it. */
    private keepFocus(field: HTMLElement, isWanted: () => boolean): void {
        const refocus = () => {
            const isInBox = this.box.getRoot()?.activeElement;
            if (!isInBox && !isTyping() && !Session.FreezeUI) field.focus({ preventScroll: true });
        };
        field.addEventListener('focus', () => {
            this.escaped = undefined;
        });
        field.addEventListener('blur', () => {
            if (this.escaped !== field && isWanted()) TickTimers.setTimeout(refocus, REFOCUS_MS);
        });
    }

    private openNameMenu(): void {
        const { box } = this;
        if (box.nameHistory.list.length === 0) {
            chatLog.add(getMessage(NO_PARTNERS_MESSAGE), ChatType.ERROR, ChatFilter.PUBLIC_LOG);
            return;
        }
        const choose = (name: string) => {
            this.nameField.value = name;
        };
        openMenu([...box.nameHistory.list, ''].map((name) => [name, () => choose(name)]));
        const { left, top } = box.query('.list').getBoundingClientRect();
        ContextMenu.placeCorner(left - MENU_GAP_PX, top - MENU_GAP_PX);
    }

    private openTargetMenu(): void {
        openMenu(TARGETS.map(({ type, message }) => [getMessage(message), () => this.sendTo(type)]));
        const { left, top } = this.box.query('.filter').getBoundingClientRect();
        ContextMenu.placeCorner(left + TARGET_MENU_OVERHANG_PX, top - MENU_GAP_PX);
    }
}
