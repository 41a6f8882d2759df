import { Disposables } from '../../core/Disposables';
import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { UIPreferences } from '../../preferences/UIPreferences';
import { isLaidOut } from './elementStyle';
import type { GUIComponent } from './GUIComponent';
import { getSceneSize } from './getSceneSize';
import { type DraggedBox, snapToScreen, snapToWindows, type WindowBox } from './snapWindow';
import type { GridSnap } from './windowTypes';

const FADE_PER_FRAME = 0.02;
const DRAGGED_OPACITY = 0.7;
const OPACITY_MS = 150;
const DEFAULT_SNAP_MS = 150;
/** The left button in `buttons` of a mouse event, which names all that are held. */
const LEFT_HELD = 1;

interface Position {
    x: number;
    y: number;
}

/** The window's position and size as it is drawn. It may be smaller than its layout, in order to fit the screen. */
function getBox(host: HTMLElement): WindowBox {
    const { offsetLeft: left, offsetTop: top } = host;
    const { width, height } = host.getBoundingClientRect();
    return { left, top, right: left + width, bottom: top + height };
}

const startsDrag = (event: Event): boolean =>
    !event.composedPath().some((target) => target instanceof Element && target.hasAttribute('data-no-drag'));

/** The positions of other shown windows, to which the dragged one can snap. */
function findMagnets(dragged: GUIComponent, host: HTMLElement): WindowBox[] {
    if (!UIPreferences.windowmagnet || !dragged.manager) return [];
    const parent = host.offsetParent;
    const boxes: WindowBox[] = [];
    for (const { _host, needFocus, ui } of dragged.manager.components.values()) {
        if (!_host || _host === host || !needFocus || !ui || !isLaidOut(_host)) continue;
        const isElsewhere = parent && _host.offsetParent && _host.offsetParent !== parent;
        if (!isElsewhere) boxes.push(getBox(_host));
    }
    return boxes;
}

/** Moves the window with the pointer, one step in each frame. Returns a function that ends it. */
function followPointer(dragged: GUIComponent, host: HTMLElement, pointer: Readonly<Position>): () => void {
    const offsetX = host.offsetLeft - pointer.x;
    const offsetY = host.offsetTop - pointer.y;
    const { width, height } = host.getBoundingClientRect();
    const box: DraggedBox = { x: 0, y: 0, width, height };
    const magnets = findMagnets(dragged, host);
    let { x: lastX, y: lastY } = pointer;
    let opacity = 1;
    let frame = 0;

    const step = () => {
        frame = requestAnimationFrame(step);
        if (pointer.x === lastX && pointer.y === lastY) return;
        dragged.isPlacedByHand = true;
        lastX = pointer.x;
        lastY = pointer.y;
        box.x = lastX + offsetX;
        box.y = lastY + offsetY;
        snapToScreen(box, getSceneSize(), dragged.magnet);
        if (UIPreferences.windowmagnet) snapToWindows(box, magnets, dragged.magnet);
        opacity = Math.max(opacity - FADE_PER_FRAME, DRAGGED_OPACITY);
        host.style.left = `${box.x}px`;
        host.style.top = `${box.y}px`;
        host.style.opacity = String(opacity);
    };
    frame = requestAnimationFrame(step);
    return () => cancelAnimationFrame(frame);
}

/** The grid position nearest to `position` at which the window still fits. */
function toGrid(position: number, size: number, sceneSize: number, cell: number, pad: number): number {
    const last = Math.floor((sceneSize - size - pad) / cell);
    return Math.max(Math.min(Math.round((position - pad) / cell), last), 0) * cell + pad;
}

function settleOnGrid(host: HTMLElement, { width, height, padX = 0, padY = 0 }: GridSnap): void {
    const box = host.getBoundingClientRect();
    const scene = getSceneSize();
    host.style.left = `${toGrid(box.left, box.width, scene.width, width, padX)}px`;
    host.style.top = `${toGrid(box.top, box.height, scene.height, height, padY)}px`;
}

