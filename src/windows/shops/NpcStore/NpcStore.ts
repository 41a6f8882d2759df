import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { fillPlaceholders, groupThousands } from '../../../core/text/formatText';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getMessage } from '../../../db/lookups/messages';
import { getPlayer } from '../../../entities/getPlayer';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { ItemList, type ItemListChange } from '../../../player/belongings/ItemList';
import { type InventoryStackReceiver, InventoryTransferPriority } from '../../../player/belongings/stackRoute';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatType } from '../../../player/chat/lineKinds';
import { character } from '../../../player/status/character';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView, type ItemListViewOptions } from '../../../ui/kit/items/ItemListView';
import { createOfferedName } from '../../../ui/kit/items/itemCells';
import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { askNumber } from '../../../ui/kit/prompts';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode } from '../../../ui/window/windowTypes';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { placePanes } from '../placePanes';
import { type PaneLayout, StorePane } from '../StorePane';
import phoneStyles from '../shop.phone.css?raw';
import paneStyles from '../storePanes.css?raw';
import { Basket, isSingle, type StoreEntry, UNLIMITED } from './Basket';
import styles from './NpcStore.css?raw';
import markup from './NpcStore.html?raw';
import { type ListedItem, readGoods, readSellable, readWanted } from './readOffers';
import { describeCurrencies, getAmountText } from './storeRows';
import { STORE_KINDS, type StoreKind, StoreType } from './storeTypes';

const { CZ } = PACKET;
const EMPTY_BASKET = {
    taps: 'Nothing is chosen yet. Press a row twice, or drag it into the other list.',
    drags: 'Nothing is chosen yet. Drag a row into the other list.',
};

type StoreLayout = Record<'inputWindow' | 'outputWindow' | 'AvailableItemsWindow' | 'PurchaseResult', PaneLayout>;
type StoreRecord = { select_all?: boolean } & Partial<Record<StoreType, StoreLayout>>;

function createLayout(type: StoreType): StoreLayout {
    const isWide = type === StoreType.BARTER_MARKET_EXTENDED;
    return {
        inputWindow: { x: 100, y: 100, height: 7, width: isWide ? 350 : 280 },
        outputWindow: isWide ? { x: 460, y: 100, height: 7, width: 350 } : { x: 390, y: 260, height: 2, width: 280 },
        AvailableItemsWindow: { x: 390, y: 164, height: 2 },
        PurchaseResult: { x: 390, y: 260, height: 2 },
    };
}

/** Runs an action only for the icon, because a long press on the rest of a row starts a drag. */
const onIcon = (action: (entry: StoreEntry) => void) => (entry: StoreEntry, event: MouseEvent) => {
    if ((event.target as Element).matches('.icon')) action(entry);
};

class NpcStoreWindow extends GUIComponent implements InventoryStackReceiver {
    override mouseMode = MouseMode.FREEZE;
    override captureKeyEvents = true;
    readonly frame = new Frame<StoreRecord>(this, { defaults: {}, handle: false, escape: 'consume' });
    /** Called with copies of the chosen entries. Each caller that opens the shop sets its own function. */
    onSubmit: (list: StoreEntry[]) => void = () => {};

    private readonly label = new HoverLabel(this);
    private readonly offerPane = new StorePane(this, 'InputWindow');
    private readonly tilePane = new StorePane(this, 'AvailableItemsWindow');
    private readonly basketPane = new StorePane(this, 'OutputWindow');
    private readonly resultPane = new StorePane(this, 'PurchaseResult');
    private readonly basket = new Basket();
    /**
     * The items that a buying store wants, by position. This list is only for display; the basket uses inventory
     * indexes.
     */
    private readonly wanted = new ItemList<StoreEntry>();
    private readonly bought = new ItemList<StoreEntry>();
    private submitted: readonly StoreEntry[] = [];
    private type: StoreType = StoreType.BUY;
    private isClosePacketSent = false;
    private readonly deal = new AwaitedAnswer(() => this.queryAll('.buy, .sell'));
    /** An order without items. The oldest clients leave a shop with it, and the server answers it like any other. */
    private readonly emptyOrder = new AwaitedAnswer();

    get inventoryTransferPriority(): number {
        return InventoryTransferPriority.NPC_STORE;
    }

    private get kind(): StoreKind {
        return STORE_KINDS[this.type];
    }

    /** Whether the player sells here, so that the goods are those of the player's bag. */
    private get takesItems(): boolean {
        return this.type === StoreType.SELL || this.type === StoreType.BUYING_STORE;
    }

