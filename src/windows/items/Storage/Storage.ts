/*
 * Lists the player's storage in rows under tabs, and keeps small sub-windows with copies of some
 * entries in step with it. Both layouts show the shared `storage`, and its changes also pass
 * through `updateFilters` to the copies. Player actions go the other way: drops, uses and
 * transfers are handed to the functions of `inventoryTransfer`. Titles, counts and searches need
 * the built markup, so they come after `init`.
 */
import { spans } from '../../../core/state/spans';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import type { ItemListChange } from '../../../player/belongings/ItemList';
import { storage } from '../../../player/belongings/storage';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { keepTypedKeys } from '../../../ui/kit/keys';
import { Tabs } from '../../../ui/kit/Tabs';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { showItemDetails } from '../ItemInfo/itemDetails';
import { listMoveRules, moveItem, transferItemToOtherUI } from '../inventoryTransfer';
import styles from './Storage.css?raw';
import phoneStyles from './Storage.phone.css?raw';
import { StorageFilter } from './StorageFilter';
import { getStripPicture, renderStorage, type StorageFeatures } from './storageMarkup';
import { findStorageTab, matchesSearch, STORAGE_TABS, sortEntries } from './storageTabs';

/**
 * The list is a whole number of rows high, from 8 × 32 = 256 to 17 × 32 = 544 pixels.
 */
const ROW_PX = 32;
const ROWS = { min: 8, max: 17 } as const;
const FILTER_LABEL = { dx: 0, dy: -24 } as const;

