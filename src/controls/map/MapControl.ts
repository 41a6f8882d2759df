import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { itemRequests } from '../../player/belongings/itemRequests';
import { homunculus, mercenary } from '../../player/company/companions';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { Camera } from '../../renderer/camera/Camera';
import { Cursor } from '../../renderer/cursor/Cursor';
import { Renderer } from '../../renderer/frame/Renderer';
import { lookUnderPointer } from '../../scene/renderMapFrame';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { CaptchaSelector } from '../../windows/events/captcha/CaptchaSelector';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { Mobile } from '../touch/Mobile';
import { followTargetStep } from './autoFollow';
import { dropOnMap } from './dropOnMap';
import { dropOrders } from './dropOrders';

/** By the `which` of mouse events. */
const LEFT = 1;
const RIGHT = 3;

const KEEPS_LOCK_ON: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_MOB,
    ObjectTypes.TYPE_NPC_ABR,
    ObjectTypes.TYPE_NPC_BIONIC,
]);

/** The pointer's position at the last press of the right button, in whole pixels. */
const rightPress = { x: 0, y: 0 };

const isChoosingTarget = () => MouseState.state === MouseState.MOUSE_STATE.USESKILL;
const isCommandingCompanion = () => KeyState.ALT && !KeyState.SHIFT && !KeyState.CTRL;

/** The entity under the pointer if it is one to attack or to follow. */
function getTarget(): Entity | undefined {
    const over = EntityManager.getOverEntity();
    const isSceneryOrSelf =
        over === getPlayer() ||
        over?.objecttype === ObjectTypes.TYPE_EFFECT ||
        over?.objecttype === ObjectTypes.TYPE_TRAP;
    return over && !isSceneryOrSelf ? over : undefined;
}

/** Sends a companion at the entity under the pointer, else to the cell. */
function commandCompanion(companionId: number): void {
    const { x, y } = MouseState.world;
    const target = getTarget();
    WindowLinks.aiDriver?.setmsg(companionId, target ? `3,${target.GID}` : `1,${x},${y}`);
}

/** Gives the press to the entity under the pointer; whether that has handled it. */
function pressEntity(): boolean {
    const over = EntityManager.getOverEntity();
    if (over && over === getPlayer()) return false;
    const focus = EntityManager.getFocusEntity();
    if (focus && focus !== over && (over || !Session.TouchTargeting)) {
        // While it has the focus, its end also calls the attack off.
        focus.onFocusEnd();
        EntityManager.setFocusEntity(null);
    }
    if (!over) return false;
    const isHandled = over.onMouseDown() || over.onFocus();
    EntityManager.setFocusEntity(over);
    return isHandled;
}

function pressLeft(): void {
    if (isCommandingCompanion()) {
        commandCompanion(mercenary.id);
        return;
    }
    dropOrders();
    if (!pressEntity()) MapControl.onRequestWalk();
}

function pressRight(): void {
    const { screen, world } = MouseState;
    rightPress.x = Math.trunc(screen.x);
    rightPress.y = Math.trunc(screen.y);
    if (Session.captchaGetIdOnFloorClick) CaptchaSelector.requestPlayersIds(world.x, world.y);
    if (isCommandingCompanion()) {
        Camera.rotate(false);
        commandCompanion(homunculus.id);
        return;
    }
    const target = getTarget();
    if (KeyState.SHIFT && target) {
        Session.autoFollowTarget = target;
        Session.autoFollow = true;
        followTargetStep();
    }
    Cursor.setType(Cursor.ACTION.ROTATE);
    Camera.rotate(true);
}

function endRotation(): void {
    Cursor.setType(Cursor.ACTION.DEFAULT);
    Camera.rotate(false);
}

/** Without an event it is a touch, which counts as the left button. */
function onMouseDown(event?: MouseEvent): void {
    if (Session.FreezeUI) return;
    // The mouse may have come here since the last frame.
    if (event) lookUnderPointer();
    if (isChoosingTarget() && SkillTargetSelection.onMapMouseDown(event)) return;
    if (!MouseState.intersect) return;
    const button = event?.which ?? LEFT;
    if (button === LEFT) pressLeft();
    else if (button === RIGHT) pressRight();
}

function releaseLeft(): void {
    const focus = EntityManager.getFocusEntity();
    if (!focus) return;
    focus.onMouseUp();
    const isLockedOn = ControlsPreferences.noctrl !== false && KEEPS_LOCK_ON.has(focus.objecttype);
    if (Session.TouchTargeting || isLockedOn) return;
    // The attack that the press began goes on.
    EntityManager.setFocusEntity(null);
    focus.onFocusEnd();
}

function releaseRight(): void {
    const { x, y } = MouseState.screen;
    endRotation();
    const hasMoved = Math.trunc(x) !== rightPress.x || Math.trunc(y) !== rightPress.y;
    const over = EntityManager.getOverEntity();
    if (!hasMoved && !KeyState.SHIFT && over !== getPlayer()) over?.onContextMenu();
}

function onMouseUp(event?: MouseEvent): void {
    const button = event?.which ?? LEFT;
    if (MouseState.intersect) {
        if (button === LEFT) releaseLeft();
        else if (button === RIGHT) releaseRight();
    }
    // Also over a window: the character must not go on following a pointer that is no longer pressed.
    if (button === LEFT) MapControl.onRequestStopWalk();
}

/** The button may be released where the map view takes no input. */
function onAnyMouseUp({ which }: MouseEvent): void {
    if (which === RIGHT && Camera.action.active) endRotation();
}

function onWheel({ deltaY }: WheelEvent): void {
    if (Session.FreezeUI) return;
    if (isChoosingTarget()) SkillTargetSelection.setSkillLevelDelta(deltaY < 0 ? 1 : -1);
    else Camera.setZoom(-Math.sign(deltaY));
}

/** Marks the canvas as a place to drop things on. */
function onDragOver(event: DragEvent): void {
    event.stopPropagation();
    event.preventDefault();
}

/**
 * The input of the map view: presses, the wheel and drops become requests. Whoever runs the map (the map engine, the
 * training field) says what walking means.
 */
export const MapControl = {
    /** To the cell under the pointer, for as long as the button is held. */
    onRequestWalk(): void {},
    onRequestStopWalk(): void {},
    /** Throws a number of items of an inventory slot onto the ground. */
    onRequestDropItem: itemRequests.drop,

    /** Starts to listen. The handlers stay the same, so a second call adds none. */
    init(): void {
        Mobile.init();
        Mobile.onTouchStart = onMouseDown;
        Mobile.onTouchEnd = onMouseUp;
        const { canvas } = Renderer;
        listen(canvas, 'wheel', onWheel, { passive: true });
        listen(canvas, 'dragover', onDragOver);
        listen(canvas, 'drop', dropOnMap);
        listen<MouseEvent>(window, 'mousedown', onMouseDown);
        listen<MouseEvent>(window, 'mouseup', onMouseUp);
        listen(window, 'mouseup', onAnyMouseUp, { capture: true });
    },
};
