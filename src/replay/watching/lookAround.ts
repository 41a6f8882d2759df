/*
 * Lets the viewer turn and zoom the camera and scroll lists by finger while other presses are
 * blocked. Pointers that go down on the canvas are kept in a map with their last position; each
 * move is compared with that position and becomes a turn or, with two pointers, a zoom. Lists are
 * handled apart from this by touch events. The listeners on `window` run in the capture phase, so
 * the caller must register them before a guard that stops events there.
 */
import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';

const DEGREES_PER_PIXEL = 0.5;
const ZOOM_PER_PIXEL = 0.3;

interface Point {
    readonly x: number;
    readonly y: number;
}

const getSpread = ([a, b]: readonly Point[]) => Math.hypot(a.x - b.x, a.y - b.y);

/** Turns the view at once, so that it also turns while the recording is paused. */
function turn(degrees: number): void {
    // Both angles move by the same amount, so the turn doesn't wait for the camera to approach its
    // final angle.
    Camera.angle[1] += degrees;
    Camera.angleFinal[1] += degrees;
    Camera.updateState();
}

function zoom(change: () => void): void {
    change();
    // Takes over the final zoom at once, for the same reason as in `turn`.
    Camera.zoom = Camera.zoomFinal;
}

function findList(event: Event): Element | undefined {
    const path = event.composedPath().filter((node) => node instanceof Element);
    // The path runs from the inside out, so the innermost scrollable element wins. The 1 tolerates
    // rounding: 201 px of content in a 200 px box doesn't count as a list.
    return path.find(
        (node) => node.scrollHeight > node.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(node).overflowY),
    );
}

/** Lets a finger scroll lists. The windows' own scrolling starts with a press, which the guard blocks. */
function scrollLists(owned: Disposables): void {
    let list: Element | undefined;
    let lastY = 0;
    const start = (event: TouchEvent) => {
        list = findList(event);
        lastY = event.touches[0].clientY;
    };
    const move = ({ touches: [{ clientY }] }: TouchEvent) => {
        // The list moves with the finger: from 300 up to 280, it scrolls by 20.
        list?.scrollBy(0, lastY - clientY);
        lastY = clientY;
    };
    owned.add(listen(window, 'touchstart', start, { capture: true, passive: true }));
    owned.add(listen(window, 'touchmove', move, { capture: true, passive: true }));
}

/** Dragging over the scene turns the view, two fingers and the wheel zoom, and a finger scrolls a window's list. */
export function lookAround(): () => void {
    const owned = new Disposables();
    const onScene = new Map<number, Point>();
    const start = (event: PointerEvent) => {
        if (event.target === Renderer.canvas) onScene.set(event.pointerId, event);
    };
    const move = (event: PointerEvent) => {
        const last = onScene.get(event.pointerId);
        if (!last) return;
        // Must be measured before the map gets the new position, or the old and new spread would
        // be equal. With one pointer, or more than two, there is no spread and the view turns.
        const spread = onScene.size === 2 ? getSpread([...onScene.values()]) : undefined;
        onScene.set(event.pointerId, event);
        if (spread === undefined) {
            turn((event.x - last.x) * DEGREES_PER_PIXEL);
            return;
        }
        zoom(() => {
            // Fingers that part from 100 to 110 px lower the zoom value by 3.
            Camera.zoomFinal -= (getSpread([...onScene.values()]) - spread) * ZOOM_PER_PIXEL;
            Camera.clampZoomFinal();
        });
    };
    // Also runs on `pointercancel`. A pointer left in the map would make the next drag with one
    // finger count as a pinch.
    const end = ({ pointerId }: PointerEvent) => void onScene.delete(pointerId);
    owned.add(listen(window, 'pointerdown', start, { capture: true }));
    owned.add(listen(window, 'pointermove', move, { capture: true }));
    for (const type of ['pointerup', 'pointercancel']) owned.add(listen(window, type, end, { capture: true }));
    const onWheel = ({ deltaY }: WheelEvent) => zoom(() => Camera.setZoom(-Math.sign(deltaY)));
    owned.add(listen(Renderer.canvas, 'wheel', onWheel, { passive: true }));
    scrollLists(owned);
    return () => owned.dispose();
}
