import { after } from '../../../core/after';
import { spans } from '../../../core/state/spans';
import { countBytes, cutToBytes, cutToCharacters, groupThousands } from '../../../core/text/formatText';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { isStillIn } from '../../../player/belongings/HeldItem';
import { ItemList } from '../../../player/belongings/ItemList';
import { moveRequest } from '../../../player/belongings/itemRequests';
import { isWorn } from '../../../player/belongings/itemRules';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { character } from '../../../player/status/character';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { Pager } from '../../../ui/kit/Pager';
import { askAmount } from '../../../ui/kit/prompts';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { routeFormKey } from '../../social/routeFormKey';
import { askToDiscard } from '../askToDiscard';
import styles from '../classicMail.css?raw';
import phoneStyles from '../classicMail.phone.css?raw';
import { readZeny, stripLeadingSign, stripSignAndTabs } from '../letterRules';
import { CLASSIC_DEFAULTS, createAttachmentView, guardFields, wireClicks } from '../mailParts';
import sharedStyles from '../mailWindows.css?raw';
import { createMailRow, LINE_CHARACTERS, type ListedMail, renderMail, TEXT_BYTES, TEXT_CHARACTERS } from './mailMarkup';

const { CZ } = PACKET;
/** The kinds of attachment that the server can take off the letter. */
const MAIL_RESET = { ALL: 0, ITEM: 1, ZENY: 2 } as const;
const ZENY_INDEX = 0;
const PAGE_SIZE = 7;
const MESSAGES = { NO_TITLE: 1106, ZENY_UNCONFIRMED: 1110 } as const;
const VIEWS = {
    inbox: { title: 1025, picture: 'basic_interface/maillist1_bg.bmp' },
    compose: { title: 1026, picture: 'basic_interface/maillist2_bg.bmp' },
} as const;

interface MailListAnswer {
    readonly MailNumber: number;
    readonly mailList: ListedMail[];
}

/** The letter's fields, as they were typed. */
interface Letter {
    readonly ReceiveName: string;
    readonly Header: string;
    readonly msg: string;
}

class MailWindow extends GUIComponent {
    override captureKeyEvents = true;
    override staysInPage = false;
    readonly frame = new Frame(this, {
        defaults: () => ({ ...CLASSIC_DEFAULTS, item_add_email: {} as Partial<ItemEntry> }),
        version: 2,
        close: () => this.close(),
    });
    list: MailListAnswer | undefined;

    parseMailrefreshinbox = () => sendRequest(CZ.MAIL_GET_LIST);
    parseMailWinopen = (Type: number) => sendRequest(CZ.MAIL_RESET_ITEM, { Type });
    parseMailSetattach = moveRequest(CZ.MAIL_ADD_ITEM);
    parseMailgetattach = (MailID: number) => sendRequest(CZ.MAIL_GET_ITEM, { MailID });
    deleteMail = (MailID: number) => sendRequest(CZ.MAIL_DELETE, { MailID });
    returnMail = (MailID: number, ReceiveName: string) => sendRequest(CZ.REQ_MAIL_RETURN, { MailID, ReceiveName });

    private readonly label = new HoverLabel(this);
    private readonly sending = new AwaitedAnswer(undefined, () => this.query('.send').removeAttribute('disabled'));
    private readonly attached = new ItemList();
    /**
     * Attachments that have left the inventory window, but that the server has not yet accepted or refused. The oldest
     * comes first.
     */
    private readonly unanswered: ItemEntry[] = [];
    private pager!: Pager;
    private rows: readonly ListedMail[] = [];
    /** True when the letter was begun from the friend list. It then has no inbox to go back to. */
    private isForFriend = false;

    get page(): number {
        return this.pager?.page ?? 0;
    }

    override render(): string {
        return renderMail();
    }

    override init(): void {
        emptyAfterStay(this, '.to, .header, .letter, .zeny');
        spans.stay.onEnd(() => {
            this.list = undefined;
        });
        this.pager = new Pager({
            pageSize: PAGE_SIZE,
            previous: this.query('.previous'),
            next: this.query('.next'),
            onPage: () => this.drawPage(),
        });
        const slot = this.query('.attachments');
        createAttachmentView(this, this.attached, 'Mail').attach(slot);
        attachItemDropTarget(slot, {
            Inventory: (entry) =>
                askAmount(entry.count, (amount) => {
                    if (isStillIn(bag.carried, entry)) this.attach(entry.index, amount);
                }),
        });
        wireClicks(this, {
            '.to-inbox': () => this.isForFriend || this.leaveLetter(),
            '.to-compose': () => this.query('.compose').hidden && this.showCompose(),
            '.cancel': () => this.leaveLetter(),
        });
        // The box that asks for an item's amount may have its button in the same place.
        onSinglePress(this.query('.send'), () => this.send());
        // The buttons that open and confirm the zeny field lie in the same place, so a double click could press both.
        onSinglePress(this.query('.enter-zeny'), () => this.enterZeny());
        onSinglePress(this.query('.confirm-zeny'), () => this.confirmZeny());
        guardFields(this);
        const describe = ({ dataset, textContent }: HTMLElement) => dataset.whole ?? textContent;
        this.label.attach(this.query('.inbox'), 'a, button:enabled', describe, { dx: 0, dy: -24 });
    }

