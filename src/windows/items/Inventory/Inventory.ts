import { KeyState } from '../../../core/input/KeyState';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { countOf } from '../../../db/lookups/items/ItemEntry';
import { ItemList, type ItemListChange } from '../../../player/belongings/ItemList';
import { findTab, findUse, getFavoritePlacement, isMountItem, isWorn, TAB } from '../../../player/belongings/itemRules';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { Tabs } from '../../../ui/kit/Tabs';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { Refine } from '../../crafting/Refine/Refine';
import { offerToWorkbench } from '../../crafting/workbench/offerToWorkbench';
import { BasicInfo } from '../../status/BasicInfo/BasicInfo';
import { Equipment } from '../Equipment/Equipment';
import { toggleItemDetails } from '../ItemInfo/itemDetails';
import styles from './Inventory.css?raw';
import { InventoryLocks, type LockRecord } from './InventoryLocks';
import { linkInChat, listDropRules, requestExpansion, requestFavorite, transferStack } from './inventoryActions';
import { type CellMarks, createInventoryCell, showCellMarks } from './inventoryCells';
import { type InventoryOptions, renderInventory } from './inventoryMarkup';
import { addToSwitchList, removeFromSwitchList, showRegistered } from './switchList';

const CELL_PX = 32;
const COLUMNS = { offset: 25, min: 6, max: 8 } as const;
const ROWS = { offset: 20, min: 2, max: 5 } as const;
/** What the window has around its cells. */
const BORDERS_PX = { width: 55, resizableWidth: 59, resizableHeight: 62 } as const;
const BASE_LIMIT = 100;

type InventoryRecord = LockRecord & { width: number; height: number };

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

const getStripPicture = (tab: number) => `basic_interface/tab_itm_0${tab + 1}.bmp`;

/** One layout of the inventory. It only asks for things to be done, and changes its list when it is told to. */
class InventoryWindow extends GUIComponent {
    readonly TAB = TAB;
    readonly frame: Frame<InventoryRecord> = new Frame<InventoryRecord>(this, {
        defaults: () => createDefaults(this.options),
    });
    readonly newItems: number[] = [];
    /** The indexes that have been worn: what comes back from the body is not new. */
    readonly equippedItems: number[] = [];
    /** The entries registered for switching, one for each location. */
    readonly equipswitchlist: ItemEntry[] = [];

    onUseItem: (index: number) => void = () => {};
    onUseCard: (index: number) => void = () => {};
    onEquipItem: (index: number, location: number) => void = () => {};
    /** A stack has come, changed its count or gone (count 0). */
    onUpdateItem: (itemId: number, count: number) => void = () => {};
    reqMoveItemToCart: (index: number, count: number) => void = () => {};
    reqMoveItemToWriteWodex: ((index: number, count: number) => void) | undefined;
    /** Every use passes here; it happens when `use` is called, at once, later or never. */
    useGuard: ((entry: ItemEntry, use: () => void) => void) | undefined;

    private readonly options: InventoryOptions;
    private readonly items = new ItemList();
    private readonly view: ItemListView = new ItemListView(this.items, {
        layout: 'grid',
        isListed: (entry) => findTab(entry, Boolean(this.options.favoriteTab)) === this.frame.record.tab,
        createCell: (entry) => createInventoryCell(entry, this.options, this.getMarks(entry.index)),
        label: new HoverLabel(this),
        dragFrom: 'Inventory',
        onDetails: (entry) => toggleItemDetails(entry, { compare: true }),
        onTransfer: (entry) => transferStack(entry, (index, count) => this.reqMoveItemToCart(index, count)),
        onUse: (entry) => this.useItem(entry),
        onClick: (entry, { shiftKey }) => shiftKey && linkInChat(entry),
    });
    private locks: InventoryLocks | undefined;
    private extension = 0;

    constructor(options: InventoryOptions) {
        super(options.name, styles);
        this.options = options;
        this.items.onChange((change) => this.follow(change));
    }

    /** What is carried and not worn, in the order of its arrival. */
    get list(): readonly ItemEntry[] {
        return this.items.entries;
    }

    /** How many entries can be carried. */
    get limit(): number {
        return BASE_LIMIT + this.extension;
    }

    get itemlock(): boolean {
        return Boolean(this.frame.record.itemlock);
    }

    get itemcomp(): boolean {
        return Boolean(this.frame.record.itemcomp);
    }

    get npcsalelock(): boolean {
        return Boolean(this.frame.record.npcsalelock);
    }

    override render(): string {
        return renderInventory(this.options);
    }

