/** What drop targets read of a dragged slot: an item's entry, a skill's record or a slot of the hotkey bar. */
export interface DraggedSlot {
    /** The place in the source's own list. */
    readonly index?: number;
    readonly ITID?: number;
    readonly count?: number;
    /** The item type. */
    readonly type?: number;
    readonly IsIdentified?: number | boolean;
    readonly IsDamaged?: number | boolean;
    readonly location?: number;
    readonly WearLocation?: number;
    /** What the cash shop calls the item id. */
    readonly itemId?: number;

    readonly SKID?: number;
    readonly level?: number;
    readonly selectedLevel?: number;

    readonly isSkill?: number | boolean;
    readonly ID?: number;
}

interface DragSource {
    readonly type: 'item' | 'skill';
    /** The source's name: mostly, but not always, that of its window. */
    readonly from: string;
}

export interface SlotPayload extends DragSource {
    /** The source's own record of the slot. */
    readonly data: DraggedSlot;
    readonly container?: undefined;
}

export interface StoreListPayload extends DragSource {
    readonly data?: undefined;
    /** The class of the list, inside the store window, that the entry comes from. */
    readonly container: string;
    readonly index: string;
}

/** What one window hands another when a slot is dragged from the first and dropped on the second. */
export type DragPayload = SlotPayload | StoreListPayload;

declare global {
    interface Window {
        /** The payload of the drag that goes on: its event shows the data only to the drop. */
        _OBJ_DRAG_?: DragPayload;
    }
}

/** From the pointer to the top left corner of the dragged picture, leftwards and upwards. */
export const DRAG_PICTURE_OFFSET = 12;

/** Lets a slot be dragged with the mouse; call `endDrag` when the drag ends, dropped or not. */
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

/** Takes a drop, so that nothing below gets it, and gives its payload; undefined when something else was dropped. */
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
