import { hasFeature } from '../../../core/state/features';
import { groupThousands, shorten } from '../../../core/text/formatText';
import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getMessage } from '../../../db/lookups/messages';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { ItemList } from '../../../player/belongings/ItemList';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import { attachDropTarget } from '../../../ui/drag/attachDropTarget';
import { endDrag } from '../../../ui/drag/DragPayload';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { createMarkup } from '../../../ui/kit/gameText';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { createItemCell, createItemName } from '../../../ui/kit/items/itemCells';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import phoneStyles from '../../kit/gridWindow.phone.css?raw';
import { Vending } from '../Vending/Vending';
import { VendingReport } from '../VendingReport/VendingReport';
import styles from './VendingShop.css?raw';
import markup from './VendingShop.html?raw';

const { CZ } = PACKET;

const CELL_PX = 32;
const SCROLL_BAR_PX = 13;
const BORDERS_PX = { width: 32, height: 50 } as const;
const COLUMNS = { min: 6, max: 9 } as const;
const ROWS = { min: 2, max: 6 } as const;
const LONGEST_TITLE = 25;

const Type = { VENDING_LIST: 0, BUYING_LIST: 1 } as const;
type Type = (typeof Type)[keyof typeof Type];

export interface ShopEntry extends ItemEntry {
    readonly price: number;
}

class VendingShopWindow extends GUIComponent {
    readonly Type = Type;
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, width: 8, height: 2, reduce: false },
        close: () => this.onSubmit(),
    });
    private type: Type = Type.VENDING_LIST;
    private readonly items = new ItemList<ShopEntry>();
    private readonly view = new ItemListView(this.items, {
        layout: 'grid',
        // The player can drag a cell, but the drag has no data that another window would take.
        createCell: (entry) => Object.assign(createItemCell(entry, 'grid'), { draggable: true }),
        label: new HoverLabel(this),
        createLabel: (entry) => createItemName(entry, ` ${groupThousands(entry.price)} ${getMessage(2328)}`),
        onDetails: (entry) => toggleItemDetails(entry, { from: this }),
        // A double click only hides the label. The item stays in the shop.
        onUse: () => {},
    });

    get list(): readonly ShopEntry[] {
        return this.items.entries;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        this.view.attach(this.query('.content'));
        this.items.onChange(() => this.coverScrollBar());
        this.query('.content').addEventListener('dragend', endDrag);
        attachDropTarget(this.query('#VendingShop'), {});
    }

    override onAppend(): void {
        this.frame.setFolded(false);
        this.resize(this.frame.record.width, this.frame.record.height);
        const name = shorten(Vending._shopname, LONGEST_TITLE);
        this.query('.titlebar .text').textContent = `${getMessage(226)} : ${name}`;
    }

    override onRemove(): void {
        this.items.clear();
    }

    /** The window's button ends the sale, so no key presses it. */
    override pressClose(): boolean {
        return false;
    }

    setType(type: Type): void {
        this.type = type;
    }

    /**
     * Lists the entries. Those of a buying store lack the flag for identified items, but have to show the identified
     * name.
     */
    setItems(entries: readonly ShopEntry[]): void {
        for (const entry of entries) this.addItemSub({ IsIdentified: true, ...entry });
    }

    /** Adds an entry to the list, in a cell of its own. */
    addItemSub(entry: ShopEntry): boolean {
        this.items.set(entry);
        return true;
    }

    /** Records a sale. The shop closes when it is sold out. */
    removeItem(index: number, count: number): ShopEntry | null {
        const entry = this.items.take(index, count);
        if (!entry) return null;
        const name = createMarkup(getItemName(entry)).textContent;
        addChatMessage(231, ChatType.BLUE, { values: [name, count] });
        if (!this.list.some((left) => left.count)) this.onSubmit();
        return entry;
    }

    getItemByIndex(index: number): ShopEntry | null {
        return this.items.get(index) ?? null;
    }

    resize(columns: number, rows: number): void {
        const { record } = this.frame;
        record.width = clampTo(columns, COLUMNS);
        record.height = clampTo(rows, ROWS);
        const [width, height] = [record.width * CELL_PX, record.height * CELL_PX];
        Object.assign(this.query('.content').style, { width: `${width + SCROLL_BAR_PX}px`, height: `${height}px` });
        this.ui?.css({ width: width + BORDERS_PX.width, height: height + BORDERS_PX.height });
        this.coverScrollBar();
    }

    /** Closes the shop. */
    onSubmit(): void {
        const isVending = this.type === Type.VENDING_LIST;
        sendRequest(isVending ? CZ.REQ_CLOSESTORE : CZ.REQ_CLOSE_BUYING_STORE);
        this.hide();
        if (isVending && hasFeature('vendingReport')) VendingReport.show();
    }

    private coverScrollBar(): void {
        const { width, height } = this.frame.record;
        this.query('.hide').hidden = this.list.length > width * height;
    }
}

/** The window in which a merchant sees the own open shop. */
export const VendingShop = UIManager.addComponent(new VendingShopWindow('VendingShop', styles, { sheet: phoneStyles }));