    override init(): void {
        const { resizableHeight, favoriteTab, inventoryExpansion, hostDropPreventDefault = false } = this.options;
        this.wireTabs();
        this.view.attach(this.query('.content'), this.query('.scroll-host'));
        attachResizeHandle(this, '.extend', {
            columns: COLUMNS,
            rows: resizableHeight ? ROWS : undefined,
            apply: ({ columns, rows }) => this.resize(columns, rows),
        });
        attachItemDropTarget(this.query('.ui-window'), listDropRules(), { acceptsMouse: hostDropPreventDefault });
        if (favoriteTab) {
            this.locks = new InventoryLocks(this, this.frame.record);
            this.query('.sort').addEventListener('click', () => this.relist());
        }
        if (inventoryExpansion) {
            this.query('.item_expansion').addEventListener('click', () => requestExpansion(this.list));
        }
        this.showCounts();
    }

    override onAppend(): void {
        this.resize(this.frame.record.width, this.frame.record.height);
    }

    override onRemove(): void {
        this.equipswitchlist.length = 0;
        this.clearNewItems();
        this.items.clear();
    }

    override onKeyDown({ keyCode, key }: KeyboardEvent): void {
        if ((keyCode === KeyState.ESCAPE || key === 'Escape') && this.frame.isShown) this.toggle();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'TOGGLE') this.toggle();
        else BasicInfo.getUI()?.setItemLight(false);
    }

    /** Unlike the close button, hiding the window this way counts everything as seen. */
    toggle(): void {
        if (this.frame.isShown) {
            for (const index of this.newItems.splice(0)) this.showMarks(index);
        }
        this.frame.toggle();
        BasicInfo.getUI()?.setItemLight(false);
    }

    resize(columns: number, rows: number): void {
        const { record } = this.frame;
        const { resizableHeight, defaultHeight } = this.options;
        record.width = clampTo(columns, COLUMNS);
        if (resizableHeight) record.height = clampTo(rows, ROWS);
        this.query('.content').style.setProperty('--columns', String(record.width));
        this.ui?.css({
            width: record.width * CELL_PX + (resizableHeight ? BORDERS_PX.resizableWidth : BORDERS_PX.width),
            height: resizableHeight ? record.height * CELL_PX + BORDERS_PX.resizableHeight : defaultHeight,
        });
    }

    getItemById(itemId: number): ItemEntry | null {
        return this.items.findById(itemId) ?? null;
    }

    getItemByIndex(index: number): ItemEntry | null {
        return this.items.get(index) ?? null;
    }

    /** Replaces the entries with the same indexes, and leaves the others. */
    setItems(entries: readonly ItemEntry[]): void {
        for (const entry of entries) {
            this.items.delete(entry.index);
            this.addItemSub(entry);
        }
    }

    /** Adds to the stack with the same index, or else a copy. */
    addItem(entry: ItemEntry): void {
        const { index } = entry;
        const wornAt = this.equippedItems.indexOf(index);
        const isListed = this.items.get(index) !== undefined;
        if (wornAt >= 0) this.equippedItems.splice(wornAt, 1);
        else BasicInfo.getUI()?.setItemLight(true);
        if ((wornAt < 0 || isListed) && !this.isNewItem(index)) this.newItems.push(index);
        if (isListed) {
            this.items.add(entry);
            this.showMarks(index);
        } else {
            this.addItemSub({ ...entry });
        }
        if (this.options.refineEnchant) Refine.refreshCounts();
    }

    /** Lists and draws an entry; false for a worn one, which goes to the equipment window instead. */
    addItemSub(entry: ItemEntry): boolean {
        if (isWorn(entry)) {
            if (!entry.hvlMountProxy) Equipment.equip(entry, entry.WearState);
            if (!isMountItem(entry)) return false;
            entry.hvlMountProxy = true;
        }
        const registeredAt = this.equipswitchlist.findIndex(({ index }) => index === entry.index);
        if (registeredAt >= 0) {
            this.equipswitchlist[registeredAt] = entry;
            showRegistered(entry);
        }
        this.items.set(entry);
        return true;
    }

    removeItem(index: number, count: number): ItemEntry | null {
        return this.items.take(index, count) ?? null;
    }

    /** A count of 0 removes the entry. */
    updateItem(index: number, count: number): void {
        this.items.setCount(index, count);
    }

    /** Draws an entry anew after its fields have changed. */
    refreshItem(index: number): void {
        this.view.refresh(index);
    }

    useItem(entry: ItemEntry): void {
        if (this.useGuard) this.useGuard(entry, () => this.use(entry));
        else this.use(entry);
    }

    /** Forgets what is carried and what has been worn. */
    clearItems(): void {
        this.equippedItems.length = 0;
        this.items.clear();
    }

    /** The next character has the usual limit, and has worn nothing yet. */
    clean(): void {
        this.clearItems();
        this.setExtension(0);
    }

    isNewItem(index: number): boolean {
        return this.newItems.includes(index);
    }

    clearNewItems(): void {
        this.newItems.length = 0;
    }

    /** The equipment window has taken an entry. */
    noteWorn(index: number): void {
        if (!this.equippedItems.includes(index)) this.equippedItems.push(index);
        this.showCounts();
    }

    /** How many entries more than usual the server allows. */
    setExtension(entries: number): void {
        this.extension = entries;
        this.showCounts();
    }

    updatePlaceETCTab(index: number, flag: number | boolean): void {
        const entry = this.items.get(index);
        if (!entry) return;
        entry.PlaceETCTab = flag ? getFavoritePlacement(entry) : 0;
        this.relist();
    }

    isInEquipSwitchList(locations: number): boolean {
        return this.equipswitchlist.some(({ location = 0 }) => location & locations);
    }

    addItemtoSwitch(index: number): void {
        const entry = this.findSwitchable(index);
        if (!entry) return;
        const displaced = addToSwitchList(this.equipswitchlist, entry);
        if (displaced) this.showMarks(displaced.index);
        this.showMarks(index);
    }

    removeItemFromSwitch(index: number): void {
        const entry = this.findSwitchable(index);
        if (!entry) return;
        removeFromSwitchList(this.equipswitchlist, entry);
        this.showMarks(index);
    }

    equipAllFromSwitchList(): void {
        this.equipswitchlist.forEach(showRegistered);
    }

    private findSwitchable(index: number): ItemEntry | undefined {
        const entry = this.items.get(index);
        if (!entry) console.warn(`Item with index ${index} not found in inventory.`);
        return this.options.equipSwitch ? entry : undefined;
    }

    private use(entry: ItemEntry): void {
        const { index, location = 0 } = entry;
        if (isMountItem(entry) && Equipment.getEquippedItem(index)) {
            Equipment.onUnEquip(index);
            return;
        }
        if (this.options.refineEnchant && offerToWorkbench(entry)) return;
        const use = findUse(entry);
        if (use === 'use') this.onUseItem(index);
        else if (use === 'card') this.onUseCard(index);
        else if (use === 'equip') this.onEquipItem(index, location);
    }

    private wireTabs(): void {
        const { tabSprite, favoriteTab, tabDropPreventDefault = false } = this.options;
        const { record } = this.frame;
        const buttons = this.queryAll('.tabs button');
        const tabs = new Tabs(buttons, {
            selected: record.tab,
            strip: tabSprite ? { element: this.query('.tabs'), picture: getStripPicture } : undefined,
            onSelect: (tab) => {
                record.tab = tab;
                this.relist();
                this.locks?.refresh();
            },
        });
        record.tab = tabs.selected;
        if (!favoriteTab) return;
        buttons.forEach((button, tab) => {
            const rules = { Inventory: (entry: ItemEntry) => requestFavorite(entry, tab === TAB.FAV) };
            attachItemDropTarget(button, rules, { acceptsMouse: tabDropPreventDefault });
        });
    }

    private relist(): void {
        this.query('.scroll-host').scrollTop = 0;
        this.view.redraw();
    }

    private follow(change: ItemListChange<ItemEntry>): void {
        if (change.kind !== 'counted') this.showCounts();
        if (change.kind === 'cleared') return;
        this.onUpdateItem(change.entry.ITID, change.kind === 'removed' ? 0 : countOf(change.entry));
    }

    private getMarks(index: number): CellMarks {
        const isSwitched = this.equipswitchlist.some((entry) => entry.index === index);
        return { isNew: this.isNewItem(index), isSwitched };
    }

    private showMarks(index: number): void {
        const cell = this.view.cellOf(index);
        if (cell) showCellMarks(cell, this.getMarks(index));
    }

    private showCounts(): void {
        if (!this._host) return;
        const equipment = Equipment.getUI();
        const carried = this.list.filter((entry) => !(isMountItem(entry) && equipment?.getEquippedItem(entry.index)));
        const count = carried.length + (equipment?.getNumber() ?? 0);
        this.query('.ncnt').textContent = this.options.favoriteTab ? `${count} / ` : String(count);
        this.query('.mcnt').textContent = String(this.limit);
    }
}

const InventoryWindowFactory = (options: InventoryOptions) => UIManager.addComponent(new InventoryWindow(options));

const V1 = { defaultHeight: 193, favoriteTab: true };
const V2 = { ...V1, equipSwitch: true, hostDropPreventDefault: true };
const V3 = { ...V2, enchantGrade: true, inventoryExpansion: true, refineEnchant: true, tabDropPreventDefault: true };

/** What the player's character carries. */
export const Inventory = UIVersionSelector.getUIController('Inventory', {
    default: InventoryWindowFactory({ name: 'InventoryV0', defaultHeight: 2, resizableHeight: true, tabSprite: true }),
    common: {
        20111207: InventoryWindowFactory({ ...V1, name: 'InventoryV1' }),
        20170208: InventoryWindowFactory({ ...V2, name: 'InventoryV2' }),
        20181219: InventoryWindowFactory({ ...V3, name: 'InventoryV3', defaultHeight: 194 }),
    },
    re: {},
    prere: {},
});
