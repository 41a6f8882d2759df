import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { createElement } from '../../../ui/kit/createElement';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { createMarkup } from '../../../ui/kit/gameText';
import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { showItemDetails } from '../../items/ItemInfo/itemDetails';
import { placeByCenter } from '../placeByCenter';
import styles from './ChoiceWindow.css?raw';
import phoneStyles from './ChoiceWindow.phone.css?raw';

/** The key that Cancel reports. */
export const CANCELLED = -1;

export interface Choice {
    readonly key: number;
    /** The name of the row's picture in the item folder. */
    readonly icon: string;
    /** The text of the row. It may use the tags `font`, `i` and `b`. */
    readonly label: string;
    /** The item whose details a right click opens. Items with the same label can have different options. */
    readonly item?: BareItem;
}

/** The row for an item id, with the name and the picture that the item has once identified. */
export function describeItemId(itemId: number): Choice {
    const { identifiedResourceName, identifiedDisplayName } = getItemInfo(itemId);
    return { key: itemId, icon: identifiedResourceName, label: identifiedDisplayName };
}

function createRow({ key, icon, label, item }: Choice, from: GUIComponent): HTMLElement {
    const row = createElement('div', 'item');
    row.dataset.index = String(key);
    showPicture(row.appendChild(createElement('div', 'icon')), `item/${icon}.bmp`);
    row.appendChild(createElement('span', 'name')).append(createMarkup(label));
    row.addEventListener('contextmenu', (event) => {
        event.preventDefault();
        if (item) showItemDetails(item, { from });
    });
    return row;
}

const findRow = ({ target }: Event) => (target as Element).closest<HTMLElement>('.item');

/** A window with a short list, from which the player picks one row. Its caller fills the list and sets the callback. */
export class ChoiceWindow extends GUIComponent {
    /** The key of the chosen row. */
    index = 0;
    onIndexSelected: (key: number) => void = () => {};

    constructor(name: string, takesItems = false) {
        super(name, styles, { sheet: phoneStyles, takesItems });
    }

    override render(): string {
        return `<div id="${this.name}" class="ui-window">
            <ui-titlebar buttons=""></ui-titlebar>
            <div class="panel"><div class="list ui-scroll"></div></div>
            <ui-footer bg="login_interface/win_service.bmp">
                <span class="ui-spacer"></span>
                <ui-button class="ok" picture="btn_ok">OK</ui-button>
                <ui-button class="cancel" picture="btn_cancel">Cancel</ui-button>
            </ui-footer>
        </div>`;
    }

    override init(): void {
        emptyAfterStay(this, '.list, .titlebar .text');
        this.draggable('.titlebar');
        onSinglePress(this.query('.ok'), () => this.confirm());
        this.query('.cancel').addEventListener('click', () => this.cancel());
        const list = this.query('.list');
        list.addEventListener('dblclick', (event) => findRow(event) && this.confirm());
        // A long press is no mouse press, but OK must take what the player has just looked at.
        for (const type of ['mousedown', 'contextmenu']) {
            list.addEventListener(type, (event) => {
                const row = findRow(event);
                if (row) this.setIndex(Number(row.dataset.index));
            });
        }
    }

    override onAppend(): void {
        placeByCenter(this, 200, 200);
    }

    override onRemove(): void {
        this.index = 0;
    }

    /** Escape answers no question here, unless a window says otherwise. "Back" presses Cancel. */
    override onKeyDown(_event: KeyboardEvent): boolean {
        return true;
    }

    /** Shows the list that has been set. It replaces an earlier question. */
    ask(title: string, onIndexSelected: this['onIndexSelected']): void {
        this.onIndexSelected = onIndexSelected;
        this.setTitle(title);
        this.show();
    }

    setTitle(text: string): void {
        this.query('.titlebar .text').textContent = text;
    }

    /** Chooses a key, even when no row has it. */
    setIndex(key: number): void {
        this.index = key;
        for (const row of this.queryAll('.list .item')) row.classList.toggle('select', row.dataset.index === `${key}`);
    }

    selectIndex(): void {
        this.onIndexSelected(this.index);
        this.hide();
    }

    protected showChoices(choices: readonly Choice[], firstKey = 0): void {
        const list = this.query('.list');
        list.replaceChildren(...choices.map((choice) => createRow(choice, this)));
        list.scrollTop = 0;
        this.setIndex(firstKey);
    }

    /** Called for OK, and for a double click on a row. */
    protected confirm(): void {
        this.selectIndex();
    }

    protected cancel(): void {
        this.index = CANCELLED;
        this.selectIndex();
    }
}
