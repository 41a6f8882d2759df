import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { groupThousands, readWholeNumber } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import { character } from '../../../player/status/character';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { consumeKey, isEscape } from '../../../ui/kit/keys';
import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './Bank.css?raw';
import markup from './Bank.html?raw';
import phoneStyles from './Bank.phone.css?raw';
import { type BankRefusal, findDeposit, findWithdrawal, MAX_WORD } from './bankAmounts';

const { CZ } = PACKET;

const describeButton = ({ dataset: { label, add = '' } }: HTMLElement): string =>
    label ? getMessage(Number(label)) : `+ ${groupThousands(add)}`;

class BankWindow extends GUIComponent {
    override captureKeyEvents = true;
    readonly frame = new Frame(this, {
        defaults: { x: 230, y: 295 },
        version: 2,
        handle: 'body',
        open: () => sendRequest(CZ.REQ_BANK_OPEN, { AID: Session.AID }),
        close: () => sendRequest(CZ.REQ_BANK_CLOSE, { AID: Session.AID }),
    });
    private readonly label = new HoverLabel(this);
    private balance = 0;
    private readonly request = new AwaitedAnswer(() => this.queryAll('.deposit, .withdraw'));

    private get field(): HTMLInputElement {
        return this.query<HTMLInputElement>('.amount');
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        spans.stay.onEnd(() => {
            this.updateBankDisplay(0, 0);
            this.clearInput();
        });
        character.onChange(({ zeny }) => zeny !== undefined && this.updateBankDisplay(this.balance, zeny));
        const onClick = (selector: string, action: (button: HTMLElement) => void) => {
            for (const button of this.queryAll(selector)) button.addEventListener('click', () => action(button));
        };
        const typed = () => readWholeNumber(this.field.value) ?? 0;
        onClick('.amount', () => this.field.select());
        onClick('.max', () => this.fill(MAX_WORD));
        onClick('[data-add]', ({ dataset }) => this.fill(typed() + Number(dataset.add)));
        onClick('[data-step]', ({ dataset }) => this.fill(Math.max(typed() + Number(dataset.step), 0)));
        // The second tap of a double tap is ignored: after a quick answer, the field is empty again, and the tap would
        // only report a missing amount.
        onSinglePress(this.query('.deposit'), () => this.transfer(findDeposit, CZ.REQ_BANKING_DEPOSIT));
        onSinglePress(this.query('.withdraw'), () => this.transfer(findWithdrawal, CZ.REQ_BANKING_WITHDRAW));
        this.label.attach(this.query('#Bank'), 'ui-button', describeButton, { dx: 0, dy: -24 });
        // After a tap, no pointer leaves the button, so its label would stay over the new amounts.
        onClick('ui-button', () => this.label.hide());
    }

    override onAppend(): void {
        this.clearInput();
        this.focusInput();
    }

    override onRemove(): void {
        this.clearError();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (isEscape(event)) {
            this.frame.close();
            return consumeKey(event);
        }
        if (this.isEditableFocused()) event.stopImmediatePropagation();
        return true;
    }

    /** Asks the server to open or close the bank. The window follows the server's answer. */
    toggle(): void {
        this.frame.toggle();
    }

    updateBankDisplay(balance: number, onHand: number): void {
        this.balance = balance;
        this.query('.inbank').textContent = `${balance.toLocaleString()}z`;
        this.query('.onhand').textContent = `${onHand.toLocaleString()}z`;
    }

    /**
     * Ends the wait for the server. The field is left alone, because the player may already be typing the next amount.
     */
    settleRequest(): void {
        this.request.settle();
    }

    /** Tells why the bank moves no money, in the window and in the chat. */
    refuse({ line, chat }: BankRefusal): void {
        this.query('.error').textContent = getMessage(line);
        addChatMessage(chat, ChatType.ERROR | ChatType.TOLD);
    }

    clearError(): void {
        this.query('.error').textContent = '';
    }

    clearInput(): void {
        this.field.value = '';
    }

    /**
     * Puts the keyboard into the field. While it opens, the window may stand outside the screen, and the browser must
     * not scroll the game there.
     */
    focusInput(): void {
        this.field.focus({ preventScroll: true });
    }

    private fill(amount: number | typeof MAX_WORD): void {
        this.field.value = String(amount);
        this.field.select();
    }

    private transfer(findAmount: typeof findDeposit, request: typeof CZ.REQ_BANKING_DEPOSIT): void {
        if (this.request.isWaiting) return;
        const money = findAmount(this.field.value, this.balance, character.figures.zeny);
        this.clearInput();
        if (typeof money === 'number') {
            this.request.ask(() => sendRequest(request, { AID: Session.AID, money }));
            return;
        }
        this.refuse(money);
    }
}

/** The window in which zeny is moved between the character and the account's bank. */
export const Bank = UIManager.addComponent(new BankWindow('Bank', styles, { sheet: phoneStyles }));