/** One layout of the storage. It only asks the server for moves, and changes its list when the server says so. */
class StorageWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 500, height: 8, tab: 0 },
        // The arrow looks up `onClosePressed` at the moment of closing, so a handler assigned
        // after construction is the one that runs.
        close: () => this.onClosePressed(),
        escape: true,
    });

    /** Called when the player closes the window. The engine then knows that later packets must not open it again. */
    onClosePressed: () => void = () => {};

    private readonly features: StorageFeatures;
    private readonly label = new HoverLabel(this);
    private readonly view = new ItemListView(storage, {
        layout: 'rows',
        // Reads the current tab on each call, so a change of `record.tab` needs a redraw but no
        // new view.
        isListed: (entry) => findStorageTab(entry) === this.frame.record.tab,
        order: (entries) => sortEntries(entries, this.order),
        label: this.label,
        dragFrom: 'Storage',
        onDetails: (entry) => showItemDetails(entry, { from: this }),
        onTransfer: (entry) => transferItemToOtherUI(entry, 'Storage'),
        onUse: (entry) => moveItem(entry, 'Storage', 'Inventory'),
    });
    /** The open sub-windows, by tab number or `ItemTypes.SEARCH`. */
    private readonly filters = new Map<number, StorageFilter>();
    /**
     * For `BASE`, `sortEntries` leaves the entries as they are, so a layout without a choice of
     * order keeps that of `storage`.
     */
    private order = 'BASE';
    /**
     * The text of the last search that was started, not what stands in the field now. New entries
     * are matched with it, so half-typed text doesn't affect an open search window.
     */
    private searchText = '';
    /** The title of a storage that has no name from the server. */
    private usualTitle = '';

    /**
     * `features` is set only after `super` returns, so the base constructor must not call `render`
     * or `init`, which both read it.
     */
    constructor(features: StorageFeatures = {}) {
        super('Storage', styles, { sheet: phoneStyles, takesItems: true });
        this.features = features;
    }

    override render(): string {
        return renderStorage(this.features);
    }

    override init(): void {
        // Must come before the first `setTitle`, which overwrites this text.
        this.usualTitle = this.query('.titlebar .text').textContent;
        spans.stay.onEnd(() => {
            this.setItemInfo(0, 0);
            this.setTitle('');
        });
        const { record } = this.frame;
        const tabs = new Tabs(this.queryAll('.tabs button'), {
            selected: record.tab,
            strip: { element: this.query('.tabs'), picture: getStripPicture },
            onSelect: (tab) => {
                record.tab = tab;
                this.relist();
            },
        });
        // Takes over the tab that `tabs` reports, before the view is attached, so that the list
        // and the tab buttons start with the same tab.
        record.tab = tabs.selected;
        this.view.attach(this.query('.content'));
        this.resizeHeight(record.height);
        attachResizeHandle(this, '.extend', {
            rows: ROWS,
            getSize: () => ({ rows: this.frame.record.height }),
            apply: ({ rows }) => this.resizeHeight(rows),
        });
        attachItemDropTarget(this.query('#Storage'), listMoveRules('Storage'));
        storage.onChange((change) => this.updateFilters(change));
        if (this.features.hasFilters) this.wireFilters();
        if (this.features.hasSearch) this.wireSearch();
        if (this.features.hasOrderBy) this.wireOrder();
    }

    override onRemove(): void {
        // Hiding a sub-window runs its `onCloseCallback`, which deletes it from the map, so the
        // loop walks over a copy.
        for (const filter of [...this.filters.values()]) filter.hide();
        if (this.features.hasSearch) this.searchField.value = '';
    }

    /** Shows the server's name for this storage, or the usual title when the name is empty. */
    setTitle(title: string): void {
        this.query('.titlebar .text').textContent = title || this.usualTitle;
    }

    setItemInfo(current: number, limit: number): void {
        this.query('.current').textContent = String(current);
        this.query('.limit').textContent = String(limit);
    }

    /** Replaces the entries with the same indexes, and leaves the others. */
    setItems(entries: readonly ItemEntry[]): void {
        for (const entry of entries) storage.set(entry);
    }

    onSearch(): void {
        if (!this.features.hasSearch) return;
        this.searchText = this.searchField.value;
        // A second search refills the open search window, as `showFilter` finds it under the same
        // id.
        this.showFilter(ItemTypes.SEARCH, 'Search');
    }

    private get searchField(): HTMLInputElement {
        return this.query<HTMLInputElement>('#storage-search-input');
    }

    private relist(): void {
        this.query('.content').scrollTop = 0;
        this.view.redraw();
    }

    private resizeHeight(rows: number): void {
        this.frame.record.height = clampTo(rows, ROWS);
        this.query('.content').style.height = `${this.frame.record.height * ROW_PX}px`;
    }

    private wireFilters(): void {
        this.label.attach(this.query('.filters'), 'button', ({ dataset }) => dataset.title, FILTER_LABEL);
        // The place of a button is its tab number, because `renderFilters` writes the buttons in
        // the order of `STORAGE_TABS`. Another button before them in `.filters` would shift the
        // numbers.
        this.queryAll('.filters button').forEach((button, tab) => {
            button.addEventListener('click', () => {
                const open = this.filters.get(tab);
                if (open) open.hide();
                else this.showFilter(tab, STORAGE_TABS[tab].title, button);
            });
        });
    }

    private wireSearch(): void {
        this.query('.search-button').addEventListener('click', () => this.onSearch());
        keepTypedKeys(this.searchField, () => this.onSearch());
    }

    private wireOrder(): void {
        const selector = this.query<HTMLSelectElement>('.storage-order-by');
        selector.addEventListener('change', () => {
            this.order = selector.value;
            this.relist();
        });
    }

    /**
     * Tab numbers and `ItemTypes.SEARCH` serve as ids side by side, so that value must not equal a
     * tab number from 0 to 6.
     */
    private belongsTo(id: number, entry: ItemEntry): boolean {
        return id === ItemTypes.SEARCH ? matchesSearch(entry, this.searchText) : findStorageTab(entry) === id;
    }

    /** Fills a sub-window, and opens it first if necessary. Its button stays lit until the sub-window closes. */
    private showFilter(id: number, title: string, button?: HTMLElement): void {
        let filter = this.filters.get(id);
        if (!filter) {
            // `StorageFilter` imports this module in turn. That works because each uses the other
            // only inside functions, not while loading.
            filter = new StorageFilter(id);
            filter.onCloseCallback = () => {
                button?.classList.remove('active');
                this.filters.delete(id);
            };
            button?.classList.add('active');
            this.filters.set(id, filter);
            // The sub-window must be built before `setItems`, which writes the title into its
            // markup.
            filter.show();
        }
        const entries = storage.entries.filter((entry) => this.belongsTo(id, entry));
        filter.setItems(title, entries);
        filter.focus();
    }

    private updateFilters(change: ItemListChange<ItemEntry>): void {
        if (change.kind === 'cleared') return;
        const { kind, entry } = change;
        for (const [id, filter] of this.filters) {
            const copy = filter.getItemFromIndex(entry.index);
            if (!copy) {
                // An entry without a copy joins just the sub-windows it belongs to. One that has a
                // copy isn't tested again, only its count is adjusted.
                if (kind !== 'removed' && this.belongsTo(id, entry)) filter.addItem(entry);
                continue;
            }
            // Sub-windows add and take amounts, so the new count becomes a difference. With a copy
            // of 30, a new count of 50 adds 20, a count of 10 takes away 20, and a removal gives 0
            // - 30 and takes away all 30.
            const gain = (kind === 'removed' ? 0 : countOf(entry)) - countOf(copy);
            if (gain > 0) filter.addItem({ ...entry, count: gain });
            else filter.removeItem(entry.index, -gain);
        }
    }
}

/**
 * Both windows are built as the module loads, each with its own order, search text and
 * sub-windows, but only this one is registered at once.
 */
const classic = UIManager.addComponent(new StorageWindow());
const filtered = new StorageWindow({ hasFilters: true, hasSearch: true, hasOrderBy: true });

/** The player's storage, while the server keeps it open. */
export const Storage = UIVersionSelector.getUIController('Storage', {
    default: classic,
    common: { 20_181_219: filtered },
    re: {},
    prere: {},
});

// A change of map removes only registered windows, and both layouts have the same name. So the chosen one is
// registered.
Storage.onLayoutChosen((layout) => UIManager.addComponent(layout));