    override onAppend(): void {
        this.show();
        this.unanswered.length = 0;
        this.removeItem();
        this.showInbox();
    }

    override onRemove(): void {
        this.showRows([]);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        const actions = { escape: () => this.close() };
        return routeFormKey(this, event, actions, actions);
    }

    mailList(answer: MailListAnswer): void {
        this.list = answer;
        this.showRows([...answer.mailList]);
    }

    openMail(MailID: number): void {
        sendRequest(CZ.MAIL_OPEN, { MailID });
        this.mailReceiveUpdate({ MailID, isOpen: 1 });
    }

    parseMailSend({ ReceiveName, Header, msg: text }: Letter): void {
        const msg = cutToBytes(stripLeadingSign(text), TEXT_BYTES);
        sendRequest(CZ.MAIL_SEND, {
            ReceiveName: stripSignAndTabs(ReceiveName),
            Header: stripLeadingSign(Header),
            msg_len: countBytes(msg),
            msg,
        });
    }

    /** Takes the item off the letter. */
    reqRemoveItem(): void {
        this.parseMailWinopen(MAIL_RESET.ITEM);
        this.removeItem();
    }

    onClosePressed(): void {
        this.hide();
    }

    /**
     * Notes that a mail was opened or has arrived, and requests the list again. The rows change when the list comes.
     */
    mailReceiveUpdate(record: ListedMail | Pick<ListedMail, 'MailID' | 'isOpen'>): void {
        if (!this.list) return;
        const listed = this.list.mailList.find(({ MailID }) => MailID === record.MailID);
        if (listed) listed.isOpen = 1;
        else if ('HEADER' in record) this.list.mailList.push(record);
        this.parseMailrefreshinbox();
    }

    /** Shows an attachment that the server has accepted. Returns whether it is shown. */
    addItemSub(index: number): boolean {
        this.takeUnanswered(index);
        const entry = this.getItemByIndex(index);
        if (!entry || isWorn(entry)) return false;
        this.attached.clear();
        this.attached.add(entry);
        return true;
    }

    /** Gives a refused attachment back to the inventory. The server never had it, so it will not send it back. */
    refuseAttachment(index: number): void {
        const entry = this.takeUnanswered(index);
        if (entry) bag.addItem(entry);
        else if (index === ZENY_INDEX) this.field('.zeny').value = '0';
    }

    getItemByIndex(index: number): ItemEntry | undefined {
        const entry = this.frame.record.item_add_email;
        return entry.index === index ? (entry as ItemEntry) : undefined;
    }

    /** Ends the wait for the server. False if the answer is about a letter that the player has closed. */
    settleSending(): boolean {
        return this.sending.settle();
    }

    replyNewMail(name: string): void {
        askToDiscard(this.isUnsent, () => {
            for (const field of ['.header', '.letter']) this.field(field).value = '';
            this.showCompose();
            this.field('.to').value = stripSignAndTabs(name);
        });
    }

    replyNewMailFriends(name: string): void {
        this.show();
        this.whileShown.add(
            after(1, () => {
                this.replyNewMail(name);
                this.isForFriend = true;
            }),
        );
    }

    clearFieldsItemZeny(): void {
        this.removeItem();
        this.resetZenyAndSend();
    }

    removeItem(): void {
        this.attached.clear();
    }

    /** Whether the player would lose something if the letter were closed. */
    private get isUnsent(): boolean {
        if (this.query('.compose').hidden || this.query('.send').hasAttribute('disabled')) return false;
        const hasText = ['.header', '.letter'].some((field) => this.field(field).value.trim() !== '');
        return hasText || this.attached.entries.length > 0;
    }

    private field(selector: string): HTMLInputElement {
        return this.query<HTMLInputElement>(selector);
    }

