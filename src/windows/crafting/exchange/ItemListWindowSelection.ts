import { PreferenceStore } from '../../../core/state/PreferenceStore';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { TickBox } from '../../../ui/kit/TickBox';
import { UIManager } from '../../../ui/window/UIManager';
import { Inventory } from '../../items/Inventory/Inventory';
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
    onItemListWindowSelected: (answer: ExchangeAnswer) => void = () => {};
    private selectAll: TickBox | undefined;

    get list(): readonly ItemEntry[] {
        return this.items.entries;
    }

    override init(): void {
        const record = PreferenceStore.get(this.name, { x: 200, y: 500, height: 8, select_all: false }, 1);
        this.selectAll = new TickBox(this.query('.select_all'), {
            checked: record.select_all,
            label: this.query('.ask'),
        });
        this.wire(ConvertItems, record.height, () => this.getSelectAll());
    }

    override onAppend(): void {
        this.setList(Inventory.list);
        ConvertItems.append();
    }

    setList(entries: readonly ItemEntry[]): void {
        this.items.clear();
        for (const entry of entries) this.items.add(entry);
    }

    /** Whole stacks move, in both directions, without a question. */
    getSelectAll(): boolean {
        return this.selectAll?.checked ?? false;
    }
}

/** What the player could put up for an exchange. */
export const ItemListWindowSelection = UIManager.addComponent(
    new ItemListWindow('ItemListWindowSelection', { titleMessage: 1568, footer: FOOTER, isFirst: true }),
);
