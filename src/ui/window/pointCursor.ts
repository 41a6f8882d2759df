import { WindowLinks } from './WindowLinks';

const INTERACTIVE =
    'a,button,ui-button,input,label,select,textarea,.checkbox,.item-link,.draggable,' +
    '.wo-custom-scrollbar,.wo-custom-scrollbar *';
const PRESSED_FRAME = 1;

/** Changes the game's cursor over what can be clicked in a window, and back when the pointer leaves it. */
export function pointCursor(container: HTMLElement): void {
    let isActive = false;
    let savedAction = 0;

    const findInteractive = (target: EventTarget | null): Element | null =>
        target instanceof Element && container.contains(target) ? target.closest(INTERACTIVE) : null;
    const getWantedAction = (element: Element): number => {
        const action = WindowLinks.cursor?.ACTION;
        return (element.closest('.denied') ? action?.NOWALK : action?.CLICK) ?? 0;
    };
    const enter = () => {
        const { cursor } = WindowLinks;
        // A frozen cursor shows what will be out of date by the time the pointer leaves.
        if (isActive || !cursor || cursor.freeze) return;
        isActive = true;
        savedAction = cursor.getActualType();
    };
    const leave = () => {
        if (!isActive) return;
        isActive = false;
        WindowLinks.cursor?.setType(savedAction);
    };
    const show = (element: Element) => {
        const { cursor } = WindowLinks;
        const action = getWantedAction(element);
        if (cursor && cursor.getActualType() !== action) cursor.setType(action);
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
        const { cursor } = WindowLinks;
        if (!element || !cursor) return;
        enter();
        const action = getWantedAction(element);
        if (action === cursor.ACTION.NOWALK) cursor.setType(action);
        else cursor.setType(action, true, PRESSED_FRAME);
    });
    container.addEventListener('mouseup', ({ target }) => {
        const element = findInteractive(target);
        if (element) show(element);
        else leave();
    });
    // An element that is taken from under the pointer gets no mouseout.
    container.addEventListener('x_remove', leave);
}
