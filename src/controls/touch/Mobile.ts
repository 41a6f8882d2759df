import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { MapPointer } from '../map/MapPointer';
import { CameraGesture } from './CameraGesture';
import { MobileUI } from './MobileUI/MobileUI';
import { isPageZoomed, prepareTouchPage } from './prepareTouchPage';
import { preventUnseenFlings } from './preventUnseenFlings';

/** The scene needs a frame to find what is under the finger, and a second finger may follow. */
const HOLD_MS = 200;
/** Ids of timers are never 0. */
const NO_TIMER = 0;

let isStarted = false;
/** The fingers on the scene: those on a window or a control are none of the map's business. */
const sceneFingers = new Set<number>();
/** What touches have begun on. Taken out of the page, as at a change of map, it is all that hears of their end. */
const touched = new WeakSet<EventTarget>();
/** The finger of a one-finger touch is still down. */
let isTapPending = false;
let holdTimer = NO_TIMER;
/** The last frame before the touch. */
let frameBefore = 0;

const isOnScene = ({ identifier }: Touch) => sceneFingers.has(identifier);

/** Whatever lies over the scene has its touches to itself; what only shows something lets them through by its style. */
function startsOnScene({ target }: TouchEvent): boolean {
    return target instanceof HTMLCanvasElement || target === document.body || target === document.documentElement;
}

function cancelHold(): void {
    TickTimers.clearTimeout(holdTimer);
    holdTimer = NO_TIMER;
}

function press(): void {
    // On a slow device one frame can outlast the hold, and the scene has not looked under the finger yet.
    if (TickTimers.lastFrame === frameBefore) {
        holdTimer = TickTimers.setTimeout(press, 0);
        return;
    }
    holdTimer = NO_TIMER;
    Mobile.onTouchStart?.();
    if (isTapPending) MapPointer.setOnMap(true);
    else release();
}

function release(): void {
    Mobile.onTouchEnd?.();
    MapPointer.lift();
}

function moveTo({ pageX, pageY }: Touch): void {
    MouseState.screen.x = pageX;
    MouseState.screen.y = pageY;
}

function onFirstTouch(event: TouchEvent): void {
    Session.isTouchDevice = true;
    if (!Session.Playing || !MobileUI.show()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
}

/** Sees every touch, also one that a window keeps to itself. */
function onAnyTouchStart({ touches }: TouchEvent): void {
    if (touches.length !== 1) return;
    sceneFingers.clear();
    // The mouse events that follow a tap on a control must not reach the map.
    if (holdTimer === NO_TIMER) MapPointer.lift();
}

function followTarget({ target }: TouchEvent): void {
    if (!target || touched.has(target)) return;
    touched.add(target);
    listen(target, 'touchend', onTouchEnd);
    listen(target, 'touchcancel', onTouchCancel);
}

function onTouchStart(event: TouchEvent): void {
    if (isPageZoomed() || !startsOnScene(event)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    followTarget(event);
    cancelHold();
    for (const { identifier } of event.changedTouches) sceneFingers.add(identifier);
    const fingers = [...event.touches].filter(isOnScene);
    if (fingers.length > 1) {
        if (!Session.FreezeUI) CameraGesture.start(fingers);
        return;
    }
    moveTo(fingers[0]);
    isTapPending = !Session.FreezeUI;
    MapPointer.setOnMap(isTapPending);
    frameBefore = TickTimers.lastFrame;
    holdTimer = TickTimers.setTimeout(press, HOLD_MS);
}

/** Forgets the fingers that have left the page; whether one of them was on the scene. */
function liftFingers({ changedTouches }: TouchEvent): boolean {
    return [...changedTouches].filter(({ identifier }) => sceneFingers.delete(identifier)).length > 0;
}

function onTouchEnd(event: TouchEvent): void {
    if (!liftFingers(event)) return;
    const wasGesture = CameraGesture.isActive();
    if (wasGesture) CameraGesture.end();
    if (wasGesture && sceneFingers.size > 0) return;
    if (holdTimer !== NO_TIMER) isTapPending = false;
    else release();
}

function onTouchCancel(event: TouchEvent): void {
    if (!liftFingers(event)) return;
    isTapPending = false;
    if (CameraGesture.isActive()) CameraGesture.end();
    // Also after a gesture: the character may have been following its first finger.
    if (holdTimer === NO_TIMER) Mobile.onTouchEnd?.();
    cancelHold();
    MapPointer.lift();
}

function onTouchMove(event: TouchEvent): void {
    event.stopImmediatePropagation();
    const fingers = [...event.touches].filter(isOnScene);
    if (fingers.length === 0) return;
    moveTo(fingers[0]);
    CameraGesture.move(fingers);
}

/** Turns touches on the scene into presses of the map view and into movements of its camera. */
export const Mobile = {
    /** The map view's left press and release. */
    onTouchStart: undefined as (() => void) | undefined,
    onTouchEnd: undefined as (() => void) | undefined,

    /** Prepares the page for touches and starts to listen to them. Later calls do nothing. */
    init(): void {
        if (isStarted) return;
        isStarted = true;
        prepareTouchPage();
        preventUnseenFlings();
        listen(window, 'touchstart', onAnyTouchStart, { capture: true, passive: true });
        listen(window, 'touchstart', onFirstTouch, { once: true, passive: false });
        listen(window, 'touchstart', onTouchStart, { passive: false });
        listen(window, 'touchend', onTouchEnd);
        listen(window, 'touchcancel', onTouchCancel);
        listen(window, 'touchmove', onTouchMove, { passive: true });
        MapPointer.watchMouse();
    },
};
