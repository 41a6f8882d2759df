import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { addPopupOverlay, UIManager } from '../../../ui/window/UIManager';
import { placeOnScreen } from '../loginScreen';
import styles from './PincodeWindow.css?raw';
import markup from './PincodeWindow.html?raw';
import phoneStyles from './PincodeWindow.phone.css?raw';
import { advanceSeed, createDigitMap, type DigitMap, encryptPincode, hasPinLength } from './pinCipher';

const WIDTH = 576;
const HEIGHT = 358;
const COLUMNS = 3;

const FIELD = { CURRENT: 0, NEW: 1, CONFIRMATION: 2 } as const;
/** The steps of changing the PIN, named by what the player has to enter. */
const STEP = { START: 0, CURRENT: 1, NEW: 2, CONFIRMATION: 3 } as const;
const MESSAGE = { LEAVE: 17, INVALID: 1887 } as const;

const logUnset = (name: string) => console.log(`ERROR: PincodeWindow.${name}() not defined.`);

/** A keypad for the PIN. Its digits change places, so that neither keys nor the places of presses reveal the PIN. */
class PincodeKeypad extends GUIComponent {
    onPincodeCheckRequest: (pin: string) => void = () => logUnset('onPincodeCheckRequest');
    onPincodeReset: (oldPin: string, newPin: string) => void = () => logUnset('onPincodeReset');
    onUserPincodeResetReq: () => void = () => logUnset('onUserPincodeResetReq');
    onExitRequest: () => void = () => {
        console.log('WARNING: PincodeWindow.onExitRequest() not defined.');
        this.resetUI();
    };

    private readonly request = new AwaitedAnswer(() => this.queryAll('.ok'));
    /** The digits typed so far, by field. */
    private pins = ['', '', ''];
    private field: number = FIELD.CURRENT;
    private step: number = STEP.START;
    /** Who asked for a change of the PIN. During a change, OK goes one step further; otherwise it submits the PIN. */
    private changedBy: 'player' | 'server' | undefined;
    private keypad: DigitMap | undefined;
    /** Whether the account has a PIN that could be changed. */
    hasPin = true;
    private layoutSeed: number | undefined;
    /** The keypad's cell for each digit, counted by rows. */
    private cells = [9, 0, 1, 2, 3, 4, 5, 6, 7, 8];

    override render(): string {
        return markup;
    }

    override init(): void {
        this.draggable('.titlebar');
        const onClick = (selector: string, action: () => void) =>
            this.query(selector).addEventListener('click', action);
        for (let digit = 0; digit <= 9; digit++) onClick(`[data-digit="${digit}"]`, () => this.type(digit));
        // The buttons "ok" and "next" lie in the same place, so a double click on one could also press the other.
        onSinglePress(this.query('.ok'), () => (this.changedBy ? this.change(this.changedBy) : this.submit()));
        onSinglePress(this.query('.next'), () => this.change(this.changedBy ?? 'player'));
        onClick('.change', () => this.userChangePin());
        onClick('.cancel', () => this.askToLeave());
        onClick('.reset', () => {
            this.shuffle();
            this.clearPin();
        });
        for (const button of this.queryAll('.base, .ok, .cancel')) {
            button.addEventListener('mousedown', (event) => event.stopPropagation());
        }
        if (this.keypad) this.arrange(this.keypad);
        placeOnScreen(this, WIDTH, HEIGHT);
        this.draw();
    }

    override onAppend(): void {
        const overlay = addPopupOverlay();
        this.whileShown.add(() => overlay.remove());
    }

    override onRemove(): void {
        this.request.settle();
    }

    setUserSeed(seed: number): void {
        this.layoutSeed = seed >>> 0;
        this.keypad = createDigitMap(this.layoutSeed);
    }

    selectInput(index: number): void {
        this.field = index === FIELD.NEW || index === FIELD.CONFIRMATION ? index : FIELD.CURRENT;
        this.draw();
    }

    clearPin(): void {
        this.pins[this.field] = '';
        this.draw();
    }

    resetPins(): void {
        this.pins = ['', '', ''];
        this.draw();
    }