    /** The pane from which entries go into the basket, and to which they return. */
    private get sourcePane(): StorePane {
        return this.type === StoreType.BUYING_STORE ? this.tilePane : this.offerPane;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        emptyAfterStay(this, '.seller, .buyer, .cashpoints, .limit');
        this.initSource(this.offerPane, { layout: 'rows' });
        this.initSource(this.tilePane, {
            layout: 'grid',
            createCell: undefined,
            label: this.label,
            createLabel: createOfferedName,
        });
        this.initBasket();
        this.showRows(this.wanted, this.offerPane.query('.wanted'));
        this.showRows(this.bought, this.resultPane.query('.list'));
        bag.carried.onChange((change) => this.isShown && this.takesItems && this.followBag(change));
        // On a phone held sideways, the box that asks for an amount has its button in the same place.
        for (const button of this.queryAll('.buy, .sell')) onSinglePress(button, () => this.submit());
        const { record } = this.frame;
        new TickBox(this.query('.selectall'), {
            checked: record.select_all,
            label: this.query('.ask'),
            onChange: (isChecked) => {
                record.select_all = isChecked;
            },
        });
    }

    override onAppend(): void {
        this.isClosePacketSent = false;
        // A late answer belongs to the last shop, and must not count for this one.
        this.deal.settle();
    }

    override onRemove(): void {
        this.setList([]);
        if (!this.isClosePacketSent) this.StoreClosePacket(this.type);
    }

    override onResize(): void {
        placePanes([this.offerPane, this.tilePane, this.basketPane, this.resultPane]);
    }

    setType(type: StoreType): void {
        this.type = type;
        const parts = this.kind.parts.split(' ');
        for (const element of this.queryAll('[data-part]'))
            element.hidden = !parts.includes(element.dataset.part ?? '');
        const layout = { ...createLayout(type), ...this.frame.record[type] };
        this.frame.record[type] = layout;
        this.offerPane.setLayout(layout.inputWindow);
        this.tilePane.setLayout(layout.AvailableItemsWindow);
        this.basketPane.setLayout(layout.outputWindow);
        this.resultPane.setLayout(layout.PurchaseResult);
        this.showResultPane(false);
    }

    setList(list: readonly ListedItem[]): void {
        const isBuyingStore = this.type === StoreType.BUYING_STORE;
        const readPlayerItems = isBuyingStore ? readWanted : readSellable;
        this.basket.fill(this.takesItems ? readPlayerItems(list) : readGoods(list), this.kind);
        this.wanted.clear();
        if (isBuyingStore) for (const entry of readGoods(list)) this.wanted.set(entry);
        this.bought.clear();
        this.submitted = [];
        this.calculateCost();
    }

    /** Shows the store's price limit. The server makes sure that it is kept. */
    setPriceLimit(limit: number): void {
        this.query('.limit').textContent = fillPlaceholders(getMessage(1735), groupThousands(limit));
    }

    /** Shows the name of the player who has the shop. */
    setOwnerName(name: string): void {
        this.query('.seller').textContent = name;
    }

    setPoints(points: number): void {
        this.query('.buyer').textContent = getPlayer()?.display.name ?? '';
        this.query('.cashpoints').textContent = String(points);
    }

    /** Sends the order. The total stays visible until a market's result comes. */
    submit(): void {
        if (this.deal.isWaiting) return;
        if (this.basket.chosen.entries.length === 0) {
            chatLog.add(this.movesByDoubleClick() ? EMPTY_BASKET.taps : EMPTY_BASKET.drags, ChatType.ERROR);
            return;
        }
        this.deal.ask(() => {
            this.submitted = this.basket.takeAll();
            this.query('.in-points').textContent = '0';
            this.onSubmit(this.submitted.map((entry) => ({ ...entry })));
        });
    }

    /** Ends the wait for the server. False if the answer is not for a deal of this shop. */
    settleDeal(): boolean {
        return this.deal.settle();
    }

    /** True if the answer only confirms that the player has left a shop. */
    settleLeaving(): boolean {
        return this.emptyOrder.settle();
    }

    calculateCost(): number {
        const { cost } = this.basket;
        for (const total of this.queryAll('.total')) total.textContent = groupThousands(cost);
        return cost;
    }

    onMarketShopResultUI(list: readonly unknown[]): void {
        this.bought.clear();
        if (list.length > 0) for (const entry of this.submitted) this.bought.set(entry);
        this.showResultPane(true);
    }

    closeStore(): void {
        this.hide();
    }

    /**
     * Closes a market after its goods were paid with points. The server has left it too, so no request is sent. Other
     * shops stay open.
     */
    leaveMarket(): void {
        if (!this.kind.isMarket) return;
        this.setClosePacketSent(true);
        this.hide();
    }

    setClosePacketSent(isSent: boolean): void {
        this.isClosePacketSent = isSent;
    }

