import { shorten } from '../../../core/text/formatText';
import { getItemName, type ItemNameOptions } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { isFitToWear } from '../../../player/belongings/itemRules';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { createElement } from '../../../ui/kit/createElement';
import { createMarkup } from '../../../ui/kit/gameText';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { showItemGrade, showItemIcon } from '../../../ui/kit/items/itemCells';
import { showPicture } from '../../../ui/kit/showPicture';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { listSlotNames } from './slotPages';

const ALL_LOCATIONS = -1;
const HIGHLIGHT = 'basic_interface/item_invert.bmp';
const LABEL_OFFSET = { dx: -22, dy: -22 } as const;

interface SlotTableOptions {
    /** The text before the class of each cell, as given to `renderSlotPage`. */
    readonly prefix?: string;
    /** Whether an item that covers several locations stands only in the first of their cells. */
    readonly firstCellOnly?: boolean;
    /** The longest name that is shown whole. */
    readonly nameLength: number;
    readonly nameOptions?: ItemNameOptions;
    readonly showsGrade?: boolean;
    /** The entry with an index, while the window still holds it. */
    findEntry(index: number): ItemEntry | undefined;
    /** Called for a right click or a long press on an item. */
    onDetails(entry: ItemEntry): void;
    /** Called for a double click on an item. */
    onUse?(entry: ItemEntry): void;
}

const getPlainName = (entry: ItemEntry, options?: ItemNameOptions): string =>
    createMarkup(getItemName(entry, options)).textContent ?? '';

/** The cells of equipment in a window whose markup has slot pages (`renderSlotPage`). It is a field of its window. */
export class SlotTable {
    private readonly owner: GUIComponent;
    private readonly options: SlotTableOptions;
    private readonly label: HoverLabel;
    private highlighted = 0;

    constructor(owner: GUIComponent, options: SlotTableOptions) {
        this.owner = owner;
        this.options = options;
        this.label = new HoverLabel(owner);
        owner.onBuilt(() => {
            for (const page of owner.queryAll('.slots')) this.wirePage(page);
        });
    }

    /** Shows an item in the cells of these locations, in place of what they held. */
    show(entry: ItemEntry, locations: number, isGrey = false): void {
        for (const cell of this.findCells(locations)) cell.replaceChildren(this.createItem(entry, isGrey));
    }

    /** Empties the cells of these locations, whatever they hold. */
    clear(locations: number): void {
        this.label.hide();
        for (const cell of this.findCells(locations)) cell.replaceChildren();
    }

    clearAll(): void {
        for (const cell of this.findCells(ALL_LOCATIONS, false)) cell.replaceChildren();
    }

    refreshName(entry: ItemEntry, isUncut = false): void {
        for (const name of this.owner.queryAll(`.item[data-index="${entry.index}"] .itemName`)) {
            name.textContent = isUncut ? getPlainName(entry) : this.getName(entry);
        }
    }

    /** Lets the player drop equipment of these types, and ammunition, from the inventory onto the element. */
    acceptDrops(
        element: HTMLElement,
        types: readonly (number | undefined)[],
        wear: (index: number, location: number) => void,
    ): void {
        element.addEventListener('dragover', () => {
            const { from, data } = window._OBJ_DRAG_ ?? {};
            const fits = from === 'Inventory' && data && types.includes(data.type) && isFitToWear(data);
            this.highlight(fits ? (data.location ?? data.WearLocation ?? 0) : 0);
        });
        for (const type of ['dragleave', 'drop']) element.addEventListener(type, () => this.highlight(0));
        attachItemDropTarget(element, {
            Inventory: (entry) => {
                const isWearable = entry.type === ItemTypes.AMMO || types.includes(entry.type);
                if (isWearable && isFitToWear(entry)) wear(entry.index, entry.location ?? entry.WearState ?? 0);
            },
        });
    }

    private findCells(locations: number, firstOnly = this.options.firstCellOnly): HTMLElement[] {
        const { prefix = '' } = this.options;
        const cells = listSlotNames(locations).flatMap((name) => this.owner.queryAll(`.slots .${prefix}${name}`));
        return firstOnly ? cells.slice(0, 1) : cells;
    }

    private highlight(locations: number): void {
        if (locations === this.highlighted) return;
        for (const cell of this.findCells(this.highlighted)) showPicture(cell, undefined);
        for (const cell of this.findCells(locations)) showPicture(cell, HIGHLIGHT);
        this.highlighted = locations;
    }

    private getName(entry: ItemEntry): string {
        const { nameLength, nameOptions } = this.options;
        return shorten(getPlainName(entry, nameOptions), nameLength);
    }

    private createItem(entry: ItemEntry, isGrey: boolean): HTMLElement {
        const icon = createElement('button', { attributes: { tabindex: -1 } });
        showItemIcon(icon, { ITID: entry.ITID, IsIdentified: true });
        if (this.options.showsGrade) showItemGrade(icon.appendChild(createElement('div', 'grade')), entry);
        const look = { className: isGrey ? 'item grey' : 'item', data: { index: entry.index } };
        return createElement('div', look, icon, createElement('span', 'itemName', this.getName(entry)));
    }

    private entryAt(target: EventTarget | null): ItemEntry | undefined {
        const item = target instanceof Element ? target.closest<HTMLElement>('.item') : null;
        return item ? this.options.findEntry(Number(item.dataset.index)) : undefined;
    }

    private wirePage(page: HTMLElement): void {
        const on = (type: string, handle: (entry: ItemEntry) => void) =>
            page.addEventListener(type, (event) => {
                const entry = this.entryAt(event.target);
                event.preventDefault();
                if (!entry) return;
                event.stopImmediatePropagation();
                this.label.hide();
                handle(entry);
            });
        on('contextmenu', (entry) => this.options.onDetails(entry));
        on('dblclick', (entry) => this.options.onUse?.(entry));
        const describe = (icon: HTMLElement) => {
            const entry = this.entryAt(icon);
            return entry && getPlainName(entry);
        };
        this.label.attach(page, '.item > button', describe, LABEL_OFFSET);
    }
}
