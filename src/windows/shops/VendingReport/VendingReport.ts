import { spans } from '../../../core/state/spans';
import { groupThousands } from '../../../core/text/formatText';
import { EntityManager } from '../../../entities/EntityManager';
import { ItemList } from '../../../player/belongings/ItemList';
import { clampTo } from '../../../ui/kit/clampTo';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { createItemCell, createItemName } from '../../../ui/kit/items/itemCells';
import { getScale } from '../../../ui/kit/withinReach';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { ItemInfo } from '../../items/ItemInfo/ItemInfo';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { type ShopEntry, VendingShop } from '../VendingShop/VendingShop';
import styles from './VendingReport.css?raw';
import markup from './VendingReport.html?raw';

const LIST_PX = { min: 100, max: 260 } as const;
const BORDERS_PX = 50;
const WHEEL_PX = 24;

/** A sale, as the server reports it. Older servers name no buyer, time or zeny. */
export interface SaleNotice {
    readonly index: number;
    readonly count: number;
    readonly CID?: number;
    /** The time of the sale, in seconds since 1970. */
    readonly date?: number;
    readonly zeny?: number;
}

interface Sale extends ShopEntry {
    /** The number of the sale's line, from 1. It is also the sale's `index` in the report. */
    readonly reportId: number;
    /** The item's index in the shop. */
    readonly shopindex: number;
    readonly buyer: string;
    readonly zeny?: number;
    readonly date: string;
    readonly date_raw?: number;
}

function formatTime(seconds: number): string {
    const time = new Date(seconds * 1000);
    const join = (separator: string, ...parts: number[]) =>
        parts.map((part) => String(part).padStart(2, '0')).join(separator);
    const day = join('/', time.getMonth() + 1, time.getDate());
    return `${day} - ${join(':', time.getHours(), time.getMinutes(), time.getSeconds())}`;
}

function createLine(sale: Sale): HTMLElement {
    const line = createItemCell(sale, 'rows');
    line.querySelector('.name')?.replaceChildren(sale.buyer);
    const zeny = sale.zeny === undefined ? '' : `${groupThousands(sale.zeny)} Zeny`;
    line.append(createElement('span', 'zeny', zeny), createElement('span', 'date', sale.date));
    return line;
}

class VendingReportWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, width: 400, height: 180 },
        close: () => {
            this.hide();
            this.reset();
        },
    });
    private readonly sales = new ItemList<Sale>();
    private readonly view = new ItemListView(this.sales, {
        layout: 'rows',
        createCell: createLine,
        label: new HoverLabel(this),
        createLabel: (sale) => createItemName(sale),
        labelOffset: { dx: 35, dy: 0 },
        wheelPx: WHEEL_PX,
        onDetails: (sale) => toggleItemDetails(sale, { from: this }),
    });

    override render(): string {
        return markup;
    }

    override init(): void {
        this.view.attach(this.query('.content'));
        this.followGrip(this.query('.extend'), this.query('.content'));
    }

    override onRemove(): void {
        ItemInfo.hide();
    }

    /** Adds a sale. Call this while the shop still lists the sold item. */
    add({ index, count, CID, date, zeny }: SaleNotice): void {
        const entry = VendingShop.getItemByIndex(index);
        if (!entry) return;
        const buyer = (CID !== undefined && EntityManager.getByCID(CID)?.display.name) || 'Unknown';
        const time = date === undefined ? '' : formatTime(date);
        const reportId = this.sales.entries.length + 1;
        this.addItem({ ...entry, reportId, shopindex: index, count, buyer, zeny, date: time, date_raw: date });
    }

    /** Adds a sale to the list, as a line of its own. */
    addItem(sale: Sale): void {
        this.sales.set({ ...sale, index: sale.reportId });
    }

    /** Shows the sales that the player has not seen and closed yet, unless the shop is still open. */
    bringLeftSales(): void {
        if (this.sales.entries.length > 0 && !VendingShop.isShown) this.append();
    }

    reset(): void {
        this.sales.clear();
    }

    private followGrip(grip: HTMLElement, list: HTMLElement): void {
        let start = { y: 0, height: 0, scale: 1 };
        grip.addEventListener('pointerdown', ({ button, pointerId, clientY }) => {
            start = { y: clientY, height: list.offsetHeight, scale: getScale(list) };
            if (button === 0) grip.setPointerCapture(pointerId);
        });
        grip.addEventListener('pointermove', ({ pointerId, clientY }) => {
            if (!grip.hasPointerCapture(pointerId)) return;
            this.ui?.css({ height: clampTo(start.height + (clientY - start.y) / start.scale, LIST_PX) + BORDERS_PX });
        });
    }
}

/** The report of what the merchant's vending store has sold. It is shown when the store closes. */
export const VendingReport = UIManager.addComponent(new VendingReportWindow('VendingReport', styles));

spans.stay.onEnd(() => VendingReport.reset());
