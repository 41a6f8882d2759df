import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { listen } from '../../core/listen';
import type { GUIComponent } from '../window/GUIComponent';
import { clampTo, type Limits } from './clampTo';
import { getScale } from './withinReach';

const POLL_MS = 30;
const CELL_PX = 32;

/** Cells = (the pointer's distance from the corner − `offset`) / `step`, rounded down and held within the limits. */
interface ResizeAxis extends Limits {
    readonly offset: number;
    /** 32 pixels unless given. */
    readonly step?: number;
}

interface ResizeRule {
    readonly columns?: ResizeAxis;
    readonly rows?: ResizeAxis;
    /** The pane whose top left corner distances count from; the window unless given. */
    readonly from?: HTMLElement;
    /** Gets each new size. An axis without a rule is 0. */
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
        // A press alone changes nothing.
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

/** Lets mouse and finger size a window in whole cells, until they let go or the window is removed. */
export function attachResizeHandle(owner: GUIComponent, handle: string | HTMLElement, rule: ResizeRule): void {
    const grip = typeof handle === 'string' ? owner.query(handle) : handle;
    grip.dataset.noDrag = '';
    grip.style.touchAction = 'none';
    grip.addEventListener('pointerdown', (event) => {
        if (event.button === 0) followPress(owner, grip, event, rule);
    });
}
