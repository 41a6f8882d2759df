import { getItemName } from '../../../db/lookups/items/getItemName';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { bag } from '../../../player/belongings/bag';
import { isSameThing } from '../../../player/belongings/HeldItem';
import { ItemList, type ItemListChange } from '../../../player/belongings/ItemList';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { loadInterfacePicture, toBackground } from '../../../ui/elements/interfacePictures';
import { WhenDrawn } from '../../../ui/elements/WhenDrawn';
import { Frame } from '../../../ui/kit/Frame';
import { createGameText, createMarkup } from '../../../ui/kit/gameText';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView, type ItemListViewOptions } from '../../../ui/kit/items/ItemListView';
import { createItemCell, createOfferedName, createOfferedRow } from '../../../ui/kit/items/itemCells';
import { isEscape, takeEscape } from '../../../ui/kit/keys';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { noteUnseenClosing } from '../../../ui/window/unseenClosing';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import type { ItemPicker } from '../../items/inventoryTransfer';
import frameStyles from '../recipeFrame.css?raw';
import phoneStyles from '../recipeFrame.phone.css?raw';
import styles from './BoxWindow.css?raw';
import markup from './BoxWindow.html?raw';

const SCROLLBAR_PARTS = ['bg', 'thumb_out', 'thumb_over', 'thumb_press'].flatMap((part) =>
    ['top', 'mid', 'btm'].map((end) => `${part}_${end}`),
);

/** A copy of an inventory entry, with the count that its row shows. */
export interface Candidate extends ItemEntry {
    /** The name of the item's picture in the item folder. */
    readonly icon: string;
    readonly isUnselectable?: boolean;
}

interface BoxLook {
    readonly background: string;
    /** The picture under a submitted item. */
    readonly shadow?: string;
}

function skinScrollbar(list: HTMLElement): void {
    let missing = SCROLLBAR_PARTS.length;
    for (const part of SCROLLBAR_PARTS) {
        loadInterfacePicture(`lapine/scrollbar_${part}.bmp`, (address) => {
            list.style.setProperty(`--${part}`, toBackground(address));
            if (--missing === 0) list.classList.add('skinned');
        });
    }
}

/** The window of a box that takes items: the player moves them from a list of candidates to the left half. */
export abstract class BoxWindow extends GUIComponent implements ItemPicker {
    readonly picksUsedItems = true;
    readonly frame = new Frame(this, { close: () => this.close() });
    protected readonly candidates = new ItemList<Candidate>();
    protected readonly submitted = new ItemList();

    private readonly look: BoxLook;
    private readonly label = new HoverLabel(this);
    private selectedIndex: number | undefined;
    private readonly request = new AwaitedAnswer(
        () => this.queryAll('.make_enabled'),
        () => this.showProgress(),
    );

    constructor(name: string, look: BoxLook) {
        super(name, frameStyles + styles, { sheet: phoneStyles, takesItems: true });
        this.look = look;
    }

    /** The number of items that the open box needs. */
    protected abstract get needCount(): number;
    /** Makes the row for an inventory entry; undefined when the box does not take items of its kind. */
    protected abstract toCandidate(entry: ItemEntry): Candidate | undefined;
    /** Moves an entry of a kind that the box takes. `clicked` is the row of a double click. */
    protected abstract submit(entry: ItemEntry, clicked?: Candidate): void;
    protected abstract make(): void;
    /** Follows the changes of the inventory while the window is shown. */
    private readonly onItemChange = (change: ItemListChange<ItemEntry>): void => {
        if (change.kind !== 'cleared') this.followItem(change.entry.index);
    };
    /** Removes the window and tells the server. */
    abstract close(): void;

    override render(): string {
        return `<div id="${this.name}" class="ui-window" data-background="${this.look.background}">${markup}</div>`;
    }

    override init(): void {
        const list = this.query('.available_mat_list');
        const cells = this.describeCells<Candidate>();
        const choose = ({ index, isUnselectable }: Candidate) => {
            if (!isUnselectable && bag.carried.get(index)) this.select(index);
        };
        new ItemListView(this.candidates, {
            ...cells,
            layout: 'rows',
            createCell: (candidate) => this.createRow(candidate),
            onClick: choose,
            // The arrow must take the item that the player has just looked at.
            onDetails: (candidate, event) => {
                choose(candidate);
                cells.onDetails?.(candidate, event);
            },
            onUse: (candidate) => this.offer(this.selectedIndex ?? candidate.index, candidate),
        }).attach(list);
        new ItemListView(this.submitted, {
            ...this.describeCells<ItemEntry>(),
            layout: 'grid',
            createCell: (entry) => {
                const cell = createItemCell(entry, 'grid', false);
                showPicture(cell, this.look.shadow);
                return cell;
            },
            onUse: ({ index }) => this.takeBack(index),
        }).attach(this.query('.submitted_mat_list'));
        this.submitted.onChange(() => this.showProgress());

        this.acceptDrops(this.query('.left'), (index) => this.offer(index));
        this.acceptDrops(list, (index) => this.takeBack(index));
        this.query('.submit_button_enabled').addEventListener('click', () => this.offer(this.selectedIndex));
        this.query('.make_enabled').addEventListener('click', () => this.make());
        WhenDrawn(list, () => skinScrollbar(list));
    }

