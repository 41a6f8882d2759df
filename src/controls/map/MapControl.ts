import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { pickEntity } from '../../entities/control/pickEntity';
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
import { isTouchInput } from '../touch/prepareTouchPage';
import { followTargetStep } from './autoFollow';
import { dropOnMap } from './dropOnMap';
import { dropOrders } from './dropOrders';
import { hasEntityMenu } from './openEntityMenu';
import { targetSwitches } from './targetSwitches';

/** Mouse buttons as `which` of a mouse event numbers them. */
const LEFT = 1;
const RIGHT = 3;
/** The same buttons in `buttons` of a mouse event, which names all that are held. */
const LEFT_HELD = 1;
const RIGHT_HELD = 2;

const KEEPS_LOCK_ON: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_MOB,
    ObjectTypes.TYPE_NPC_ABR,
    ObjectTypes.TYPE_NPC_BIONIC,
]);

const NPCS: ReadonlySet<number> = new Set([ObjectTypes.TYPE_NPC, ObjectTypes.TYPE_NPC2]);

/** The pointer's position at the last press of the right button, in whole pixels. */
const rightPress = { x: 0, y: 0 };

/** Whether the left button has gone down on the map and has not been released yet. */
let isHeldOnMap = false;
/** The release that has ended the last press on the map. */
let lastRelease: MouseEvent | undefined;

const isChoosingTarget = () => MouseState.state === MouseState.MOUSE_STATE.USESKILL;
const isCommandingCompanion = () => KeyState.ALT && !KeyState.SHIFT && !KeyState.CTRL;

/** The entity under the pointer, if a companion can attack or follow it. */
function getTarget(): Entity | undefined {
    const over = EntityManager.getOverEntity();
    const isSceneryOrSelf =
        over === getPlayer() ||
        over?.objecttype === ObjectTypes.TYPE_EFFECT ||
        over?.objecttype === ObjectTypes.TYPE_TRAP;
    return over && !isSceneryOrSelf ? over : undefined;
}

/** Orders a companion to the entity under the pointer, or to the cell if there is none. */
function commandCompanion(companionId: number): void {
    const { x, y } = MouseState.world;
    const target = getTarget();
    WindowLinks.aiDriver?.setmsg(companionId, target ? `3,${target.GID}` : `1,${x},${y}`);
}

/** Passes a press on to the entity under the pointer. True when the entity has handled it. */
function pressEntity(): boolean {
    const over = EntityManager.getOverEntity();
    if (over && over === getPlayer()) return false;
    const focus = EntityManager.getFocusEntity();
    if (focus && focus !== over && (over || !Session.TouchTargeting)) {
        // `onFocusEnd` must run while the entity still has the focus: only then does it also cancel the attack.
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
        targetSwitches.set({ autoFollow: true });
        followTargetStep();
    }
    Cursor.setType(Cursor.ACTION.ROTATE);
    Camera.rotate(true);
}

function endRotation(): void {
    Cursor.setType(Cursor.ACTION.DEFAULT);
    Camera.rotate(false);
}

/** Handles a press on the map. Without an event it is a touch, which counts as the left button. */
function onMouseDown(event?: MouseEvent): void {
    if (Session.FreezeUI) return;
    // The mouse may have moved since the last frame, which looked for the entity under it.
    if (event) lookUnderPointer();
    if (isChoosingTarget()) {
        // A tap on a window or a button of the HUD isn't meant for the map, so the player goes on aiming.
        if (event && !MouseState.intersect && isTouchInput()) return;
        if (SkillTargetSelection.onMapMouseDown(event)) return;
    }
    if (!MouseState.intersect) return;
    const button = event?.which ?? LEFT;
    if (button === LEFT) {
        isHeldOnMap = event !== undefined;
        pressLeft();
    } else if (button === RIGHT) pressRight();
}

