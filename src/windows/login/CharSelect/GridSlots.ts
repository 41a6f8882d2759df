/*
 * Shows the character slots as cards that stay in place, so the index of a canvas is also its slot
 * number. The window calls `init` once its elements exist, and then `refresh` after each change of
 * the roster or the selection. Between those calls, two timers move the selection frame and the
 * countdowns on. The characters, figures and selection belong to the window, and this layout just
 * reads them.
 */
import { every } from '../../../core/every';
import { showPicture } from '../../../ui/kit/showPicture';
import { onPress } from '../loginScreen';
import { nowInSeconds } from './CharacterRoster';
import { formatRemainingTime } from './deletionTexts';
import { drawSlot, pose, type SlotLayout, type SlotWindow } from './SlotLayout';

export const CARD_COUNT = 15;
const ART = 'select_character_ver3';
const [GROUND_X, GROUND_Y] = [78, 157];
const COUNTDOWN_MS = 1000;
const SELECTION_FRAME_MS = 250;
const SELECTION_FRAMES = 8;

/** The layout with a card for every slot, all on one screen. */
export class GridSlots implements SlotLayout {
    readonly usualSlotCount = CARD_COUNT;
    private readonly window: SlotWindow;
    private canvases: HTMLCanvasElement[] = [];
    private selectionFrame = 0;

    /**
     * The window passes itself from its own constructor, so this keeps the reference and leaves
     * the search for elements to `init`.
     */
    constructor(window: SlotWindow) {
        this.window = window;
    }

    init(): void {
        this.canvases = this.window.queryAll('canvas');
        for (const [slot, canvas] of this.canvases.entries()) onPress(canvas, () => this.window.selectSlot(slot));
    }

    onAppend(): void {
        const { whileShown } = this.window;
        whileShown.add(every(COUNTDOWN_MS, () => this.showCountdowns()));
        whileShown.add(every(SELECTION_FRAME_MS, () => this.animateSelectedSlot()));
    }

    limit(slot: number): number {
        return Math.max(0, Math.min(slot, this.window.roster.slotCount));
    }

    /**
     * A step to the right ends at the number of characters minus one: with 4 characters, slot 3
     * stays 3. A step to the left from slot 0 gives -1, which `limit` raises to 0.
     */
    step(by: number): number {
        return Math.min(this.window.selectedSlot + by, this.window.roster.bySlot.size - 1);
    }

    refresh(): void {
        const { roster, figures, selectedSlot } = this.window;
        for (const [slot, canvas] of this.canvases.entries()) {
            const card = canvas.parentElement!;
            const character = roster.bySlot.get(slot);
            card.classList.toggle('selected', slot === selectedSlot);
            card.querySelector('.name')!.textContent = character?.name ?? '';
            showPicture(card.querySelector('.job_icon')!, character && `renewalparty/icon_jobs_${character.job}.bmp`);
            showPicture(canvas, `${ART}/${character ? 'img_slot_normal' : 'img_slot2_normal'}.bmp`);
            const figure = figures.get(slot);
            if (figure) pose(figure, this.window.isPendingDeletion(character) ? 'SIT' : 'IDLE');
        }
        // This has to follow the loop, which has just given the selected card its normal picture.
        // Otherwise the frame would vanish until the next tick of the timer.
        this.animateSelectedSlot();
        this.showCountdowns();
    }

    drawPreviews(): void {
        for (let slot = 0; slot < this.canvases.length; slot++) {
            drawSlot(this.window.figures.get(slot), this.canvases[slot], GROUND_X, GROUND_Y);
        }
    }

    private animateSelectedSlot(): void {
        const { roster, selectedSlot } = this.window;
        const canvas = this.canvases[selectedSlot];
        // An empty card keeps its own picture even when it is selected, and a selected slot may
        // have no card.
        if (!canvas || !roster.bySlot.has(selectedSlot)) return;
        showPicture(canvas, `${ART}/img_slot_select${this.selectionFrame}.bmp`);
        // The frames run from 0 to 7 and start over. A refresh also moves them on by one.
        this.selectionFrame = (this.selectionFrame + 1) % SELECTION_FRAMES;
    }

    private showCountdowns(): void {
        for (const [slot, label] of this.window.queryAll('.timedelete').entries()) {
            const deadline = this.window.roster.bySlot.get(slot)?.DeleteDate;
            label.classList.toggle('hidden', !deadline);
            if (!deadline) continue;
            // With a deadline of 1000, the time 940 leaves 60 seconds in red. At 1005 the
            // difference of -5 becomes 0, shown in blue.
            const remaining = Math.max(0, deadline - nowInSeconds());
            label.textContent = formatRemainingTime(remaining);
            label.style.color = remaining > 0 ? 'red' : 'blue';
        }
    }
}