    /** Resets the window to its first state. Only the digits stay in their places. */
    resetUI(): void {
        this.step = STEP.START;
        this.field = FIELD.CURRENT;
        this.changedBy = this.keypad = this.layoutSeed = undefined;
        placeOnScreen(this, WIDTH, HEIGHT);
        this.resetPins();
    }

    userChangePin(): void {
        this.change('player');
    }

    /** Ends a change of the PIN. The server then asks for the PIN itself. */
    endChange(): void {
        this.step = STEP.START;
        this.changedBy = undefined;
        this.selectInput(FIELD.CURRENT);
    }

    /** Begins the change that the server demands. */
    onParentPincodeResetReq(): void {
        this.step = STEP.START;
        this.change('server');
    }

    private type(digit: number): void {
        this.pins[this.field] += digit;
        this.draw();
    }

    private submit(): void {
        const { keypad } = this;
        const [current, next] = this.pins.map((pin) => (keypad && pin ? encryptPincode(pin, keypad) : pin));
        const isChange = this.field === FIELD.CONFIRMATION;
        const send = () => (isChange ? this.onPincodeReset(current, next) : this.onPincodeCheckRequest(current));
        if (!this.request.ask(send)) return;
        // After a refused change, the player begins again with the old PIN.
        if (isChange) this.goTo(STEP.CURRENT, FIELD.CURRENT);
        this.resetPins();
    }

    /** Goes one step further in a change of the PIN, if the player has entered what the present step needs. */
    private change(by: 'player' | 'server'): void {
        const [current, next, confirmation] = this.pins;
        const isNewValid = hasPinLength(next) && next !== current;
        if (this.step === STEP.START) {
            this.changedBy = by;
            this.goTo(STEP.CURRENT, FIELD.CURRENT);
            this.resetPins();
            if (by === 'player') this.onUserPincodeResetReq();
        } else if (this.step === STEP.CURRENT && hasPinLength(current)) {
            this.goTo(STEP.NEW, FIELD.NEW);
        } else if (this.step === STEP.NEW && isNewValid) {
            this.goTo(STEP.CONFIRMATION, FIELD.CONFIRMATION);
        } else if (this.step === STEP.CONFIRMATION && isNewValid && confirmation === next) {
            this.submit();
        } else {
            UIManager.showMessageBox(getMessage(MESSAGE.INVALID), 'ok', undefined, false, this);
            if (this.step !== STEP.CONFIRMATION && !hasPinLength(this.pins[this.field])) this.clearPin();
        }
    }

    private goTo(step: number, field: number): void {
        this.step = step;
        this.shuffle();
        this.selectInput(field);
    }

    private askToLeave(): void {
        const leave = () => {
            this.resetPins();
            this.onExitRequest();
        };
        UIManager.showPromptBox(getMessage(MESSAGE.LEAVE), 'ok', 'cancel', leave, undefined, this);
    }

    private shuffle(): void {
        if (this.layoutSeed === undefined) return;
        this.layoutSeed = advanceSeed(this.layoutSeed);
        this.arrange(createDigitMap(this.layoutSeed));
    }

    /** Moves the digits to new places. Each button keeps its digit. */
    private arrange(map: DigitMap): void {
        this.cells = this.cells.map((_, digit) => this.cells[map.indexOf(digit)]);
    }

    private draw(): void {
        if (!this.ui) return;
        this.queryAll<HTMLInputElement>('input').forEach((input, field) => {
            input.value = '*'.repeat(this.pins[field].length);
            input.classList.toggle('selected', field === this.field);
        });
        for (const { dataset, style } of this.queryAll('.digit')) {
            const cell = this.cells[Number(dataset.digit)];
            style.gridArea = `${Math.floor(cell / COLUMNS) + 1} / ${(cell % COLUMNS) + 1}`;
        }
        const hasNext = this.step === STEP.CURRENT || this.step === STEP.NEW;
        this.query('.ok').hidden = hasNext;
        this.query('.next').hidden = !hasNext;
        this.query('.change').toggleAttribute('disabled', this.changedBy !== undefined || !this.hasPin);
    }
}

export const PincodeWindow = UIManager.addComponent(new PincodeKeypad('PincodeWindow', styles, { sheet: phoneStyles }));
