import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getLaphineSysInfoById } from '../../../db/lookups/items/itemRecipes';
import type { LaphineSourceItem, LaphineSysRecord } from '../../../db/state/itemRecords';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { UIManager } from '../../../ui/window/UIManager';
import { canSynthesise, countHeld, describeSynthesisRefusal, isGear } from '../recipeRules';
import { BoxWindow, type Candidate } from './BoxWindow';

class LaphineSysWindow extends BoxWindow {
    private box: LaphineSysRecord | undefined;

    /** The submitted items, in the order in which they were submitted. */
    get submittedItems(): { index: number; count: number }[] {
        return this.submitted.entries.map((entry) => ({ index: entry.index, count: countHeld(entry) }));
    }

    protected get needCount(): number {
        return this.box?.NeedCount ?? 0;
    }

    override init(): void {
        super.init();
        this.query('.counters').hidden = false;
    }

    open(itemId: number): void {
        const box = getLaphineSysInfoById(itemId);
        if (!box) {
            console.warn('Item with ID', itemId, 'not found in lapine_list.');
            return;
        }
        this.hide();
        this.box = box;
        this.showBox(itemId, box.NeedSource_String, box.SourceItems);
    }

    close(): void {
        this.hide();
        sendRequest(PACKET.CZ.RANDOM_COMBINE_ITEM_UI_CLOSE);
    }

    protected toCandidate(entry: ItemEntry): Candidate | undefined {
        const source = this.findSource(entry);
        if (!this.box || !source) return undefined;
        const isUnselectable = !canSynthesise(this.box, entry, source.count);
        return { ...entry, count: countHeld(entry), icon: source.name, isUnselectable };
    }

    /** Puts a stack into the box. A stack goes in only once: the rest of it stays in the list, but cannot be picked. */
    protected submit(entry: ItemEntry, clicked?: Candidate): void {
        const source = this.findSource(entry);
        if (!this.box || !source) return;
        if (clicked?.isUnselectable) {
            this.showNotice(describeSynthesisRefusal(this.box, entry, source.count));
            return;
        }
        const count = isGear(entry) ? 1 : source.count;
        const rest = countHeld(entry) - count;
        this.submitted.set({ ...entry, count });
        if (rest > 0) this.putCandidate({ ...entry, count: rest, icon: source.name, isUnselectable: true });
        else this.candidates.delete(entry.index);
    }

    protected make(): void {
        const items = this.submittedItems;
        const { ItemID: itemId, NeedCount } = this.box ?? {};
        if (items.length === NeedCount) {
            this.send(() => sendRequest(PACKET.CZ.REQ_RANDOM_COMBINE_ITEM, { itemId, items }));
        } else {
            console.warn('[Laphine Synthesis] The number of submitted items does not match the needed count.');
        }
    }

    private findSource({ ITID }: ItemEntry): LaphineSourceItem | undefined {
        return this.box?.SourceItems.find(({ id }) => id === ITID);
    }
}

/** Collects the items that a synthesis box asks for. */
export const LaphineSys = UIManager.addComponent(
    new LaphineSysWindow('LaphineSys', { background: 'lapine/bg_lapine.bmp', shadow: 'lapine/shadow_item_off.bmp' }),
);
