/*
 * Shows the game's character select as a list of rows with a pager and a detail view. Presses and
 * swipes end in `select`, which hands the choice to the game's window, and `update` writes that
 * window's state back into the rows and buttons. The current page is not stored but worked out
 * from the selected slot, so the two can't disagree. Pictures take another path: `draw` passes the
 * window's slot canvases to `SlotPictures` every frame. Rows and canvases share their index, which
 * is the slot number.
 */
import { swallow } from '../../controls/touch/keepFromMap';
import { recognizePress } from '../../controls/touch/recognizePress';
import { clock } from '../../core/clock';
import type { CharacterInfo } from '../../core/state/CharacterInfo';
import { createButton, createElement } from '../../ui/kit/createElement';
import type { CharSelectWindow } from '../../windows/login/CharSelect/createCharSelectWindow';
import { setAttribute, setHidden, setText } from '../kit/writeChanges';
import { createHeading } from './characterScreen';
import { getJobName, LobbyDetail } from './LobbyDetail';
import { SlotPictures } from './SlotPictures';

const PAGE_SLOTS = 15;
const PREVIEW_MARGIN_PX = 40;
const THUMB_MARGIN_PX = 12;
const SWIPE_PX = 40;
/** A swipe must go this many times further sideways than up or down. */
const SWIPE_FLATNESS = 1.2;
const AFTER_SWIPE_MS = 400;

function createRow(onChoose: () => void) {
    const thumb = createElement('canvas', { attributes: { width: 157, height: 195 } });
    const [name, caption] = [createElement('strong'), createElement('small')];
    const button = createButton('', onChoose, { className: 'wo-character-row', role: 'option' });
    button.append(
        createElement('span', { className: 'wo-character-thumb' }, thumb, createElement('span', { text: '+' })),
        createElement('span', { className: 'wo-character-row-text' }, name, caption),
        createElement('span', { className: 'wo-character-selected', text: '◉' }),
    );
    return { button, thumb, name, caption };
}

/** The phone's view of the character select. Characters, selection and requests stay with the game's own window. */
export class CharacterLobby {
    readonly element = createElement('section', {
        className: 'wo-character-select wo-character-screen',
        label: 'Select Character',
    });

    private readonly window: CharSelectWindow;
    private readonly sources: readonly HTMLCanvasElement[];
    private readonly rows: readonly ReturnType<typeof createRow>[];
    private readonly detail: LobbyDetail;
    private readonly pictures = new SlotPictures();
    /**
     * The handler reads `window` only when pressed, because field initializers run before the
     * constructor body has set it.
     */
    private readonly back = createButton('‹', () => this.window.query('.cancel').click(), {
        className: 'wo-char-back',
        label: 'Back',
    });
    private readonly previous = this.createPageButton('‹', -1, 'Previous character page');
    private readonly next = this.createPageButton('›', 1, 'Next character page');
    private readonly pageText = createElement('span', { attributes: { 'aria-live': 'polite' } });

    constructor(window: CharSelectWindow) {
        // The order counts: the rows are made from the canvases, and `createList` below needs the
        // finished rows.
        this.window = window;
        this.sources = window.queryAll('.char_canvas canvas');
        this.rows = this.sources.map((_, slot) => createRow(() => this.select(slot)));
        this.detail = new LobbyDetail(window);
        const pager = createElement('nav', { className: 'wo-character-pager', label: 'Character pages' });
        pager.append(this.previous, this.pageText, this.next);
        this.element.append(
            createElement('header', {}, this.back, createHeading('Select Character')),
            createElement('div', { className: 'wo-character-columns' }, this.createList(), pager, this.detail.element),
        );
    }

    /**
     * Limited by the number of canvases, since a row exists only for a slot that has one. It is at
     * least 1, so `slotCount - 1` is a valid slot even when the window reports none.
     */
    private get slotCount(): number {
        return Math.max(1, Math.min(this.window.slotCount, this.sources.length));
    }

    /**
     * Counted from 0: slots 0 to 14 are on page 0, and slot 17 is on page 1.
     */
    private get page(): number {
        return Math.floor(this.window.selectedSlot / PAGE_SLOTS);
    }

    private get pageCount(): number {
        return Math.ceil(this.slotCount / PAGE_SLOTS);
    }

    /** Selects a slot. A number beyond the first or last slot selects that one. */
    select(slot: number): void {
        if (this.window.isEnabled) this.window.selectSlot(Math.max(0, Math.min(slot, this.slotCount - 1)));
    }

