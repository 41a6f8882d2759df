import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { listen } from '../../core/listen';
import type { GUIComponent } from '../window/GUIComponent';
import { clampTo, type Limits } from './clampTo';
import { getScale } from './withinReach';

const POLL_MS = 30;
const CELL_PX = 32;

/**
 * The rule for one direction. The number of cells is (the pointer's distance from the corner − `offset`) / `step`,
 * rounded down and kept within the limits.
 */
interface ResizeAxis extends Limits {
    readonly offset: number;
    /** The size of a cell in pixels, 32 by default. */
    readonly step?: number;
}

interface ResizeRule {
    readonly columns?: ResizeAxis;
    readonly rows?: ResizeAxis;
    /** The element from whose top left corner distances are measured; the window by default. */
    readonly from?: HTMLElement;
    /** Called with each new size. A direction without a rule is 0. */
    apply(size: { readonly columns: number; readonly rows: number }): void;
}

const countCells = (distance: number, axis: ResizeAxis | undefined): number =>
    axis ? clampTo(Math.floor((distance - axis.offset) / (axis.step ?? CELL_PX)), axis) : 0;

function followPress(owner: GUIComponent, grip: HTMLElement, press: PointerEvent, rule: ResizeRule): void {
    const pane = rule.from ?? owner._host ?? grip;
    const { left, top } = pane.getBoundingClientRect();
    const scale = getScale(pane);
    const owned = new Disposables();
    let pointer = press;
    let applied = '';

    const poll = () => {
        // A press without a movement changes nothing.
        if (pointer === press) return;
        const columns = countCells((pointer.clientX - left) / scale, rule.columns);
        const rows = countCells((pointer.clientY - top) / scale, rule.rows);
        if (applied === `${columns}x${rows}`) return;
        applied = `${columns}x${rows}`;
        rule.apply({ columns, rows });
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
