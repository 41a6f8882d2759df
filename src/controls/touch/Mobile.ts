import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { MapPointer } from '../map/MapPointer';
import { CameraGesture } from './CameraGesture';
import { clickBesideOthers } from './clickBesideOthers';
import { MobileUI } from './MobileUI/MobileUI';
import { isPageZoomed, prepareTouchPage } from './prepareTouchPage';
import { preventUnseenFlings } from './preventUnseenFlings';
import { MOVE_PIXELS } from './recognizePress';

/**
 * A touch presses on the map only after this delay. The scene needs a frame to find what is under the finger, and a
 * second finger may follow.
 */
const HOLD_MS = 200;
/** How long a finger rests on a unit before the unit's menu opens. */
const MENU_MS = 500;
/** Stands for "no timer", since no timer's id is 0. */
const NO_TIMER = 0;

let isStarted = false;
/** The fingers that have touched the scene, not a window or a control. */
const sceneFingers = new Set<number>();
/**
 * Elements on which touches have begun. If one is taken out of the page, as when the map changes, only the element
 * itself still gets the end of its touch.
 */
const touched = new WeakSet<EventTarget>();
/** True while the finger of a one-finger touch is down. */
let isTapPending = false;
let holdTimer = NO_TIMER;
/** The time of the last frame before the touch. */
let frameBefore = 0;
/**
 * Where a finger rests on a unit that has a menu. It presses on the map only if it moves or is lifted before the menu
 * opens. Otherwise the character would walk to the unit each time.
 */
let restingPlace: { readonly x: number; readonly y: number } | undefined;

const isOnScene = ({ identifier }: Touch) => sceneFingers.has(identifier);

/**
 * Whether a touch begins on the scene. Elements over the scene keep their touches; those that only show something let
 * touches through by their styles.
 */
function startsOnScene({ target }: TouchEvent): boolean {
    return target instanceof HTMLCanvasElement || target === document.body || target === document.documentElement;
}

function cancelHold(): void {
    TickTimers.clearTimeout(holdTimer);
    holdTimer = NO_TIMER;
    restingPlace = undefined;
}

function press(): void {
    // On a slow device there may have been no frame since the touch, so the scene doesn't know yet what is under the
    // finger.
    if (TickTimers.lastFrame === frameBefore) {
        holdTimer = TickTimers.setTimeout(press, 0);
        return;
    }
    holdTimer = NO_TIMER;
    const openMenu = isTapPending ? Mobile.findMenu?.() : undefined;
    if (openMenu) rest(openMenu);
    else pressMap();
}

function pressMap(): void {
    Mobile.onTouchStart?.();
    if (isTapPending) MapPointer.setOnMap(true);
    else release();
}

function rest(openMenu: () => void): void {
    const { x, y } = MouseState.screen;
    restingPlace = { x, y };
    const open = () => {
        cancelHold();
        if (!Session.FreezeUI) openMenu();
        // What the finger does from now on is no longer meant for the map.
        sceneFingers.clear();
        MapPointer.lift();
    };
    holdTimer = TickTimers.setTimeout(open, MENU_MS - HOLD_MS);
}

function endRest(): void {
    if (!restingPlace) return;
    cancelHold();
    pressMap();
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
    if (event.cancelable) event.preventDefault();
    event.stopImmediatePropagation();
}

/** Handles the start of every touch, also of one that a window keeps from other listeners. */
function onAnyTouchStart({ touches }: TouchEvent): void {
    if (touches.length !== 1) return;
    sceneFingers.clear();
    // After a tap on a control the browser also sends mouse events, which must not reach the map.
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
    if (event.cancelable) event.preventDefault();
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

/** Forgets the fingers that were lifted. True when one of them was on the scene. */
function liftFingers({ changedTouches }: TouchEvent): boolean {
    return [...changedTouches].filter(({ identifier }) => sceneFingers.delete(identifier)).length > 0;
}

function onTouchEnd(event: TouchEvent): void {
    if (!liftFingers(event)) return;
    const wasGesture = CameraGesture.isActive();
    if (wasGesture) CameraGesture.end();
    if (wasGesture && sceneFingers.size > 0) return;
    endRest();
    if (holdTimer !== NO_TIMER) isTapPending = false;
    else release();
}

function onTouchCancel(event: TouchEvent): void {
    if (!liftFingers(event)) return;
    isTapPending = false;
    if (CameraGesture.isActive()) CameraGesture.end();
    // The map needs the release after a gesture too: the character may have been walking after the first finger.
    if (holdTimer === NO_TIMER) Mobile.onTouchEnd?.();
    cancelHold();
    MapPointer.lift();
}

function onTouchMove(event: TouchEvent): void {
    event.stopImmediatePropagation();
    const fingers = [...event.touches].filter(isOnScene);
    if (fingers.length === 0) return;
    moveTo(fingers[0]);
    const { x, y } = MouseState.screen;
    if (restingPlace && Math.hypot(x - restingPlace.x, y - restingPlace.y) > MOVE_PIXELS) endRest();
    CameraGesture.move(fingers);
}

/** Turns touches on the scene into presses on the map and movements of the camera. */
export const Mobile = {
    /** What the map does at a press and at a release of the left mouse button. */
    onTouchStart: undefined as (() => void) | undefined,
    onTouchEnd: undefined as (() => void) | undefined,
    /** Returns what opens the menu of the unit under the finger, if it has one. */
    findMenu: undefined as (() => (() => void) | undefined) | undefined,

    /** Prepares the page for touches and starts to listen to them. Later calls do nothing. */
    init(): void {
        if (isStarted) return;
        isStarted = true;
        prepareTouchPage();
        preventUnseenFlings();
        clickBesideOthers();
        listen(window, 'touchstart', onAnyTouchStart, { capture: true, passive: true });
        listen(window, 'touchstart', onFirstTouch, { once: true, passive: false });
        listen(window, 'touchstart', onTouchStart, { passive: false });
        listen(window, 'touchend', onTouchEnd);
        listen(window, 'touchcancel', onTouchCancel);
        listen(window, 'touchmove', onTouchMove, { passive: true });
        MapPointer.watchMouse();
    },
};
