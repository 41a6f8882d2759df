import { PreferenceStore } from '../../../core/state/PreferenceStore';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { UIManager } from '../../../ui/window/UIManager';
import { ExchangeWindow } from './ExchangeWindow';
import { ItemListWindowSelection } from './ItemListWindowSelection';
import { MakeModelMessage } from './MakeModelMessage';

const FOOTER = `<span class="ui-spacer"></span>
    <ui-button class="exchange" picture="btn_exchange">Exchange</ui-button>
    <ui-button class="cancel" picture="btn_cancel">Cancel</ui-button>`;

class ConvertItemsWindow extends ExchangeWindow {
    get material(): readonly ItemEntry[] {
        return this.items.entries;
    }

    override init(): void {
        const { height } = PreferenceStore.get(this.name, { x: 200, y: 500, height: 8 }, 1);
        this.wire(ItemListWindowSelection, height, () => ItemListWindowSelection.getSelectAll());
        this.query('.exchange').addEventListener('click', () => MakeModelMessage.show());
        this.query('.cancel').addEventListener('click', () => this.validItemSend(false));
    }

    override onAppend(): void {
        this.items.clear();
    }

    /** Ends the exchange. It sends the items that are put up, or none when the player does not agree. */
    validItemSend(isAgreed: boolean): void {
        const given = isAgreed ? this.material : [];
        const MaterialList = given.map((entry) => ({ index: entry.index, count: countOf(entry) }));
        this.hide();
        ItemListWindowSelection.hide();
        MakeModelMessage.hide();
        ItemListWindowSelection.onItemListWindowSelected({ Type: 0, Action: Number(isAgreed), MaterialList });
    }
}

/** The list of the items that the player has put up for an exchange. */
export const ConvertItems: ConvertItemsWindow = UIManager.addComponent(
    new ConvertItemsWindow('ConvertItems', { titleMessage: 1569, footer: FOOTER, isFirst: false }),
);
