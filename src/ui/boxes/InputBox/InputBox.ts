import { KeyState } from '../../../core/input/KeyState';
import { spans } from '../../../core/state/spans';
import { readWholeNumber } from '../../../core/text/formatText';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { isEscape, isTyping } from '../../kit/keys';
import { onSinglePress } from '../../kit/onSinglePress';
import { GUIComponent } from '../../window/GUIComponent';
import type { PlaceRule } from '../../window/holdPlace';
import { keepAbove, Layer } from '../../window/layers';
import { UIManager } from '../../window/UIManager';
import { MouseMode } from '../../window/windowTypes';
import styles from './InputBox.css?raw';
import markup from './InputBox.html?raw';
import phoneStyles from './InputBox.phone.css?raw';

const INT32_MIN = -(2 ** 31);
const INT32_MAX = 2 ** 31 - 1;

interface InputMode {
    readonly isNumber: boolean;
    readonly kind: 'text' | 'password';
    prompt(itemId: number): string;
}

const MODES = {
    number: { isNumber: true, kind: 'text', prompt: () => getMessage(1259, 'Input Number') },
    price: { isNumber: true, kind: 'text', prompt: () => 'Input Price' },
    text: { isNumber: false, kind: 'text', prompt: () => '' },
    shopname: { isNumber: false, kind: 'text', prompt: () => 'Input your Shop Name' },
    pass: { isNumber: false, kind: 'password', prompt: () => '' },
    mail: { isNumber: false, kind: 'password', prompt: () => getMessage(300, 'Enter the mail password') },
    birthdate: { isNumber: false, kind: 'text', prompt: () => getMessage(1815, 'Enter your birth date') },
    item: {
        isNumber: true,
        kind: 'text',
        prompt: (itemId) => getItemInfo(itemId).identifiedDisplayName ?? '',
    },
} as const satisfies Record<string, InputMode>;

export type InputType = keyof typeof MODES;

/**
 * Reads a whole number. An empty field means 0, and a number that is too large for the game becomes the largest one.
 */
function toInteger(text: string): number | undefined {
    const value = text.trim() === '' ? 0 : readWholeNumber(text);
    return value && Math.min(Math.max(value, INT32_MIN), INT32_MAX);
}

class InputBoxWindow extends GUIComponent {
    override mouseMode = MouseMode.FREEZE;
    override captureKeyEvents = true;
    /** Whether the box stays open after a click beside it or an empty value. */
    isPersistent = false;
    /** The window that asks the question. It stays in sight beside the box. */
    questioner: GUIComponent | undefined;
    override placeRule: PlaceRule = {
        at: ({ width, height }) => ({ top: (height - 120) / 1.5 - 49, left: (width - 280) / 2 + 1 }),
        partner: () => this.questioner,
        sides: ['above', 'below', 'right', 'left'],
    };
    private overlay: HTMLElement | undefined;

    /** Called with the entered value, which is a number for some types of the box. It normally hides the box. */
    onSubmitRequest(_value: string | number): void {}

    /** Called when the player closes the box without an answer. */
    onLeave(): void {}

    override render(): string {
        return markup;
    }

    override init(): void {
        this.draggable();
        // A double tap must not answer two questions: the next one may appear at once, in the same place.
        onSinglePress(this.query('ui-button'), () => this.submitInputBox());
        this.getInput().dataset.noDrag = '';
        // Dragging the box must not take the keyboard away from the field.
        this.query('#inputbox').addEventListener('mousedown', (event) => {
            if (event.target !== this.getInput()) event.preventDefault();
        });
        const overlay = document.createElement('div');
        overlay.className = 'win_popup_overlay';
        overlay.style.zIndex = String(Layer.CATCH);
        // The second of two quick presses on the button that asks must not close the box at once.
        onSinglePress(overlay, () => this.leave());
        this.overlay = overlay;
    }

    override onAppend(): void {
        if (this._host) keepAbove(this._host);
        this.getInput().focus({ preventScroll: true });
        this.getInput().select();
    }

    override onRemove(): void {
        this.getInput().value = '';
        delete this.getInput().dataset.maxBytes;
        this.query('.text').textContent = '';
        this.overlay?.remove();
        this.onLeave = () => {};
    }

    override onKeyDown(event: KeyboardEvent): unknown {
        if (event.keyCode === KeyState.ENTER) {
            event.stopImmediatePropagation();
            this.submitInputBox();
            return false;
        }
        if (isEscape(event) && !this.isPersistent) {
            event.stopImmediatePropagation();
            this.leave();
            return false;
        }
        // A right click beside the box has taken the keyboard from the field, but what is typed is still the answer.
        if (event.key.length === 1 && !isTyping()) this.getInput().focus({ preventScroll: true });
        // Typed letters must not trigger the game's shortcuts.
        if (this.isEditableFocused()) event.stopImmediatePropagation();
        return true;
    }

    /** Sets the kind of value that the open box asks for. */
    setType(type: InputType, isPersistent = false, defaultValue?: string | number, itemId = 0): void {
        const { isNumber, kind, prompt } = MODES[type];
        this.isPersistent = isPersistent;
        if (!isPersistent && this.overlay) document.body.append(this.overlay);
        this.query('#inputbox').classList.toggle('number', isNumber);
        this.query('.text').textContent = prompt(itemId);
        const input = this.getInput();
        input.type = kind;
        input.inputMode = isNumber || type === 'birthdate' ? 'numeric' : '';
        const value = defaultValue ?? (isNumber ? 0 : undefined);
        if (value !== undefined) input.value = String(value);
        input.focus({ preventScroll: true });
        input.select();
    }

    private leave(): void {
        const { onLeave } = this;
        this.hide();
        onLeave();
    }

    private submitInputBox(): void {
        const { value } = this.getInput();
        if (this.isPersistent && value === '') return;
        const answer = this.query('#inputbox').classList.contains('number') ? toInteger(value) : value;
        if (answer === undefined)
            UIManager.showMessageBox(`"${value}" is not a whole number.`, 'ok', undefined, true, this);
        else this.onSubmitRequest(answer);
    }

    private getInput(): HTMLInputElement {
        return this.query<HTMLInputElement>('input');
    }
}

/** The box that asks the player for one value. To use it, show it, call `setType`, then set `onSubmitRequest`. */
export const InputBox = UIManager.addComponent(
    new InputBoxWindow('InputBox', styles, { sheet: phoneStyles, form: 'own' }),
);
spans.map.onEnd(() => InputBox.hide());
