/*
 * Shows the lines of one whisper partner and hands what the player types to the send function from
 * the constructor. The window adds no line of its own when it sends: lines come in through
 * addLine, from its owner. The text field exists only after init, so the methods that use it allow
 * for its absence. Hiding the window is how it closes, by button or Escape, and the owner then
 * takes it out and keeps its draft.
 */
import { KeyState } from '../../../core/input/KeyState';
import { NetworkManager } from '../../../network/NetworkManager';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { createButton } from '../../../ui/kit/createElement';
import { consumeKey } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { messageToHTML } from '../chatMarkup';
import { InputHistory } from '../InputHistory';
import { MessageField } from '../MessageField';
import { openItemLinks } from '../openItemLinks';
import styles from './WhisperBox.css?raw';
import markup from './WhisperBox.html?raw';
import phoneStyles from './WhisperBox.phone.css?raw';

const MAX_LINES = 100;
/** A list that is scrolled up no further than this still follows its new lines. */
const AT_END_PX = 10;
const WIDTH = { min: 150, max: Number.POSITIVE_INFINITY, step: 1 };
const HEIGHT = { ...WIDTH, min: 100 };

/** A private chat with one partner. */
export class WhisperWindow extends GUIComponent {
    override captureKeyEvents = true;
    override staysAtWarp = true;
    readonly nickname: string;
    readonly history = new InputHistory();
    private readonly send: (text: string) => void;
    private message: MessageField | undefined;

    /**
     * The partner's name is part of the component's name, so that several windows can be
     * registered at once.
     */
    constructor(nickname: string, send: (text: string) => void) {
        super(`WhisperBox:${nickname}`, styles, { sheet: phoneStyles });
        this.nickname = nickname;
        this.send = send;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        this.message = new MessageField(this.query('.message'));
        this.draggable('.whisper-header').draggable('.whisper-footer');
        // A press on the button must not bubble up to a part that drags the window.
        this.query('.close').addEventListener('mousedown', (event) => event.stopPropagation());
        this.query('.close').addEventListener('click', () => this.hide());
        openItemLinks(this.query('.content'));
        attachResizeHandle(this, '.resizer', {
            columns: WIDTH,
            rows: HEIGHT,
            getSize: () => ({ columns: this._host?.offsetWidth, rows: this._host?.offsetHeight }),
            apply: ({ columns, rows }) => {
                this.ui?.css({ width: columns, height: rows });
                this.scrollToEnd();
            },
        });
    }

    override initOnPhone(): void {
        const send = createButton('Send', () => this.submit(), { className: 'send', data: { noDrag: '' } });
        // Keeps the focus in the text field, so that the phone's keyboard stays up.
        send.addEventListener('mousedown', (event) => event.preventDefault());
        this.query('.message').after(send);
    }

    focusField(): void {
        this.message?.focus();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        const { message } = this;
        // Keys are handled only while the player types here; otherwise they pass on untouched.
        if (!message || !this.isEditableFocused()) return true;
        switch (event.keyCode) {
            case KeyState.ESCAPE:
                this.hide();
                return consumeKey(event);
            case KeyState.ENTER:
                this.submit();
                return consumeKey(event);
            case KeyState.UP:
            case KeyState.DOWN:
                message.text = event.keyCode === KeyState.UP ? this.history.previous() : this.history.next();
                message.moveCaretToEnd();
                return consumeKey(event);
            default:
                // Keeps a typed letter from the key listeners that come later, while the browser
                // still writes it into the field.
                event.stopImmediatePropagation();
                return true;
        }
    }

    /** What the player has typed and not sent. */
    get draft(): string {
        return this.message?.text ?? '';
    }

    /**
     * A draft is put back before the window is first shown, so prepare has to come first: without
     * it there may be no field to take the text.
     */
    set draft(text: string) {
        this.prepare();
        if (this.message) this.message.text = text;
    }

    addLine(text: string, color: string): void {
        const pane = this.query('.content');
        // Measured before the line is added, since its height would count as distance from the
        // end. With a height of 300, a view of 100 and scrollTop at 195, 105 <= 110 holds and the
        // list follows.
        const wasAtEnd = pane.scrollHeight - pane.scrollTop <= pane.clientHeight + AT_END_PX;
        const line = document.createElement('div');
        line.style.color = color;
        // The text becomes HTML here, so it must pass through messageToHTML and never be assigned
        // directly.
        line.innerHTML = messageToHTML(text);
        pane.append(line);
        while (pane.childElementCount > MAX_LINES) pane.firstElementChild?.remove();
        if (wasAtEnd) this.scrollToEnd();
    }

    private scrollToEnd(): void {
        const pane = this.query('.content');
        pane.scrollTop = pane.scrollHeight;
    }

    private submit(): void {
        const { message } = this;
        // A line of nothing but spaces is neither sent nor put into the history.
        const text = message?.text.trim();
        if (!message || !text) return;
        this.history.push(text);
        this.send(text);
        // While the connection is being restored the text stays, so that the player can send it
        // again. The history has it already.
        if (!NetworkManager.isRestoring) message.text = '';
    }
}
