import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import type { Side } from '../../../ui/window/findPlaceBeside';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PlaceRule } from '../../../ui/window/holdPlace';
import { UIManager } from '../../../ui/window/UIManager';
import { ItemDetailsBody } from '../ItemInfo/ItemDetailsBody';
import { ItemInfo } from '../ItemInfo/ItemInfo';
import { listCardSlots } from '../ItemInfo/itemFacts';
import { MakeReadBook } from '../MakeReadBook/MakeReadBook';
import { findRarity } from './findRarity';

const CLOSED = -1;
const MIN_HEIGHT = 120;
const STYLES = ':host { top: 200px; left: 200px; } .title { padding-right: 0; }';

class ItemCompareWindow extends GUIComponent {
    override placeRule: PlaceRule = {
        partner: () => ItemInfo,
        /** Never to the right of the details, where the inventory is. */
        get sides(): readonly Side[] {
            const [own, details] = [ItemCompare, ItemInfo].map(({ _host }) => _host!.getBoundingClientRect());
            return [details.left >= own.width ? 'left' : 'below'];
        },
    };
    /** The id of the worn item that the window was opened for. */
    uid = CLOSED;
    private readonly body: ItemDetailsBody = new ItemDetailsBody(this, {
        minHeight: MIN_HEIGHT,
        onCard: (card) => this.setItem(card),
        listSlots: (item) => (item.type === ItemTypes.ARMOR && item.location === 0 ? [] : listCardSlots(item)),
        getBookReader: () => MakeReadBook,
    });

    override render(): string {
        const grip = '<ui-grip bg="basic_interface/btn_comparison_resize.bmp">';
        return `<div id="ItemCompare">${ItemDetailsBody.markup.replace('<ui-grip>', grip)}</div>`;
    }

    override init(): void {
        showPicture(this.query('.container'), 'basic_interface/collection_comparison_bg.bmp');
    }

    override onAppend(): void {
        this.body.fit();
    }

    override onRemove(): void {
        this.uid = CLOSED;
    }

    setItem(item: BareItem): void {
        this.body.show(item);
        const rarity = findRarity(item);
        if (rarity) {
            const badge = createElement('span', 'rarity', rarity.name);
            badge.style.color = rarity.color;
            this.query('.title').append(' ', badge);
        }
        this.body.fit();
        this._fixPositionOverflow();
    }
}

/**
 * The window with the details of a worn item, beside those of the item that the player would put on in its place. It
 * opens, moves and closes with the other window.
 */
export const ItemCompare = UIManager.addComponent(
    new ItemCompareWindow('ItemCompare', ItemDetailsBody.styles + STYLES),
);
