import { getItemName, type ItemNameOptions } from '../../../db/lookups/items/getItemName';
import type { BareItem, ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { findReformListByItemID, getAllReformInfos } from '../../../db/lookups/items/itemRecipes';
import { getMessage } from '../../../db/lookups/messages';
import type { ReformRecord } from '../../../db/state/itemRecords';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { HeldItem } from '../../../player/belongings/HeldItem';
import { attachHint } from '../../../ui/kit/attachHint';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { createMarkup } from '../../../ui/kit/gameText';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { showItemIcon } from '../../../ui/kit/items/itemCells';
import { consumeKey, isEscape } from '../../../ui/kit/keys';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import type { ItemPicker } from '../../items/inventoryTransfer';
import frameStyles from '../recipeFrame.css?raw';
import phoneStyles from '../recipeFrame.phone.css?raw';
import { canReform, listReformMaterials, type MaterialNeed, previewReform } from '../recipeRules';
import { InformationBox } from './InformationBox';
import styles from './ItemReform.css?raw';
import markup from './ItemReform.html?raw';

const MSG_WARNING = 3855;
const MSG_NO_CANDIDATE = 3856;
const LABEL_OFFSET_PX = { dx: 10, dy: 10 };
const CANDIDATES = '.available_material_list .item';

const BASE_NAME = { showAllCards: true };
/** The reform's record doesn't say what becomes of the options. */
const RESULT_NAME = { ...BASE_NAME, showItemOptions: false };

const createName = (item: BareItem, options?: ItemNameOptions) => createMarkup(getItemName(item, options));

function createCell(item: BareItem, window: GUIComponent): HTMLElement {
    const cell = createElement('div', 'item');
    showItemIcon(cell.appendChild(createElement('div', 'icon')), { ITID: item.ITID, IsIdentified: true });
    cell.addEventListener('contextmenu', (event) => {
        event.preventDefault();
        event.stopPropagation();
        toggleItemDetails(item, { compare: true, from: window });
    });
    return cell;
}

function showFace(row: HTMLElement, isHovered = false): void {
    const unchosen = isHovered ? '_over' : '';
    showPicture(row, `itemreform/btn_reform_item${row.classList.contains('selected') ? '_press' : unchosen}.bmp`);
}

class ItemReformWindow extends GUIComponent implements ItemPicker {
    readonly picksUsedItems = true;
    override captureKeyEvents = true;
    readonly frame = new Frame(this, { close: () => this.close() });
    /** The item that the player has used to open the window. */
    itemId = 0;
    /** The inventory index of the chosen base item. */
    index = 0;
    resultItem: BareItem | null = null;

    private readonly label = new HoverLabel(this);
    private readonly information = new InformationBox();
    private reforms: readonly ReformRecord[] = [];
    private chosen: ReformRecord | undefined;
    private base: HeldItem | undefined;
    private readonly request = new AwaitedAnswer(() => this.queryAll('.reform_enabled'));

    override render(): string {
        return markup;
    }

    override init(): void {
        this.query('.reform_enabled').addEventListener('click', () => {
            // If the item has left the inventory while the last answer was awaited, there is nothing to reform.
            if (!this.request.isWaiting && !this.base?.entry) {
                this.listAnew();
                return;
            }
            const order = { ITID: this.itemId, index: this.index };
            this.request.ask(() => sendRequest(PACKET.CZ.ITEM_REFORM, order));
        });
        attachHint(this.query('.information_details'), {
            show: (event) => this.information.show(this.chosen?.InformationString.join('\n') ?? '', event),
            follow: (event) => this.information.follow(event),
            hide: () => this.information.hide(),
        });
    }

    override onAppend(): void {
        // A late answer belongs to the last reform, and must not count for this one.
        this.request.settle();
        this.whileShown.add(bag.carried.onChange(() => this.chosen && this.showMaterials(this.chosen)));
    }

    override onRemove(): void {
        this.base?.release();
        this.reforms = [];
        this.chosen = undefined;
        this.itemId = this.index = 0;
        this.resultItem = null;
        this.information.hide();
        const filled =
            '.available_material_list, .material_list, .result_item, .base_item, .result_item_text, .info_msg';
        for (const part of this.queryAll(filled)) part.replaceChildren();
        this.query('.information_details').hidden = true;
        this.enableReform(false);
    }

    /** Escape closes the window without telling the server. */
    override onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event)) return true;
        this.hide();
        return consumeKey(event);
    }

    open(itemId: number): void {
        this.hide();
        const tool = bag.carried.findById(itemId);
        if (!tool) return;
        const reformIds = findReformListByItemID(itemId);
        if (!reformIds) {
            console.warn('Item with ID', itemId, 'not found in Reform List.');
            return;
        }
        this.itemId = itemId;
        this.reforms = getAllReformInfos(reformIds);
        const candidates = this.reforms.flatMap((reform) =>
            bag.carried.entries.filter((entry) => canReform(reform, entry)),
        );
        this.query('.available_material_list').replaceChildren(...candidates.map((entry) => this.createRow(entry)));
        if (candidates.length === 0) this.query('.info_msg').textContent = getMessage(MSG_NO_CANDIDATE);
        this.query('.item_text .text').replaceChildren(createMarkup(getItemName(tool)));
        this.show();
    }

    close(): void {
        this.hide();
        sendRequest(PACKET.CZ.CLOSE_REFORM_UI);
    }

    /** Ends the wait for an answer. False when no answer was awaited. */
    settleRequest(): boolean {
        return this.request.settle();
    }

    private createRow(entry: ItemEntry): HTMLElement {
        const row = createCell(entry, this);
        row.dataset.index = String(entry.index);
        row.appendChild(createElement('span', 'name')).append(createName(entry, BASE_NAME));
        row.addEventListener('pointerenter', () => showFace(row, true));
        row.addEventListener('pointerleave', () => showFace(row));
        row.addEventListener('click', () => this.choose(row, entry));
        // "Reform" must take the item that the player has just looked at.
        row.addEventListener('contextmenu', () => this.choose(row, entry));
        showFace(row);
        return row;
    }

    private choose(chosenRow: HTMLElement, base: ItemEntry): void {
        const reform = this.reforms.find((candidate) => canReform(candidate, base));
        if (bag.carried.get(base.index) !== base || !reform) {
            this.listAnew();
            return;
        }
        this.base?.release();
        this.base = new HeldItem(bag.carried, base, { onGone: () => this.request.isWaiting || this.listAnew() });
        this.index = base.index;
        this.chosen = reform;
        this.showPreview(reform, base);
        for (const row of this.queryAll(CANDIDATES)) {
            row.classList.toggle('selected', row === chosenRow);
            showFace(row);
        }
        this.query('.info_msg').textContent = getMessage(MSG_WARNING);
    }

    /** Lists the items again, after the inventory has changed. */
    private listAnew(): void {
        this.open(this.itemId);
    }

    private showPreview(reform: ReformRecord, base: ItemEntry): void {
        const result = previewReform(reform, base);
        this.resultItem = result;
        this.query('.information_details').hidden = false;
        this.query('.result_item').replaceChildren(this.createNamedCell(result, RESULT_NAME));
        this.query('.base_item').replaceChildren(this.createNamedCell(base, BASE_NAME));
        this.query('.result_item_text').replaceChildren(createName(result, RESULT_NAME));
        this.showMaterials(reform);
    }

    private showMaterials(reform: ReformRecord): void {
        const materials = listReformMaterials(reform, bag.carried.entries);
        this.query('.material_list').replaceChildren(...materials.map((need) => this.createMaterial(need)));
        this.enableReform(materials.every(({ held, needed }) => held >= needed));
    }

    private createMaterial({ ITID, held, needed }: MaterialNeed): HTMLElement {
        const cell = this.createNamedCell({ ITID, IsIdentified: true });
        cell.append(createElement('div', held < needed ? 'count short' : 'count', `${held} / ${needed}`));
        return cell;
    }

    private createNamedCell(item: BareItem, options?: ItemNameOptions): HTMLElement {
        const cell = createCell(item, this);
        this.label.attachToPointer(cell, () => createName(item, options), LABEL_OFFSET_PX);
        return cell;
    }

    private enableReform(isEnabled: boolean): void {
        this.query('.reform_enabled').hidden = !isEnabled;
        this.query('.reform_disabled').hidden = isEnabled;
    }
}

/** Turns a piece of equipment into another. */
export const ItemReform = UIManager.addComponent(
    new ItemReformWindow('ItemReform', frameStyles + styles, { sheet: phoneStyles }),
);
