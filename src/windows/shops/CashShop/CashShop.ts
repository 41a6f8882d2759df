import { KeyState } from '../../../core/input/KeyState';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getCashShopBannerTable } from '../../../db/lookups/contents';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { attachDragSource } from '../../../ui/drag/attachDragSource';
import { attachDropTarget } from '../../../ui/drag/attachDropTarget';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { Pager } from '../../../ui/kit/Pager';
import { askNumber } from '../../../ui/kit/prompts';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { BannerStrip } from './BannerStrip';
import { type CartRefusal, CashCart, type CashItem } from './CashCart';
import styles from './CashShop.css?raw';
import markup from './CashShop.html?raw';
import phoneStyles from './CashShop.phone.css?raw';
import { createCard, createCartLine, nameOf, showBoxes } from './cashCards';
import { openWebPage } from './openWebPage';

const { CZ, ZC } = PACKET;

const PAGE_SIZE = 9;
/** The active tab's number while search results are shown. */
const SEARCH_TAB = 9;
const CHARGING_ADDRESS = 3301;
const ARROWS = { first: 'L2', previous: 'L', next: 'R', last: 'R2' } as const;

/** The text of a message box and, for some notices, that of a chat line. */
type Notice = readonly [box: string, chat?: string];
const both = (text: string): Notice => [text, text];

const CART_REFUSALS: Readonly<Record<CartRefusal, Notice>> = {
    full: ['8 Items can only be stored in cart!'],
    most: both('Max Quantity 99!'),
    least: both('Minimum Quantity 1!'),
};
const PURCHASE_REFUSALS: Readonly<Record<number, Notice>> = {
    2: both('Insuficient cash points or kafra points!'),
    4: ["You are over you're weight limit!", 'You are over youre weight limit!'],
};

function tell([box, chat]: Notice, type: number = ChatType.ERROR): void {
    UIManager.showMessageBox(box, 'ok', undefined, false, CashShop);
    if (chat) chatLog.add(chat, type | ChatType.TOLD, ChatFilter.PUBLIC_LOG);
}

const findIn = (items: readonly CashItem[], target: EventTarget | null): CashItem | undefined => {
    const id = (target as Element).closest<HTMLElement>('[data-id]')?.dataset.id;
    return items.find(({ itemId }) => String(itemId) === id);
};

class CashShopWindow extends GUIComponent {
    override captureKeyEvents = true;
    readonly frame = new Frame(this, {
        defaults: { x: 80, y: 100, magnet_top: false, magnet_bottom: false, magnet_left: false, magnet_right: false },
        escape: 'consume',
        open: () => sendRequest(CZ.SE_CASHSHOP_OPEN1),
        close: () => {
            sendRequest(CZ.CASH_SHOP_CLOSE);
            this.hide();
        },
    });
    cashPoint = 0;
    kafraPoints = 0;
    activeCashMenu = 0;

    private readonly label = new HoverLabel(this);
    /** The items on sale, by tab and item id. */
    private cashShopListItem: Map<number, CashItem>[] = [];
    /** The items on the pages: the list of a tab, or the results of a search. */
    private listed: readonly CashItem[] = [];
    private cart = new CashCart();
    private prompt: GUIComponent | undefined;
    private readonly purchase = new AwaitedAnswer(() => this.queryAll('.buy'));
    private banners!: BannerStrip;
    private pager!: Pager;