    StoreClosePacket(type: StoreType): void {
        InputBox.hide();
        this.isClosePacketSent = true;
        const { closeRequest } = STORE_KINDS[type];
        if (hasFeature('shopClosing')) {
            if (closeRequest) sendRequest(CZ[closeRequest]);
        } else {
            this.emptyOrder.settle();
            this.emptyOrder.ask(() => {
                if (type === StoreType.SELL) sendRequest(CZ.PC_SELL_ITEMLIST);
                else sendRequest(CZ.PC_PURCHASE_ITEMLIST);
            });
        }
    }

    receiveInventoryItemStack({ index }: ItemEntry): boolean {
        if (this.type !== StoreType.SELL || !this.basket.getOffer(index)) return false;
        this.moveIn(index, true);
        return true;
    }

    private showRows(
        list: ItemList<StoreEntry>,
        container: HTMLElement,
        options: Partial<ItemListViewOptions<StoreEntry>> = {},
    ): ItemListView<StoreEntry> {
        const isInBasket = list === this.basket.chosen;
        const view = new ItemListView(list, {
            layout: 'rows',
            createCell: (entry) => this.kind.createRow(entry, isInBasket),
            getCountText: getAmountText,
            onDetails: onIcon((entry) => toggleItemDetails(entry, { from: this })),
            ...options,
        });
        view.attach(container);
        const describe = (row: HTMLElement) => {
            const entry = view.entryAt(row);
            return entry && describeCurrencies(entry, isInBasket);
        };
        this.label.attach(container, '.item', describe, { dx: 60, dy: 32 });
        return view;
    }

    private initSource(pane: StorePane, look: Partial<ItemListViewOptions<StoreEntry>>): void {
        this.showRows(this.basket.remaining, pane.query('.list'), {
            ...look,
            isListed: () => pane === this.sourcePane,
            getPayload: ({ index }) => pane.getPayload(index),
            onUse: ({ index }) => this.movesByDoubleClick() && this.moveIn(index),
            onTransfer: onIcon(
                (entry) => this.receiveInventoryItemStack(entry) || toggleItemDetails(entry, { from: this }),
            ),
        });
        pane.onDrop((from, index) => from === 'OutputWindow' && pane === this.sourcePane && this.moveOut(index));
    }

    private initBasket(): void {
        const { basketPane, basket } = this;
        const view = this.showRows(basket.chosen, basketPane.query('.list'), {
            getPayload: ({ index }) => basketPane.getPayload(index),
            onUse: ({ index }) => this.movesByDoubleClick() && this.moveOut(index),
        });
        // Other texts in the row depend on the amount too, such as the price of a barter.
        basket.chosen.onChange((change) => change.kind === 'counted' && view.refresh(change.entry.index));
        basketPane.onDrop((_from, index) => this.moveIn(index));
    }

    private followBag(change: ItemListChange<ItemEntry>): void {
        if (change.kind === 'cleared') this.basket.fill([]);
        else this.basket.follow(change.entry.index, bag.carried.get(change.entry.index));
        this.calculateCost();
    }

    private showResultPane(isShown: boolean): void {
        this.resultPane.element.hidden = !isShown;
        this.offerPane.element.hidden = isShown;
        this.basketPane.element.hidden = isShown;
        this.onResize();
    }

    private movesByDoubleClick(): boolean {
        return !this.kind.needsDrag || Session.isTouchDevice;
    }

    private moveIn(index: number, isWhole = false): void {
        const offer = this.basket.getOffer(index);
        if (!offer) return;
        this.askAmount(offer, offer.count, isWhole, (amount) => {
            const { zeny, weight } = character.figures;
            const notice = this.basket.add(index, amount, { zeny, spareWeight: weight.max - weight.value });
            if (notice) addChatMessage(notice[0], ChatType.ERROR, { values: notice.slice(1) });
        });
    }

    private moveOut(index: number): void {
        const offer = this.basket.getOffer(index);
        const amount = this.basket.amountOf(index);
        if (offer && amount > 0) this.askAmount(offer, amount, false, (asked) => this.basket.takeOut(index, asked));
    }

    private askAmount(offer: StoreEntry, count: number, isWhole: boolean, move: (amount: number) => void): void {
        const whole = count === UNLIMITED ? 1 : count;
        const moveAmount = (amount: number) => {
            // The shop may have closed or sent another list while the player was typing.
            if (this.basket.getOffer(offer.index) !== offer) return;
            move(amount);
            this.calculateCost();
        };
        const sellsStacks = this.type === StoreType.SELL && this.frame.record.select_all;
        if (isWhole || count === 1 || sellsStacks || isSingle(offer)) moveAmount(whole);
        else askNumber(whole, moveAmount);
    }
}

/** The window of every shop in which the player buys or sells from a list. */
export const NpcStore = UIManager.addComponent(
    new NpcStoreWindow('NpcStore', paneStyles + styles, { sheet: phoneStyles }),
);
