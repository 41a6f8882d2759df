/*
 * Shows the carried items by tab in a grid, with counters, and passes on what the player does with
 * them. `bag` holds the items, and the frame's record holds the chosen tab, the size and, in some
 * layouts, the lock switches. The list's filter reads the tab from that record, so a change of tab
 * writes it first and then redraws. A use passes through an optional guard, then the workbench,
 * and then goes to the request or callback that fits the item. Options decide which of these parts
 * a layout has.
 */
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { itemRequests } from '../../../player/belongings/itemRequests';
import { findTab, findUse, getUse, isMountItem, TAB } from '../../../player/belongings/itemRules';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { isEscape, takeEscape } from '../../../ui/kit/keys';
import { Tabs } from '../../../ui/kit/Tabs';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { BasicInfo } from '../../status/BasicInfo/BasicInfo';
import { toggleItemDetails } from '../ItemInfo/itemDetails';
import { isItemPickerShown, offerToWorkbench, transferItemToOtherUI } from '../inventoryTransfer';
import styles from './Inventory.css?raw';
import phoneStyles from './Inventory.phone.css?raw';
import { InventoryLocks, type LockRecord } from './InventoryLocks';
import { linkInChat, listDropRules, requestExpansion, requestFavorite } from './inventoryActions';
import { type CellMarks, createInventoryCell } from './inventoryCells';
import { type InventoryOptions, renderInventory } from './inventoryMarkup';
import { addToSwitchList, removeFromSwitchList } from './switchList';

const CELL_PX = 32;
const COLUMNS = { min: 6, max: 8 } as const;
const ROWS = { min: 2, max: 5 } as const;
/** The size of the window's borders around its cells. */
const BORDERS_PX = { width: 55, resizableWidth: 59, resizableHeight: 62 } as const;

type InventoryRecord = LockRecord & { width: number; height: number };

/**
 * `defaultHeight` is a number of rows in a layout whose height can change, and a number of pixels
 * in the others. The lock switches are added only with the tab for favourites; otherwise the
 * spread of undefined adds nothing.
 */
const createDefaults = ({ defaultHeight, favoriteTab }: InventoryOptions) => ({
    x: 0,
    y: UIVersionSelector.getInventoryVersion() > 0 ? 172 : 120,
    width: 7,
    height: defaultHeight,
    show: false,
    reduce: false,
    tab: TAB.USABLE,
    magnet_top: false,
    magnet_bottom: false,
    magnet_left: true,
    magnet_right: false,
    ...(favoriteTab && { itemlock: false, itemcomp: true, npcsalelock: false }),
});

/**
 * The pictures count from 1 and the tabs from 0, so tab 0 uses `tab_itm_01.bmp`.
 */
const getStripPicture = (tab: number) => `basic_interface/tab_itm_0${tab + 1}.bmp`;

/** One layout of the inventory: it draws what the bag holds, and only asks for things to be done. */
class InventoryWindow extends GUIComponent {
    override staysAtWarp = true;
    /**
     * The defaults are a function because `options` is set only after the field initialisers have
     * run.
     */
    readonly frame: Frame<InventoryRecord> = new Frame<InventoryRecord>(this, {
        defaults: () => createDefaults(this.options),
    });

    /** Called when a card is used. Set by the module that waits for the list of items that the card fits into. */
    onUseCard: (index: number) => void = () => {};
    /**
     * If set, this function is called whenever the player uses an item. The item is used when it calls `use`: at once,
     * later or never.
     */
    useGuard: ((entry: ItemEntry, use: () => void) => void) | undefined;

    /** Called when the player tries to use an item of a kind that has no use by itself. */
    onUnusable: () => void = () => {};

    private readonly options: InventoryOptions;
    private readonly view: ItemListView = new ItemListView(bag.carried, {
        layout: 'grid',
        // Read anew for each entry, so after `record.tab` has changed, a redraw is enough to show
        // the other tab.
        isListed: (entry) => findTab(entry, Boolean(this.options.favoriteTab)) === this.frame.record.tab,
        createCell: (entry) => createInventoryCell(entry, this.options, this.getMarks(entry.index)),
        label: new HoverLabel(this),
        dragFrom: 'Inventory',
        onDetails: (entry) => toggleItemDetails(entry, { compare: true, from: this }),
        onTransfer: (entry) => transferItemToOtherUI(entry, 'Inventory'),
        onUse: (entry) => this.useItem(entry),
        usesUp: true,
        // A click with shift held puts a link to the item in the chat; a plain click does nothing
        // here.
        onClick: (entry, { shiftKey }) => shiftKey && linkInChat(entry),
    });
    /**
     * Exists only in layouts with the tab for favourites, and only after `init` has wired the
     * tabs.
     */
    private locks: InventoryLocks | undefined;

