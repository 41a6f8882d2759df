/*
 * Draws the chat room the player is in and turns input there into requests. The shared `chatRoom`
 * state is the source of what is shown: each change redraws the title, count and members, and
 * closes the window once the room is no longer entered. Hiding the window also asks to leave the
 * room, so the two go together in both directions. Typed text goes to the slash commands or to the
 * chat box, and lines to display come in through `message`. The owner's settings are edited in the
 * `ChatRoomCreate` dialog, which is prefilled from the same state.
 */
import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { NetworkManager } from '../../../network/NetworkManager';
import { chatRoom } from '../../../player/company/chatRoom';
import { companyRequests } from '../../../player/company/companyRequests';
import { friends } from '../../../player/company/friends';
import { type MenuEntry, showMenu } from '../../../ui/boxes/ContextMenu/showMenu';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { isTyping } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { ChatBox } from '../../chat/ChatBox/ChatBox';
import { SlashCommands } from '../../chat/commands/SlashCommands';
import { Equipment } from '../../items/Equipment/Equipment';
import { ChatRoomCreate } from '../ChatRoomCreate/ChatRoomCreate';
import { routeFormKey } from '../routeFormKey';
import styles from './ChatRoom.css?raw';
import markup from './ChatRoom.html?raw';
import phoneStyles from './ChatRoom.phone.css?raw';

const PRIVATE = 0;

const CELL_PX = 32;
const BORDERS_PX = 55;
/**
 * Limits in cells, not pixels. The resize handle and `applySize` share them, so a dragged size and
 * a stored size obey the same range.
 */
const COLUMNS = { min: 7, max: 14 } as const;
const ROWS = { min: 3, max: 8 } as const;
export const OWNER_ROLE = 0;

/**
 * Each entry pairs a message id with the English text that is passed along as its fallback. A `%s`
 * is filled with the name of the member whose row was clicked.
 */
const MENU = {
    settings: [126, 'Change room settings'],
    kick: [127, 'Kick member'],
    handOver: [128, 'Transfer leadership'],
    inspect: [1360, 'View Info %s'],
    befriend: [358, 'Add as friend'],
} as const;

const getOwnName = () => getPlayer()?.display.name;

const createLine = (className: string, textContent: string): HTMLElement =>
    Object.assign(document.createElement('div'), { className, textContent });

/** Shows a member's equipment. This works only for players who are on the map. */
function viewEquipment(name: string): void {
    // The match is by display name, the only thing a member row knows about its player. When no
    // entity carries that name, nothing is requested and no notice appears.
    const member = EntityManager.find(({ display }) => display.name === name);
    if (member) Equipment.onCheckPlayerEquipment(Number(member.GID));
}

class ChatRoomWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 480, y: 200, width: 7, height: 3 } });
    override captureKeyEvents = true;

    override render(): string {
        return markup;
    }

    override init(): void {
        attachResizeHandle(this, '.extend', {
            columns: COLUMNS,
            rows: ROWS,
            // The handle reads the size from the frame's record, the same place `applySize` writes
            // to, so each drag starts from the size now in force.
            getSize: () => ({ columns: this.frame.record.width, rows: this.frame.record.height }),
            apply: ({ columns, rows }) => this.applySize(columns, rows),
        });
        // The listener sits on the list and not on the rows, because `updateChat` replaces all
        // rows on every change. A click on the empty part of the list finds no `data-name` and
        // opens no menu.
        this.query('.members').addEventListener('contextmenu', (event) => {
            event.preventDefault();
            const name = (event.target as HTMLElement).dataset.name;
            if (name !== undefined) this.openMemberMenu(name, event);
        });
        chatRoom.onChange(() => this.followRoom());
        // Every way of hiding the window ends here, so leaving the room needs no separate call.
        // The messages and the unsent text are cleared too, or they would show up in the next
        // room.
        this.onHidden(() => {
            companyRequests.chatRoom.exitRoom();
            this.query('.messages').replaceChildren();
            this.field.value = '';
        });
    }

    override onAppend(): void {
        // The size in the record has to be turned into styles again when the window enters the
        // page, and this also brings an out-of-range record back within the limits.
        this.applySize(this.frame.record.width, this.frame.record.height);
        this.field.focus({ preventScroll: true });
        this.updateChat();
    }

    override onRemove(): void {
        // The dialog in edit mode changes this room, so it closes along with it. A dialog that is
        // open to create a new room stays.
        if (ChatRoomCreate.editMode) ChatRoomCreate.hide();
    }

    /**
     * Escape only takes the focus out of the text field. It does not hide the window, which would
     * leave the room.
     */
    override onKeyDown(event: KeyboardEvent): boolean {
        const enter = () => this.submitMessage();
        // Enter in another window's field must not send the text that waits here.
        const otherwise = this.field.value && !isTyping() ? { enter } : {};
        return routeFormKey(this, event, { enter, escape: () => this.field.blur() }, otherwise);
    }

    /** Shows the title, the count and the members, the owner first. */
    updateChat(): void {
        const { members, owner } = chatRoom.facts;
        this.query('.titlebar .text').textContent = chatRoom.facts.title;
        this.query('.count').textContent = `(${chatRoom.facts.count}/${chatRoom.facts.limit})`;
        // With members A, B, C and owner B the order becomes B, A, C. An owner who is not among
        // the members gets no row, and the others keep their order.
        const names = [...(members.includes(owner) ? [owner] : []), ...members.filter((name) => name !== owner)];
        const lines = names.map((name) => {
            const line = createLine(name === owner ? 'owner member' : 'member', name);
            // `openMemberMenu` gets its name from this attribute, so a row without it would have
            // no menu.
            line.dataset.name = name;
            return line;
        });
        this.query('.members').replaceChildren(...lines);
    }

    message(text: string, kind?: 'join' | 'leave'): true {
        const pane = this.query('.messages');
        // A line without a kind counts as the player's own when it begins with the player's name
        // and " : ". For a player called Ann, "Ann : hi" gets the class `self` and "Bob : hi" gets
        // none.
        pane.append(createLine(kind ?? (text.startsWith(`${getOwnName()} : `) ? 'self' : ''), text));
        // Scrolls to the end after the line is added, since the height before that would leave the
        // new line out of view.
        pane.scrollTop = pane.scrollHeight;
        return true;
    }

    openRoomSettings(): void {
        // Edit mode must be set before the dialog is submitted, because it decides between
        // changing and creating a room. Hiding the dialog clears it, so it is set anew on each
        // opening.
        ChatRoomCreate.editMode = true;
        const { title, limit, type, password } = chatRoom.facts;
        // `prefill` empties the password field, so the present password of a private room is
        // handed over separately. For other types there is none to keep.
        ChatRoomCreate.keptPassword = type === PRIVATE ? password : '';
        ChatRoomCreate.prefill(title, limit, type);
        ChatRoomCreate.show();
    }

    private get field(): HTMLInputElement {
        return this.query<HTMLInputElement>('.sendmsg');
    }

    private followRoom(): void {
        this.updateChat();
        if (!chatRoom.isEntered) this.hide();
    }

    private submitMessage(): void {
        // The text is read before the field is cleared. While the connection is being restored the
        // field keeps its text, so the player does not have to type it again.
        const text = this.field.value;
        if (!NetworkManager.isRestoring) this.field.value = '';
        // The slash is cut off, so "/sit" reaches the commands as "sit". Empty text sends nothing.
        if (text.startsWith('/')) SlashCommands.processCommand(text.slice(1));
        else if (text) ChatBox.onRequestTalk('', text, 0);
    }

    private applySize(columns: number, rows: number): void {
        const { record } = this.frame;
        // The clamped values are written back to the record. A request for 20 columns and 2 rows
        // becomes 14 and 3, which gives a width of 55 + 14 * 32 = 503 pixels and parts 96 pixels
        // high.
        record.width = clampTo(columns, COLUMNS);
        record.height = clampTo(rows, ROWS);
        this.ui?.css({ width: BORDERS_PX + record.width * CELL_PX });
        for (const part of this.queryAll('.resize')) part.style.height = `${record.height * CELL_PX}px`;
    }

    private openMemberMenu(name: string, event: MouseEvent): void {
        const isOwner = getOwnName() === chatRoom.facts.owner;
        const isOther = getOwnName() !== name;
        const entry = (key: keyof typeof MENU, action: () => void): MenuEntry => {
            const [id, fallback] = MENU[key];
            return [fillPlaceholders(getMessage(id, fallback), name), action];
        };
        const settings = entry('settings', () => this.openRoomSettings());
        // A condition that fails puts `false` in the place of its entry. The owner sees the
        // settings first on the own row, and last on the rows of others, after the actions on that
        // member.
        showMenu(event, [
            isOwner && !isOther && settings,
            isOwner && isOther && entry('kick', () => companyRequests.chatRoom.requestExpelMember(name)),
            isOwner && isOther && entry('handOver', () => companyRequests.chatRoom.requestRoleChange(OWNER_ROLE, name)),
            entry('inspect', () => viewEquipment(name)),
            isOther && !friends.has(name) && entry('befriend', () => companyRequests.friends.add(name)),
            isOwner && isOther && settings,
        ]);
    }
}

/** The chat room that the player is in. Removing the window leaves the room. */
export const ChatRoom = UIManager.addComponent(new ChatRoomWindow('ChatRoom', styles, { sheet: phoneStyles }));
