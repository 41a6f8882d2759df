/*
 * Collects the title, limit, type and password of a chat room and sends them as a request to
 * create a room or to change the present one. `editMode` chooses between the two; the chat room
 * window sets it, together with `keptPassword` and the prefilled fields, before it shows the
 * dialog. On submit the form is copied into the instance's own fields first, so the values outlive
 * the form reset that `hide` does. A missing title, or a missing password that cannot be filled
 * in, leaves the dialog open and shows a message box.
 */
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import { chatRoom } from '../../../player/company/chatRoom';
import { companyRequests } from '../../../player/company/companyRequests';
import { beginWriting } from '../../../ui/kit/beginWriting';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { standAt } from '../../../ui/window/holdPlace';
import { addPopupOverlay, UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { routeFormKey } from '../routeFormKey';
import styles from './ChatRoomCreate.css?raw';
import markup from './ChatRoomCreate.html?raw';
import phoneStyles from './ChatRoomCreate.phone.css?raw';

const DEFAULT_LIMIT = 20;
const PUBLIC = 1;
const NO_TITLE_MESSAGE = 13;
const MESSAGE_BOX_HEIGHT = 120;

class ChatRoomCreateWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 480, y: 200, show: false } });
    override captureKeyEvents = true;

    // The title and limit of the last request. The server's answer does not repeat them.
    title = '';
    /**
     * The fields from here to `password` hold what was last submitted, not what is being typed.
     * They are overwritten even by a submit that ends in a complaint.
     */
    limit = DEFAULT_LIMIT;
    type = PUBLIC;
    password = '';
    /** The password of the private room that is being changed. An empty field keeps it. Undefined if it isn't known. */
    keptPassword: string | undefined = '';
    /** Whether the next submit changes the player's room instead of creating one. */
    editMode = false;

    override render(): string {
        return markup;
    }

    override init(): void {
        // Without this the browser would handle Enter in the form as a real form submission and
        // load a page. Sending goes through `submitRoom` alone.
        this.query('.setup').addEventListener('submit', (event) => event.preventDefault());
        this.query('.ok').addEventListener('click', () => this.submitRoom());
        // The end of the stay wipes the remembered room, password included, so nothing of it
        // carries over to the next one.
        spans.stay.onEnd(() => {
            this.hide();
            Object.assign(this, { title: '', limit: DEFAULT_LIMIT, type: PUBLIC, password: '' });
        });
    }

    override onRemove(): void {
        this.editMode = false;
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        const close = () => this.hide();
        // The second set of keys holds Escape alone, so Enter can submit only through the first.
        return routeFormKey(this, event, { enter: () => this.submitRoom(), escape: close }, { escape: close });
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'TOGGLE') this.toggle();
    }

    override show(): void {
        super.show();
        // Focus comes after showing, because an element that is not displayed cannot take it.
        this.field('title').focus({ preventScroll: true });
    }

    override hide(): void {
        super.hide();
        // The option added by `prefill` has to be removed by hand: a form reset restores the
        // selected value but leaves added options in the list.
        this.query('.setup').querySelector('option.extra')?.remove();
        this.query<HTMLFormElement>('.setup').reset();
        this.editMode = false;
    }

    /** Shows or hides the dialog. Unlike `hide`, it keeps the typed texts. */
    toggle(): void {
        if (!this.isShown) {
            super.show();
            // A hidden dialog is shown. A shown one is hidden only when `raise` returns false;
            // otherwise the call ends with raising it. Both paths use the base class's methods,
            // which skip the form reset in this class's `hide`.
            beginWriting(this, this.field('title'));
        } else if (!this.frame.raise()) super.hide();
    }

    prefill(title = '', limit = DEFAULT_LIMIT, type = PUBLIC): void {
        const limits = this.query<HTMLSelectElement>('[name="limit"]');
        // A limit of 0 counts as not given and becomes 20.
        const wanted = String(limit || DEFAULT_LIMIT);
        // The option left by an earlier prefill goes first, so at most one extra option is in the
        // list.
        limits.querySelector('.extra')?.remove();
        // A room that was made with another client may have a limit that is not in the list, so it is added.
        if (![...limits.options].some(({ value }) => value === wanted)) {
            limits.add(Object.assign(new Option(wanted), { className: 'extra' }));
        }
        // This must follow the adding of the option, since a select shows no choice when it is set
        // to a value that none of its options has.
        limits.value = wanted;
        this.field('title').value = title;
        this.field('password').value = '';
        for (const choice of this.queryAll<HTMLInputElement>(`[name="public"][value="${type}"]`)) choice.checked = true;
    }

    submitRoom(): void {
        this.title = this.field('title').value;
        this.limit = Number(this.field('limit').value);
        this.type = Number(this.query<HTMLInputElement>('[name="public"]:checked').value);
        const isPrivate = this.type !== PUBLIC;
        // `kept` has three meanings. It is an empty string when no old password applies, the old
        // password when a private room is edited, and undefined when that password is not known.
        const kept = isPrivate && this.editMode ? this.keptPassword : '';
        // A typed password wins over the kept one. Editing a private room with the kept password
        // "abc" and an empty field sends "abc"; typing "xyz" sends "xyz".
        this.password = this.field('password').value || (kept ?? '');
        if (!this.title) {
            this.complain(getMessage(NO_TITLE_MESSAGE));
            return;
        }
        // Reached only while editing a private room whose password is unknown. Sending an empty
        // password here would replace one that the player never saw, so the player is asked for
        // it.
        if (!this.password && kept === undefined) {
            this.complain('Type the password of the room, or a new one.');
            return;
        }
        const { title, limit, type, password } = this;
        if (this.editMode) {
            // The password is stored in the shared room state before the request goes out, so that
            // the next opening of the settings can keep it.
            chatRoom.learn({ password });
            companyRequests.chatRoom.changeChatRoom(title, limit, type, password);
        } else {
            companyRequests.chatRoom.createChatRoom({ title, limit, type, password }, this.queryAll('.ok'));
        }
        // Hiding comes last, because it resets the form and turns edit mode off, and the branch
        // above depends on that mode.
        this.hide();
    }

    private field(name: string): HTMLInputElement {
        return this.query<HTMLInputElement>(`[name="${name}"]`);
    }

    private complain(text: string): void {
        const overlay = addPopupOverlay();
        const box = UIManager.showMessageBox(text, 'ok', undefined, true, this);
        // The overlay lives exactly as long as the box. Tying its removal to the hiding covers
        // every way of closing the box.
        box.onHidden(() => overlay.remove());
        // The position is given as a function, so it is measured from the dialog's actual place. A
        // dialog whose top is at 200 puts the box at 80, with the left edges aligned.
        standAt(box, () => {
            const { left, top } = this.query('#ChatRoomCreate').getBoundingClientRect();
            return { left, top: top - MESSAGE_BOX_HEIGHT };
        });
    }
}

/** The dialog that opens a chat room, or changes the one that the player owns. */
export const ChatRoomCreate = UIManager.addComponent(
    new ChatRoomCreateWindow('ChatRoomCreate', styles, { sheet: phoneStyles }),
);
