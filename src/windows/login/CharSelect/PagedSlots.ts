/*
 * Shows the slots in pages of three, with the page derived from the window's selected slot instead
 * of being stored. Arrows, canvases and page balls therefore just call `selectSlot`, and the
 * window answers with `refresh`, which redraws the page around the new selection. The same three
 * canvases serve each page, so a position on the screen is added to the start of the page to get a
 * slot. The page indicator is either text or a row of balls, depending on the markup.
 */
import { showPicture } from '../../../ui/kit/showPicture';
import { dragByBackground, onPress, placeOnScreen } from '../loginScreen';
import { nowInSeconds, SLOTS_PER_PAGE } from './CharacterRoster';
import { formatDeleteDate } from './deletionTexts';
import { drawSlot, pose, type SlotLayout, type SlotWindow, setShown } from './SlotLayout';

const WIDTH = 576;
const [GROUND_X, GROUND_Y] = [63, 130];
const BALL_SIDE = 8;

/** The layout with three slots at a time, arrows and a page indicator. */
export class PagedSlots implements SlotLayout {
    readonly usualSlotCount = 9;
    private readonly window: SlotWindow;
    private readonly height: number;
    private readonly hasPageBalls: boolean;
    private canvases: HTMLCanvasElement[] = [];

    constructor(window: SlotWindow, height: number, hasPageBalls: boolean) {
        this.window = window;
        this.height = height;
        this.hasPageBalls = hasPageBalls;
    }

    /**
     * The first slot of the selected page. For slot 7 this is 7 - 1 = 6, so the page holds the
     * slots 6 to 8.
     */
    private get pageStart(): number {
        return this.window.selectedSlot - (this.window.selectedSlot % SLOTS_PER_PAGE);
    }

    init(): void {
        const { window } = this;
        dragByBackground(window, 'canvas, .pagebtn');
        // The class `make` belongs to the Create button alone. The buttons on the empty places
        // have `make1` to `make3`, which this selector doesn't match.
        window.query('.make').addEventListener('click', () => window.createCharacter());
        onPress(window.query('.arrow.left'), () => window.selectSlot(this.step(-1)));
        onPress(window.query('.arrow.right'), () => window.selectSlot(this.step(1)));
        this.canvases = window.queryAll('canvas');
        for (const [position, canvas] of this.canvases.entries()) {
            // The page start is read at the time of the press, because the page may have changed
            // since `init`.
            const select = () => window.selectSlot(this.pageStart + position);
            onPress(canvas, select);
            if (!this.hasPageBalls) continue;
            onPress(window.query(`.make${position + 1}`), () => {
                // The selection must come first, since `createCharacter` uses the selected slot.
                select();
                window.createCharacter();
            });
        }
    }

    onAppend(): void {
        placeOnScreen(this.window, WIDTH, this.height);
    }

    limit(slot: number): number {
        const { slotCount } = this.window.roster;
        // Wraps around at both ends: with 9 slots, -1 becomes 8 and 9 becomes 0. Adding the count
        // first keeps the remainder from being negative for a step below 0. The roster replaces a
        // sent count of 0 by the usual one, so this doesn't divide by 0.
        return (slot + slotCount) % slotCount;
    }

    step(by: number): number {
        return this.window.selectedSlot + by;
    }

    refresh(): void {
        const { window } = this;
        const { bySlot, slotCount } = window.roster;
        // Sets the whole class name, so that the previous `slot` class goes away. Slot 7 on the
        // page from 6 gives `slot2`.
        window.query('.box_select').className = `box_select slot${window.selectedSlot - this.pageStart + 1}`;
        window.query('.slotinfo .number').textContent = `${bySlot.size} / ${slotCount}`;
        setShown(window.query('.make'), !bySlot.has(window.selectedSlot));
        this.showPage(this.pageStart / SLOTS_PER_PAGE + 1);
        for (let position = 0; position < SLOTS_PER_PAGE; position++) this.showSlot(position);
    }

    drawPreviews(): void {
        for (let position = 0; position < this.canvases.length; position++) {
            drawSlot(this.window.figures.get(this.pageStart + position), this.canvases[position], GROUND_X, GROUND_Y);
        }
    }

    private showSlot(position: number): void {
        const { window } = this;
        const slot = this.pageStart + position;
        const character = window.roster.bySlot.get(slot);
        // This is 0 when the window isn't in reservation mode, even if the character has a date,
        // so labels and poses then ignore it.
        const deadline = (window.isPendingDeletion(character) && character?.DeleteDate) || 0;
        // The deadline itself still counts as waiting: with 1000, the label changes at 1001. The
        // window's buttons use the same comparison.
        const isDue = deadline > 0 && nowInSeconds() > deadline;
        // The last page may have fewer slots than places.
        const exists = slot < window.roster.slotCount;
        setShown(this.canvases[position], exists);
        if (this.hasPageBalls) setShown(window.query(`.make${position + 1}`), exists && !character);
        // The markup for direct deletion has no such labels, and the loop then does nothing.
        for (const label of window.queryAll(`.timedelete.slot${position + 1}`)) {
            label.textContent = deadline ? formatDeleteDate(deadline) : '';
            label.classList.toggle('candelete', isDue);
            label.classList.toggle('waitdelete', deadline > 0 && !isDue);
            setShown(label, deadline > 0);
        }
        const figure = window.figures.get(slot);
        if (!figure) return;
        const isSelected = slot === window.selectedSlot;
        // A character whose deadline has passed lies down just while it is selected, and otherwise
        // keeps sitting.
        if (deadline) pose(figure, isSelected && isDue ? 'DIE' : 'SIT');
        else pose(figure, isSelected ? 'READYFIGHT' : 'IDLE');
    }

    private showPage(current: number): void {
        const { window } = this;
        const { pageCount } = window.roster;
        if (!this.hasPageBalls) {
            window.query('.pageinfo .current').textContent = String(current);
            window.query('.pageinfo .count').textContent = String(pageCount);
            return;
        }
        const row = window.query('.pagebtn');
        // Starts the row further left of the middle for each page: three pages give 288 - 24 = 264
        // pixels.
        row.style.left = `${WIDTH / 2 - BALL_SIDE * pageCount}px`;
        // The balls are built anew at each refresh, because the number of pages and the current
        // one may both have changed.
        row.replaceChildren(...Array.from({ length: pageCount }, (_, i) => this.createPageBall(i + 1, current)));
    }

    private createPageBall(page: number, current: number): HTMLElement {
        const ball = document.createElement('button');
        ball.className = `btn_pageinfo btn_pageinfo${page}`;
        ball.ariaLabel = `Page ${page}`;
        ball.ariaCurrent = String(page === current);
        showPicture(ball, `select_character/page_ball_${page === current ? 'fill' : 'empty'}.bmp`);
        // Selects the first slot of the page: page 3 leads to slot 6.
        ball.addEventListener('click', () => this.window.selectSlot((page - 1) * SLOTS_PER_PAGE));
        return ball;
    }
}
