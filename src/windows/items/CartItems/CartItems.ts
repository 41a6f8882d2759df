/*
 * Shows what lies in the player's cart as a grid of cells, with counters for number and weight.
 * Items and load come from `cart`, whose events redraw the counters and the scroll bar's cover,
 * while clicks and drops hand entries on to the shared transfer functions. The window's size is
 * kept in the frame's record as columns and rows, and `resize` turns it into pixels. Appending the
 * window, the shortcut and `followCart` each check that the player has a cart.
 */
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { cart } from '../../../player/belongings/cart';
import { toShownWeight } from '../../../player/status/listMeans';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { createCellLabel } from '../../../ui/kit/items/itemCells';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { openBeneath } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import phoneStyles from '../../kit/gridWindow.phone.css?raw';
import { toggleItemDetails } from '../ItemInfo/itemDetails';
import { listMoveRules, moveItem, transferItemToOtherUI } from '../inventoryTransfer';
import styles from './CartItems.css?raw';
import markup from './CartItems.html?raw';

const CELL_PX = 32;
const SCROLL_BAR_PX = 13;
/** The size of the window's borders around its cells. */
const BORDERS_PX = { width: 55, height: 50 } as const;
const COLUMNS = { min: 6, max: 9 } as const;
const ROWS = { min: 2, max: 6 } as const;

/**
 * The strict comparison matters: with no player entity the result is undefined, which doesn't
 * count as lacking a cart.
 */
const lacksCart = () => getPlayer()?.hasCart === false;

class CartItemsWindow extends GUIComponent {
    /**
     * Width and height are counts of cells here, so the window starts with 7 columns and 4 rows.
     */
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, width: 7, height: 4, show: false, reduce: false },
        escape: true,
    });

    private readonly view = new ItemListView(cart.items, {
        layout: 'grid',
        label: new HoverLabel(this),
        createLabel: (entry) => createCellLabel(entry, [ItemTypes.WEAPON, ItemTypes.ARMOR]),
        dragFrom: 'CartItems',
        onDetails: (entry) => toggleItemDetails(entry, { compare: true, from: this }),
        onTransfer: (entry) => transferItemToOtherUI(entry, 'CartItems'),
        // Using an entry in the cart moves it to the inventory and doesn't consume it.
        onUse: (entry) => moveItem(entry, 'CartItems', 'Inventory'),
    });

    override render(): string {
        return markup;
    }

    override init(): void {
        this.view.attach(this.query('.content'));
        // The number of entries decides whether the scroll bar is covered, so it is checked again
        // after each change.
        cart.items.onChange(() => this.coverScrollBar());
        cart.onLoad(() => this.showLoad());
        // The load may have been set before this listener existed, so it is also shown once now.
        this.showLoad();
        attachResizeHandle(this, '.extend', {
            columns: COLUMNS,
            rows: ROWS,
            getSize: () => ({ columns: this.frame.record.width, rows: this.frame.record.height }),
            apply: ({ columns, rows }) => this.resize(columns, rows),
        });
        attachItemDropTarget(this.query('#CartItems'), listMoveRules('CartItems'));
    }

    override onAppend(): void {
        // A saved record may say that the window is open although this character has no cart.
        if (lacksCart()) this.frame.putAway();
        // Brings the saved size into the limits and applies it to the newly appended elements.
        this.resize(this.frame.record.width, this.frame.record.height);
    }

    override onShortCut(command: ShortCutCommand): void {
        if (!lacksCart()) this.frame.onShortCut(command);
    }

    /** Hides the window when the player has no cart. With the next cart it returns, unless the player has closed it. */
    followCart(): void {
        if (lacksCart()) this.frame.putAway();
        else openBeneath(() => this.frame.bringBack());
    }

    /**
     * Clamps the size, stores it and applies it. With 7 columns and 4 rows, the cells take 224 by
     * 128 pixels, the content becomes 237 by 128 with the scroll bar, and the window 279 by 178
     * with its borders.
     */
    resize(columns: number, rows: number): void {
        const { record } = this.frame;
        record.width = clampTo(columns, COLUMNS);
        record.height = clampTo(rows, ROWS);
        const width = record.width * CELL_PX;
        const height = record.height * CELL_PX;
        Object.assign(this.query('.content').style, { width: `${width + SCROLL_BAR_PX}px`, height: `${height}px` });
        this.ui?.css({ width: width + BORDERS_PX.width, height: height + BORDERS_PX.height });
        // The capacity has changed with the size, so the cover must be judged anew, after the
        // record is written.
        this.coverScrollBar();
    }

    private showLoad(): void {
        const { count, countLimit, weight, weightLimit } = cart.load;
        this.query('.ncnt').textContent = String(count);
        this.query('.mcnt').textContent = String(countLimit);
        this.query('.nwt').textContent = String(toShownWeight(weight));
        this.query('.mwt').textContent = String(toShownWeight(weightLimit));
    }

    private coverScrollBar(): void {
        const { width, height } = this.frame.record;
        // The cover gives way only when the entries exceed the cells. In a grid of 7 by 4, 28
        // entries keep it, and the 29th hides it.
        this.query('.hide').hidden = cart.items.entries.length > width * height;
    }
}

/** The player's push cart. */
export const CartItems = UIManager.addComponent(
    new CartItemsWindow('CartItems', styles, { sheet: phoneStyles, takesItems: true }),
);
