import { Cursor } from '../../renderer/cursor/Cursor';

const INTERACTIVE =
    'a,button,ui-button,input,label,select,textarea,.checkbox,.item-link,.navi-link,.draggable,' +
    '.wo-custom-scrollbar,.wo-custom-scrollbar *';
const PRESSED_FRAME = 1;

/** Changes the game's cursor over clickable elements of a window, and back when the pointer leaves them. */
export function pointCursor(container: HTMLElement): void {
    let isActive = false;
    let savedAction = 0;

    const findInteractive = (target: EventTarget | null): Element | null =>
        target instanceof Element && container.contains(target) ? target.closest(INTERACTIVE) : null;
    const getWantedAction = (element: Element): number =>
        element.closest('.denied') ? Cursor.ACTION.NOWALK : Cursor.ACTION.CLICK;
    const enter = () => {
        // A frozen cursor is not remembered: it would come back when the pointer leaves, and no longer be right.
        if (isActive || Cursor.freeze) return;
        isActive = true;
        savedAction = Cursor.getActualType();
    };
    const leave = () => {
        if (!isActive) return;
        isActive = false;
        Cursor.setType(savedAction);
    };
    const show = (element: Element) => {
        const action = getWantedAction(element);
        if (Cursor.getActualType() !== action) Cursor.setType(action);
    };

    container.addEventListener('mouseover', ({ target }) => {
        const element = findInteractive(target);
        if (!element) return;
        enter();
        show(element);
    });
    container.addEventListener('mouseout', ({ relatedTarget }) => {
        if (!findInteractive(relatedTarget)) leave();
    });
    container.addEventListener('mousedown', ({ target }) => {
        const element = findInteractive(target);
        if (!element) return;
        enter();
        const action = getWantedAction(element);
        if (action === Cursor.ACTION.NOWALK) Cursor.setType(action);
        else Cursor.setType(action, true, PRESSED_FRAME);
    });
    container.addEventListener('mouseup', ({ target }) => {
        const element = findInteractive(target);
        if (element) show(element);
        else leave();
    });
    // An element that is removed under the pointer gets no mouseout event.
    container.addEventListener('x_remove', leave);
}
