import { clampTo } from '../../../ui/kit/clampTo';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';

const STEP_PX = 42;
/** The height of the tab row, the handle and one bar, as in the stylesheet. */
const FRAME_PX = 54;
const HIDDEN = 0;
const BAR_ONLY = 1;
const LOWEST_LIST = 2;
const HIGHEST = 6;

const listHeightOf = (step: number) => Math.max(step - BAR_ONLY, 0) * STEP_PX;

/**
 * The height of the chat box, which grows upward from its bottom edge. It is calculated and not measured, because the
 * phone's HUD hides and stretches the window.
 */
export class ChatHeight {
    step = LOWEST_LIST;
    private readonly box: GUIComponent;
    private readonly onChange: () => void;

    constructor(box: GUIComponent, onChange: () => void) {
        this.box = box;
        this.onChange = onChange;
    }

    get bottom(): number {
        return (Number.parseFloat(this.box._host?.style.top ?? '') || 0) + this.windowHeight;
    }

    private get windowHeight(): number {
        return FRAME_PX + listHeightOf(this.step);
    }

    /** Restores the stored height and bottom edge of the chat box, after limiting both to valid values. */
    restore(step: number, bottom: number): void {
        const shownStep = clampTo(Math.round(step), { min: BAR_ONLY, max: HIGHEST });
        this.apply(shownStep, clampTo(bottom, { min: 0, max: getSceneSize().height }));
    }

    next(skipHidden: boolean): void {
        const step = (this.step + 1) % (HIGHEST + 1);
        this.apply(step === HIDDEN && skipHidden ? BAR_ONLY : step, this.bottom);
    }

    /** Lets the player drag the list's upper edge. */
    attachResizeHandle(handle: HTMLElement): void {
        let start = { y: 0, step: 0, bottom: 0 };
        handle.addEventListener('mousedown', (event) => {
            event.preventDefault();
            event.stopPropagation();
        });
        handle.addEventListener('pointerdown', ({ pointerId, pageY }) => {
            start = { y: pageY, step: this.step, bottom: this.bottom };
            handle.setPointerCapture(pointerId);
        });
        handle.addEventListener('pointermove', ({ pointerId, pageY }) => {
            if (!handle.hasPointerCapture(pointerId)) return;
            const step = start.step + Math.trunc((start.y - pageY) / STEP_PX);
            this.apply(clampTo(step, { min: LOWEST_LIST, max: HIGHEST }), start.bottom);
        });
    }

    private apply(step: number, bottom: number): void {
        const { box } = this;
        this.step = step;
        box.query('.contentwrapper').style.height = `${listHeightOf(step)}px`;
        for (const part of box.queryAll('.header, .body')) part.style.display = step === BAR_ONLY ? 'none' : '';
        box.query('.input').classList.toggle('fix', step === BAR_ONLY);
        box.ui?.css({ top: Math.max(bottom - this.windowHeight, 0), display: step === HIDDEN ? 'none' : 'block' });
        this.onChange();
    }
}
