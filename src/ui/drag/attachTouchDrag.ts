import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { DRAG_PICTURE_OFFSET, type DragPayload, endDrag } from './DragPayload';
import { deepElementFromPoint } from './deepElementFromPoint';

const HOLD_MS = 300;
const MOVE_THRESHOLD_PIXELS = 10;

interface TouchDragOptions {
    /** A selector for the slots in the container that can be dragged. */
    readonly itemSelector: string;
    /** The data to drag; undefined prevents the drag. */
    getPayload(item: HTMLElement): DragPayload | undefined;
    /** Creates the picture that follows the finger. By default, it is a copy of the slot. */
    createGhost?(item: HTMLElement): HTMLElement;
    /** How long the finger must rest before the drag starts. */
    readonly holdDelay?: number;
    /** How far the finger may move before the drag starts, in pixels. A longer movement is a scroll. */
    readonly moveThreshold?: number;
}

/** A finger that rests on a slot or drags it. */
interface Hold {
    readonly payload: DragPayload;
    readonly touchId: number;
    readonly start: Touch;
    hasMoved: boolean;
    /** The picture under the finger; undefined until the drag starts. */
    ghost: HTMLElement | undefined;
    /** Cleanups for the end of the drag. */
    readonly owned: Disposables;
}

function placeGhost(ghost: HTMLElement, { clientX, clientY }: Touch): void {
    ghost.style.left = `${clientX - DRAG_PICTURE_OFFSET}px`;
    ghost.style.top = `${clientY - DRAG_PICTURE_OFFSET}px`;
}

/** Shows the dragged picture, and makes its payload available as in a drag with the mouse. */
function showGhost(hold: Hold, ghost: HTMLElement): void {
    Object.assign(ghost.style, { position: 'fixed', zIndex: '10000', opacity: '0.8', pointerEvents: 'none' });
    placeGhost(ghost, hold.start);
    document.body.append(ghost);
    window._OBJ_DRAG_ = hold.payload;
    hold.ghost = ghost;
    hold.owned.add(() => {
        ghost.remove();
        endDrag();
    });
}

/** Drops the payload on the element under the finger, with the same event as for the mouse. */
function drop(payload: DragPayload, { clientX, clientY }: Touch): void {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', JSON.stringify(payload));
    const event = { bubbles: true, cancelable: true, composed: true, clientX, clientY, dataTransfer };
    deepElementFromPoint(clientX, clientY)?.dispatchEvent(new DragEvent('drop', event));
}

/** Copies the slot with its styles, because the copy leaves the window, where its style rules are. */
function copySlot(item: HTMLElement): HTMLElement {
    const copy = item.cloneNode(true) as HTMLElement;
    const copies = [copy, ...copy.querySelectorAll<HTMLElement>('*')];
    for (const [index, element] of [item, ...item.querySelectorAll<HTMLElement>('*')].entries()) {
        const { boxSizing, width, height, background } = getComputedStyle(element);
        Object.assign(copies[index].style, { boxSizing, width, height, background });
    }
    return copy;
}

const findTouch = (touches: TouchList, id: number) => [...touches].find(({ identifier }) => identifier === id);

const swallow = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
};

class TouchDrag {
    private readonly container: HTMLElement;
    private readonly options: TouchDragOptions;
    private readonly owned = new Disposables();
    private hold: Hold | undefined;

    constructor(container: HTMLElement, options: TouchDragOptions) {
        this.container = container;
        this.options = options;
        const on = <E extends Event>(type: string, handler: (event: E) => void, phase: AddEventListenerOptions = {}) =>
            this.owned.add(listen(container, type, handler, phase));
        this.owned.add(() => this.end());
        on<TouchEvent>('touchstart', (event) => this.onTouchStart(event), { passive: true });
        on<TouchEvent>('touchmove', this.onTouchMove, { passive: false });
        on<TouchEvent>('touchend', this.onTouchEnd);
        on('touchcancel', this.end);
        on('dragstart', (event) => this.onDragStart(event), { capture: true });
        on('contextmenu', (event) => this.onContextMenu(event), { capture: true });
    }

