import { listen } from '../../core/listen';
import type { Cursor } from './Cursor';

const CLICKABLE =
    'a,button,ui-button,input,label,select,textarea,.item-link,.draggable,.wo-custom-scrollbar,.wo-custom-scrollbar *';
const CHAT_TAB = '#chatbox td.tab';
const PRESSED_FRAME = 1;

function isClickable(target: EventTarget | null): boolean {
    const element = target instanceof Element ? target : target instanceof Node ? target.parentElement : null;
    return element !== null && !element.closest(CHAT_TAB) && element.closest(CLICKABLE) !== null;
}

/** Makes the cursor follow the mouse and change over clickable elements of the page. */
export function followClickables(cursor: typeof Cursor): void {
    const { CLICK } = cursor.ACTION;
    let isOver = false;
    let savedAction = 0;

    const enter = () => {
        // The action of a frozen cursor isn't saved: it would be wrong by the time the mouse leaves the element.
        if (isOver || cursor.freeze) return;
        savedAction = cursor.getActualType();
        isOver = true;
    };
    const leave = () => {
        if (!isOver) return;
        isOver = false;
        cursor.setType(savedAction);
    };
    const pointOut = () => {
        enter();
        if (cursor.getActualType() !== CLICK) cursor.setType(CLICK);
    };

    listen(document.body, 'mouseover', ({ target }) => {
        if (isClickable(target)) pointOut();
    });
    listen<MouseEvent>(document.body, 'mouseout', ({ relatedTarget }) => {
        if (!isClickable(relatedTarget)) leave();
    });
    const onDown = ({ target }: Event) => {
        if (!isClickable(target)) return;
        enter();
        cursor.setType(CLICK, true, PRESSED_FRAME);
    };
    listen(document.body, 'mousedown', onDown, { capture: true });
    listen(document.body, 'mouseup', ({ target }) => {
        if (isClickable(target)) pointOut();
        else leave();
    });
    const onMove = ({ pageX, pageY }: MouseEvent) => cursor.moveTo(pageX, pageY);
    listen(window, 'mousemove', onMove, { capture: true });
}