    constructor(options: InventoryOptions) {
        // Only the layouts with a tab for favourites have a phone stylesheet.
        super(options.name, styles, options.favoriteTab ? { form: 'own', sheet: phoneStyles } : { form: 'list' });
        this.options = options;
    }

    override render(): string {
        return renderInventory(this.options);
    }

    override init(): void {
        const { resizableHeight, favoriteTab, inventoryExpansion, hostDropPreventDefault = false } = this.options;
        // Comes before the list is attached, because it may correct `record.tab`, which the list's
        // filter reads.
        this.wireTabs();
        this.view.attach(this.query('.content'), this.query('.scroll-host'));
        attachResizeHandle(this, '.extend', {
            columns: COLUMNS,
            rows: resizableHeight ? ROWS : undefined,
            getSize: () => ({ columns: this.frame.record.width, rows: this.frame.record.height }),
            apply: ({ columns, rows }) => this.resize(columns, rows),
        });
        attachItemDropTarget(this.query('.ui-window'), listDropRules(), { acceptsMouse: hostDropPreventDefault });
        if (favoriteTab) {
            // Receives the frame's own record, so the lock switches are kept in the same object as
            // the window's size and tab.
            this.locks = new InventoryLocks(this, this.frame.record);
            this.query('.sort').addEventListener('click', () => this.relist());
        }
        if (inventoryExpansion) {
            this.query('.item_expansion').addEventListener('click', () => requestExpansion(bag.carried.entries));
        }
        // The count and its limit depend on three sources, so a change in any of them redraws both
        // numbers.
        for (const onChange of [bag.carried.onChange, bag.worn.onChange, bag.onLimit])
            onChange(() => this.showCounts());
        this.showCounts();
        // Opening the window turns off the light that announces new items; their marks stay until
        // `markSeen`.
        this.onShown(() => BasicInfo.getUI()?.setItemLight(false));
    }

    override onAppend(): void {
        this.resize(this.frame.record.width, this.frame.record.height);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        // True leaves the key to others: it is returned for any other key and while the window is
        // hidden.
        if (!isEscape(event) || !this.isShown) return true;
        this.frame.close();
        this.markSeen();
        return takeEscape(event);
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        // Any command other than the toggle just turns the light off.
        if (cmd === 'TOGGLE') this.toggle();
        else BasicInfo.getUI()?.setItemLight(false);
    }

    /** Shows or hides the window. Unlike the close button, hiding it here marks all items as seen. */
    toggle(): void {
        this.frame.toggle();
        if (this.isShown) BasicInfo.getUI()?.setItemLight(false);
        else this.markSeen();
    }

    /**
     * Clamps the size and applies it. In the resizable layout, 7 columns and 2 rows give 283 by
     * 126 pixels with the borders. In a layout of fixed height, 7 columns give a width of 279, and
     * the height is `defaultHeight` itself.
     */
    resize(columns: number, rows: number): void {
        const { record } = this.frame;
        const { resizableHeight, defaultHeight } = this.options;
        record.width = clampTo(columns, COLUMNS);
        // With a fixed height, the saved number of rows is left untouched, as nothing reads it for
        // the window's height.
        if (resizableHeight) record.height = clampTo(rows, ROWS);
        this.query('.content').style.setProperty('--columns', String(record.width));
        this.ui?.css({
            width: record.width * CELL_PX + (resizableHeight ? BORDERS_PX.resizableWidth : BORDERS_PX.width),
            height: resizableHeight ? record.height * CELL_PX + BORDERS_PX.resizableHeight : defaultHeight,
        });
    }

    /** Uses an item. False while an open window lets the player pick items by using them. */
    onUseItem(index: number): boolean {
        // While a picker is open, using an item means choosing it, so no request may be sent.
        if (isItemPickerShown(UIManager.components)) return false;
        itemRequests.use(index);
        return true;
    }

    useItem(entry: ItemEntry): void {
        // The guard gets a callback and may delay it or drop it, so code after this call can't
        // assume that the item was used.
        if (this.useGuard) this.useGuard(entry, () => this.use(entry));
        else this.use(entry);
    }

