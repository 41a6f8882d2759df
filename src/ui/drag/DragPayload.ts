/** The data about a dragged slot that drop targets read: an item, a skill or a slot of the hotkey bar. */
export interface DraggedSlot {
    /** The slot's index in the list of its source. */
    readonly index?: number;
    readonly ITID?: number;
    readonly count?: number;
    /** The item type. */
    readonly type?: number;
    readonly IsIdentified?: number | boolean;
    readonly IsDamaged?: number | boolean;
    readonly location?: number;
    readonly WearLocation?: number;
    /** The item id of a slot in the cash shop. */
    readonly itemId?: number;

    readonly SKID?: number;
    readonly level?: number;
    readonly selectedLevel?: number;

    readonly isSkill?: number | boolean;
    readonly ID?: number;
}

interface DragSource {
    readonly type: 'item' | 'skill';
    /** The name of the source. It is usually the name of its window. */
    readonly from: string;
}

export interface SlotPayload extends DragSource {
    /** The source's own data about the slot. */
    readonly data: DraggedSlot;
    readonly container?: undefined;
}

export interface StoreListPayload extends DragSource {
    readonly data?: undefined;
    /** The class of the list in the store window from which the entry comes. */
    readonly container: string;
    readonly index: string;
}

/** The data that goes from one window to another when a slot is dragged. */
export type DragPayload = SlotPayload | StoreListPayload;

declare global {
    interface Window {
        /** The payload of the current drag. The browser shows an event's own data only when it is dropped. */
        _OBJ_DRAG_?: DragPayload;
    }
}

/** The distance from the dragged picture's top left corner to the pointer. */
export const DRAG_PICTURE_OFFSET = 12;

/** Starts a drag with the mouse. `endDrag` must be called when it ends, dropped or not. */
export function startDrag({ dataTransfer }: DragEvent, payload: DragPayload, icon?: Element): void {
    window._OBJ_DRAG_ = payload;
    dataTransfer?.setData('Text', JSON.stringify(payload));
    if (icon) dataTransfer?.setDragImage(icon, DRAG_PICTURE_OFFSET, DRAG_PICTURE_OFFSET);
}

export function endDrag(): void {
    delete window._OBJ_DRAG_;
}

const isPayload = (value: unknown): value is DragPayload =>
    typeof value === 'object' && value !== null && 'type' in value && 'from' in value;

/**
 * Takes a drop, so that no element below gets it, and returns its payload. Undefined when something else was dropped.
 */
export function takeDrop(event: DragEvent): DragPayload | undefined {
    event.preventDefault();
    event.stopImmediatePropagation();
    try {
        const payload: unknown = JSON.parse(event.dataTransfer?.getData('Text') ?? '');
        return isPayload(payload) ? payload : undefined;
    } catch (error) {
        console.error('[DragPayload] The dropped data is not readable', error);
        return undefined;
    }
}
