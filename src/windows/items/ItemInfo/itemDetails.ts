import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { closeWith } from '../../../ui/window/closeWith';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { ItemCompare } from '../ItemCompare/ItemCompare';
import { ItemInfo } from './ItemInfo';

interface DetailsOptions {
    /**
     * Whether the item that is worn in the same place is shown beside the details, if the inventory's compare switch is
     * on.
     */
    readonly compare?: boolean;
    /** The window in which the player has pressed the item. On a phone, the details close with it. */
    readonly from?: GUIComponent;
}

/** The index of the item whose details were opened last. Two items of one kind differ in it. */
let openedIndex: number | undefined;

/** Opens the details of an item, whatever they showed before. */
export function showItemDetails(item: BareItem, { compare = false, from }: DetailsOptions = {}): void {
    ItemCompare.hide();
    closeWith(ItemInfo, from);
    ItemInfo.show();
    ItemInfo.uid = Number(item.ITID);
    openedIndex = item.index;
    ItemInfo.setItem(item);
    const worn = compare && bag.locks.itemcomp && bag.worn.isInEquipList(item.location ?? 0);
    // Ammunition is in the inventory also while it is in use, and would be compared with itself.
    if (!worn || worn === item) return;
    ItemCompare.show();
    ItemCompare.uid = worn.ITID;
    ItemCompare.setItem(worn);
}

/** Opens the details of an item. If they are open for it already, this closes them, or uncovers them. */
export function toggleItemDetails(item: BareItem, options?: DetailsOptions): void {
    if (ItemInfo.uid === Number(item.ITID) && openedIndex === item.index) ItemInfo.frame.toggle();
    else showItemDetails(item, options);
}
