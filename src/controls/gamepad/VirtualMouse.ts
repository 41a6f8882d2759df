import { vec4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { sendKey } from '../map/pressGameKey';
import { findNextSlot, findSlot, revealSlot, type SlotDirection } from './findNextSlot';
import { openSelectionWindow } from './openSelectionWindow';
import { VirtualPointer } from './VirtualPointer';

/** Mouse buttons as `button` of a mouse event numbers them. */
const LEFT = 0;
const RIGHT = 2;

const PAGE_CLICK_MS = 50;
const PRESS_MS = 100;
/** The longest time between the two presses of a double click. */
const DOUBLE_CLICK_MS = 500;
const QUICK_CAST_DELAY_MS = 100;
/** When the pointer is put on an entity, it points this many pixels above the feet. */
const ABOVE_FEET = 13;

const ARROW_KEYS: Readonly<Record<SlotDirection, number>> = {
    up: KeyState.UP,
    down: KeyState.DOWN,
    left: KeyState.LEFT,
    right: KeyState.RIGHT,
};

interface Press {
    readonly button: number;
    readonly durationMs: number;
    /** Whether the events bubble. The map only gets presses that do. */
    readonly bubbles: boolean;
    /** Whether a click event follows the release. */
    readonly isClick: boolean;
    /** Whether a double click follows these events. */
    readonly isDoubleClick?: boolean;
}

const point = vec4.create();
/** The element that was pressed last, unless that was the second press of a double click. */
let lastPress: { readonly element: Element; readonly time: number } | undefined;

const clamp = (value: number, max: number) => Math.max(0, Math.min(value, max));

function dispatchMouse(target: Element, type: string, button: number, bubbles = true): void {
    const { x, y } = MouseState.screen;
    const options = { button, clientX: x, clientY: y, bubbles, cancelable: true, composed: true, view: window };
    target.dispatchEvent(new MouseEvent(type, options));
}

/** Notes a press, and returns whether it is the second one of a double click. */
function completesDoubleClick(element: Element): boolean {
    const time = clock.frameTime();
    const isSecond = lastPress?.element === element && time - lastPress.time <= DOUBLE_CLICK_MS;
    lastPress = isSecond ? undefined : { element, time };
    return isSecond;
}

function press(target: Element, { button, durationMs, bubbles, isClick, isDoubleClick }: Press): void {
    const isOnMap = target === Renderer.canvas;
    if (isOnMap && Session.FreezeUI) return;
    // The map listens on the page, which also gets presses on windows. This flag makes the map ignore those.
    MouseState.intersect = isOnMap;
    dispatchMouse(target, 'mousedown', button, bubbles);
    setTimeout(() => {
        if (!isOnMap) MouseState.intersect = false;
        // The pressed element may be gone by now. Listeners on the page still need the release.
        dispatchMouse(target.isConnected ? target : document.body, 'mouseup', button, bubbles);
        if (isClick && target.isConnected) dispatchMouse(target, 'click', button);
        if (isDoubleClick && target.isConnected) dispatchMouse(target, 'dblclick', button);
        // Without this event the clicked element would keep its hover look.
        if (!isOnMap) dispatchMouse(target, 'mouseout', button);
        VirtualPointer.updatePicking();
    }, durationMs);
}

const pressMap = (button: number) =>
    press(Renderer.canvas, { button, durationMs: PRESS_MS, bubbles: true, isClick: false });

/** The gamepad's mouse and keys. It shares the pointer with the real mouse. */
export const VirtualMouse = {
    /** Moves the pointer as far as a stick is pushed; y points downward. */
    move(dx: number, dy: number): void {
        const { joySense } = ControlsPreferences;
        // A lifted finger leaves the pointer outside the screen. It then starts again in the middle.
        const { x, y } =
            MouseState.screen.x < 0 ? { x: Renderer.width / 2, y: Renderer.height / 2 } : MouseState.screen;
        VirtualPointer.moveTo(clamp(x + dx * joySense, Renderer.width), clamp(y + dy * joySense, Renderer.height));
    },

    moveMouseToEntity({ position }: Entity): void {
        vec4.set(point, position[0] + 0.5, -position[2], position[1] + 0.5, 1);
        vec4.transformMat4(point, point, Camera.modelView);
        vec4.transformMat4(point, point, Camera.projection);
        const w = point[3] || 1;
        const halfWidth = Renderer.width / 2;
        const halfHeight = Renderer.height / 2;
        const x = halfWidth + Math.round((halfWidth * point[0]) / w);
        const y = halfHeight - Math.round((halfHeight * point[1]) / w);
        VirtualPointer.moveTo(x, y - ABOVE_FEET);
    },

    leftClick(isClick: boolean): void {
        const element = VirtualPointer.getElement();
        if (!element) pressMap(LEFT);
        else if (!ControlsPreferences.joyDisableVirtualMouse) {
            // A button that is still held makes no second press.
            const isDoubleClick = !isClick && completesDoubleClick(element);
            press(element, { button: LEFT, durationMs: PAGE_CLICK_MS, bubbles: true, isClick, isDoubleClick });
        }
    },

    /** Clicks the right mouse button. Held over an item or a skill, it offers to put that on the hotkey bar. */
    rightClick(isButtonHeld: boolean): void {
        const element = VirtualPointer.getElement();
        if (!element || element === Renderer.canvas) {
            pressMap(RIGHT);
            return;
        }
        const slot = isButtonHeld ? findSlot(element) : null;
        if (slot && openSelectionWindow(slot)) return;
        if (ControlsPreferences.joyDisableVirtualMouse) return;
        press(element, { button: RIGHT, durationMs: PRESS_MS, bubbles: false, isClick: false });
    },

    /** Casts the skill that waits for a target at whatever is under the pointer. */
    quickCastClick(): void {
        if (Session.FreezeUI) return;
        // The cast waits a moment, because the map finds the entity under the pointer only in its next frames.
        MouseState.intersect = true;
        setTimeout(() => {
            if (MouseState.state === MouseState.MOUSE_STATE.USESKILL) pressMap(LEFT);
            else VirtualPointer.updatePicking();
        }, QUICK_CAST_DELAY_MS);
    },

    /** Opens the menu of the item or skill under the pointer. False when there is none. */
    contextMenu(): boolean {
        const element = VirtualPointer.getElement();
        if (!element || !findSlot(element)) return false;
        dispatchMouse(element, 'contextmenu', RIGHT);
        return true;
    },

    /** Moves the pointer to the next slot of an item or skill. When it is on none, an arrow key is pressed instead. */
    navigateDraggableItems(direction: SlotDirection): void {
        const slot = findSlot(VirtualPointer.getElement());
        if (!slot) {
            sendKey(document, ARROW_KEYS[direction]);
            return;
        }
        const next = findNextSlot(slot, direction);
        if (!next) return;
        revealSlot(next);
        const { left, top, width, height } = next.getBoundingClientRect();
        VirtualPointer.moveTo(left + width / 2, top + height / 2);
    },

    changeCameraZoom(delta: number): void {
        Camera.setZoom(delta);
    },

    /** Turns the camera by an angle in degrees. */
    changeCameraAngle(delta: number): void {
        const { angle, angleFinal } = Camera;
        angleFinal[1] += delta;
        // Keeps the angles within one turn: the goal and the current angle go back by the same whole turns.
        const turns = Math.trunc(angleFinal[1] / 360) * 360;
        angleFinal[1] -= turns;
        angle[1] -= turns;
        Camera.updateState();
        Camera.save();
    },

    esc(): void {
        sendKey(KeyState.getDeepActiveElement() ?? document, KeyState.ESCAPE);
    },

    enter(): void {
        sendKey(document, KeyState.ENTER);
    },
};
