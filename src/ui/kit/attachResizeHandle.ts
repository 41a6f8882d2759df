import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { listen } from '../../core/listen';
import type { GUIComponent } from '../window/GUIComponent';
import { clampTo, type Limits } from './clampTo';
import { getScale } from './withinReach';

const POLL_MS = 30;
const CELL_PX = 32;

/** The least and the largest number of cells in one direction. */
interface ResizeAxis extends Limits {
    /** The size of a cell in pixels, 32 by default. */
    readonly step?: number;
}

interface Size {
    readonly columns: number;
    readonly rows: number;
}

interface ResizeRule {
    readonly columns?: ResizeAxis;
    readonly rows?: ResizeAxis;
    /** The element that is resized, if it isn't the whole window. */
    readonly element?: HTMLElement;
    /** Returns the present size in cells. */
    getSize(): Partial<Size>;
    /** Called with each new size. A direction without a rule is 0. */
    apply(size: Size): void;
}

/** The new number of cells after the pointer has moved. Titles and footers have no part in it, so they may differ. */
const countCells = (before: number | undefined, distance: number, axis: ResizeAxis | undefined): number =>
    axis ? clampTo((before ?? axis.min) + Math.trunc(distance / (axis.step ?? CELL_PX)), axis) : 0;

function followPress(owner: GUIComponent, grip: HTMLElement, press: PointerEvent, rule: ResizeRule): void {
    const scale = getScale(rule.element ?? owner._host ?? grip);
    const before = rule.getSize();
    const owned = new Disposables();
    let pointer = press;

    const findSize = (): Size => ({
        columns: countCells(before.columns, (pointer.clientX - press.clientX) / scale, rule.columns),
        rows: countCells(before.rows, (pointer.clientY - press.clientY) / scale, rule.rows),
    });
    let applied = findSize();
    const poll = () => {
        const size = findSize();
        if (size.columns === applied.columns && size.rows === applied.rows) return;
        applied = size;
        rule.apply(size);
    };
    const onMove = (event: PointerEvent) => {
        if (event.pointerId === press.pointerId) pointer = event;
    };
    const onEnd = ({ pointerId }: PointerEvent) => {
        if (pointerId !== press.pointerId) return;
        owned.dispose();
        poll();
        owner._fixPositionOverflow();
    };
    owned.add(every(POLL_MS, poll));
    owned.add(listen(window, 'pointermove', onMove, { capture: true }));
    owned.add(listen(window, 'pointerup', onEnd, { capture: true }));
    owned.add(listen(window, 'pointercancel', onEnd, { capture: true }));
    owned.add(listen(grip, 'x_remove', () => owned.dispose()));
}

/** Lets the player change a window's size in steps of whole cells, by mouse or finger. */
export function attachResizeHandle(owner: GUIComponent, handle: string | HTMLElement, rule: ResizeRule): void {
    const grip = typeof handle === 'string' ? owner.query(handle) : handle;
    grip.dataset.noDrag = '';
    grip.style.touchAction = 'none';
    grip.addEventListener('pointerdown', (event) => {
        if (event.button === 0) followPress(owner, grip, event, rule);
    });
}
