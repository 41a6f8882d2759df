import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { clampTo } from '../../../ui/kit/clampTo';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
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
        const leader = ItemInfo._host;
        if (!leader) return;
        // Whatever moves the details, a drag or a turn of the phone, does it by their style.
        const moves = new MutationObserver(() => this.follow());
        const sizes = new ResizeObserver(() => this.follow());
        moves.observe(leader, { attributeFilter: ['style'] });
        sizes.observe(leader);
        this.whileShown.add(() => moves.disconnect());
        this.whileShown.add(() => sizes.disconnect());
        this.follow();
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
        this.follow();
    }

    /** Left of the details; where the screen ends there, right of them, else below or above. */
    private follow(): void {
        if (!this._host?.isConnected || !ItemInfo._host?.isConnected) return;
        const leader = ItemInfo._host.getBoundingClientRect();
        const { width, height } = this._host.getBoundingClientRect();
        const screen = getSceneSize();
        let { left, top } = leader;
        if (leader.left >= width) left -= width;
        else if (leader.right + width <= screen.width) left = leader.right;
        else if (screen.width >= leader.width + width)
            left = leader.left * 2 > screen.width - leader.width ? 0 : screen.width;
        else top = leader.bottom + height <= screen.height ? leader.bottom : top - height;
        this.ui?.css({
            left: clampTo(left, { min: 0, max: screen.width - width }),
            top: clampTo(top, { min: 0, max: Math.max(screen.height - height, 0) }),
        });
    }
}

/** What the player wears in the place of the item whose details are shown. It opens, moves and closes with those. */
export const ItemCompare = UIManager.addComponent(
    new ItemCompareWindow('ItemCompare', ItemDetailsBody.styles + STYLES),
);
