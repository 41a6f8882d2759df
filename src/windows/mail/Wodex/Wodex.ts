import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { createElement } from '../../../ui/kit/createElement';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { Pager } from '../../../ui/kit/Pager';
import { Tabs } from '../../../ui/kit/Tabs';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { askToDiscard } from '../askToDiscard';
import { addPlainMessage, guardFields, LETTER_KEPT_MESSAGE, WODEX_FOLDER, wireClicks } from '../mailParts';
import sharedStyles from '../mailWindows.css?raw';
import { WriteWodex } from '../WriteWodex';
import styles from './Wodex.css?raw';
import phoneStyles from './Wodex.phone.css?raw';
import { createWodexRow, renderWodex, showWodexPictures, type WodexMail } from './wodexMarkup';

const { CZ } = PACKET;
const PAGE_SIZE = 6;
/** The kinds of mail in the tabs, from left to right. After them comes the tab with search results. */
const TAB_KINDS = [1, 0, 2];
const SEARCH_TAB = TAB_KINDS.length;
const SEARCH_BY = { TITLE: 1, SENDER: 2 } as const;
const SHORTEST_SEARCH = 3;
const CARRIES = { NOTHING: 0, ZENY: 2, ITEMS: 4, BOTH: 6 } as const;
const MESSAGES = { DELETED: 2907, DELETE_ALL: 3590, RETRIEVE_ALL: 3594 } as const;
const HOVER_MESSAGES = { '.refresh': 2849, '.write': 1026, '.subject': 2702, '.sender': 2701 } as const;

/** The kinds of request about a mail. */
type Errand = 'zeny' | 'items' | 'deletion';
const CARRIED_BY: Partial<Record<Errand, number>> = { zeny: CARRIES.ZENY, items: CARRIES.ITEMS };

const aboutMail =
    (request: typeof CZ.OPEN_WODEXBOX) =>
    (openType = 0, MailID = 0): void =>
        sendRequest(request, { openType, MailID });

class WodexWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        defaults: { x: 350, y: 350, show: false },
        version: 2,
        escape: true,
        open: () => this.open(),
        close: () => this.close(),
    });
    /** The mails of all kinds. */
    list: readonly WodexMail[] = [];
    /** The kind of mail that is listed. */
    openType = 0;
    searchType: number = SEARCH_BY.TITLE;

    openWodexBox = aboutMail(CZ.OPEN_WODEXBOX);
    closeWodexBox = () => sendRequest(CZ.CLOSE_WODEXBOX);
    requestReadWodex = aboutMail(CZ.REQ_READ_WODEX);
    requestRefreshWodexPage = aboutMail(CZ.REQ_REFRESH_WODEX);
    requestZenyFromWodex = aboutMail(CZ.REQ_ZENY_FROM_WODEX);
    requestItemsFromWodex = aboutMail(CZ.REQ_ITEM_FROM_WODEX);
    requestDeleteWodex = aboutMail(CZ.REQ_DELETE_WODEX);

    private readonly label = new HoverLabel(this);
    private tabs!: Tabs;
    private pager!: Pager;
    private searchBoxes: TickBox[] = [];
    /** Requests about all mails at once. Each waits until the server has answered for every mail. */
    private readonly batches = {
        taking: { request: new AwaitedAnswer(() => this.queryAll('.retrieve-all')), unanswered: new Set<string>() },
        deletion: { request: new AwaitedAnswer(() => this.queryAll('.delete-all')), unanswered: new Set<string>() },
    };
    /** The open requests, by their kind and mail. */
    private readonly asked = new Map<string, AwaitedAnswer>();
    /** Lists that were asked for and may still come, the oldest first. */
    private readonly listsDue = new Set<AwaitedAnswer>();
    /** The text whose matches the search tab shows. */
    private searchedText: string | undefined;
    /** The box in which the player confirms a request about all mails. */
    private question: GUIComponent | undefined;

    get page(): number {
        return this.pager?.page ?? 0;
    }

    override render(): string {
        return renderWodex();
    }

    override init(): void {
        emptyAfterStay(this, '.search-text');
        this.tabs = new Tabs(this.queryAll('.ui-tabs button'), {
            onSelect: (tab) => (tab === SEARCH_TAB ? this.showMatches(undefined) : this.showKind(TAB_KINDS[tab], 0)),
        });
        this.pager = new Pager({
            pageSize: PAGE_SIZE,
            previous: this.query('.previous'),
            next: this.query('.next'),
            onPage: () => {
                this.tabs.selected = TAB_KINDS.indexOf(this.openType);
                this.drawRows(this.pager.slice(this.getMailsByTabID(this.openType)));
            },
        });
        const pictures = [`${WODEX_FOLDER}checkbox_search_off.bmp`, `${WODEX_FOLDER}checkbox_search_on.bmp`] as const;
        this.searchBoxes = this.queryAll('.choice').map((label, at) => {
            const onChange = () => this.setSearchType(at + 1);
            return new TickBox(label.firstElementChild as HTMLElement, { label, pictures, onChange });
        });
        wireClicks(this, {
            '.refresh': () => this.askForList(this.requestRefreshWodexPage),
            '.write': () => this.requestOpenWriteWodex(),
            '.search': () => this.search(),
            '.delete-all': () => this.deleteAll(),
            '.retrieve-all': () => this.getAll(),
        });
        guardFields(this);
        for (const [selector, message] of Object.entries(HOVER_MESSAGES)) {
            this.label.attach(this.query('.ui-window'), selector, () => getMessage(message), { dx: 0, dy: -24 });
        }
    }

    override onRemove(): void {
        this.list = [];
        this.showKind(0, 0);
    }

    open(): void {
        this.askForList(this.openWodexBox);
        this.query<HTMLInputElement>('.search-text').value = '';
        this.setSearchType(SEARCH_BY.TITLE);
        this.showKind(0, 0);
        this.show();
    }

    requestOpenWriteWodex(name = ''): void {
        askToDiscard(WriteWodex.isUnsent, () => {
            // Cancelling the last letter first gives its attachments back to the player.
            if (WriteWodex.isShown) WriteWodex.requestCancelWriteWodex();
            sendRequest(CZ.REQ_OPEN_WRITE_WODEX, { name });
        });
    }

    toggle(): void {
        this.frame.toggle();
    }

    /** Shows a new list. The player's tab stays, and so does the page if it still exists. */
    initData({ MailList }: { readonly MailList: readonly WodexMail[] }): void {
        // The server may open the mailbox by itself, but not one that the player has closed meanwhile.
        if (this.takeAnswer() && !this.isShown) return;
        this.show();
        this.list = MailList;
        if (this.tabs.selected === SEARCH_TAB) this.showMatches(this.searchedText);
        else this.showKind(this.openType, this.page);
    }

    getListFailed(): void {
        if (this.takeAnswer() && !this.isShown) return;
        this.query('.rows').replaceChildren(createElement('div', 'notice', 'The mail list could not be read.'));
    }

    getMailsByTabID(kind: number): WodexMail[] {
        return this.list.filter(({ openType }) => openType === kind);
    }

    getMailsByTitle(text: string): WodexMail[] {
        return this.list.filter(({ title }) => title.includes(text));
    }

    getMailsBySender(text: string): WodexMail[] {
        return this.list.filter(({ SenderName }) => SenderName.includes(text));
    }

    getMailByID(MailID: number): WodexMail | undefined {
        return this.list.find((mail) => mail.MailID === MailID);
    }

    getAll(): void {
        this.confirm(MESSAGES.RETRIEVE_ALL, () =>
            this.askAll('taking', ({ type }) => [
                ...(type === CARRIES.ITEMS || type === CARRIES.BOTH ? (['items'] as const) : []),
                ...(type === CARRIES.ZENY || type === CARRIES.BOTH ? (['zeny'] as const) : []),
            ]),
        );
    }

    deleteAll(): void {
        this.confirm(MESSAGES.DELETE_ALL, () =>
            this.askAll('deletion', ({ type, isDeleted }) => {
                if (type !== CARRIES.NOTHING) addPlainMessage(LETTER_KEPT_MESSAGE);
                return type !== CARRIES.NOTHING || isDeleted ? [] : ['deletion'];
            }),
        );
    }

    /**
     * Asks the player to confirm. The next question takes the place of this one, which also closes with the mailbox.
     */
    private confirm(question: number, onOk: () => void): void {
        this.question?.hide();
        this.question = UIManager.showPromptBox(getMessage(question), 'ok', 'cancel', onOk, undefined, this);
    }

    /**
     * Sends a request about a mail only once, even if the player asks for one mail and for all. The answer to a second
     * request would report a failure.
     */
    ask(errand: Errand, { openType, MailID }: Pick<WodexMail, 'openType' | 'MailID'>): void {
        const key = `${errand} ${MailID}`;
        if (this.asked.has(key)) return;
        const answer = new AwaitedAnswer(undefined, () => this.asked.delete(key));
        answer.ask(() => {
            if (errand === 'items') this.requestItemsFromWodex(openType, MailID);
            else if (errand === 'zeny') this.requestZenyFromWodex(openType, MailID);
            else this.requestDeleteWodex(openType, MailID);
        });
        this.asked.set(key, answer);
    }

    /**
     * Handles the server's answer for one mail. After a success, the same request is not sent again before the next
     * list.
     */
    settle(errand: Errand, MailID: number, isDone: boolean): void {
        const { request, unanswered } = this.batches[errand === 'deletion' ? 'deletion' : 'taking'];
        const key = `${errand} ${MailID}`;
        this.asked.get(key)?.settle();
        this.asked.delete(key);
        unanswered.delete(key);
        if (unanswered.size === 0) request.settle();
        const mail = isDone && this.getMailByID(MailID);
        if (!mail) return;
        this.change(mail, { type: mail.type & ~(CARRIED_BY[errand] ?? 0), isDeleted: errand === 'deletion' });
    }

    markRead(MailID: number): void {
        const mail = this.getMailByID(MailID);
        if (mail) this.change(mail, { Isread: 1 });
    }

    /** Marks a mail's row as deleted. Its record stays until the next list comes. */
    updateDeletedMailContent(_openType: number, MailID: number): void {
        const [texts] = this.queryAll(`.row[data-id="${MailID}"] .texts`);
        texts?.replaceChildren(createElement('span', 'deleted', getMessage(MESSAGES.DELETED)));
    }

    /** Changes a mail's record. In its row only the pictures change, so that a deleted mail stays marked. */
    private change(mail: WodexMail, changes: Partial<WodexMail>): void {
        const changed = { ...mail, ...changes };
        this.list = this.list.map((listed) => (listed === mail ? changed : listed));
        for (const row of this.queryAll(`.row[data-id="${mail.MailID}"]`)) showWodexPictures(row, changed);
    }

    private askAll(batch: 'taking' | 'deletion', listErrands: (mail: WodexMail) => readonly Errand[]): void {
        const { request, unanswered } = this.batches[batch];
        if (request.isWaiting) return;
        const errands = this.list.flatMap((mail) => listErrands(mail).map((errand) => ({ ...mail, errand })));
        if (errands.length === 0) return;
        unanswered.clear();
        for (const { errand, MailID } of errands) unanswered.add(`${errand} ${MailID}`);
        request.ask(() => {
            for (const { errand, ...mail } of errands) this.ask(errand, mail);
        });
    }

    private askForList(request: () => void): void {
        const answer = new AwaitedAnswer(undefined, () => this.listsDue.delete(answer));
        this.listsDue.add(answer);
        answer.ask(request);
    }

    /** Takes an answer for the oldest requested list. False when no list was requested. */
    private takeAnswer(): boolean {
        const [answer] = this.listsDue;
        this.listsDue.delete(answer);
        return answer?.settle() ?? false;
    }

    private close(): void {
        this.showKind(0, 0);
        this.closeWodexBox();
        this.question?.hide();
        this.hide();
        this.frame.save();
    }

    private setSearchType(searchType: number): void {
        this.searchType = searchType;
        for (const [at, box] of this.searchBoxes.entries()) box.checked = at + 1 === searchType;
    }

    private search(): void {
        const text = this.query<HTMLInputElement>('.search-text').value;
        this.tabs.selected = SEARCH_TAB;
        if (text.length >= SHORTEST_SEARCH) this.showMatches(text);
    }

    private showKind(kind: number, page: number): void {
        this.openType = kind;
        this.searchedText = undefined;
        this.pager.setCount(this.getMailsByTabID(kind).length, page);
    }

    /**
     * Shows the first page of search results. The page buttons still turn the pages of the tab that was open before.
     */
    private showMatches(text: string | undefined): void {
        this.showKind(this.openType, 0);
        this.searchedText = text;
        this.tabs.selected = SEARCH_TAB;
        if (text === undefined) this.drawRows([]);
        else if (this.searchType === SEARCH_BY.TITLE) this.drawRows(this.getMailsByTitle(text));
        else this.drawRows(this.getMailsBySender(text));
    }

    private drawRows(mails: readonly WodexMail[]): void {
        const rows = mails.slice(0, PAGE_SIZE).map((mail) =>
            createWodexRow(
                mail,
                () => this.requestReadWodex(mail.openType, mail.MailID),
                () => this.requestOpenWriteWodex(mail.SenderName),
            ),
        );
        this.label.hide();
        this.query('.rows').replaceChildren(...rows);
    }
}

/** The mailbox of the newer mail system. */
export const Wodex = UIManager.addComponent(new WodexWindow('Wodex', sharedStyles + styles, { sheet: phoneStyles }));
