/*
 * Shows an NPC's lines with a button to go on or to end the talk. Callers add text and buttons
 * through setText, addNext and addClose, each of which records the NPC, and a press reports that
 * NPC through onNextPressed or onClosePressed. Pressing a button only marks the lines as read;
 * they stay visible until the next text replaces them. Removing the window resets this state and
 * takes away the NPC's picture as well.
 */
import { KeyState } from '../../core/input/KeyState';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { createElement } from '../../ui/kit/createElement';
import { createGameText, onGameLink } from '../../ui/kit/gameText';
import { consumeKey, isEscape } from '../../ui/kit/keys';
import { findClearPlace } from '../../ui/window/findClearPlace';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { type PlaceRule, standAt } from '../../ui/window/holdPlace';
import { shownFreezeWindows } from '../../ui/window/shownFreezeWindows';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';
import { ItemInfo } from '../items/ItemInfo/ItemInfo';
import { toggleItemDetails } from '../items/ItemInfo/itemDetails';
import { Navigation } from '../navigation/Navigation/Navigation';
import { CutIn } from './CutIn';
import styles from './npcDialog.css?raw';

const CORNER = { left: 0, top: 0 };
const MARKUP = `<div id="NpcBox" class="ui-window">
    <div class="content ui-scroll" data-no-drag></div>
    <div class="buttons">
        <ui-button class="close" picture="btn_close" data-no-drag hidden>Close</ui-button>
        <ui-button class="next" picture="btn_next" data-no-drag hidden>Next</ui-button>
    </div>
</div>`;

class NpcBoxWindow extends GUIComponent {
    override mouseMode = MouseMode.FREEZE;
    /**
     * On an area of 1920 by 1080 this gives top 340 and left 640. On small ones the box stays at
     * least 100 from the top and 20 from the left.
     */
    override placeRule: PlaceRule | undefined = {
        at: ({ width, height }) => ({ top: Math.max(100, height / 2 - 200), left: Math.max(width / 3, 20) }),
    };
    /** The NPC whose words are shown; 0 for none. */
    ownerID = 0;
    /**
     * Both handlers do nothing until they are replaced, so a press before that has no effect
     * beyond the box itself.
     */
    onNextPressed: (ownerID: number) => void = () => {};
    onClosePressed: (ownerID: number) => void = () => {};
    /**
     * Ends the use of the box by another window, which shows a text of its own in it. Undefined while no window does.
     */
    takeBack: (() => void) | undefined;

    /** True when the player has read the lines. The next text then replaces them. */
    private isRead = false;

    override render(): string {
        return MARKUP;
    }

    override init(): void {
        this.draggable();
        InputBox.questioner = this;
        this.query('.next').addEventListener('click', () => this.next());
        this.query('.close').addEventListener('click', () => this.close());
        const content = this.query('.content');
        content.addEventListener('mousedown', (event) => event.stopPropagation());
        onGameLink(content, {
            item: (ITID) => this.showDetails(ITID),
            navigation: (info, name) => Navigation.followLink(info, name),
        });
    }

    /**
     * The same instance serves later conversations, so leftover lines, buttons or the owner would
     * otherwise show up in the next one.
     */
    override onRemove(): void {
        this.query('.next').hidden = this.query('.close').hidden = true;
        this.query('.content').replaceChildren();
        this.isRead = false;
        this.ownerID = 0;
        CutIn.remove();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isShown) return true;
        // Space and Enter prefer Next to Close when both are visible. Escape can only close, and a
        // key that finds no matching button is passed on.
        const goesOn = event.keyCode === KeyState.SPACE || event.keyCode === KeyState.ENTER;
        if (goesOn && !this.query('.next').hidden) this.next();
        else if ((goesOn || isEscape(event)) && !this.query('.close').hidden) this.close();
        else return true;
        return consumeKey(event);
    }

    /** Shows the box for an NPC that talks. */
    override show(): void {
        // The other window must end its use first, before the box is shown for the NPC.
        this.takeBack?.();
        super.show();
    }

    /** Adds a line, which may have colour codes, item links and navigation links. */
    setText(text: string, ownerID: number): void {
        const content = this.query('.content');
        this.ownerID = ownerID;
        // Old lines are cleared here and not at the press, so the box does not stand empty while
        // the next text is awaited. Lines that arrive before a press are added below one another.
        if (this.isRead) content.replaceChildren();
        this.isRead = false;
        content.appendChild(createElement('div', 'line')).append(createGameText(text, { links: 'dialog' }));
    }

    addNext(ownerID: number): void {
        this.ownerID = ownerID;
        this.query('.next').hidden = false;
    }

    addClose(ownerID: number): void {
        this.ownerID = ownerID;
        this.query('.close').hidden = false;
    }

    /** Shows an item's details where they cover neither the NPC's words nor his choices, or at least no button. */
    private showDetails(ITID: number): void {
        // The call is a toggle, so it may just have closed the details. There is nothing to place
        // then.
        toggleItemDetails({ ITID, IsIdentified: true }, { from: this });
        if (!ItemInfo.isShown) return;
        // The position is read before standAt places the window anew, so the function added below
        // holds the earlier place.
        const { left, top } = ItemInfo._host!.style;
        ItemInfo.whileShown.add(() => ItemInfo.ui?.css({ left, top }));
        const measure = (element: HTMLElement | undefined) => element!.getBoundingClientRect();
        // For this box only the row of buttons counts, so its text may be covered if need be.
        // Other windows count as a whole.
        const listButtons = () =>
            [...shownFreezeWindows].map((window) => measure(window === this ? this.query('.buttons') : window._host));
        const { width } = measure(ItemInfo._host);
        // Only boxes that start within the window's width can lie under it when it stands in the
        // left corner. With tops at 500 and 620 the height limit is 500; with no such box the
        // minimum is Infinity.
        const below = listButtons().filter((box) => box.left < width);
        ItemInfo.limitHeight(Math.min(...below.map((box) => box.top)));
        standAt(ItemInfo, (screen, own) => {
            const windows = [...shownFreezeWindows].map(({ _host }) => measure(_host));
            // Tries a place clear of whole windows, then one clear of the buttons alone, and at
            // last the top left corner, for which the height was limited above.
            return findClearPlace(screen, own, windows) ?? findClearPlace(screen, own, listButtons()) ?? CORNER;
        });
    }

    next(): void {
        this.isRead = true;
        // The button is hidden before the handler runs, so a repeated key cannot report twice, and
        // a handler that calls addNext at once keeps its new button.
        this.query('.next').hidden = true;
        this.onNextPressed(this.ownerID);
    }

    /**
     * This does not remove the box itself; that is left to the handler or whatever it sets off.
     */
    close(): void {
        this.isRead = true;
        this.query('.close').hidden = true;
        this.onClosePressed(this.ownerID);
    }
}

/** The window with an NPC's words. */
export const NpcBox = UIManager.addComponent(new NpcBoxWindow('NpcBox', styles));
