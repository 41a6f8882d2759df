import { spans } from '../../core/state/spans';
import { countBytes, cutToCharacters, groupThousands } from '../../core/text/formatText';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getMessage } from '../../db/lookups/messages';
import { JobNameTable } from '../../db/tables/jobs/JobNameTable';
import { getPlayer } from '../../entities/getPlayer';
import { AwaitedAnswer } from '../../network/AwaitedAnswer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { bag } from '../../player/belongings/bag';
import { isStillIn } from '../../player/belongings/HeldItem';
import { ItemList } from '../../player/belongings/ItemList';
import { itemRequests, moveRequest } from '../../player/belongings/itemRequests';
import { character } from '../../player/status/character';
import { askItemAmount } from '../../ui/drag/askItemAmount';
import { attachItemDropTarget } from '../../ui/drag/attachDropTarget';
import { beginWriting } from '../../ui/kit/beginWriting';
import { emptyAfterStay } from '../../ui/kit/emptyAfterStay';
import { Frame } from '../../ui/kit/Frame';
import { onSinglePress } from '../../ui/kit/onSinglePress';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { getPostage, readZeny, stripSignAndTabs } from './letterRules';
import {
    addPlainMessage,
    createAttachmentView,
    guardFields,
    placeBeside,
    renderWodexButton,
    WODEX_FOLDER,
    wireClicks,
} from './mailParts';
import sharedStyles from './mailWindows.css?raw';
import { Wodex } from './Wodex/Wodex';
import styles from './wodexLetter.css?raw';
import phoneStyles from './wodexLetter.phone.css?raw';

const { CZ } = PACKET;
const TITLE_CHARACTERS = 23;
const TEXT_CHARACTERS = 499;
const MAX_WEIGHT = 2000;
const FROM_MAILBOX = { gap: 21, dy: -20 } as const;
const MESSAGES = { NO_RECEIVER: 2611, TOO_POOR: 2643, FIRST_TITLE: 3575 } as const;

interface WodexReceiver {
    readonly CharID: number;
    readonly Job: number;
    readonly level: number;
    /** The receiver's name. The older form of the server's answer doesn't have it. */
    readonly name?: string;
}

const renderLetter = () => `
    <div class="ui-window" data-background="${WODEX_FOLDER}bg_wodex_read.bmp">
        <ui-titlebar buttons="close" msg="1026">Write Mail</ui-titlebar>
        <div class="line receiver">
            <input class="name" type="text" autocomplete="off" autocapitalize="off" aria-label="Receiver">
            ${renderWodexButton('confirm', 'confirm_id_empty', '<ui-text msg="3545">Check</ui-text>')}
            <div class="balloon" data-background="${WODEX_FOLDER}bg_id_balloon.bmp" hidden></div>
        </div>
        <div class="line"><input class="subject" type="text" maxlength="${TITLE_CHARACTERS}" autocomplete="off" aria-label="Title"></div>
        <textarea class="letter" maxlength="${TEXT_CHARACTERS}" aria-label="Text"></textarea>
        <div class="line">
            <div class="attachments"></div>
            <span class="weight-text" data-background="${WODEX_FOLDER}bg_weight.bmp"></span>
        </div>
        <div class="line">
            <span class="picture" data-background="${WODEX_FOLDER}icon_zeny.bmp"></span>
            <input class="zeny" type="number" min="0" inputmode="numeric" aria-label="Zeny">
            <span class="own-zeny"></span>
        </div>
        <div class="line actions">
            <span class="tax-text" data-background="${WODEX_FOLDER}bg_tax.bmp"></span>
            <span class="ui-spacer"></span>
            ${renderWodexButton('send', 'reply', 'Send')}
        </div>
    </div>`;

class WriteWodexWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { close: () => this.cancel() });
    /** The receiver's name, as the server has confirmed it. */
    receiver: string | undefined;
    CharID = 0;
    tax = 0;

    validateName = (name: string) => sendRequest(CZ.CHECK_RECEIVE_CHARACTER_NAME, { name });
    requestCancelWriteWodex = () => sendRequest(CZ.REQ_CANCEL_WRITE_WODEX);
    requestRemoveItemWodex = moveRequest(CZ.REQ_REMOVE_WODEX_ITEM);

    private readonly items = new ItemList();
    /** The name that the server was asked about for this letter. */
    private askedName: string | undefined;
    private readonly checking = new AwaitedAnswer(() => this.queryAll('.confirm'));
    /**
     * The texts of a letter that the server has refused, or that a warp or a key has closed. They are kept for the next
     * letter to the same receiver, or to nobody yet.
     */
    private refused: Readonly<Record<'.name' | '.subject' | '.letter', string>> | undefined;
    private readonly sending = new AwaitedAnswer(() => this.queryAll('.send'));

    get list(): readonly ItemEntry[] {
        return this.items.entries;
    }

    private get zeny(): number {
        return readZeny(this.field('.zeny').value);
    }

    private get isTooDear(): boolean {
        return this.tax + this.zeny > character.figures.zeny;
    }

    override render(): string {
        return renderLetter();
    }

    override init(): void {
        emptyAfterStay(this, '.name, .balloon, .own-zeny');
        spans.stay.onEnd(() => {
            this.clear();
            this.refused = undefined;
        });
        character.onChange(({ zeny }) => zeny !== undefined && this.isShown && this.showOwnZeny(zeny));
        const row = this.query('.attachments');
        createAttachmentView(this, this.items, 'WriteWodex').attach(row);
        attachItemDropTarget(row, { Inventory: (entry) => this.attach(entry) });
        wireClicks(this, { '.confirm': () => this.askForReceiver() });
        // The box that asks for an item's amount may have its button in the same place.
        onSinglePress(this.query('.send'), () => this.send());
        this.query('.zeny').addEventListener('input', () => this.updateTax());
        guardFields(this);
    }

    override onRemove(): void {
        if (this.isUnsent) this.keepRefused();
    }

    /** Closes the letter by Escape or "Back". These are easily pressed by mistake, so the texts are kept. */
    override pressClose(): boolean {
        if (this.isUnsent) this.keepRefused();
        return super.pressClose();
    }

    initData({ receiveName }: { readonly receiveName: string }): void {
        this.sending.settle();
        this.clear();
        this.field('.name').value = receiveName;
        this.field('.subject').value = getMessage(MESSAGES.FIRST_TITLE);
        if (this.refused && (!receiveName || receiveName === this.refused['.name'])) {
            for (const [field, text] of Object.entries(this.refused)) this.field(field).value = text;
            this.refused = undefined;
        }
        this.showOwnZeny(character.figures.zeny);
        placeBeside(this, Wodex, FROM_MAILBOX.gap, FROM_MAILBOX.dy);
        this.show();
        beginWriting(this, this.field('.name'), this.field('.subject'), this.field('.letter'));
    }

    /** Whether the player would lose something if the letter were closed. */
    get isUnsent(): boolean {
        const title = this.field('.subject').value;
        const hasTitle = title.trim() !== '' && title !== getMessage(MESSAGES.FIRST_TITLE);
        const hasText = hasTitle || this.field('.letter').value.trim() !== '' || this.zeny > 0;
        return this.isShown && !this.sending.isWaiting && (hasText || this.list.length > 0);
    }

    /** Ends the wait for the server. False if the answer is about a letter that the player has closed. */
    settleSending(): boolean {
        return this.sending.settle();
    }

    /**
     * Keeps the texts of a refused letter. Its attachments are already back in the inventory. A closed letter is not
     * kept.
     */
    keepRefused(): void {
        if (!this.isShown) return;
        const read = (selector: string) => this.field(selector).value;
        this.refused = { '.name': read('.name'), '.subject': read('.subject'), '.letter': read('.letter') };
    }

    /** Ends the check of a name. False when the player has closed the letter that it was meant for. */
    settleCheck(): boolean {
        return !this.checking.settle() || this.askedName !== undefined;
    }

    /** Shows the confirmed receiver. From now on, the field can't be changed to anybody else. */
    characterInfo({ CharID, Job, level, name = this.askedName ?? '' }: WodexReceiver): void {
        this.setReceiver(name, CharID);
        this.query('.balloon').textContent = [`Lv${level}`, JobNameTable[Job] ?? '', CharID].join('\n');
    }

    addItem(answer: ItemEntry & { readonly weight: number }): void {
        this.items.add(answer);
        this.updateWeight(answer.weight);
        this.updateTax();
    }

    removeItem(index: number, count: number, weight: number): void {
        if (!this.items.take(index, count)) return;
        this.updateWeight(weight);
        this.updateTax();
    }

    getItemByIndex(index: number): ItemEntry | undefined {
        return this.items.get(index);
    }

    updateWeight(weight: number): void {
        this.query('.weight-text').textContent = `${weight}  ${MAX_WEIGHT}`;
    }

    updateTax(): void {
        this.tax = getPostage(this.zeny, this.list.length);
        this.query('.tax-text').textContent = String(this.tax);
        for (const element of this.queryAll('.tax-text, .zeny')) element.classList.toggle('too-much', this.isTooDear);
    }

    close(): void {
        this.hide();
    }

    private field(selector: string): HTMLInputElement {
        return this.query<HTMLInputElement>(selector);
    }

    private showOwnZeny(zeny: number): void {
        this.field('.zeny').max = String(zeny);
        this.query('.own-zeny').textContent = `${groupThousands(zeny)} Zeny`;
        this.updateTax();
    }

    private setReceiver(name: string | undefined, CharID: number): void {
        const isConfirmed = name !== undefined;
        this.receiver = name;
        this.CharID = CharID;
        Object.assign(this.field('.name'), { value: name ?? '', readOnly: isConfirmed });
        this.query('.confirm').hidden = isConfirmed;
        this.query('.balloon').hidden = !isConfirmed;
    }

    private clear(): void {
        this.askedName = undefined;
        this.setReceiver(undefined, 0);
        for (const field of ['.subject', '.letter', '.zeny']) this.field(field).value = '';
        this.items.clear();
        this.updateWeight(0);
        this.updateTax();
    }

    private cancel(): void {
        this.clear();
        this.requestCancelWriteWodex();
        this.close();
    }

    requestSendWodex(
        receiver: string,
        sender: string,
        zeny: number,
        Titlelength: number,
        Bodylength: number,
        CharID: number,
        title: string,
        body: string,
    ): void {
        sendRequest(CZ.REQ_SEND_WODEX, { receiver, sender, zeny, Titlelength, Bodylength, CharID, title, body });
    }

    private askForReceiver(): void {
        const name = stripSignAndTabs(this.field('.name').value);
        if (this.checking.ask(() => this.validateName(name))) this.askedName = name;
    }

    private attach(entry: ItemEntry): void {
        askItemAmount(entry, (amount) => {
            if (isStillIn(bag.carried, entry)) itemRequests.reqMoveItemToWriteWodex(entry.index, amount);
        });
    }

    private send(): void {
        const { receiver } = this;
        this.updateTax();
        if (!receiver?.trim() || this.isTooDear) {
            addPlainMessage(receiver?.trim() ? MESSAGES.TOO_POOR : MESSAGES.NO_RECEIVER);
            return;
        }
        const read = (selector: string, characters: number) =>
            `${cutToCharacters(stripSignAndTabs(this.field(selector).value), characters)}\0`;
        const title = read('.subject', TITLE_CHARACTERS);
        const body = read('.letter', TEXT_CHARACTERS);
        const sender = getPlayer()?.display.name ?? '';
        const [titleLength, bodyLength] = [countBytes(title), countBytes(body)];
        this.sending.ask(() => {
            this.requestSendWodex(receiver, sender, this.zeny, titleLength, bodyLength, this.CharID, title, body);
            this.requestCancelWriteWodex();
        });
    }
}

/** The window for writing a mail of the newer system. It shows only what the server has confirmed. */
export const WriteWodex = UIManager.addComponent(
    new WriteWodexWindow('WriteWodex', sharedStyles + styles, { sheet: phoneStyles, takesItems: true }),
);