    update(): void {
        const { window, slotCount, page, pageCount } = this;
        const { isEnabled, isLoading, selectedSlot } = window;
        // The selection can lie beyond the end when there are fewer slots than before. The rest is
        // skipped here, because the nested call has already written the corrected state.
        if (selectedSlot >= slotCount) {
            window.selectSlot(slotCount - 1); // Selecting a slot calls this function again.
            return;
        }
        if (window.characters.size === 0) this.pictures.forget();
        for (const [slot, { button, name, caption }] of this.rows.entries()) {
            const character = this.findCharacter(slot);
            // Rows of the other pages stay in the list and are only hidden, and `draw` leaves them
            // out by the same flag.
            setHidden(button, isLoading || slot >= slotCount || Math.floor(slot / PAGE_SLOTS) !== page);
            button.classList.toggle('is-empty', !character);
            button.classList.toggle('is-selected', slot === selectedSlot);
            setAttribute(button, 'aria-selected', slot === selectedSlot);
            button.disabled = !isEnabled;
            setText(name, character?.name.trim() ?? 'Create');
            setText(caption, character ? `Lv. ${character.level ?? 1} ${getJobName(character)}` : `Slot ${slot + 1}`);
        }
        setText(this.pageText, `${page + 1} / ${pageCount}`);
        this.previous.disabled = !isEnabled || page === 0;
        // With 20 slots there are two pages, so on page 1 the sum 1 + 1 reaches the count and the
        // button is off.
        this.next.disabled = !isEnabled || page + 1 >= pageCount;
        this.back.disabled = !isEnabled;
        this.detail.show(this.findCharacter(selectedSlot));
    }

    /** Runs every second. */
    readonly countDown = (): void => this.detail.showWait(this.findCharacter(this.window.selectedSlot));

    /** Runs every frame, after the game's window has painted its slots. */
    readonly draw = (): void => {
        if (document.hidden) return;
        this.drawSlot(this.window.selectedSlot, this.detail.preview, PREVIEW_MARGIN_PX);
        for (let slot = 0; slot < this.rows.length; slot++) {
            const { button, thumb } = this.rows[slot];
            if (!button.hidden) this.drawSlot(slot, thumb, THUMB_MARGIN_PX);
        }
    };

    private drawSlot(slot: number, target: HTMLCanvasElement, margin: number): void {
        // For a slot without a character the source is undefined, although its canvas exists.
        this.pictures.draw(this.findCharacter(slot) && this.sources[slot], target, margin);
    }

    /**
     * A character with a blank name counts as none, so its row offers "Create" and the detail view
     * is given undefined.
     */
    private findCharacter(slot: number): CharacterInfo | undefined {
        const character = this.window.characters.get(slot);
        return character?.name.trim() ? character : undefined;
    }

    /**
     * A page is turned by selecting its first slot: from slot 3, one step forward selects slot 15.
     * The check is needed because `select` would otherwise pull a step past either end back to the
     * first or last slot and so move the selection.
     */
    private turnPage(step: number): void {
        const page = this.page + step;
        if (page >= 0 && page < this.pageCount) this.select(page * PAGE_SLOTS);
    }

    private createPageButton(text: string, step: number, label: string): HTMLButtonElement {
        return createButton(text, () => this.turnPage(step), { label, data: { page: step } });
    }

    private createList(): HTMLElement {
        const list = createElement('div', {
            className: 'wo-character-list',
            role: 'listbox',
            label: 'Character slots',
        });
        list.append(...this.rows.map(({ button }) => button));
        let deafUntil = 0;
        // The end of a swipe can also produce a click, which would choose the row under the
        // finger. For 400 ms such clicks go to `swallow` in the capture phase, before they reach
        // the row.
        list.addEventListener('click', (event) => clock.now() < deafUntil && swallow(event), { capture: true });
        recognizePress(list, {
            capture: true,
            movePixels: SWIPE_PX,
            onSwipe: (dx, dy) => {
                // With 60 pixels sideways, a swipe of 40 down counts, since 1.2 × 40 = 48 is less,
                // but one of 55 down gives 66 and is ignored.
                if (Math.abs(dx) <= Math.max(SWIPE_PX, SWIPE_FLATNESS * Math.abs(dy))) return;
                deafUntil = clock.now() + AFTER_SWIPE_MS;
                // Moving the finger to the left brings the next page, as if the list were pulled
                // along.
                this.turnPage(dx < 0 ? 1 : -1);
            },
        });
        return list;
    }
}