    dispose(): void {
        this.owned.dispose();
    }

    private readonly end = (): void => {
        const { hold } = this;
        this.hold = undefined;
        hold?.owned.dispose();
    };

    /** Another finger may be down elsewhere, such as the thumb on the joystick, but not on the same list. */
    private onTouchStart({ target, touches, changedTouches: [start] }: TouchEvent): void {
        const isOther = (touch: Touch) => touch.identifier !== start.identifier;
        if ([...touches].some((touch) => isOther(touch) && this.container.contains(touch.target as Node))) return;
        if (!(target instanceof Element)) return;
        const { itemSelector, getPayload } = this.options;
        const item = target.closest<HTMLElement>(itemSelector);
        const payload = item && this.container.contains(item) && getPayload(item);
        if (payload) this.startHold(item, payload, start);
    }

    private startHold(item: HTMLElement, payload: DragPayload, start: Touch): void {
        const { createGhost = copySlot, holdDelay = HOLD_MS } = this.options;
        const owned = new Disposables();
        const hold: Hold = { payload, touchId: start.identifier, start, hasMoved: false, ghost: undefined, owned };
        this.hold = hold;
        const timer = setTimeout(() => showGhost(hold, createGhost(item)), holdDelay);
        owned.add(() => clearTimeout(timer));
        // A further finger ends the drag. Windows stop touch events, so only a listener in the capture phase gets them.
        owned.add(listen(window, 'touchstart', this.end, { capture: true, passive: true }));
        this.followRemovedSlot(hold);
    }

    /**
     * Keeps following the finger when the list is redrawn. Its events then go to the old slot or the page instead of
     * the container.
     */
    private followRemovedSlot({ start: { target }, owned }: Hold): void {
        const handlers = { touchmove: this.onTouchMove, touchend: this.onTouchEnd, touchcancel: this.end };
        for (const [type, handler] of Object.entries(handlers)) {
            const follow = (event: TouchEvent) => {
                if (!this.container.contains(target as Node)) handler(event);
            };
            for (const receiver of [target, window]) {
                owned.add(listen(receiver, type, follow, { capture: true, passive: false }));
            }
        }
    }

    private readonly onTouchMove = (event: TouchEvent): void => {
        const { hold } = this;
        const touch = hold && findTouch(event.touches, hold.touchId);
        if (!touch) return;
        const { moveThreshold = MOVE_THRESHOLD_PIXELS } = this.options;
        const distance = Math.hypot(touch.pageX - hold.start.pageX, touch.pageY - hold.start.pageY);
        if (distance > moveThreshold) hold.hasMoved = true;
        if (hold.ghost) {
            if (event.cancelable) event.preventDefault();
            placeGhost(hold.ghost, touch);
        } else if (hold.hasMoved) {
            this.end();
        }
    };

    private readonly onTouchEnd = ({ changedTouches }: TouchEvent): void => {
        const { hold } = this;
        const touch = hold && findTouch(changedTouches, hold.touchId);
        if (!touch) return;
        if (hold.ghost) drop(hold.payload, touch);
        this.end();
    };

    /** Prevents the browser's own drag from starting as well. */
    private onDragStart(event: Event): void {
        if (this.hold) swallow(event);
    }

    /** A long press without a movement still opens the slot's menu. */
    private onContextMenu(event: Event): void {
        if (this.hold?.ghost && this.hold.hasMoved) swallow(event);
        else this.end();
    }
}

/** Makes the slots of a container draggable by touch: hold a slot, move it, let go. Returns a function that ends it. */
export function attachTouchDrag(container: HTMLElement, options: TouchDragOptions): () => void {
    const drag = new TouchDrag(container, options);
    return () => drag.dispose();
}
