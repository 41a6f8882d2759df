/*
 * Shows a short notice with the icon, name and amount of a picked-up item, and hides it after five
 * seconds. Each call of `set` restarts that time, so one window serves a quick series of items. A
 * `presenter`, if one is set, is asked first and can take the item over, in which case nothing
 * here is filled.
 */
import { fillPlaceholders } from '../../../core/text/formatText';
import { getItemName } from '../../../db/lookups/items/getItemName';
import { type BareItem, countOf } from '../../../db/lookups/items/ItemEntry';
import { getMessage } from '../../../db/lookups/messages';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { createMarkup } from '../../../ui/kit/gameText';
import { showItemIcon } from '../../../ui/kit/items/itemCells';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { openBeneath } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode } from '../../../ui/window/windowTypes';
import styles from './ItemObtain.css?raw';

const LIFE_MS = 5000;
const AMOUNT_MESSAGE = 696;

class ItemObtainWindow extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;

    /**
     * Can show a picked-up item in place of this window. Returns true when it has done so, and then also removes the
     * window.
     */
    presenter: ((item: BareItem) => boolean) | undefined;

    private timer = 0;

    override render(): string {
        return '<div id="ItemObtain"><span class="icon"></span><span class="text"></span></div>';
    }

    override onAppend(): void {
        // While the window is out of the page its width measures zero, so the place is worked out
        // again once it can be measured.
        this.center();
    }

    override onRemove(): void {
        // A timer left running could hide the window too early after it is opened again.
        TickTimers.clearTimeout(this.timer);
    }

    set(item: BareItem): void {
        // This comes before the presenter is asked, so the time of an earlier item ends in both
        // cases.
        TickTimers.clearTimeout(this.timer);
        if (this.presenter?.(item)) return;
        const name = getItemName(item, { showItemSlots: false, showItemOptions: false });
        const amount = fillPlaceholders(getMessage(AMOUNT_MESSAGE), countOf(item));
        this.query('.text').replaceChildren(createMarkup(`${name} ${amount}`));
        const icon = this.query('.icon');
        showItemIcon(icon, undefined);
        showItemIcon(icon, item);
        openBeneath(() => this.placeOnTop());
        // The width depends on the new text, so centring has to follow it.
        this.center();
        this.timer = TickTimers.setTimeout(() => this.timeEnd(), LIFE_MS);
    }

    timeEnd(): void {
        this.hide();
    }

    private center(): void {
        // Half pixels are rounded down: a scene 1000 wide and a notice 301 wide give a left edge
        // of 349.
        this.ui?.css({ left: Math.floor((getSceneSize().width - this.query('#ItemObtain').offsetWidth) / 2) });
    }
}

/** Names the item that the player has just picked up. */
export const ItemObtain = UIManager.addComponent(new ItemObtainWindow('ItemObtain', styles));