    addItemtoSwitch(index: number): void {
        // Layouts without the second set of equipment ignore the call.
        if (this.options.equipSwitch) addToSwitchList(index);
    }

    removeItemFromSwitch(index: number): void {
        if (this.options.equipSwitch) removeFromSwitchList(index);
    }

    private markSeen(): void {
        bag.clearNewItems();
        BasicInfo.getUI()?.setItemLight(false);
    }

    /**
     * Picks the request for an entry. The order counts: a worn mount item is taken off, then an
     * open workbench may claim the entry, and only then does the item's own use decide.
     */
    private use(entry: ItemEntry): void {
        const { index, location = 0 } = entry;
        if (isMountItem(entry) && entry.equipped) {
            itemRequests.unequip(index);
            return;
        }
        if (this.options.refineEnchant && offerToWorkbench(entry)) return;
        const use = findUse(entry);
        if (use === 'use') this.onUseItem(index);
        else if (use === 'card') this.onUseCard(index);
        else if (use === 'equip') itemRequests.equip(index, location);
        else if (!getUse(entry)) this.onUnusable();
    }

    private wireTabs(): void {
        const { tabSprite, favoriteTab, tabDropPreventDefault = false } = this.options;
        const { record } = this.frame;
        const buttons = this.queryAll('.tabs button');
        const tabs = new Tabs(buttons, {
            selected: record.tab,
            strip: tabSprite ? { element: this.query('.tabs'), picture: getStripPicture } : undefined,
            // The tab is stored before the redraw, because the filter reads it. `locks` is still
            // undefined until `init` creates it, hence the optional call.
            onSelect: (tab) => {
                record.tab = tab;
                this.relist();
                this.locks?.refresh();
            },
        });
        // The saved tab may not exist in this layout, so the record takes over the tab that is
        // really selected.
        record.tab = tabs.selected;
        if (!favoriteTab) return;
        buttons.forEach((button, tab) => {
            // A drop on the favourites tab asks to mark the item as a favourite, and a drop on
            // another tab asks to unmark it.
            const rules = { Inventory: (entry: ItemEntry) => requestFavorite(entry, tab === TAB.FAV) };
            attachItemDropTarget(button, rules, { acceptsMouse: tabDropPreventDefault });
        });
    }

    private relist(): void {
        // The new list may be shorter than the old one, so it starts at the top.
        this.query('.scroll-host').scrollTop = 0;
        this.view.redraw();
    }

    private getMarks(index: number): CellMarks {
        // An item counts as switched if the second set of equipment holds anything under its
        // index.
        return { isNew: bag.newItems.includes(index), isSwitched: bag.secondSet.get(index) !== undefined };
    }

    private showCounts(): void {
        // Layouts with the tab for favourites put the slash into this text, so 12 items read as
        // `12 / ` before the limit.
        this.query('.ncnt').textContent = this.options.favoriteTab ? `${bag.count} / ` : String(bag.count);
        this.query('.mcnt').textContent = String(bag.limit);
    }
}

const InventoryWindowFactory = (options: InventoryOptions) => UIManager.addComponent(new InventoryWindow(options));

/**
 * Each set of options builds on the one before, so a change here reaches the later layouts too,
 * unless they override it as the last one does with its height.
 */
const V1 = { defaultHeight: 193, favoriteTab: true };
const V2 = { ...V1, equipSwitch: true, hostDropPreventDefault: true };
const V3 = { ...V2, enchantGrade: true, inventoryExpansion: true, refineEnchant: true, tabDropPreventDefault: true };

/** The window with the items that the player's character carries. */
export const Inventory = UIVersionSelector.getUIController('Inventory', {
    default: InventoryWindowFactory({ name: 'InventoryV0', defaultHeight: 2, resizableHeight: true, tabSprite: true }),
    common: {
        20_111_207: InventoryWindowFactory({ ...V1, name: 'InventoryV1' }),
        20_170_208: InventoryWindowFactory({ ...V2, name: 'InventoryV2' }),
        20_181_219: InventoryWindowFactory({ ...V3, name: 'InventoryV3', defaultHeight: 194 }),
    },
    re: {},
    prere: {},
});

// Hands the bag the record of the layout in use, so that its locks are the switches that the
// player sets in that window.
Inventory.onLayoutChosen((layout) => {
    bag.locks = layout.frame.record;
});
