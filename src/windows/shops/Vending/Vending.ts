import { KeyState } from '../../../core/input/KeyState';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { groupThousands, readWholeNumber } from '../../../core/text/formatText';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { isBuyable } from '../../../db/lookups/items/itemRecipes';
import { getMessage } from '../../../db/lookups/messages';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { cart } from '../../../player/belongings/cart';
import { character } from '../../../player/status/character';
import { toShownWeight } from '../../../player/status/listMeans';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { beginWriting } from '../../../ui/kit/beginWriting';
import { clampTo } from '../../../ui/kit/clampTo';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { createItemCell, createOfferedLabel, createOfferedRow, type ItemLayout } from '../../../ui/kit/items/itemCells';
import { askNumber } from '../../../ui/kit/prompts';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { createPriceText } from '../createPriceText';
import { placePanes } from '../placePanes';
import { StorePane } from '../StorePane';
import phoneStyles from '../shop.phone.css?raw';
import paneStyles from '../storePanes.css?raw';
import { type DraftEntry, isStackable, ShopDraft } from './ShopDraft';
import styles from './Vending.css?raw';
import markup from './Vending.html?raw';
import { VendingModelMessage } from './VendingModelMessage';

const { CZ } = PACKET;

const Type = { VENDING_STORE: 0, BUYING_STORE: 1 } as const;
type Type = (typeof Type)[keyof typeof Type];

/** The titles of the two panes: message ids, with texts for the case that a message is missing. */
const TITLES = {
    [Type.VENDING_STORE]: { input: [232, 'Available Items for Vending'], output: [224, 'Vending'] },
    [Type.BUYING_STORE]: { input: [1733, 'Available Items for Buying'], output: [1720, 'Buying'] },
} as const;
const MOST_INPUT_ROWS = 6;
/** The number of visible rows. A shop with more slots scrolls. */
const SHOP_ROWS = { min: 1, max: 15 } as const;

interface Opening {
    /** The number of different entries that the shop may hold. */
    readonly itemcount: number;
}

const getCountText = (entry: DraftEntry) => (isStackable(entry) ? String(entry.count) : '');

function createCell(entry: DraftEntry, layout: ItemLayout, countText = getCountText(entry)): HTMLElement {
    const cell = layout === 'rows' ? createOfferedRow(entry) : createItemCell(entry, layout);
    cell.querySelector('.count')?.replaceChildren(countText);
    if (cell.classList.toggle('damaged', Boolean(entry.IsDamaged)))
        showPicture(cell, 'basic_interface/itemwin_mid.bmp');
    return cell;
}

function createShopRow(entry: DraftEntry, isBuying: boolean): HTMLElement {
    const row = createCell(entry, 'rows', isBuying ? String(entry.total) : undefined);
    const price = createElement('span', 'price', `${getMessage(1721)} `);
    price.append(createPriceText(entry.price));
    row.append(isBuying ? createElement('span', 'wanted-amount', `${entry.count} ea`) : '', price);
    return row;
}

class VendingWindow extends GUIComponent {
    override captureKeyEvents = true;
    readonly Type = Type;
    override staysInPage = true;
    readonly frame = new Frame(this, {
        defaults: {
            inputWindow: { x: 100, y: 100, height: 2 },
            outputWindow: { x: 390, y: 260, height: 5 },
            select_all: false,
        },
        handle: false,
        escape: 'consume',
        close: () => this.close(),
    });
    isOpen = false;
    /** The name of the last shop that was submitted. */
    _shopname = '';

    private readonly label = new HoverLabel(this);
    private readonly inputPane = new StorePane(this, 'InputWindow', MOST_INPUT_ROWS);
    private readonly outputPane = new StorePane(this, 'OutputWindow');
    private readonly draft = new ShopDraft();
    private unfollow: (() => void) | undefined;

