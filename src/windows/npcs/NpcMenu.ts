import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { clampTo } from '../../ui/kit/clampTo';
import { createElement } from '../../ui/kit/createElement';
import { emptyAfterStay } from '../../ui/kit/emptyAfterStay';
import { createGameText } from '../../ui/kit/gameText';
import { consumeKey, isEscape } from '../../ui/kit/keys';
import { onSinglePress } from '../../ui/kit/onSinglePress';
import { GUIComponent } from '../../ui/window/GUIComponent';
import type { PlaceRule } from '../../ui/window/holdPlace';
import { keepAbove } from '../../ui/window/layers';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';
import { NpcBox } from './NpcBox';
import styles from './npcDialog.css?raw';

export const MENU_CANCELLED = 255;
/** The number of rows is limited, because the answer is one byte and counts from 1. */
const MAX_ROWS = MENU_CANCELLED - 1;

const MARKUP = `<div id="NpcMenu" class="ui-window">
    <div class="title"></div>
    <div class="content ui-scroll" data-no-drag></div>
    <div class="buttons">
        <ui-button class="ok" picture="btn_ok" data-no-drag>OK</ui-button>
        <ui-button class="cancel" picture="btn_cancel" data-no-drag>Cancel</ui-button>
    </div>
</div>`;

class NpcMenuWindow extends GUIComponent {
    override mouseMode = MouseMode.FREEZE;
    override placeRule: PlaceRule = {
        at: ({ width, height }) => ({ top: Math.max(376, height / 2 + 76), left: Math.max(width / 3, 20) }),
        partner: () => NpcBox,
        sides: ['below', 'right', 'left', 'above'],
    };
    /** Called with the row's number, counted from 1, or with `MENU_CANCELLED`. It has to remove the menu itself. */
    onSelectMenu: (ownerID: number, answer: number) => void = () => {};

    private ownerID = 0;
    private selected = 0;
    private rows: HTMLElement[] = [];

    override render(): string {
        return MARKUP;
    }

    override init(): void {
        emptyAfterStay(this, '.title');
        this.draggable();
        // A second press would answer the next menu, which comes up in the same place.
        onSinglePress(this.query('.ok'), () => this.answer());
        this.query('.cancel').addEventListener('click', () => this.answer(MENU_CANCELLED));
        this.onShown(() => this.keepKeyboard());
    }

    override onRemove(): void {
        this.setMenu('', this.ownerID);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isShown) return true;
        const { keyCode } = event;
        if (keyCode === KeyState.SPACE || keyCode === KeyState.ENTER) this.answer();
        else if (isEscape(event)) this.answer(MENU_CANCELLED);
        else if (keyCode === KeyState.UP) this.moveSelection(-1);
        else if (keyCode === KeyState.DOWN) this.moveSelection(1);
        else return true;
        return consumeKey(event);
    }

    /** Sets the choices, given with ":" between them. Empty ones are not counted. */
    setMenu(text: string, ownerID: number): void {
        this.ownerID = ownerID;
        const choices = text.split(':').filter(Boolean).slice(0, MAX_ROWS);
        this.rows = choices.map((choice, index) => {
            const row = createElement('div', 'row');
            row.append(createGameText(choice));
            row.addEventListener('mousedown', () => this.select(index));
            row.addEventListener('dblclick', () => this.answer(index + 1));
            return row;
        });
        this.query('.content').replaceChildren(...this.rows);
        this.select(0);
    }

    /** Sets the line above the rows. It stays until another one is set. */
    setTitle(text: string): void {
        this.query('.title').textContent = text;
    }

    /** Keeps the keys and "Back" for the choices when the player presses the NPC's words beside them. */
    private keepKeyboard(): void {
        const [host, words] = [this._host, NpcBox._host];
        if (!host || !words) return;
        keepAbove(host, words);
        this.whileShown.add(listen(words, 'focus', () => host.focus({ preventScroll: true })));
    }

    private select(index: number): void {
        this.rows[this.selected]?.classList.remove('selected');
        this.selected = index;
        this.rows[index]?.classList.add('selected');
    }

    private moveSelection(delta: number): void {
        this.select(clampTo(this.selected + delta, { min: 0, max: Math.max(this.rows.length - 1, 0) }));
        this.rows[this.selected]?.scrollIntoView({ block: 'nearest' });
    }

    private answer(answer = this.selected + 1): void {
        this.onSelectMenu(this.ownerID, answer);
    }
}

/** The menu with the choices that an NPC offers. */
export const NpcMenu = UIManager.addComponent(new NpcMenuWindow('NpcMenu', styles));
