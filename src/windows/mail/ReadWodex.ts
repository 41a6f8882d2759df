import { spans } from '../../core/state/spans';
import { groupThousands } from '../../core/text/formatText';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getMessage } from '../../db/lookups/messages';
import { AwaitedAnswer } from '../../network/AwaitedAnswer';
import { emptyAfterStay } from '../../ui/kit/emptyAfterStay';
import { Frame } from '../../ui/kit/Frame';
import { createItemCell } from '../../ui/kit/items/itemCells';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import {
    addPlainMessage,
    LETTER_KEPT_MESSAGE,
    placeBeside,
    renderWodexButton,
    WODEX_FOLDER,
    wireClicks,
} from './mailParts';
import sharedStyles from './mailWindows.css?raw';
import { Wodex } from './Wodex/Wodex';
import styles from './wodexLetter.css?raw';
import phoneStyles from './wodexLetter.phone.css?raw';

const FROM_MAILBOX_PX = 1;
const DELETE_QUESTION = 356;

interface WodexLetter {
    readonly openType: number;
    readonly MailID: number;
    readonly Textcontent: string;
    readonly zeny: number;
    readonly ItemList: readonly Omit<ItemEntry, 'index'>[];
}

const renderLetter = () => `
    <div class="ui-window" data-background="${WODEX_FOLDER}bg_wodex_read.bmp">
        <ui-titlebar buttons="close" msg="1027">Read Mail</ui-titlebar>
        <div class="line"><span class="name grow"></span></div>
        <div class="line"><span class="subject grow"></span></div>
        <div class="letter ui-scroll"></div>
        <div class="line">
            <div class="attachments item-grid"></div>
            ${renderWodexButton('take-items', 'receive', 'Take')}
        </div>
        <div class="line">
            <span class="picture" data-background="${WODEX_FOLDER}icon_zeny.bmp"></span>
            <span class="zeny grow"></span>
            ${renderWodexButton('take-zeny', 'receive', 'Take')}
        </div>
        <div class="line actions">
            ${renderWodexButton('delete', 'delete', 'Delete')}
            ${renderWodexButton('reply', 'reply', 'Reply')}
        </div>
    </div>`;

class ReadWodexWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { show: false }, close: () => this.close() });
    MailID = 0;
    openType = 0;
    SenderName = '';
    private readonly taking = new AwaitedAnswer(() => this.queryAll('.take-items, .take-zeny'));
    private readonly deletion = new AwaitedAnswer(() => this.queryAll('.delete'));

    /** Whether there is still something to take. */
    private get isCarrying(): boolean {
        return this.queryAll('.take-items, .take-zeny').some(({ hidden }) => !hidden);
    }

    override render(): string {
        return renderLetter();
    }

    override init(): void {
        emptyAfterStay(this, '.name, .subject, .letter, .attachments, .zeny');
        spans.stay.onEnd(() => this.close());
        wireClicks(this, {
            '.take-items': () => this.taking.ask(() => Wodex.ask('items', this)),
            '.take-zeny': () => this.taking.ask(() => Wodex.ask('zeny', this)),
            '.delete': () => this.askToDelete(),
            '.reply': () => Wodex.requestOpenWriteWodex(this.SenderName),
        });
    }

    /** Shows a letter. Its sender and title are only in the mailbox's record. */
    initData(letter: WodexLetter, record = Wodex.getMailByID(letter.MailID)): void {
        this.taking.settle();
        this.deletion.settle();
        this.MailID = letter.MailID;
        this.openType = (record ?? letter).openType;
        this.SenderName = record?.SenderName ?? '';
        this.query('.name').textContent = this.SenderName;
        this.query('.subject').textContent = record?.title ?? '';
        this.query('.letter').textContent = letter.Textcontent;
        this.query('.zeny').textContent = groupThousands(letter.zeny);
        const cells = letter.ItemList.map((item, index) => createItemCell({ ...item, index, IsIdentified: 1 }, 'grid'));
        this.query('.attachments').replaceChildren(...cells);
        this.query('.take-items').hidden = cells.length === 0;
        this.query('.take-zeny').hidden = letter.zeny <= 0;
        placeBeside(this, Wodex, FROM_MAILBOX_PX);
        this.show();
    }

    settleTaking(): void {
        this.taking.settle();
    }

    clearItemList(): void {
        this.query('.attachments').replaceChildren();
        this.query('.take-items').hidden = true;
    }

    clearZeny(): void {
        this.query('.zeny').textContent = '';
        this.query('.take-zeny').hidden = true;
    }

    close(): void {
        this.deletion.settle();
        this.MailID = 0;
        this.openType = 0;
        this.SenderName = '';
        this.hide();
    }

    private askToDelete(): void {
        if (this.deletion.isWaiting) return;
        if (this.isCarrying) {
            addPlainMessage(LETTER_KEPT_MESSAGE);
            return;
        }
        // The mail is noted now, because the player may open another one before answering the question.
        const { openType, MailID } = this;
        const onOk = () => this.deletion.ask(() => Wodex.ask('deletion', { openType, MailID }));
        UIManager.showPromptBox(getMessage(DELETE_QUESTION), 'ok', 'cancel', onOk);
    }
}

/** The window with one mail of the newer system. */
export const ReadWodex = UIManager.addComponent(
    new ReadWodexWindow('ReadWodex', sharedStyles + styles, { sheet: phoneStyles }),
);
