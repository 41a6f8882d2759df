import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import type { ItemList, ItemListChange } from '../../../player/belongings/ItemList';
import { attachDragSource } from '../../drag/attachDragSource';
import type { DragPayload } from '../../drag/DragPayload';
import type { HoverLabel } from '../HoverLabel';
import { isNear } from '../onSinglePress';
import { createCellLabel, createItemCell, createRowLabel, getCountText, type ItemLayout } from './itemCells';

const CELL = '.item[data-index]';
const ROW_PX = 32;
const RIGHT_BUTTON = 2;
/** The distance from a cell's top left corner to its label. */
const LABEL_OFFSETS = { grid: { dx: 35, dy: 0 }, rows: { dx: 35, dy: -10 } } as const;

export interface ItemListViewOptions<Entry extends ItemEntry> {
    readonly layout: ItemLayout;
    /** Whether an entry is shown, for example in the current tab. */
    isListed?(entry: Entry): boolean;
    /** Sorts the entries for `redraw`. Entries that arrive later are added at the end. */
    order?(entries: readonly Entry[]): readonly Entry[];
    /** Creates a cell. For lists with additions to the usual cell, such as marks or a price. */
    createCell?(entry: Entry): HTMLElement;
    /** Returns the new text of a cell's `.count` after its entry has changed. */
    getCountText?(entry: Entry): string;

    /** How far one step of the mouse wheel scrolls; a row by default. */
    readonly wheelPx?: number;

    /** The label for the cell under the pointer. */
    readonly label?: HoverLabel;
    createLabel?(entry: Entry): Node | string;
    /** The distance from a cell's top left corner to its label, if it differs from the usual one. */
    readonly labelOffset?: { readonly dx: number; readonly dy: number };

    /**
     * The source name for dragging entries out of the list. A list whose drags need other data has `getPayload`
     * instead. Without either, entries can't be dragged.
     */
    readonly dragFrom?: string;
    getPayload?(entry: Entry): DragPayload | undefined;

    /** Called for a right click or a long press. */
    onDetails?(entry: Entry, event: MouseEvent): void;
    /** Called for a right click with Alt. Without this function, `onDetails` is called. */
    onTransfer?(entry: Entry, event: MouseEvent): void;
    /** Called for a double click. */
    onUse?(entry: Entry, event: MouseEvent): void;
    /** Whether `onUse` can use an entry up. Further quick clicks then don't use the one that takes its place. */
    readonly usesUp?: boolean;
    onClick?(entry: Entry, event: MouseEvent): void;
}

/** Makes the mouse wheel scroll a list by whole rows. */
function scrollByRows(list: HTMLElement, rowPx = ROW_PX): void {
    const onWheel = (event: WheelEvent) => {
        event.preventDefault();
        event.stopPropagation();
        if (event.deltaY === 0) return;
        // On screens with a high resolution, the browser may return a slightly lower position than was set. Without
        // rounding, that would count as the row before.
        const row = Math.floor(Math.round(list.scrollTop) / rowPx);
        list.scrollTop = (row + Math.sign(event.deltaY)) * rowPx;
    };
    list.addEventListener('wheel', onWheel, { passive: false });
}

/**
 * Draws an `ItemList` and updates its cells when the list changes. All cells share the container's listeners. The view
 * can be created before its window is built.
 */
export class ItemListView<Entry extends ItemEntry = ItemEntry> {
    private readonly list: ItemList<Entry>;
    private readonly options: ItemListViewOptions<Entry>;
    private readonly cells = new Map<number, HTMLElement>();
    private container: HTMLElement | undefined;
    private hovered: Entry | undefined;
    /** The entry that the first one of the last quick clicks has hit. */
    private clicked: Entry | undefined;
    private lastClick: MouseEvent | undefined;

    constructor(list: ItemList<Entry>, options: ItemListViewOptions<Entry>) {
        this.list = list;
        this.options = options;
    }

    /**
     * Starts drawing into a container. Called once, in the window's `init`. The mouse wheel moves `scrollArea`, for a
     * container that doesn't scroll itself.
     */
    attach(container: HTMLElement, scrollArea = container): void {
        this.container = container;
        container.classList.add(this.options.layout === 'grid' ? 'item-grid' : 'item-rows');
        const on = (type: string, handle: (entry: Entry, event: MouseEvent) => void) =>
            container.addEventListener(type, (event) => {
                const entry = this.entryAt(event.target);
                if (entry) handle(entry, event as MouseEvent);
            });
        container.addEventListener('contextmenu', (event) => event.preventDefault());
        on('contextmenu', (entry, event) => this.onContextMenu(entry, event));
        on('dblclick', (entry, event) => this.onDoubleClick(entry, event));
        on('click', (entry, event) => {
            this.noteClick(entry, event);
            this.options.onClick?.(entry, event);
        });
        on('pointerover', (entry) => {
            if (entry !== this.hovered) this.showLabel(entry);
        });
        on('pointerout', (entry, { relatedTarget }) => {
            if (this.entryAt(relatedTarget) !== entry) this.hideLabel();
        });
        scrollByRows(scrollArea, this.options.wheelPx);
        if (this.isDraggable) {
            const getPayload = (cell: HTMLElement) => this.getPayload(cell);
            attachDragSource(container, { itemSelector: CELL, getPayload, onStart: () => this.hideLabel() });
        }
        this.list.onChange((change) => this.follow(change));
        this.redraw();
    }

