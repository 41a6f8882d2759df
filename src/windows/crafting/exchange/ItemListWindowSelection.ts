import { PreferenceStore } from '../../../core/state/PreferenceStore';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { isSameThing } from '../../../player/belongings/HeldItem';
import { TickBox } from '../../../ui/kit/TickBox';
import { UIManager } from '../../../ui/window/UIManager';
import { ConvertItems } from './ConvertItems';
import { ExchangeWindow } from './ExchangeWindow';

const FOOTER = `<span class="ask">
    <span class="select_all"></span><ui-text msg="295">Don't ask the Quantity of Items</ui-text>
</span>`;

interface ExchangeAnswer {
    readonly Type: number;
    /** 1 to exchange, 0 to cancel. */
    readonly Action: number;
    readonly MaterialList: { index: number; count: number }[];
}

class ItemListWindow extends ExchangeWindow {
    private selectAll: TickBox | undefined;

    override init(): void {
        const record = PreferenceStore.get(this.name, { x: 200, y: 500, height: 8, select_all: false }, 1);
        this.selectAll = new TickBox(this.query('.select_all'), {
            checked: record.select_all,
            label: this.query('.ask'),
        });
        this.wire(ConvertItems, record.height, () => this.getSelectAll());
    }

    override onAppend(): void {
        this.setList(bag.carried.entries);
        ConvertItems.show();
        this.whileShown.add(
            bag.carried.onChange((change) => {
                if (change.kind !== 'cleared') this.shareOut(change.entry.index);
            }),
        );
    }

    onItemListWindowSelected(answer: ExchangeAnswer): void {
        sendRequest(PACKET.CZ.ITEMLISTWIN_RES, answer);
    }

    setList(entries: readonly ItemEntry[]): void {
        this.items.clear();
        for (const entry of entries) this.items.add(entry);
    }

    /** Divides a changed stack between the two lists. Pieces that are put up stay so, as long as there are enough. */
    private shareOut(index: number): void {
        const entry = bag.carried.get(index);
        const given = ConvertItems.getItemByIndex(index);
        const held = entry ? countOf(entry) : 0;
        const givenCount = given && entry && isSameThing(given, entry) ? Math.min(countOf(given), held) : 0;
        ConvertItems.hold(index, entry, givenCount);
        this.hold(index, entry, held - givenCount);
    }

    /** Whether whole stacks move, in both directions and without a question. */
    getSelectAll(): boolean {
        return this.selectAll?.checked ?? false;
    }
}

/** The list of the items that the player can put up for an exchange. */
export const ItemListWindowSelection = UIManager.addComponent(
    new ItemListWindow('ItemListWindowSelection', { titleMessage: 1568, footer: FOOTER, isFirst: true }),
);