    override onRemove(): void {
        this.selectedIndex = undefined;
        this.candidates.clear();
        this.submitted.clear();
        this.showNotice('');
    }

    override onAppend(): void {
        // A late answer belongs to the last box, and must not count for this one.
        this.request.settle();
        this.whileShown.add(bag.carried.onChange(this.onItemChange));
    }

    /** Handles the server's answer to `send`. After a refusal, the window stays as it is. */
    onAnswer(result: number): void {
        if (!this.request.settle() || result !== 0) return;
        noteUnseenClosing(this);
        this.close();
    }

    /** Escape closes the window without telling the server. */
    override onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event)) return true;
        this.hide();
        return takeEscape(event);
    }

    /**
     * Shows the window with the carried items of these kinds. If the box isn't in the inventory, the window has no
     * texts.
     */
    protected showBox(
        boxId: number,
        requirement: string,
        kinds: readonly { id: number }[],
        isListed?: (entry: ItemEntry) => boolean,
    ): void {
        const box = bag.carried.findById(boxId);
        this.query('.item_text .text').replaceChildren(createMarkup(box ? getItemName(box) : ''));
        this.query('.mat_info_list').replaceChildren(createGameText(box ? requirement : ''));
        this.query('.mat_count_needed').textContent = box ? String(this.needCount) : '';
        for (const entry of kinds.flatMap(({ id }) => bag.carried.entries.filter(({ ITID }) => ITID === id))) {
            const candidate = this.toCandidate(entry);
            if (candidate && (isListed?.(entry) ?? true)) this.candidates.set(candidate);
        }
        this.show();
    }

    protected send(request: () => void): void {
        this.request.ask(request);
    }

    protected showNotice(text: string): void {
        this.query('.info_msg').textContent = text;
    }

    protected enableMake(isEnabled: boolean): void {
        this.query('.make_enabled').hidden = !isEnabled;
        this.query('.make_disabled').hidden = isEnabled;
    }

    /** Changes a row where it stands, or adds it at the end. */
    protected putCandidate(candidate: Candidate): void {
        this.candidates.set(candidate);
        this.select(this.selectedIndex);
    }

    private offer(index: number | undefined, clicked?: Candidate): void {
        const entry = index !== undefined && bag.carried.get(index);
        const isFull = this.submitted.entries.length >= this.needCount;
        if (!entry || isFull || this.submitted.get(index) || !this.toCandidate(entry)) return;
        // An earlier notice is about another item.
        this.showNotice('');
        this.submit(entry, clicked);
        if (this.selectedIndex === index && this.submitted.get(index)) this.select(undefined);
    }

    /**
     * Removes an item from the window when it has left the inventory, or when its index now belongs to another item.
     */
    private followItem(index: number): void {
        const entry = bag.carried.get(index);
        const submission = this.submitted.get(index);
        if (submission && entry && isSameThing(submission, entry) && countOf(entry) >= countOf(submission)) return;
        const candidate = entry && this.toCandidate(entry);
        if (submission) this.submitted.delete(index);
        if (!candidate) this.candidates.delete(index);
        else if (submission || this.candidates.get(index)) this.putCandidate(candidate);
    }

    private takeBack(index: number): void {
        if (!this.submitted.delete(index)) return;
        const entry = bag.carried.get(index);
        const candidate = entry && this.toCandidate(entry);
        if (candidate) this.putCandidate(candidate);
    }

    private select(index: number | undefined): void {
        this.selectedIndex = index;
        for (const name of this.queryAll('.available_mat_list .name')) {
            const isSelected = name.classList.toggle('selected', name.parentElement?.dataset.index === `${index}`);
            showPicture(name, isSelected ? 'lapine/list_selected_item.bmp' : undefined);
        }
    }

    private showProgress(): void {
        const count = this.submitted.entries.length;
        const isFull = count > 0 && count >= this.needCount;
        this.query('.mat_count_submitted').textContent = String(count);
        this.query('.submit_button_enabled').hidden = isFull;
        this.query('.submit_button_disabled').hidden = !isFull;
        this.enableMake(isFull);
    }

    /**
     * Accepts items that are dropped from the inventory or from this window. In a cart or a storage, the same index
     * means another item.
     */
    private acceptDrops(target: HTMLElement, take: (index: number) => void): void {
        const onDrop = ({ index }: ItemEntry) => take(index);
        attachItemDropTarget(target, { Inventory: onDrop, [this.name]: onDrop });
    }

    private createRow(candidate: Candidate): HTMLElement {
        const row = createOfferedRow(candidate);
        row.classList.toggle('unselectable', Boolean(candidate.isUnselectable));
        showPicture(row.firstElementChild as HTMLElement, `item/${candidate.icon}.bmp`);
        return row;
    }

    private describeCells<Entry extends ItemEntry & Pick<Candidate, 'isUnselectable'>>(): Partial<
        ItemListViewOptions<Entry>
    > {
        return {
            label: this.label,
            labelOffset: { dx: 0, dy: 2 },
            createLabel: createOfferedName,
            getPayload: ({ index, isUnselectable }) => {
                const data = bag.carried.get(index);
                return data && !isUnselectable ? { type: 'item', from: this.name, data } : undefined;
            },
            onDetails: ({ index }) => {
                const entry = bag.carried.get(index);
                if (entry) toggleItemDetails(entry, { compare: true, from: this });
            },
        };
    }
}