    private showView(view: keyof typeof VIEWS): void {
        this.isForFriend = false;
        for (const name of Object.keys(VIEWS)) {
            this.query(`.${name}`).hidden = name !== view;
            this.query(`.to-${name}`).classList.toggle('selected', name === view);
        }
        this.query('.titlebar .text').textContent = getMessage(VIEWS[view].title);
        showPicture(this.query('.ui-window'), VIEWS[view].picture);
    }

    private showInbox(): void {
        this.parseMailrefreshinbox();
        for (const field of ['.to', '.header', '.letter']) this.field(field).value = '';
        this.resetZenyAndSend();
        this.showView('inbox');
    }

    private showCompose(): void {
        this.sending.settle();
        this.resetAttachments();
        this.showView('compose');
        this.query('.letter').focus();
    }

    private leaveLetter(): void {
        if (this.isForFriend) this.onClosePressed();
        else this.showInbox();
        this.resetAttachments();
    }

    /**
     * Closes the letter. Attachments are reset, because their items would otherwise stay missing from the inventory
     * window.
     */
    private close(): void {
        if (this.attached.entries.length > 0 || this.unanswered.length > 0) this.resetAttachments();
        this.onClosePressed();
    }

    private resetAttachments(): void {
        this.parseMailWinopen(MAIL_RESET.ALL);
        this.clearFieldsItemZeny();
    }

    private resetZenyAndSend(): void {
        this.field('.zeny').value = '0';
        this.setEnteringZeny(false);
        this.query('.send').removeAttribute('disabled');
    }

    private showRows(mails: readonly ListedMail[]): void {
        this.prepare();
        this.rows = mails;
        this.pager.setCount(mails.length);
    }

    private drawPage(): void {
        const rows = this.pager.slice(this.rows).map((mail) =>
            createMailRow(
                mail,
                () => this.openMail(mail.MailID),
                () => this.replyNewMail(mail.FromName),
            ),
        );
        this.label.hide();
        this.query('.rows').replaceChildren(...rows);
        this.query('.pager').hidden = rows.length === 0;
        this.query('.pages').textContent = `${this.page + 1}/${this.pager.pageCount}`;
    }

    private setEnteringZeny(isEntering: boolean): void {
        this.query('.enter-zeny').hidden = isEntering;
        this.query('.confirm-zeny').hidden = !isEntering;
        this.field('.zeny').readOnly = !isEntering;
    }

    private enterZeny(): void {
        this.setEnteringZeny(true);
        this.field('.zeny').focus();
        this.field('.zeny').select();
        this.parseMailWinopen(MAIL_RESET.ZENY);
    }

    private confirmZeny(): void {
        const amount = Math.min(readZeny(this.field('.zeny').value), character.figures.zeny);
        this.setEnteringZeny(false);
        this.field('.zeny').value = groupThousands(amount);
        this.parseMailSetattach(ZENY_INDEX, amount);
    }

    /**
     * Attaches an item. Its stack is looked up again, because it may have changed while the player typed the amount.
     */
    private attach(index: number, amount: number): void {
        const stack = bag.carried.get(index);
        if (!stack || !(amount > 0)) return;
        const entry = { ...stack, count: Math.min(amount, countOf(stack)) };
        this.parseMailWinopen(MAIL_RESET.ITEM);
        this.removeItem();
        bag.removeItem(index, entry.count);
        this.unanswered.push(entry);
        this.parseMailSetattach(index, entry.count);
        this.frame.record.item_add_email = entry;
        this.frame.save();
    }

    private takeUnanswered(index: number): ItemEntry | undefined {
        const at = this.unanswered.findIndex((entry) => entry.index === index);
        return at < 0 ? undefined : this.unanswered.splice(at, 1)[0];
    }

    private send(): void {
        const read = (selector: string, characters: number) => cutToCharacters(this.field(selector).value, characters);
        const Header = read('.header', LINE_CHARACTERS);
        if (!this.query('.confirm-zeny').hidden) addChatMessage(MESSAGES.ZENY_UNCONFIRMED);
        else if (!Header) addChatMessage(MESSAGES.NO_TITLE);
        else {
            const letter = { ReceiveName: read('.to', LINE_CHARACTERS), Header, msg: read('.letter', TEXT_CHARACTERS) };
            if (this.sending.ask(() => this.parseMailSend(letter))) this.query('.send').setAttribute('disabled', '');
        }
    }
}

/** The inbox and the compose view of the classic mail system. */
export const Mail = UIManager.addComponent(
    new MailWindow('Mail', sharedStyles + styles, { sheet: phoneStyles, takesItems: true }),
);
