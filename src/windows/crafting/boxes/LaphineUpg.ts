import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getLaphineUpgInfoById } from '../../../db/lookups/items/itemRecipes';
import { getMessage } from '../../../db/lookups/messages';
import type { LaphineUpgRecord } from '../../../db/state/itemRecords';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { UIManager } from '../../../ui/window/UIManager';
import { canUpgrade, hasCards } from '../recipeRules';
import { BoxWindow, type Candidate } from './BoxWindow';

const MSG_HAS_CARDS = 3646;

class LaphineUpgWindow extends BoxWindow {
    protected readonly needCount = 1;
    private box: LaphineUpgRecord | null = null;

    /** The inventory index of the submitted item; 0 while there is none. */
    get submittedIndex(): number {
        return this.submitted.entries[0]?.index ?? 0;
    }

    open(itemId: number): void {
        this.hide();
        const box = getLaphineUpgInfoById(itemId);
        this.box = box;
        if (box) this.showBox(itemId, box.NeedSource_String, box.TargetItems, (entry) => canUpgrade(box, entry));
        else console.warn('Item with ID', itemId, 'not found in laphine upgrade list.');
    }

    close(): void {
        this.hide();
        sendRequest(PACKET.CZ.RANDOM_UPGRADE_ITEM_UI_CLOSE);
    }

    protected toCandidate(entry: ItemEntry): Candidate | undefined {
        if (!this.box?.TargetItems.some(({ id }) => id === entry.ITID)) return undefined;
        return { ...entry, icon: getItemInfo(entry.ITID).identifiedResourceName };
    }

    protected submit(entry: ItemEntry): void {
        this.submitted.set({ ...entry });
        this.candidates.delete(entry.index);
        if (this.box?.NotSocketEnchantItem && hasCards(entry)) this.showNotice(getMessage(MSG_HAS_CARDS));
    }

    protected make(): void {
        const order = { itemId: this.box?.ItemID, item_index: this.submittedIndex };
        if (!order.itemId || !bag.carried.get(order.item_index)) return;
        this.send(() => sendRequest(PACKET.CZ.REQ_RANDOM_UPGRADE_ITEM, order));
        this.enableMake(false);
    }
}

/** Hands one item to an upgrade box. */
export const LaphineUpg = UIManager.addComponent(
    new LaphineUpgWindow('LaphineUpg', { background: 'lapine/bg_lapineupgrade.bmp' }),
);