    /** Draws all entries again, for example after a change of the tab or the order. */
    redraw(): void {
        const { container, list, options } = this;
        if (!container) return;
        this.hideLabel();
        this.cells.clear();
        const listed = list.entries.filter((entry) => this.isListed(entry));
        container.replaceChildren(...(options.order?.(listed) ?? listed).map((entry) => this.createCell(entry)));
    }

    /** Draws one entry again after its fields have changed. It appears or disappears as `isListed` decides. */
    refresh(index: number): void {
        const entry = this.list.get(index);
        if (!entry || !this.container) return;
        const cell = this.cells.get(index);
        if (!this.isListed(entry)) this.removeCell(entry);
        else if (cell) cell.replaceWith(this.createCell(entry));
        else this.container.append(this.createCell(entry));
    }

    /** The entry whose cell contains this element. */
    entryAt(target: EventTarget | null): Entry | undefined {
        const cell = target instanceof Element ? target.closest<HTMLElement>(CELL) : null;
        const index = Number(cell?.getAttribute('data-index'));
        return cell && this.cells.get(index) === cell ? this.list.get(index) : undefined;
    }

    hideLabel(): void {
        if (this.hovered) this.options.label?.hide();
        this.hovered = undefined;
    }

    private get isDraggable(): boolean {
        return Boolean(this.options.dragFrom ?? this.options.getPayload);
    }

    private isListed(entry: Entry): boolean {
        return this.options.isListed?.(entry) ?? true;
    }

    private follow(change: ItemListChange<Entry>): void {
        if (change.kind === 'cleared') this.redraw();
        else if (change.kind === 'added') this.refresh(change.entry.index);
        else if (change.kind === 'changed') this.redrawEntry(change.entry);
        else if (change.kind === 'counted') this.showCount(change.entry);
        else this.removeCell(change.entry);
    }

    /** Draws an entry again. If it wasn't visible before, it gets its place among the others. */
    private redrawEntry(entry: Entry): void {
        if (this.isListed(entry) && !this.cells.has(entry.index)) this.redraw();
        else this.refresh(entry.index);
    }

    private createCell(entry: Entry): HTMLElement {
        const cell = this.options.createCell?.(entry) ?? createItemCell(entry, this.options.layout);
        if (this.isDraggable) cell.draggable = true;
        this.cells.set(entry.index, cell);
        return cell;
    }

    private removeCell(entry: Entry): void {
        if (entry === this.hovered) this.hideLabel();
        this.cells.get(entry.index)?.remove();
        this.cells.delete(entry.index);
    }

    private showCount(entry: Entry): void {
        const { options } = this;
        const count = this.cells.get(entry.index)?.querySelector('.count');
        if (count) count.textContent = options.getCountText?.(entry) ?? getCountText(entry, options.layout);
        if (entry === this.hovered) this.showLabel(entry);
    }

    private showLabel(entry: Entry): void {
        const { label, layout, createLabel = layout === 'grid' ? createCellLabel : createRowLabel } = this.options;
        const cell = this.cells.get(entry.index);
        if (!label || !cell) return;
        this.hovered = entry;
        const offset = this.options.labelOffset ?? LABEL_OFFSETS[layout];
        label.show(cell, createLabel(entry), { ...offset, isGrey: !entry.IsIdentified });
    }

    private getPayload(cell: HTMLElement): DragPayload | undefined {
        const entry = this.entryAt(cell);
        const { dragFrom, getPayload } = this.options;
        if (!entry) return undefined;
        return dragFrom ? { type: 'item', from: dragFrom, data: entry } : getPayload?.(entry);
    }

    private onContextMenu(entry: Entry, event: MouseEvent): void {
        event.stopImmediatePropagation();
        const { onDetails, onTransfer = onDetails } = this.options;
        (event.altKey && event.button === RIGHT_BUTTON ? onTransfer : onDetails)?.(entry, event);
    }

    /** Notes the entry with which a series of quick clicks begins. */
    private noteClick(entry: Entry, event: MouseEvent): void {
        const { clicked, lastClick } = this;
        this.lastClick = event;
        const isUsedUp = this.options.usesUp && clicked && this.list.get(clicked.index) !== clicked;
        // After two or three quick taps, the count begins at one again.
        const goesOn = isUsedUp && lastClick && isNear(lastClick, event);
        if (event.detail === 1 && !goesOn) this.clicked = entry;
    }

    private onDoubleClick(entry: Entry, event: MouseEvent): void {
        if (!this.options.onUse) return;
        event.stopImmediatePropagation();
        // When an entry is used up between two clicks, the next one moves into its place. The gamepad sends no clicks
        // first, so there is nothing to compare.
        if (event.detail > 0 && entry !== this.clicked) return;
        this.hideLabel();
        this.options.onUse(entry, event);
    }
}
