import { spans } from '../../core/state/spans';
import { groupThousands } from '../../core/text/formatText';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { AwaitedAnswer } from '../../network/AwaitedAnswer';
import { ItemList } from '../../player/belongings/ItemList';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { emptyAfterStay } from '../../ui/kit/emptyAfterStay';
import { Frame } from '../../ui/kit/Frame';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import styles from './classicMail.css?raw';
import phoneStyles from './classicMail.phone.css?raw';
import { Mail } from './Mail/Mail';
import {
    CLASSIC_DEFAULTS,
    createAttachmentView,
    placeBeside,
    renderClassicButton,
    renderClassicTitleBar,
    wireClicks,
} from './mailParts';
import sharedStyles from './mailWindows.css?raw';

const NOT_EMPTY_MESSAGE = 1105;
/** The text that a server sends in place of an empty one. */
const NO_TEXT = '(no message)';

interface OpenedMail extends Omit<ItemEntry, 'index' | 'type'> {
    readonly MailID: number;
    readonly Header: string;
    readonly FromName: string;
    readonly Money: number;
    readonly count: number;
    /** The type of the attached item. */
    readonly Type: number;
    readonly msg: string;
}

const renderLetter = () => `
    <div class="ui-window" data-background="basic_interface/maillist3_bg.bmp">
        ${renderClassicTitleBar('Read Mail', 1027)}
        <div class="line"><b class="header grow"></b></div>
        <div class="line"><span class="sender grow"></span></div>
        <div class="letter ui-scroll"></div>
        <div class="line carried">
            <input class="zeny" type="text" maxlength="9" tabindex="-1" aria-label="Zeny" readonly>
            <div class="attachments"></div>
        </div>
        <div class="line actions">
            ${renderClassicButton('return', 'return', 'Return')}
            ${renderClassicButton('reply', 'remail', 'Reply')}
            ${renderClassicButton('delete', 'del', 'Delete')}
        </div>
    </div>`;

class ReadMailWindow extends GUIComponent {
    override staysInPage = false;
    readonly frame = new Frame(this, {
        defaults: () => ({ ...CLASSIC_DEFAULTS, item_add_email: {} as Partial<OpenedMail> }),
        escape: true,
    });
    private readonly attached = new ItemList();
    private MailID = 0;
    private sender = '';
    /** The last request about this mail. A second one at the same time could be about a mail that has gone. */
    private readonly request = new AwaitedAnswer(() => this.queryAll('.carried, .return, .delete'));
    /** The number of requests for what a mail carries that the server has not answered. */
    private unansweredTakings = 0;
    private isReadAgain = false;

    private get isCarrying(): boolean {
        const { ITID, count, Money } = this.frame.record.item_add_email;
        return Boolean(ITID || count || Money);
    }

    override render(): string {
        return renderLetter();
    }

    override init(): void {
        emptyAfterStay(this, '.header, .sender, .letter');
        spans.stay.onEnd(() => {
            this.sender = '';
            this.unansweredTakings = 0;
            this.resetItemZeny();
        });
        createAttachmentView(this, this.attached).attach(this.query('.attachments'));
        wireClicks(this, {
            '.return': () => this.request.ask(() => Mail.returnMail(this.MailID, this.sender)),
            '.reply': () => this.reply(),
            '.delete': () => this.delete(),
            '.carried': () => this.isCarrying && this.request.ask(() => this.take()),
        });
    }

    override onAppend(): void {
        placeBeside(this, Mail, 0);
        this.show();
    }

    /** Ends the wait for an answer. False if the answer is about a mail that is no longer open. */
    settle(): boolean {
        return this.request.settle();
    }

    /**
     * Counts an answer to "Take". It doesn't name its mail, so it returns false if it may be about an earlier one.
     */
    settleTaking(): boolean {
        this.unansweredTakings = Math.max(this.unansweredTakings - 1, 0);
        return this.unansweredTakings === 0;
    }

    /** Closes the window if it still shows this mail. The player may have opened another one. */
    close(MailID: number): void {
        if (MailID !== this.MailID) return;
        this.request.settle();
        this.hide();
    }

    openEmail(mail: OpenedMail): void {
        const wasReadAgain = this.request.settle() && this.isReadAgain && mail.MailID === this.MailID;
        this.isReadAgain = false;
        // The player has closed the mail meanwhile.
        if (wasReadAgain && !this.isShown) return;
        this.hide();
        this.show();
        this.MailID = mail.MailID;
        this.sender = mail.FromName;
        this.query('.header').textContent = mail.Header;
        this.query('.sender').textContent = mail.FromName;
        this.query('.letter').textContent = mail.msg === NO_TEXT ? '' : mail.msg;
        this.showAttachment(mail.ITID || mail.Money ? mail : undefined);
    }

    /** Asks for the mail again, to learn what it still holds. */
    readAgain(): void {
        this.isReadAgain = this.request.ask(() => Mail.openMail(this.MailID));
    }

    resetItemZeny(): void {
        this.showAttachment(undefined);
    }

    private take(): void {
        this.unansweredTakings++;
        Mail.parseMailgetattach(this.MailID);
    }

    private delete(): void {
        if (this.isCarrying) addChatMessage(NOT_EMPTY_MESSAGE);
        else this.request.ask(() => Mail.deleteMail(this.MailID));
    }

    private showAttachment(mail: OpenedMail | undefined): void {
        this.attached.clear();
        if (mail?.ITID && mail.count > 0) this.attached.set({ ...mail, index: 0, type: mail.Type });
        this.query<HTMLInputElement>('.zeny').value = mail?.Money ? groupThousands(mail.Money) : '';
        this.query('.carried').classList.toggle('filled', mail !== undefined);
        this.frame.record.item_add_email = mail ?? {};
        this.frame.save();
    }

    /** Opens a letter to the sender, and brings it to the front. On a phone, this window would cover it. */
    private reply(): void {
        Mail.replyNewMail(this.sender);
        Mail.focus();
    }
}

/** The window with one mail of the classic system. */
export const ReadMail = UIManager.addComponent(
    new ReadMailWindow('ReadMail', sharedStyles + styles, { sheet: phoneStyles }),
);
