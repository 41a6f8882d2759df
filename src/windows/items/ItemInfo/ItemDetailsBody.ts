import { spans } from '../../../core/state/spans';
import { getItemName } from '../../../db/lookups/items/getItemName';
import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo, getResourceName } from '../../../db/lookups/items/itemInfo';
import type { ItemRecord } from '../../../db/tables/items/ItemTable';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { createElement } from '../../../ui/kit/createElement';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { createGameText } from '../../../ui/kit/gameText';
import { showItemIcon } from '../../../ui/kit/items/itemCells';
import { showPicture } from '../../../ui/kit/showPicture';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { CardIllustration } from '../CardIllustration/CardIllustration';
import { BookIcons, type BookReader } from './BookIcons';
import styles from './ItemDetailsBody.css?raw';
import markup from './ItemDetailsBody.html?raw';
import { type CardSlot, fitPanelHeight, listCardSlots, listOptionLines, PANEL_MARGINS } from './itemFacts';

const SLOT_PICTURES = {
    empty: 'empty_card_slot.bmp',
    disabled: 'basic_interface/coparison_disable_card_slot.bmp',
} as const;
const BY_PIXEL = { step: 1, min: 0, max: Number.POSITIVE_INFINITY };

interface ItemDetailsOptions {
    readonly minHeight: number;
    /** Called when the player wants to see one of the item's cards. */
    onCard(card: BareItem): void;
    /**
     * Returns the book reader. It is passed in, since an import would be circular: the reader writes to the chat, and
     * the chat's links open the windows that use this class.
     */
    getBookReader(): BookReader;
    /** Lists the card slots of an item, in place of `listCardSlots`. */
    listSlots?(item: BareItem): CardSlot[];
}

/**
 * The part that the details window and the comparison window share. It is a field of its window, which renders its
 * `markup` with its `styles`, and may add to `.title` and `.description-inner` between `show` and `fit`.
 */
export class ItemDetailsBody {
    static readonly markup = markup;
    static readonly styles = styles;

    /** The record of the item shown last. */
    record: ItemRecord | undefined;
    private readonly owner: GUIComponent;
    private readonly options: ItemDetailsOptions;
    private books: BookIcons | undefined;

    constructor(owner: GUIComponent, options: ItemDetailsOptions) {
        this.owner = owner;
        this.options = options;
        owner.onBuilt(() => this.wire());
        owner.onHidden(() => this.books?.clear());
    }

    show(item: BareItem): void {
        const { owner } = this;
        const record = getItemInfo(item.ITID);
        this.record = record;
        showPicture(owner.query('.collection'), `collection/${getResourceName(item)}.bmp`);
        const title = owner.query('.title');
        title.textContent = getItemName(item, { showItemOptions: false, plainText: true });
        title.classList.toggle('damaged', Boolean(item.IsDamaged));
        const description = item.IsIdentified ? record.identifiedDescriptionName : record.unidentifiedDescriptionName;
        owner.query('.description-inner').replaceChildren(createGameText(description));
        owner.query('.description').scrollTop = 0;

        const options = listOptionLines(item).map((line) => createElement('div', 'optionlist', line));
        this.fill('.option-container', options);
        const slots = (this.options.listSlots ?? listCardSlots)(item).map((slot) => this.createSlot(slot));
        this.fill('.cardlist', slots);

        owner.query('.view').hidden = item.type !== ItemTypes.CARD;
        if (item.type === ItemTypes.ETC) this.books?.show(item);
        else this.books?.clear();
    }

    /** Sets the panel's height as near to the wanted one as its text allows. By default, it is that of the text. */
    fit(wanted = Number.POSITIVE_INFINITY): void {
        const { owner } = this;
        const height = fitPanelHeight(wanted, owner.query('.description-inner').offsetHeight, this.options.minHeight);
        owner.query('.container').style.height = `${height}px`;
        owner.query('.description').style.height = `${height - PANEL_MARGINS}px`;
    }

    private wire(): void {
        const { owner } = this;
        emptyAfterStay(owner, '.title, .description-inner, .option-container, .cardlist');
        spans.stay.onEnd(() => owner.query('.title').classList.remove('damaged'));
        this.books = new BookIcons(owner.query('.event_view'), owner.name, this.options.getBookReader());
        attachResizeHandle(owner, '.extend', {
            rows: BY_PIXEL,
            getSize: () => ({ rows: owner.query('.container').offsetHeight }),
            apply: ({ rows }) => this.fit(rows),
        });
        owner.query('.view').addEventListener('click', () => {
            if (!this.record) return;
            CardIllustration.show();
            CardIllustration.setCard(this.record);
        });
    }

    private fill(selector: string, elements: readonly HTMLElement[]): void {
        const list = this.owner.query(selector);
        list.replaceChildren(...elements);
        list.hidden = elements.length === 0;
    }

    private createSlot(slot: CardSlot): HTMLElement {
        const element = createElement('div', 'item');
        const icon = element.appendChild(createElement('div', 'icon'));
        if (typeof slot === 'string') {
            showPicture(icon, SLOT_PICTURES[slot]);
            return element;
        }
        const card = { ITID: slot, IsIdentified: true, type: ItemTypes.CARD };
        showItemIcon(icon, card);
        element.append(createElement('div', 'name ui-label', getItemInfo(slot).identifiedDisplayName));
        element.addEventListener('contextmenu', (event) => {
            event.preventDefault();
            event.stopPropagation();
            this.options.onCard(card);
        });
        return element;
    }
}