    private get nameField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.shopname');
    }

    private get limitField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.limit');
    }

    private get limit(): number {
        return readWholeNumber(this.limitField.value) ?? 0;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        const { draft, inputPane, outputPane } = this;
        const onDetails = (entry: DraftEntry, { target }: MouseEvent) => {
            if ((target as Element).matches('.icon'))
                toggleItemDetails(draft.getSource(entry.index) ?? entry, { from: this });
        };
        new ItemListView(draft.available, {
            layout: 'grid',
            createCell: (entry) => createCell(entry, 'grid'),
            getCountText,
            label: this.label,
            createLabel: (entry) =>
                createOfferedLabel((draft.isBuying ? bag.carried : cart.items).get(entry.index) ?? entry),
            labelOffset: { dx: -10, dy: -20 },
            getPayload: ({ index }) => inputPane.getPayload(index),
            onUse: ({ index }) => this.movesByDoubleClick() && this.moveIn(index),
            onDetails,
        }).attach(inputPane.query('.list'));
        const rows = new ItemListView(draft.shop, {
            layout: 'rows',
            createCell: (entry) => createShopRow(entry, draft.isBuying),
            getPayload: ({ index }) => outputPane.getPayload(index),
            onUse: ({ index }) => this.movesByDoubleClick() && this.moveOut(index),
            onDetails,
        });
        rows.attach(outputPane.query('.list'));
        draft.shop.onChange((change) => {
            // When more pieces are added, the price of the whole entry may change, so its row is drawn again.
            if (change.kind === 'counted') rows.refresh(change.entry.index);
            if (change.kind !== 'added' || !draft.isBuying) return;
            this.limitField.value = String(this.limit + change.entry.count * change.entry.price);
        });
        inputPane.onDrop((_from, index) => this.moveOut(index));
        outputPane.onDrop((_from, index) => this.moveIn(index));
        character.onChange(({ zeny, weight }) => (zeny ?? weight) !== undefined && this.showOwnMeans());
        this.limitField.addEventListener('click', () => this.limitField.select());
        this.query('.ok').addEventListener('click', () => this.onSubmit());
        this.query('.cancel').addEventListener('click', () => this.send({ result: 0 }));
        spans.stay.onEnd(() => {
            this._shopname = '';
            this.onClose();
            this.setType(Type.VENDING_STORE);
        });
    }

    override onAppend(): void {
        this.inputPane.setLayout(this.frame.record.inputWindow);
        this.outputPane.setLayout(this.frame.record.outputWindow);
        this.onClose();
    }

    override onRemove(): void {
        if (this.isOpen) InputBox.hide();
        VendingModelMessage.hide();
        this.setList([]);
        this.onClose();
    }

    override onResize(): void {
        placePanes([this.inputPane, this.outputPane]);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode !== KeyState.ESCAPE && this.isEditableFocused()) event.stopImmediatePropagation();
        return this.frame.onKeyDown(event);
    }

    /**
     * Sets the kind of shop. It can't change while the window is open, or a cart's goods would be sent as a buying
     * store.
     */
    setType(type: Type): void {
        if (this.isOpen) return;
        this.draft.isBuying = type === Type.BUYING_STORE;
        const { input, output } = TITLES[type];
        this.inputPane.query('.text').textContent = getMessage(input[0], input[1]);
        this.outputPane.query('.text').textContent = getMessage(output[0], output[1]);
        for (const element of this.queryAll('.buying')) element.hidden = !this.draft.isBuying;
    }

    onVendingSkill(opening: Opening): void {
        this.open(opening, cart.items.entries);
    }

    onBuyingSkill(opening: Opening): void {
        const entries = bag.carried.entries.filter((entry) => isStackable(entry) && isBuyable(entry.ITID));
        this.open(opening, entries);
    }

    setList(entries: readonly ItemEntry[]): void {
        this.draft.fill(entries);
    }

    onSubmit(): void {
        const { draft, limit } = this;
        const storeName = this.nameField.value;
        if (this.refuse(draft.check(storeName, limit, character.figures.zeny))) return;
        this._shopname = storeName;
        this.send({ result: 1, storeName, storeList: draft.storeList }, limit);
    }

    onClose(): void {
        this.hide();
        this.isOpen = false;
        this.nameField.value = '';
        this.limitField.value = '';
        this.unfollow?.();
    }

    private open({ itemcount }: Opening, entries: readonly ItemEntry[]): void {
        if (this.isOpen) return;
        this.show();
        this.isOpen = true;
        const source = this.draft.isBuying ? bag.carried : cart.items;
        this.unfollow = source.onChange((change) => {
            if (change.kind === 'cleared') this.setList([]);
            else this.draft.follow(change.entry.index, source.get(change.entry.index));
        });
        this.draft.slotLimit = itemcount;
        this.setList(entries);
        this.outputPane.setRows(clampTo(itemcount, SHOP_ROWS));
        this.showOwnMeans();
        this.onResize();
        beginWriting(this, this.nameField);
    }

    private showOwnMeans(): void {
        const { zeny, weight } = character.figures;
        this.query('.zeny').textContent = groupThousands(zeny);
        this.query('.weight').textContent = [weight.value, weight.max]
            .map((w) => Math.trunc(toShownWeight(w)))
            .join('/');
    }

    /** Closes the shop, but leaves the window in the page for the next time. */
    private close(): void {
        this.onRemove();
        this.frame.save();
    }

    private send(shop: { result: number; storeName?: string; storeList?: DraftEntry[] }, LimitZeny = 0): void {
        if (this.draft.isBuying) sendRequest(CZ.REQ_OPEN_BUYING_STORE, { ...shop, LimitZeny });
        else sendRequest(CZ.REQ_OPENSTORE2, shop);
        this.close();
    }

    /** Shows a refusal. True when there was one. */
    private refuse(messageId: number | undefined): boolean {
        if (messageId) VendingModelMessage.setInit(messageId);
        return Boolean(messageId);
    }

    /** In a vending store, a mouse moves rows only by dragging. */
    private movesByDoubleClick(): boolean {
        return this.draft.isBuying || Session.isTouchDevice;
    }

    private moveIn(index: number): void {
        const { draft } = this;
        const source = draft.getSource(index);
        if (!source || draft.isFull) return;
        this.askAmount(source, source.total, (amount) => {
            const add = (price: number) => {
                // While the player answered the questions, the amount may have become smaller, or 0.
                const held = draft.getSource(index);
                if (held && price > 0)
                    this.refuse(draft.checkAmount(amount, held.total) ?? draft.add(held, amount, price));
            };
            askNumber(0, add, { type: 'price' });
        });
    }

    private moveOut(index: number): void {
        const source = this.draft.getSource(index);
        const listed = this.draft.shop.get(index);
        if (!source || !listed) return;
        this.askAmount(source, listed.count, (amount) => {
            const held = this.draft.getSource(index);
            if (held) this.draft.takeOut(held, amount);
        });
    }

    private askAmount(source: DraftEntry, whole: number, move: (amount: number) => void): void {
        const { draft } = this;
        if (!draft.isBuying && (whole === 1 || !isStackable(source))) move(whole);
        else askNumber(whole, (amount) => amount > 0 && !this.refuse(draft.checkAmount(amount, whole)) && move(amount));
    }
}

/** The window in which a merchant sets up a vending store or a buying store. */
export const Vending = UIManager.addComponent(
    new VendingWindow('Vending', paneStyles + styles, { sheet: phoneStyles }),
);
