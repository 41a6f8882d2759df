import type { Point, Size } from '../../ui/window/findPlaceBeside';
import { standAt } from '../../ui/window/holdPlace';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { ItemCompare } from '../../windows/items/ItemCompare/ItemCompare';
import { ItemInfo } from '../../windows/items/ItemInfo/ItemInfo';
import { BADGE_PX } from '../restyle/installReferenceLayer';

const UPRIGHT_WIDTH_PX = 500;
/** On a shorter screen, there is no room for details under the inventory. */
const TALL_PX = 760;
/** What the details leave free at the lower edge of the screen while they are alone. */
const FOOT_PX = 64;

const heightOf = ({ isShown, _host }: typeof ItemCompare): number =>
    isShown && _host ? _host.getBoundingClientRect().height : 0;

/** Under the panels of an upright phone, and to the left of the inventory on one held sideways. */
function findPlace({ width, height }: Size, own: Size): Point {
    const { classList } = document.body;
    const compared = heightOf(ItemCompare);
    const isUnderPanel = classList.contains('hvl-reference-panel-open') && !classList.contains('hvl-inventory-shared');
    if (isUnderPanel && width <= UPRIGHT_WIDTH_PX && height > (compared ? width : TALL_PX)) {
        return { left: (width - own.width) / 2, top: height - own.height - (compared || FOOT_PX) };
    }
    const { left = 0, top = 0, right = 0 } = ItemInfo._host?.getBoundingClientRect() ?? {};
    const panel = Inventory.isShown ? Inventory._host?.getBoundingClientRect() : undefined;
    const room = panel ? panel.left - BADGE_PX - own.width : -1;
    return panel && room >= 0 && right > panel.left ? { left: room, top: panel.top } : { left, top };
}

/** Keeps an item's details off the inventory's cells and its Use button, until the player drags them. */
export function placeItemDetails(): void {
    ItemInfo.onShown(() => standAt(ItemInfo, findPlace));
}
