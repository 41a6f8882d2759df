import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemList } from '../../../player/belongings/ItemList';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { createOfferedLabel, createOfferedRow } from '../../../ui/kit/items/itemCells';
import { askAmount } from '../../../ui/kit/prompts';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { standAt } from '../../../ui/window/holdPlace';
import { showItemDetails } from '../../items/ItemInfo/itemDetails';
import { findCorner } from '../placeByCenter';
import styles from './ExchangeWindow.css?raw';
import phoneStyles from './ExchangeWindow.phone.css?raw';

const WIDTH_PX = 280;
const ROW_PX = 32;
const BORDERS_PX = 50;
const ROWS = { min: 8, max: 17 } as const;
const LEAST_HEIGHT_PX = BORDERS_PX + ROWS.min * ROW_PX;

interface ExchangeSide {
    readonly titleMessage: number;
    readonly footer: string;
    readonly isFirst: boolean;
}

/** One of the two lists of an exchange. The player moves items between them, and both hold only copies. */
export class ExchangeWindow extends GUIComponent {
    protected readonly items = new ItemList();
    private readonly side: ExchangeSide;
    private rows: number = ROWS.min;
    private readonly view = new ItemListView(this.items, {
        layout: 'rows',
        createCell: createOfferedRow,
        label: new HoverLabel(this),
        createLabel: createOfferedLabel,
        dragFrom: this.name,
        onDetails: (entry) => showItemDetails(entry, { from: this }),
    });

    constructor(name: string, side: ExchangeSide) {
        super(name, styles, { sheet: phoneStyles });
        this.side = side;
    }

    override render(): string {
        return `<div id="${this.name}" class="ui-window">
            <ui-titlebar msg="${this.side.titleMessage}" buttons="">Storage</ui-titlebar>
            <div class="panel">
                <div class="margin" data-background="basic_interface/chatwin1_mid.bmp"></div>
                <div class="content ui-scroll" data-background="basic_interface/itemwin_mid.bmp"></div>
            </div>
            <ui-footer>${this.side.footer}<ui-grip></ui-grip></ui-footer>
        </div>`;
    }

    override onRemove(): void {
        this.items.clear();
    }

    getItemByIndex(index: number): ItemEntry | null {
        return this.items.get(index) ?? null;
    }

    removeItem(index: number, count: number): ItemEntry | null {
        return this.items.take(index, count) ?? null;
    }

    /** Connects the window's controls. Called in `init`. */
    protected wire(other: ExchangeWindow, rows: number, movesWholeStacks: () => boolean): void {
        this.draggable('.titlebar');
        this.view.attach(this.query('.content'));
        attachResizeHandle(this, '.extend', {
            rows: ROWS,
            getSize: () => ({ rows: this.rows }),
            apply: (size) => this.resize(size.rows),
        });
        const onDrop = ({ index }: ItemEntry) => {
            const entry = other.getItemByIndex(index);
            if (!entry) return;
            if (movesWholeStacks()) this.takeFrom(other, index, countOf(entry));
            else askAmount(entry.count, (amount) => this.takeFrom(other, index, amount));
        };
        attachItemDropTarget(this.query('.ui-window'), { [other.name]: onDrop });
        this.resize(rows);
        this.place();
    }

    private takeFrom(other: ExchangeWindow, index: number, amount: number): void {
        const entry = other.getItemByIndex(index);
        if (!entry || !(amount >= 1)) return;
        const moved = { ...entry, count: entry.count && Math.min(amount, entry.count) };
        other.removeItem(index, countOf(moved));
        this.items.add(moved);
    }

    /** Sets how many pieces of an inventory entry the list shows. */
    hold(index: number, entry: ItemEntry | undefined, count: number): void {
        if (entry && count > 0) this.items.set({ ...entry, count: entry.count && count });
        else this.items.delete(index);
    }

    private resize(rows: number): void {
        this.rows = clampTo(rows, ROWS);
        this.ui?.css({ height: BORDERS_PX + this.rows * ROW_PX });
    }

    /** Places the window so that the two lists are side by side, or one above the other on an upright phone. */
    private place(): void {
        const { isFirst } = this.side;
        standAt(this, (screen) =>
            screen.width < 2 * WIDTH_PX
                ? findCorner(screen, WIDTH_PX, isFirst ? 2 * LEAST_HEIGHT_PX : 0)
                : findCorner(screen, isFirst ? 655 : 10, 200),
        );
    }
}