/** Moves the window to its final position, then calls its `onDragEnd`. */
async function settle(dragged: GUIComponent, host: HTMLElement): Promise<void> {
    const { gridSnap, snapDuration = DEFAULT_SNAP_MS } = dragged;
    const moves = gridSnap ? `left ${snapDuration}ms, top ${snapDuration}ms, ` : '';
    host.style.transition = `${moves}opacity ${OPACITY_MS}ms`;
    if (gridSnap) settleOnGrid(host, gridSnap);
    host.style.opacity = '1';

    const transitions = host.getAnimations().filter((animation) => animation instanceof CSSTransition);
    const ends = await Promise.allSettled(transitions.map(({ finished }) => finished));
    host.style.transition = '';
    // If the window was pressed again or hidden meanwhile, its transition was cancelled, and it isn't at its final
    // position.
    const isAtRest = ends.length > 0 && ends.every(({ status }) => status === 'fulfilled');
    if (isAtRest) dragged.onDragEnd?.();
}

/** Ends the current drag. There is only one at a time. */
let endDrag: (() => void) | undefined;

/** Starts a drag. Returns a function that ends it, and a list for its cleanups. */
function startDrag(dragged: GUIComponent, host: HTMLElement, pointer: Readonly<Position>) {
    endDrag?.();
    const drag = new Disposables();
    // The transition is removed at once, so that the window doesn't follow the pointer with a delay.
    host.style.transition = '';
    host.getBoundingClientRect();
    drag.add(followPointer(dragged, host, pointer));
    const end = () => {
        endDrag = undefined;
        drag.dispose();
        settle(dragged, host);
    };
    endDrag = end;
    // If the window leaves the page, no event tells that the finger is lifted.
    drag.add(dragged.onHidden(end));
    return { drag, end };
}

// Both listeners use the capture phase, because a window may stop these events.

function dragByMouse(dragged: GUIComponent, host: HTMLElement): void {
    const { drag, end } = startDrag(dragged, host, MouseState.screen);
    const onMouseUp = ({ button }: MouseEvent) => {
        if (button === 0) end();
    };
    // The page doesn't hear of a release over a frame or beside the browser.
    const onMouseMove = ({ buttons }: MouseEvent) => {
        if (!(buttons & LEFT_HELD)) end();
    };
    drag.add(listen(window, 'mouseup', onMouseUp, { capture: true }));
    drag.add(listen(window, 'mousemove', onMouseMove, { capture: true, passive: true }));
}

/**
 * Follows one finger, whatever other fingers do. The browser ends pointer events when a touch may be a scroll, so the
 * position comes from touch events.
 */
function dragByTouch(dragged: GUIComponent, host: HTMLElement, { identifier, pageX, pageY }: Touch): void {
    const finger: Position = { x: pageX, y: pageY };
    const { drag, end } = startDrag(dragged, host, finger);
    const findFinger = ({ changedTouches }: TouchEvent) =>
        [...changedTouches].find((touch) => touch.identifier === identifier);
    const onTouchMove = (event: TouchEvent) => {
        const touch = findFinger(event);
        if (touch) Object.assign(finger, { x: touch.pageX, y: touch.pageY });
    };
    const onTouchEnd = (event: TouchEvent) => {
        if (findFinger(event)) end();
    };
    drag.add(listen(window, 'touchmove', onTouchMove, { capture: true, passive: true }));
    drag.add(listen(window, 'touchend', onTouchEnd, { capture: true }));
    drag.add(listen(window, 'touchcancel', onTouchEnd, { capture: true }));
}

/** Lets the player move a window by a handle, but not by elements with `data-no-drag`. */
export function dragWindow(dragged: GUIComponent, host: HTMLElement, handle: HTMLElement): void {
    handle.addEventListener('mousedown', (event) => {
        if (event.button === 0 && startsDrag(event)) dragByMouse(dragged, host);
    });
    const onTouchStart = (event: TouchEvent) => {
        if (startsDrag(event)) dragByTouch(dragged, host, event.changedTouches[0]);
    };
    handle.addEventListener('touchstart', onTouchStart, { passive: true });
}
