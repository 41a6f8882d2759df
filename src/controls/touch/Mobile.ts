import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { lookUnderPointer } from '../../scene/renderMapFrame';
import { MapPointer } from '../map/MapPointer';
import { CameraGesture } from './CameraGesture';
import { clickBesideOthers } from './clickBesideOthers';
import { MobileUI } from './MobileUI/MobileUI';
import { isPageZoomed, prepareTouchPage } from './prepareTouchPage';
import { preventUnseenFlings } from './preventUnseenFlings';
import { MOVE_PIXELS } from './recognizePress';

interface Pointed {
    /** Where the finger came down on the screen. */
    readonly x: number;
    readonly y: number;
    readonly unit: Entity | null;
    readonly cell: Readonly<typeof MouseState.world>;
}

/** A touch presses on the map only after this delay, since a second finger may follow. */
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
/**
 * What the player saw where a finger came down. By the time of the press, the unit may have run on and another one may
 * have come, and the map may have moved. Undefined once the finger has moved, since it then points at what is under it now.
 */
let pointed: Pointed | undefined;
/**
 * Whether a finger rests on a unit that has a menu. It presses on the map only if it moves or is lifted before the menu
 * opens. Otherwise the character would walk to the unit each time.
 */
let isResting = false;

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
    isResting = false;
}

/** Gives the press to the unit and the cell that were touched, or else to what is under the finger now. */
function pointAtTouched(): void {
    if (!MouseState.intersect) return;
    if (!pointed) {
        lookUnderPointer();
        return;
    }
    const { unit, cell } = pointed;
    if (!unit || EntityManager.get(unit.GID) === unit) EntityManager.setOverEntity(unit);
    Object.assign(MouseState.world, cell);
}

function press(): void {
    pointAtTouched();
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
    isResting = true;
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
    if (!isResting) return;
    cancelHold();
    pointAtTouched();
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
    const hasPressed = sceneFingers.size > 0 && holdTimer === NO_TIMER && !CameraGesture.isActive();
    cancelHold();
    for (const { identifier } of event.changedTouches) sceneFingers.add(identifier);
    const fingers = [...event.touches].filter(isOnScene);
    if (fingers.length > 1) {
        // The first finger no longer leads the character. It keeps the pointer, from which the camera turns.
        if (hasPressed) Mobile.onTouchEnd?.();
        if (!Session.FreezeUI) CameraGesture.start(fingers);
        return;
    }
    moveTo(fingers[0]);
    isTapPending = !Session.FreezeUI;
    MapPointer.setOnMap(isTapPending);
    lookUnderPointer();
    pointed = { ...MouseState.screen, unit: EntityManager.getOverEntity(), cell: { ...MouseState.world } };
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
    // As after lifted fingers, the map also gets a release after a gesture.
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
    if (pointed && Math.hypot(x - pointed.x, y - pointed.y) > MOVE_PIXELS) {
        pointed = undefined;
        endRest();
    }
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
