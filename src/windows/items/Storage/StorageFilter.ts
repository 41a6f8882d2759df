import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemList } from '../../../player/belongings/ItemList';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { keepAbove } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { showItemDetails } from '../ItemInfo/itemDetails';
import { moveItem, transferItemToOtherUI } from '../inventoryTransfer';
import { Storage } from './Storage';
import styles from './StorageFilter.css?raw';
import phoneStyles from './StorageFilter.phone.css?raw';
import { renderStorageFilter } from './storageMarkup';

const ROW_PX = 32;
const ROWS = { min: 4, max: 10 } as const;
/** How far each new window opens beside the one before. */
const STAGGER_PX = 20;

/** A small window with copies of some of the storage's entries: those of one tab, or what a search has found. */
export class StorageFilter extends GUIComponent {
    readonly frame: Frame<{ x: number; y: number; height: number }>;
    onCloseCallback: (() => void) | undefined;

    private readonly items = new ItemList();
    private readonly view = new ItemListView(this.items, {
        layout: 'rows',
        label: new HoverLabel(this),
        dragFrom: 'Storage',
        onDetails: (entry) => showItemDetails(entry, { from: this }),
        onTransfer: (entry) => transferItemToOtherUI(entry, 'Storage'),
        onUse: (entry) => moveItem(entry, 'Storage', 'Inventory'),
    });

    constructor(id: number) {
        super(`StorageFilter_${id}`, styles, { sheet: phoneStyles });
        const stagger = STAGGER_PX * id;
        this.frame = new Frame(this, { defaults: { x: 300 + stagger, y: 200 + stagger, height: 4 } });
        // `UIManager` doesn't register this window, but the window needs it to come to the front of the others.
        this.manager = UIManager;
        this.onHidden(() => this.onCloseCallback?.());
    }

    override render(): string {
        return renderStorageFilter(this.name);
    }

    override init(): void {
        this.view.attach(this.query('.content'));
        attachResizeHandle(this, '.extend', {
            rows: ROWS,
            getSize: () => ({ rows: this.frame.record.height }),
            apply: ({ rows }) => this.resizeHeight(rows),
        });
        this.resizeHeight(this.frame.record.height);
    }

    override initOnPhone(): void {
        this.placeRule = { partner: () => Storage, sides: ['right', 'left', 'below'] };
        // With the inventory open too, a phone has no free place for this window, so it lies over the storage's list.
        this.onShown(() => this._host && Storage._host && keepAbove(this._host, Storage._host));
    }

    override onRemove(): void {
        this.items.clear();
    }

    setItems(title: string, entries: readonly ItemEntry[]): void {
        this.query('.titlebar .text').textContent = title;
        this.items.clear();
        for (const entry of entries) this.items.add(entry);
    }

    addItem(entry: ItemEntry): void {
        this.items.add(entry);
    }

    removeItem(index: number, count: number): void {
        this.items.take(index, count);
    }

    getItemFromIndex(index: number): ItemEntry | undefined {
        return this.items.get(index);
    }

    resizeHeight(rows: number): void {
        this.frame.record.height = clampTo(rows, ROWS);
        this.query('.content').style.height = `${this.frame.record.height * ROW_PX}px`;
    }
}