function releaseLeft(): void {
    const focus = EntityManager.getFocusEntity();
    if (!focus) return;
    focus.onMouseUp();
    const isLockedOn = ControlsPreferences.noctrl !== false && KEEPS_LOCK_ON.has(focus.objecttype);
    if (Session.TouchTargeting || isLockedOn) return;
    // `onFocusEnd` runs after the entity has lost the focus, so that the attack which the press began goes on.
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

/**
 * The unit whose menu a resting finger opens. The player's own character has none, but often covers a unit that stands
 * close to it, and an NPC is picked even where somebody stands before it. That unit is meant then.
 */
function findMenuOwner(): Entity | null {
    const over = EntityManager.getOverEntity();
    if (over && over === getPlayer()) return pickEntity(hasEntityMenu);
    if (!over || !NPCS.has(over.objecttype)) return over;
    return pickEntity((unit) => unit.depth < over.depth && hasEntityMenu(unit));
}

/**
 * A finger that rests on a unit opens its menu, like a right click. While a skill waits for a target, it aims, and where
 * players fight each other, it attacks.
 */
function findMenu(): (() => void) | undefined {
    const unit = isChoosingTarget() ? null : findMenuOwner();
    if (!unit || !hasEntityMenu(unit)) return undefined;
    const isEnemy = unit.objecttype === ObjectTypes.TYPE_PC && unit.canAttackEntity();
    return isEnemy ? undefined : () => unit.onContextMenu();
}

function onMouseUp(event?: MouseEvent): void {
    const button = event?.which ?? LEFT;
    // A press that began on the map also ends there when a window has opened meanwhile, such as an NPC's answer.
    if (button === LEFT && (isHeldOnMap || MouseState.intersect || !event)) releaseLeft();
    else if (button === RIGHT && MouseState.intersect) releaseRight();
    if (button === LEFT) isHeldOnMap = false;
    // A release over a window counts too. Otherwise the character would go on walking after the pointer.
    if (button === LEFT) MapControl.onRequestStopWalk();
}

/**
 * Ends a press on the map and the camera's turning wherever the button is released. The controls over the map keep their
 * events from the page, so this runs before them.
 */
function onAnyMouseUp(event: MouseEvent): void {
    if (event.which === RIGHT && Camera.action.active) endRotation();
    if (event.which !== LEFT || !isHeldOnMap) return;
    lastRelease = event;
    onMouseUp(event);
}

/**
 * Ends what a button has begun on the map if it is no longer held: the page doesn't hear of a release over a frame or
 * beside the browser. The event of a page that loses the keyboard names no buttons.
 */
function endLostPresses({ buttons = 0 }: Partial<MouseEvent>): void {
    if (isHeldOnMap && !(buttons & LEFT_HELD)) onMouseUp();
    if (Camera.action.active && !(buttons & RIGHT_HELD)) endRotation();
}

function onPageMouseUp(event: MouseEvent): void {
    if (event !== lastRelease) onMouseUp(event);
}

function onWheel({ deltaY }: WheelEvent): void {
    if (Session.FreezeUI) return;
    if (isChoosingTarget()) SkillTargetSelection.setSkillLevelDelta(deltaY < 0 ? 1 : -1);
    else Camera.setZoom(-Math.sign(deltaY));
}

/** Tells the browser that things can be dropped on the map. */
function onDragOver(event: DragEvent): void {
    event.stopPropagation();
    event.preventDefault();
}

/**
 * The input of the map view: presses, the wheel and dropped items become requests. The module that runs the map (the
 * map engine or the training field) fills in what walking does.
 */
export const MapControl = {
    /** Walks to the cell under the pointer, again and again while the button is held. */
    onRequestWalk(): void {},
    onRequestStopWalk(): void {},
    /** Drops a number of items from an inventory slot on the ground. */
    onRequestDropItem: itemRequests.drop,

    /** Starts to listen. A second call changes nothing, since it adds the same handlers. */
    init(): void {
        Mobile.init();
        Mobile.onTouchStart = onMouseDown;
        Mobile.onTouchEnd = onMouseUp;
        Mobile.findMenu = findMenu;
        const { canvas } = Renderer;
        listen(canvas, 'wheel', onWheel, { passive: true });
        listen(canvas, 'dragover', onDragOver);
        listen(canvas, 'drop', dropOnMap);
        listen<MouseEvent>(window, 'mousedown', onMouseDown);
        listen<MouseEvent>(window, 'mouseup', onPageMouseUp);
        listen(window, 'mouseup', onAnyMouseUp, { capture: true });
        listen<MouseEvent>(window, 'mousemove', endLostPresses, { capture: true, passive: true });
        listen<MouseEvent>(window, 'blur', endLostPresses);
    },
};