    private get searchField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.search');
    }

    private get freePointsField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.use-free');
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        this.banners = new BannerStrip(this.query('.banners'), getCashShopBannerTable());
        this.pager = new Pager({
            pageSize: PAGE_SIZE,
            previous: this.query('.previous'),
            next: this.query('.next'),
            onPage: () => this.renderCashShopItems(),
        });
        const onClick = (selector: string, action: () => void) =>
            this.query(selector).addEventListener('click', action);
        onClick('.first', () => this.pager.go(0));
        onClick('.last', () => this.pager.go(this.pager.pageCount - 1));
        onClick('.find', () => this.searchCashShop());
        onClick('.charge', () => openWebPage(getMessage(CHARGING_ADDRESS)));
        onClick('.buy', () => this.confirmPurchase());
        this.initTabs();
        this.initCards();
        this.initCart();
        spans.stay.onEnd(() => this.clean());
    }

    override onAppend(): void {
        this.banners.start();
        this.showTab(this.activeCashMenu);
    }

    override onRemove(): void {
        this.banners.stop();
        this.prompt?.hide();
        this.list([]);
        this.cart.clear();
        this.showCart();
        this.freePointsField.value = '0';
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isEditableFocused()) return this.frame.onKeyDown(event);
        event.stopImmediatePropagation();
        const isSearching = this.getRoot()?.activeElement === this.searchField;
        if (isSearching && event.keyCode === KeyState.ENTER && !event.isComposing) this.searchCashShop();
        return true;
    }

    readPoints(cashPoints: number, kafraPoints: number, tab = 0): void {
        this.activeCashMenu = tab < SEARCH_TAB ? tab : 0;
        this.showPoints(cashPoints, kafraPoints);
        if (this.isShown) this.showTab(this.activeCashMenu);
    }

    /** Stores a list from the server. It is shown when its tab is next drawn. */
    readCashShopItems({ tabNum: tab, items }: PacketOf<typeof ZC.ACK_SCHEDULER_CASHITEM>): void {
        this.cashShopListItem[tab] ??= new Map();
        for (const { itemId, price } of items) this.cashShopListItem[tab].set(itemId, { itemId, price, tab });
    }

    setSuccessCashShopUpdate(answer: PacketOf<typeof ZC.SE_PC_BUY_CASHITEM_RESULT>): void {
        const { itemId, result, cashPoints, kafraPoints } = answer;
        const isAwaited = !this.cart.isAnswered;
        const isDone = this.cart.answer(itemId, result === 0);
        if (this.cart.isAnswered) this.purchase.settle();
        this.showCart();
        if (result === 0) this.showPoints(cashPoints, kafraPoints);
        else if (isAwaited) tell(PURCHASE_REFUSALS[result] ?? both('Something went wrong while using cashshop!'));
        if (isDone) tell(both('Successfully done buying items from cash shop!'), ChatType.INFO);
    }

    /**
     * Lets the player order again after a refusal, once no further answer can come. Some servers refuse a whole order
     * with a single answer.
     */
    endRefusedPurchase(): void {
        if (this.cart.hasFailed) this.purchase.settle();
    }

    /** Removes the lists. The next character asks for them again. */
    clean(): void {
        this.cashShopListItem = [];
        this.cart = new CashCart();
        this.list([]);
        this.showCart();
        this.readPoints(0, 0);
        this.markTabs();
        this.searchField.value = '';
        Session.requestCashShop = true;
    }

    private initTabs(): void {
        for (const [tab, button] of this.queryAll('.tabs button').entries()) {
            button.addEventListener('click', () => {
                this.searchField.value = '';
                if (tab !== this.activeCashMenu) this.showTab(tab);
            });
            button.addEventListener('pointerdown', () => this.markTabs(tab));
            button.addEventListener('pointerleave', () => this.markTabs());
            this.label.attachToPointer(button, () => button.textContent, { dx: 0, dy: -30 });
        }
    }

    private initCards(): void {
        const cards = this.query('.cards');
        cards.addEventListener('click', ({ target }) => {
            const item = findIn(this.listed, target);
            if (item && (target as Element).matches('.add')) this.changeCart(this.cart.add(item));
        });
        cards.addEventListener('contextmenu', (event) => {
            event.preventDefault();
            const item = findIn(this.listed, event.target);
            if (item) toggleItemDetails({ ITID: item.itemId, IsIdentified: true }, { from: this });
        });
        attachDragSource(cards, {
            itemSelector: '.card',
            getPayload: (card) => {
                const data = findIn(this.listed, card);
                return data && { type: 'item', from: 'CashShop', data };
            },
            onStart: () => this.label.hide(),
        });
    }

    private initCart(): void {
        const lines = this.query('.lines');
        lines.addEventListener('click', ({ target }) => {
            const line = findIn(this.cart.lines, target);
            const isOn = (selector: string) => (target as Element).matches(selector);
            if (!line) return;
            if (isOn('.up')) this.changeCart(this.cart.add(line));
            if (isOn('.down')) this.changeCart(this.cart.takeOne(line.itemId));
            if (!isOn('.delete')) return;
            this.cart.delete(line.itemId);
            this.showCart();
        });
        attachDropTarget(lines, {
            CashShop: ({ type, data }) => {
                if (type === 'item') askNumber(1, (amount) => this.addToCart(data?.itemId, amount));
            },
        });
    }

    private addToCart(itemId: number | undefined, amount: number): void {
        const item = this.listed.find((listed) => listed.itemId === itemId);
        if (item) this.changeCart(this.cart.add(item, amount));
    }

    private changeCart(refusal: CartRefusal | undefined): void {
        if (refusal) tell(CART_REFUSALS[refusal]);
        else this.showCart();
    }

    private showCart(): void {
        showBoxes(this.query('.lines'), this.cart.lines.map(createCartLine));
        this.query('.total').textContent = `${this.cart.total} C`;
    }

    private showPoints(cashPoints: number, kafraPoints: number): void {
        this.cashPoint = cashPoints;
        this.kafraPoints = kafraPoints;
        this.query('.points').textContent = String(cashPoints);
        this.query('.cash').textContent = `${cashPoints} C`;
        this.query('.free').textContent = `${kafraPoints} C`;
    }

    private showTab(tab: number): void {
        this.activeCashMenu = tab;
        this.markTabs();
        this.list([...(this.cashShopListItem[tab]?.values() ?? [])]);
    }

    private markTabs(pressed?: number): void {
        for (const [tab, button] of this.queryAll('.tabs button').entries()) {
            const isActive = button.classList.toggle('active', tab === this.activeCashMenu);
            showPicture(button, `cashshop/img_shop_tap${tab}_${isActive || tab === pressed ? 'on' : 'off'}.bmp`);
        }
    }

    private list(items: readonly CashItem[]): void {
        this.listed = items;
        this.pager.setCount(items.length, 0);
    }

    private renderCashShopItems(): void {
        const { page, pageCount } = this.pager;
        showBoxes(this.query('.cards'), this.pager.slice(this.listed).map(createCard));
        this.query('.page').textContent = this.listed.length > 0 ? `${page + 1}/${pageCount}` : '0/0';
        for (const [name, arrow] of Object.entries(ARROWS)) {
            const leadsOn = arrow.startsWith('L') ? page > 0 : page < pageCount - 1;
            showPicture(this.query(`.${name}`), `cashshop/bt_arrow${arrow}_${leadsOn ? 'on' : 'off'}.bmp`);
        }
    }

    private searchCashShop(): void {
        const text = this.searchField.value.toLowerCase();
        const stored = this.cashShopListItem.flatMap((items) => [...items.values()]);
        const matches = text ? stored.filter((item) => nameOf(item).toLowerCase().includes(text)) : [];
        this.activeCashMenu = SEARCH_TAB;
        this.markTabs();
        if (matches.length > 0) this.list(matches);
        else tell(['No items found in auction search']);
    }

    private confirmPurchase(): void {
        if (this.purchase.isWaiting) return;
        // With two open questions, the cart could be sent twice.
        this.prompt?.hide();
        const question = 'Are you sure you want to buy this items?';
        this.prompt = UIManager.showPromptBox(question, 'ok', 'cancel', () => this.sendPurchase());
    }

    /** Sends the purchase. The server decides whether there are enough cash points. */
    private sendPurchase(): void {
        const freePoints = Number(this.freePointsField.value);
        if (this.cart.lines.length === 0) {
            tell(['No item in cart!']);
        } else if (freePoints >= 0 && freePoints <= this.kafraPoints) {
            const kafraPoints = Math.trunc(freePoints);
            this.purchase.ask(() =>
                sendRequest(CZ.SE_PC_BUY_CASHITEM_LIST, { kafraPoints, item_list: this.cart.startPurchase() }),
            );
        } else {
            tell(['You dont have enough Kafra Points!']);
        }
    }
}

/** The shop that sells for cash points. */
export const CashShop = UIManager.addComponent(new CashShopWindow('CashShop', styles, { sheet: phoneStyles }));
