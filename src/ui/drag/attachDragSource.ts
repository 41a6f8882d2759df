import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { attachTouchDrag } from './attachTouchDrag';
import { type DragPayload, endDrag, startDrag } from './DragPayload';
import { rememberGoals } from './hasLostGoal';

const ICON_PIXELS = 24;

interface DragSourceOptions {
    /** A selector for the slots in the container. The mouse can drag only those that are `draggable`. */
    readonly itemSelector: string;
    /** The data to drag; undefined prevents the drag. */
    getPayload(slot: HTMLElement): DragPayload | undefined;
    /** A selector for the picture to drag inside the slot. By default, it is ".icon", or else the slot itself. */
    readonly iconSelector?: string;
    onStart?(slot: HTMLElement): void;
    /** Called when a drag with the mouse has ended, dropped or not. */
    onEnd?(): void;
}

/** Copies the picture with its styles, because it leaves the window, where its style rules are. */
function createGhost(icon: HTMLElement): HTMLElement {
    const image = icon instanceof HTMLImageElement ? icon : icon.querySelector('img');
    const ghost = document.createElement('div');
    ghost.style.width = ghost.style.height = `${ICON_PIXELS}px`;
    ghost.style.background = 'center no-repeat';
    ghost.style.backgroundImage = image ? `url("${image.src}")` : getComputedStyle(icon).backgroundImage;
    return ghost;
}

/** Makes the slots of a container, also later ones, draggable by mouse and finger. Returns a function that ends it. */
export function attachDragSource(container: HTMLElement, options: DragSourceOptions): () => void {
    const { itemSelector, iconSelector = '.icon', getPayload, onStart, onEnd } = options;
    const findIcon = (slot: HTMLElement) => slot.querySelector<HTMLElement>(iconSelector) ?? slot;
    const owned = new Disposables();
    const whileDragged = new Disposables();
    owned.add(() => whileDragged.dispose());

    const onDragStart = (event: DragEvent) => {
        const slot = event.target instanceof Element ? event.target.closest<HTMLElement>(itemSelector) : null;
        if (!slot) return;
        const payload = getPayload(slot);
        if (!payload) {
            event.preventDefault();
            return;
        }
        whileDragged.dispose();
        startDrag(event, payload, findIcon(slot));
        if (onEnd) whileDragged.add(onEnd);
        whileDragged.add(endDrag);
        // The slot itself must listen: once a drop has removed it from the list, its events no longer reach the
        // container.
        whileDragged.add(listen(slot, 'dragend', () => whileDragged.dispose()));
        onStart?.(slot);
    };
    const startTouchDrag = (slot: HTMLElement) => {
        onStart?.(slot);
        return createGhost(findIcon(slot));
    };
    // A finger has to rest before the drag starts, and a window can close meanwhile.
    owned.add(listen(container, 'pointerdown', rememberGoals, { capture: true, passive: true }));
    owned.add(listen(container, 'dragstart', onDragStart));
    owned.add(attachTouchDrag(container, { itemSelector, getPayload, createGhost: startTouchDrag }));
    return () => owned.dispose();
}
