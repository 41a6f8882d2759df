import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { attachTouchDrag } from './attachTouchDrag';
import { type DragPayload, endDrag, startDrag } from './DragPayload';

const ICON_PIXELS = 24;

interface DragSourceOptions {
    /** The slots inside the container; the mouse drags only those that are `draggable`. */
    readonly itemSelector: string;
    /** Undefined refuses the drag. */
    getPayload(slot: HTMLElement): DragPayload | undefined;
    /** The picture that is dragged, inside the slot: ".icon" unless given, and else the slot itself. */
    readonly iconSelector?: string;
    onStart?(slot: HTMLElement): void;
    /** A drag with the mouse has ended, dropped or not. */
    onEnd?(): void;
}

/** The ghost leaves the window, and with it the window's styles. */
function createGhost(icon: HTMLElement): HTMLElement {
    const image = icon instanceof HTMLImageElement ? icon : icon.querySelector('img');
    const ghost = document.createElement('div');
    ghost.style.width = ghost.style.height = `${ICON_PIXELS}px`;
    ghost.style.background = 'center no-repeat';
    ghost.style.backgroundImage = image ? `url("${image.src}")` : getComputedStyle(icon).backgroundImage;
    return ghost;
}

/** Lets the slots of a container, also later ones, be dragged by mouse and by finger. Returns the way to end it. */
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
        // On the slot itself: when the drop has taken it out of the list, its events no longer pass the container.
        whileDragged.add(listen(slot, 'dragend', () => whileDragged.dispose()));
        onStart?.(slot);
    };
    const startTouchDrag = (slot: HTMLElement) => {
        onStart?.(slot);
        return createGhost(findIcon(slot));
    };
    owned.add(listen(container, 'dragstart', onDragStart));
    owned.add(attachTouchDrag(container, { itemSelector, getPayload, createGhost: startTouchDrag }));
    return () => owned.dispose();
}
