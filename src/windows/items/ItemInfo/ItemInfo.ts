/*
 * Shows one item's name, description, cards and limits in a single window that is reused for each
 * item. `setItem` fills the body, adds the extra lines to the description and then fits the
 * height, while `uid` is set from outside by `showItemDetails`. Pressing a card runs `setItem`
 * again for the card and leaves `uid` alone. Removing the window resets `uid` and also hides the
 * comparison, the preview and the tooltip.
 */
import { fillPlaceholders } from '../../../core/text/formatText';
import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { formatUnixDate, getMessage } from '../../../db/lookups/messages';
import { Frame } from '../../../ui/kit/Frame';
import { createGameText } from '../../../ui/kit/gameText';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { ItemCompare } from '../ItemCompare/ItemCompare';
import { ItemPreview } from '../ItemPreview/ItemPreview';
import { MakeReadBook } from '../MakeReadBook/MakeReadBook';
import { ItemDetailsBody } from './ItemDetailsBody';
import styles from './ItemInfo.css?raw';
import buttons from './ItemInfo.html?raw';
import phoneStyles from './ItemInfo.phone.css?raw';
import { canPreview, listMoveRestrictions } from './itemFacts';
import { MoveInfoTooltip } from './MoveInfoTooltip';

const MIN_HEIGHT = 140;
const MSG_RENTAL_END = 1255;
const CLOSED = -1;

function createRentalLine(endSeconds: number): HTMLElement {
    const line = document.createElement('div');
    line.append(createGameText(fillPlaceholders(getMessage(MSG_RENTAL_END), formatUnixDate(endSeconds))));
    return line;
}

class ItemInfoWindow extends GUIComponent {
    readonly frame = new Frame(this, { handle: '.title', escape: true });
    /** The id of the item that the window was opened for, also while it shows one of that item's cards. */
    uid = CLOSED;
    private readonly body = new ItemDetailsBody(this, {
        minHeight: MIN_HEIGHT,
        // The card replaces the shown item, but `uid` stays with the item that holds it, so
        // `toggleItemDetails` for that item still finds its window open.
        onCard: (card) => this.setItem(card),
        getBookReader: () => MakeReadBook,
    });
    private shownItem: BareItem | undefined;

    override render(): string {
        return `<div id="ItemInfo">${ItemDetailsBody.markup}${buttons}</div>`;
    }

    override init(): void {
        // The listener is bound once and reads `shownItem` at the time of the click, so it follows
        // later `setItem` calls, also to a card.
        this.query('.btn_mounting').addEventListener('click', () => {
            if (this.shownItem) ItemPreview.toggleItem(this.shownItem);
        });
    }

    override onAppend(): void {
        this.body.fit();
    }

    override onRemove(): void {
        // With the old id left here, `toggleItemDetails` would take the closed window for an open
        // one and toggle its frame, without filling it again.
        this.uid = CLOSED;
        ItemCompare.hide();
        ItemPreview.hide();
        this.hideMoveInfoTooltip();
        // Each module that opens the window chooses its place anew.
        this.placeRule = undefined;
    }

    /** Makes the window no higher than that, if its shortest form allows. The rest of the description scrolls. */
    limitHeight(height: number): void {
        // The whole excess is taken from the container, since the rest of the window keeps its
        // height. With a window of 500, a container of 300 and a limit of 400, the excess is 100
        // and the container is fitted to 200.
        const container = this.query('.container');
        const excess = this.query('#ItemInfo').offsetHeight - height;
        if (excess > 0) this.body.fit(container.offsetHeight - excess);
    }

    /** Fills the window. To open it, use the functions of `itemDetails.ts`. */
    setItem(item: BareItem): void {
        this.hideMoveInfoTooltip();
        this.shownItem = item;
        this.body.show(item);
        // Grade 2 gives `collection_bg_g2.bmp`; a grade of 0 or none gives the plain
        // `collection_bg.bmp`.
        const grade = item.enchantgrade ? `_g${item.enchantgrade}` : '';
        showPicture(this.query('.container'), `basic_interface/collection_bg${grade}.bmp`);
        const description = this.query('.description-inner');
        if (item.HireExpireDate) description.prepend(createRentalLine(item.HireExpireDate));
        const restrictions = listMoveRestrictions(item);
        if (restrictions.length > 0) description.append(MoveInfoTooltip.createLabel(restrictions));
        this.query('.btn_mounting').hidden = !canPreview(item);
        // The rental line and the restriction label must be in the description before this, or the
        // fitted height would leave them out. The position is corrected last, as it depends on
        // that height.
        this.body.fit();
        this._fixPositionOverflow();
    }

    hideMoveInfoTooltip(): void {
        MoveInfoTooltip.hide();
    }
}

/** The window with the details of one item. */
export const ItemInfo = UIManager.addComponent(
    new ItemInfoWindow('ItemInfo', ItemDetailsBody.styles + styles, { sheet: phoneStyles }),
);
